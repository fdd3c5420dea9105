import { type ListingToBuy, loadListingsToBuy } from '#/api/market/buying';
import { Listing } from '#/api/market/listings';
import { isHiddenName, toCompareKey } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { parseAmount, sum } from '#/base/money';
import { listingsBought } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { createFinder } from '#/services/listing_sync';
import { purchaseList } from '#/services/purchase_list';
import { user } from '#/services/user';
import { action, derived, type LoadOptions, PagedList, Resource } from '#/state';
import { storedPurchaseList } from '#/storage';
import {
  Amount,
  Column,
  DomainRow,
  List,
  Page,
  requireSelection,
  ResourceView,
  showConfirm,
  useAutoLoad,
} from '#/ui';
import { SelectedTotal } from '#/views/selected_total';
import { purchaseOf } from './params';
import { buyConfirm } from './routes';

type Purchase = Pick<ListingToBuy, 'id' | 'ym' | 'qian'>;

export class PurchaseListManageLogic extends PageLogic {
  /**
   * The current listings for the domains on the purchase list, by id. If the id of a listing has changed, the map
   * contains the listing under its old id too.
   */
  readonly offers = new Resource({
    load: (options) => this.load(options),
    reloadOn: [listingsBought],
    reloadOnShow: true, // the listings may have been bought although no reply came
  });
  readonly listings = new PagedList({
    rows: () => this.rows,
    key: ({ id }) => id,
    selectionKey: ({ id, ym }) => (isHiddenName(ym) ? id : toCompareKey(ym)),
  });

  /** The listings on the purchase list. They show the stored prices until the current prices are loaded. */
  @derived private get rows(): readonly Purchase[] {
    const { value: offers } = this.offers;
    return (purchaseList.value ?? []).map(
      ({ id, ym, jg }) => offers?.get(String(id)) ?? { id: String(id), ym, qian: jg },
    );
  }
  /** The price of all selected listings, in whole yuan. An unknown price counts as 0. */
  @derived get total(): number {
    return Math.round(sum(this.listings.selection.selected.map(({ qian }) => parseAmount(qian) ?? 0)));
  }

  override onOpen(): void {
    this.onVisible(() => user.refreshSummary());
  }

  /** Removes listings from the purchase list if they are no longer on sale, and updates the ids that have changed. */
  private async load(options: LoadOptions): Promise<ReadonlyMap<string, ListingToBuy>> {
    const stored = await storedPurchaseList.getList(Listing);
    const hidden = stored.filter(({ ym }) => isHiddenName(ym)).map(({ id }) => String(id));
    const names = stored.map(({ ym }) => ym).filter((ym) => !isHiddenName(ym));
    // Without `needsList`, a damaged reply would remove listings that are still on sale.
    const found = [
      ...(await loadListingsToBuy(names, 'ym', options, true)),
      ...(await loadListingsToBuy(hidden, 'id', options, true)),
    ];
    const offers = new Map(found.map((offer) => [offer.id, offer]));
    const find = createFinder(found);
    const gone: string[] = [];
    for (const listing of stored) {
      const id = String(listing.id);
      const offer = find(listing);
      if (offer) offers.set(id, offer);
      if (offer) await storedPurchaseList.syncItemId(id, offer);
      else gone.push(id);
    }
    await purchaseList.remove(...gone);
    return offers;
  }

  @action async buy(selected: readonly Purchase[]): Promise<void> {
    await this.open(buyConfirm, purchaseOf(selected));
  }

  @action async removeSelected(): Promise<void> {
    const selected = requireSelection(this.listings);
    if (await this.whileOpen(showConfirm)(t('是否确定删除选中的域名？')))
      await purchaseList.remove(...selected.map(({ id }) => id));
  }
}

export default page(PurchaseListManageLogic, function PurchaseListManagePage({ logic }) {
  const { listings, offers } = logic;
  useAutoLoad(offers);
  return (
    <Page title={t('一口价购买清单')} action={{ text: t('移除所选'), onTap: () => logic.removeSelected() }}>
      <ResourceView of={purchaseList} noPull>
        {() => (
          <List
            kind="rows"
            of={listings}
            header={<Column padding={[5, 0]}>{null}</Column>}
            row={(listing) => (
              <DomainRow
                of={listings}
                row={listing}
                domain={listing.ym}
                whole
                end={<Amount value={listing.qian} />}
                onTap={() => listings.selection.toggle(listing)}
              />
            )}
            batch={{
              text: t('去付款'),
              emptyText: t('请至少选择一条数据！'),
              onTap: (selected) => logic.buy(selected),
              middle: <SelectedTotal of={logic.total} />,
            }}
          />
        )}
      </ResourceView>
    </Page>
  );
});
