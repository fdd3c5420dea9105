import { enterAuction } from '#/api/auctions/auctions';
import { hasJoinedAuction, type ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { auctionsEntered, myBidsChanged } from '#/base/topics';
import { goBackTo, page, PageLogic } from '#/navigation';
import { BatchRun, perItem } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';
import { allAuctions } from '../auctions/routes';
import type { BatchLateBidParams } from './params';

/** Buys the right to bid in several auctions, one after another. The user has confirmed this on the previous page. */
export class BatchLateBidResultLogic extends PageLogic<BatchLateBidParams> {
  readonly run = new BatchRun<BatchLateBidParams['list'][number], ServerAnswer>({
    items: this.args.list,
    send: perItem(async ({ id }, options) => {
      const answer = await enterAuction.with(options)(id);
      // The code of the reply can report a failure although the user can now bid in the auction. This counts as a
      // success.
      return hasJoinedAuction(answer) && answer.code < 1
        ? { ...answer, code: 1, msg: t('闯入成功') }
        : answer;
    }),
    idempotentCall: enterAuction,
    signal: this.closeSignal,
    changes: [myBidsChanged, auctionsEntered],
  });

  override onOpen(): Promise<void> {
    return this.run.send();
  }
}

export default page(BatchLateBidResultLogic, function BatchLateBidResultPage({ logic }) {
  return (
    <ResultPage
      title={t('批量闯入结果')}
      of={logic.run}
      action={{ text: t('竞价列表'), onTap: () => goBackTo(allAuctions) }}
      row={(outcome, handlers) => (
        <OutcomeCard of={outcome} domain={outcome.item.ym} charge={false} {...handlers} />
      )}
    />
  );
});
