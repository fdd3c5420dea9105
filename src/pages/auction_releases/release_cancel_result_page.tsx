import { cancelReleases } from '#/api/auction_releases/releases';
import type { ServerAnswer } from '#/api/replies';
import { t } from '#/base/texts';
import { waitingReleasesChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { BatchRun, each } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';
import type { ReleaseCancelParams } from './params';

export class ReleaseCancelResultLogic extends PageLogic<ReleaseCancelParams> {
  readonly run = new BatchRun<ReleaseCancelParams['list'][number], ServerAnswer>({
    items: this.args.list,
    send: each(({ id }) => cancelReleases(id)),
    succeeded: ({ code }) => code === 1,
    until: this.closed,
    report: () => waitingReleasesChanged.send(),
  });

  override opened(): Promise<void> {
    return this.run.send();
  }
}

/** Takes releases back. Nothing is sent a second time. */
export default page(ReleaseCancelResultLogic, function ReleaseCancelResultPage({ logic }) {
  return (
    <ResultPage
      title={t('取消释放结果')}
      of={logic.run}
      totals="words"
      together
      row={(outcome) => <OutcomeCard of={outcome} domain={outcome.item.ym} compact />}
      bottom={false}
    />
  );
});
