import { bid } from '#/api/auctions/auctions';
import { localAnswer, type ServerAnswer } from '#/api/replies';
import { nextAmount } from '#/base/bids';
import { t } from '#/base/i18n';
import { isAtLeast, parseAmount } from '#/base/money';
import { myBidsChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { BatchRun, isPending, type Outcome, perItem } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';
import type { BatchBidParams } from './params';

interface Bid {
  readonly id: string;
  readonly ym: string;
  readonly amount: string;
  readonly step: number;
  /** The lowest amount that the user can reach with the "−" button. */
  readonly least: number;
}

/** Sends the bids that the user has confirmed on the previous page, one after another. */
export class BatchBidResultLogic extends PageLogic<BatchBidParams> {
  private readonly isPaid = this.args.mode === 'actual_paid';
  readonly run = new BatchRun<Bid, ServerAnswer>({
    items: this.args.list.map(({ id, ym, price, actual_paid_price, bid_step, bid_min_price }) => ({
      id,
      ym,
      amount: this.isPaid ? actual_paid_price : price,
      step: Math.max(1, bid_step),
      least: this.isPaid ? 1 : bid_min_price,
    })),
    send: perItem(async ({ id, amount }, options) =>
      isAtLeast(parseAmount(amount), 0.01)
        ? bid.with({ ...options, quiet: true })(id, amount, { isActualPaidMode: this.isPaid })
        : localAnswer(t('请输入金额')),
    ),
    idempotentCall: bid,
    signal: this.closeSignal,
    onFinished: () => myBidsChanged.publish(),
  });

  override onOpen(): Promise<void> {
    return this.run.send();
  }

  type(outcome: Outcome<Bid, ServerAnswer>, amount: string): void {
    this.run.edit(outcome, { ...outcome.item, amount });
  }
}

export default page(BatchBidResultLogic, function BatchBidResultPage({ logic }) {
  return (
    <ResultPage
      title={t('批量出价结果')}
      of={logic.run}
      totals="cells"
      row={(outcome, handlers) => {
        const { ym, amount, ...rule } = outcome.item;
        return (
          <OutcomeCard
            of={outcome}
            domain={ym}
            charge={false}
            amount={
              isPending(outcome)
                ? undefined
                : {
                    value: amount,
                    onInput: (text) => logic.type(outcome, text),
                    onStep: (more) => logic.type(outcome, nextAmount(amount, more, rule)),
                  }
            }
            {...handlers}
          />
        );
      }}
    />
  );
});
