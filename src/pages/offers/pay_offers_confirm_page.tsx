import { checkNotProtected } from '#/api/security/protection';
import { amountOf, sum } from '#/base/money';
import { t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action, PagedList } from '#/state';
import { Amount, DomainRow, List, ListHead, Page, needPrice } from '#/ui';
import { SelectedTotal } from '#/views/selected_total';
import type { PayOffersParams } from './params';
import { payOffersResult } from './routes';

export class PayOffersConfirmLogic extends PageLogic<PayOffersParams> {
  /** None is ticked: what is paid is chosen here. */
  readonly offers = new PagedList({ rows: this.args.list, key: ({ id }) => id });

  override opened(): void {
    this.whenSeen(() => user.refreshSummary());
  }

  get total(): number {
    return sum(this.offers.ticks.chosen.map(({ qian }) => amountOf(qian)));
  }

  @action async submit(): Promise<void> {
    await this.own(checkNotProtected.with({ loading: '' }))();
    const { chosen: list } = this.offers.ticks;
    for (const { ym, qian } of list) needPrice(qian, ym);
    this.replace(payOffersResult, { list });
  }
}

/** The last look at what is about to be paid. */
export default page(PayOffersConfirmLogic, function PayOffersConfirmPage({ logic }) {
  const { offers } = logic;
  return (
    <Page title={t('确认支付')}>
      <ListHead of={offers} />
      <List
        of={offers}
        row={(offer) => (
          <DomainRow of={offers} row={offer} domain={offer.ym} whole end={<Amount value={offer.qian} />} />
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
