import { payOffer } from '#/api/offers';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { offerRun, OfferRunPage } from './offer_run';
import type { PayOffersParams } from './params';

export class PayOffersResultLogic extends PageLogic<PayOffersParams> {
  /**
   * If the server asks for a confirmation before it accepts a payment, the user confirms by tapping the retry button of
   * this offer.
   */
  readonly run = offerRun(
    payOffer,
    this.args.list,
    ({ id }, options, asked) => payOffer.with({ ...options, quiet: true })(id, asked?.ty),
    this.closeSignal,
  );

  override onOpen(): Promise<void> {
    return this.run.send();
  }
}

/** Pays for accepted offers, one after another, and shows the results. */
export default page(PayOffersResultLogic, function PayOffersResultPage({ logic }) {
  return <OfferRunPage title={t('批量支付')} side="sent" of={logic.run} />;
});
