/*
 * Sends an answer for each offer in its arguments and shows how each one went. One flag,
 * `isAgree`, decides both the title and what is sent.
 */
import { answerOffer } from '#/api/offers';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { offerRun, OfferRunPage } from './offer_run';
import type { AnswerOffersResultParams } from './params';

export class AnswerOffersResultLogic extends PageLogic<AnswerOffersResultParams> {
  /**
   * An acceptance sends `tongyi`, a refusal sends the expected price instead. An offer without
   * such a price sends an empty text.
   */
  readonly run = offerRun(
    answerOffer,
    this.args.list,
    ({ id, expectedPrice = '' }, options) =>
      answerOffer.with({ ...options, quiet: true, returnRefusal: true })(
        id,
        this.args.isAgree ? { tongyi: '1' } : { yxqian: expectedPrice },
      ),
    this.closeSignal,
  );

  /**
   * Sending starts without another question, so the page that opens this one must have asked
   * already.
   */
  override onOpen(): Promise<void> {
    return this.run.send();
  }
}

/** Accepts or refuses the offers, one after another, and shows the results. */
export default page(AnswerOffersResultLogic, function AnswerOffersResultPage({ logic }) {
  return (
    <OfferRunPage
      title={logic.args.isAgree ? t('批量同意结果') : t('批量拒绝结果')}
      side="received"
      of={logic.run}
    />
  );
});
