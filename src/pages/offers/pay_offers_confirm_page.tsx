import { payOffer } from '#/api/offers';
import { t } from '#/base/i18n';
import { isPriceKnown, sumOfKnown } from '#/base/money';
import { page, PageLogic } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import { user } from '#/services/user';
import { action, onSuccess, PagedList } from '#/state';
import { Amount, DomainRow, List, ListHeader, Page } from '#/ui';
import { NoPriceYet } from '#/views/no_price_yet';
import { SelectedTotal } from '#/views/selected_total';
import type { PayOffersParams } from './params';
import { payOffersResult } from './routes';

export class PayOffersConfirmLogic extends PageLogic<PayOffersParams> {
  /** No offer is selected at first: the user chooses here which offers to pay. */
  readonly offers = new PagedList({
    rows: this.args.list,
    key: ({ id }) => id,
    canSelect: ({ qian }) => isPriceKnown(qian),
  });

  override onOpen(): void {
    onSuccess([this, payOffer], ({ requested }) => this.offers.removeTargets(requested));
    this.onVisible(() => user.refreshSummary());
  }

  get total(): number | undefined {
    return sumOfKnown(this.offers.selection.selected.map(({ qian }) => qian));
  }

  @action async submit(): Promise<void> {
    await requireUnprotected(this);
    this.replace(payOffersResult, { list: this.offers.selection.selected });
  }
}

/** Lets the user choose the offers to pay, and shows the total. */
export default page(PayOffersConfirmLogic, function PayOffersConfirmPage({ logic }) {
  const { offers } = logic;
  return (
    <Page title={t('确认支付')}>
      <ListHeader of={offers} />
      <List
        kind="rows"
        of={offers}
        row={(offer) => (
          <DomainRow of={offers} row={offer} domain={offer.ym} whole end={<Amount value={offer.qian} />}>
            {!offers.selection.canSelect(offer) && <NoPriceYet />}
          </DomainRow>
        )}
        batch={{
          text: t('确认支付'),
          onTap: () => logic.submit(),
          middle: <SelectedTotal of={logic.total} />,
        }}
      />
    </Page>
  );
});
