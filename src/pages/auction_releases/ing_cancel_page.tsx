import { doCancelReleaseIng } from '#/api/auction_releases/releases';
import type { RespBase } from '#/api/replies';
import { t } from '#/base/texts';
import { NotifyDomainReleaseIngCancelEvent } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { BatchRun, each } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';
import type { DomainReleaseIngCancelParams } from './params';

export class AuctionReleaseIngCancelResultLogic extends PageLogic<DomainReleaseIngCancelParams> {
  readonly run = new BatchRun<DomainReleaseIngCancelParams['list'][number], RespBase>({
    items: this.args.list,
    send: each(({ id }) => doCancelReleaseIng(id)),
    succeeded: ({ code }) => code === 1,
    until: this.closed,
    report: () => NotifyDomainReleaseIngCancelEvent.send(),
  });

  override opened(): Promise<void> {
    return this.run.send();
  }
}

/** Takes releases back. Nothing is sent a second time. */
export default page(
  AuctionReleaseIngCancelResultLogic,
  function AuctionReleaseIngCancelResultPage({ logic }) {
    return (
      <ResultPage
        title={t('取消释放结果')}
        of={logic.run}
        totals="words"
        row={(outcome) => <OutcomeCard of={outcome} domain={outcome.item.ym} compact />}
        bottom={false}
      />
    );
  },
);
