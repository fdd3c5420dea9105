/*
 * Lets the seller select received offers, asks for a typed confirmation and hands the selection to
 * the result page, which sends the answers. Nothing is accepted here: `submit` only checks, asks
 * and moves on. The list starts with the offers passed to the page and isn't requested from the
 * server.
 */
import { answerOffer, checkOffersAnswerable } from '#/api/offers';
import { t } from '#/base/i18n';
import { isPriceKnown } from '#/base/money';
import { page, PageLogic } from '#/navigation';
import { action, onSuccess, PagedList } from '#/state';
import { List, ListHeader, Page } from '#/ui';
import { NoPriceYet } from '#/views/no_price_yet';
import { agreesToSell } from './agree_to_sell';
import { ChosenOfferCard, named } from './offer_list';
import type { ReceivedOffersParams } from './params';
import { answerOffersResult } from './routes';

export class AgreeToOffersLogic extends PageLogic<ReceivedOffersParams> {
  /**
   * No offer is selected at first, because the list can contain several offers for the same domain. The seller can
   * accept only one of these.
   */
  readonly offers = new PagedList({
    rows: this.args.list,
    key: ({ id }) => id,
    // An offer without a known price can't be selected. Its card shows `NoPriceYet`, by the same
    // test.
    canSelect: ({ wtqian }) => isPriceKnown(wtqian),
  });

  override onOpen(): void {
    // Takes answered offers off the list, so that they can't be submitted again.
    onSuccess([this, answerOffer], ({ requested }) => this.offers.removeTargets(requested));
  }

  @action async submit(): Promise<void> {
    // The check runs before the question. If it fails with an error, the method ends here and the
    // seller doesn't type the confirmation in vain.
    await this.whileOpen(checkOffersAnswerable)();
    const list = this.offers.selection.selected;
    // The names are joined with a line break tag, because the text of the question can contain
    // HTML.
    const names = list.map((offer) => named('received', offer)).join('<br>');
    // The seller's confirmation must come before this step, since the result page starts sending
    // as soon as it opens.
    if (await this.whileOpen(agreesToSell)(t('您即将同意域名一口价出售'), names))
      this.replace(answerOffersResult, { isAgree: true, list });
  }
}

/** Lets the seller choose which offers to accept. */
export default page(AgreeToOffersLogic, function AgreeToOffersPage({ logic }) {
  const { offers } = logic;
  return (
    <Page title={t('批量同意')}>
      <ListHeader of={offers}>{t('操作')}</ListHeader>
      <List
        of={offers}
        row={(offer) => (
          <ChosenOfferCard side="received" of={offers} offer={offer}>
            {!offers.selection.canSelect(offer) && <NoPriceYet />}
          </ChosenOfferCard>
        )}
        batch={{ text: t('提交'), onTap: () => logic.submit() }}
      />
    </Page>
  );
});
