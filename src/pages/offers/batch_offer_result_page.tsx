import { type BatchOffer, makeOffers } from '#/api/offers';
import { asksToConfirm, canBuyAtOnce, matchAnswers, type ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { listingsBought, offersChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { BatchRun, derived, type Outcome } from '#/state';
import { Button, OutcomeCard, ResultPage } from '#/ui';
import { purchaseOf } from '../market/params';
import { buyConfirm } from '../market/routes';
import type { BatchOfferParams } from './params';
import { offersMade } from './routes';

type Offer = Outcome<BatchOffer, ServerAnswer>;

/**
 * The value of `ty` in the first request for an offer. It says that the user has agreed to the terms, on the previous
 * page. If a reply asks for another confirmation, the user confirms it in the list of results.
 */
const AGREED = '1';
/** The server's code for a refusal that is final. A retry is then useless, so the row has no retry button. */
const FINAL = -201;

export class BatchOfferResultLogic extends PageLogic<BatchOfferParams> {
  readonly run = new BatchRun<BatchOffer, ServerAnswer>({
    items: this.args.list.map(({ id, domain: ym, price: qian, remark: sm }) => ({ id, ym, qian, sm })),
    batchSize: 5,
    // When the user retries an offer, the offer is sent alone, and `asked` is the last reply to it. The new request
    // only confirms what this reply has asked for.
    send: async (group, options, [asked]) => {
      const ty = asked ? (asksToConfirm(asked) ? asked.ty : undefined) : AGREED;
      const reply = await makeOffers.with(options)(group, ty);
      const isMute = reply.code < 1 && !reply.msg;
      return matchAnswers(group, isMute ? { ...reply, msg: t('操作失败') } : reply);
    },
    isSuccess: ({ code }) => code === 1,
    signal: this.closeSignal,
    idempotentCall: makeOffers,
    keepAlive: true,
    onFinished: () => offersChanged.publish(),
  });

  /** The offers whose reply asks the user to confirm something. */
  @derived get asking(): readonly Offer[] {
    return this.run.repeatable.filter(({ result }) => result && asksToConfirm(result));
  }
  /** The offers above the asking price. The user can buy these listings at the asking price instead. */
  @derived get direct(): readonly Offer[] {
    return this.run.repeatable.filter(({ result }) => result && canBuyAtOnce(result));
  }

  override async onOpen(): Promise<void> {
    const { run } = this;
    listingsBought.subscribe((ids) => {
      for (const offer of run.outcomes) if (ids.includes(offer.item.id)) run.remove(offer);
    }, this.closeSignal);
    await run.send();
    trackEvent('domain_ykj_buy', {
      totalCount: this.args.list.length,
      successCount: run.succeeded.length,
      failCount: run.outcomes.length - run.succeeded.length,
    });
  }

  buy(...offers: readonly Offer[]): Promise<unknown> {
    return this.open(buyConfirm, purchaseOf(offers.map(({ item }) => item)));
  }
}

/** Sends the offers to the sellers and shows the results. */
export default page(BatchOfferResultLogic, function BatchOfferResultPage({ logic }) {
  const { run, asking, direct } = logic;
  return (
    <ResultPage
      title={t('购买结果')}
      of={run}
      runningText={t('正在处理中')}
      action={{ text: t('我提交的砍价'), onTap: () => open(offersMade) }}
      row={(offer, { onRetry, onDelete }) => (
        <OutcomeCard
          of={offer}
          domain={offer.item.ym}
          charge={false}
          onDelete={onDelete}
          onRetry={offer.result?.code === FINAL ? undefined : onRetry}
          onDirectBuy={() => logic.buy(offer)}
        />
      )}
      bottom={
        <>
          <Button wide disabled={asking.length === 0} onTap={() => run.retry(...asking)}>
            {t('一键批量确认')}
          </Button>
          {direct.length > 0 && (
            <Button wide onTap={() => logic.buy(...direct)}>
              {t('一键批量购买')}
            </Button>
          )}
        </>
      }
    />
  );
});
