import { cancelReleases } from '#/api/auction_releases/releases';
import type { ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { waitingReleasesChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { BatchRun, perItem } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';
import type { ReleaseCancelParams } from './params';

export class ReleaseCancelResultLogic extends PageLogic<ReleaseCancelParams> {
  readonly run = new BatchRun<ReleaseCancelParams['list'][number], ServerAnswer>({
    items: this.args.list,
    send: perItem(({ id }, options) => cancelReleases.with(options)(id)),
    isSuccess: ({ code }) => code === 1,
    signal: this.closeSignal,
    changes: [waitingReleasesChanged],
  });

  override onOpen(): Promise<void> {
    return this.run.send();
  }
}

/**
 * Cancels releases and shows the results. The page has no retry button. To try again, the user goes back to the list,
 * which still contains the releases that weren't cancelled.
 */
export default page(ReleaseCancelResultLogic, function ReleaseCancelResultPage({ logic }) {
  return (
    <ResultPage
      title={t('取消释放结果')}
      of={logic.run}
      totals="words"
      singleList
      row={(outcome) => <OutcomeCard of={outcome} domain={outcome.item.ym} compact />}
      bottom={false}
    />
  );
});
