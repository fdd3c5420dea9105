import { type ListingToBuy, loadListingsToBuy } from '#/api/market/buying';
import { Listing } from '#/api/market/listings';
import { isHiddenName, toCompareKey } from '#/base/domain_names';
import { amountOf, sum } from '#/base/money';
import { t } from '#/base/texts';
import { listingsBought } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { finderIn } from '#/services/listing_news';
import { purchaseList } from '#/services/purchase_list';
import { user } from '#/services/user';
import { action, derived, Loaded, type LoadManner, PagedList } from '#/state';
import { storedPurchaseList } from '#/storage';
import { Amount, ask, Column, DomainRow, List, LoadedView, needChosen, Page, useLoading } from '#/ui';
import { SelectedTotal } from '#/views/selected_total';
import { buyConfirm } from './routes';

type Purchase = Pick<ListingToBuy, 'id' | 'ym' | 'qian'>;

export class PurchaseListManageLogic extends PageLogic {
  /** What is on sale of them now, by the ids that they had and have. */
  readonly offers = new Loaded({
    load: (manner) => this.load(manner),
    reloadOn: [listingsBought],
    freshFor: 0, // it may have been bought without an answer
  });
  readonly listings = new PagedList({
    rows: () => this.rows,
    key: ({ id }) => id,
    alike: ({ id, ym }) => (isHiddenName(ym) ? id : toCompareKey(ym)),
  });

  /** As they are offered now; until that is known, as they were put aside. */
  @derived private get rows(): readonly Purchase[] {
    const { value: offers } = this.offers;
    return (purchaseList.value ?? []).map(
      ({ id, ym, jg }) => offers?.get(String(id)) ?? { id: String(id), ym, qian: jg },
    );
  }
  @derived get total(): number {
    return Math.round(sum(this.listings.ticks.chosen.map(({ qian }) => amountOf(qian))));
  }

  override opened(): void {
    this.whenSeen(() => user.refreshSummary());
  }

  /** Takes off what is no longer on sale, and follows what is on sale again under another id. */
  private async load(manner: LoadManner): Promise<ReadonlyMap<string, ListingToBuy>> {
    const stored = await storedPurchaseList.getList(Listing);
    const hidden = stored.filter(({ ym }) => isHiddenName(ym)).map(({ id }) => String(id));
    const names = stored.map(({ ym }) => ym).filter((ym) => !isHiddenName(ym));
    const found = [
      ...(await loadListingsToBuy(names, 'ym', manner)),
      ...(await loadListingsToBuy(hidden, 'id', manner)),
    ];
    const offers = new Map(found.map((offer) => [offer.id, offer]));
    const find = finderIn(found);
    const gone: string[] = [];
    for (const listing of stored) {
      const id = String(listing.id);
      const offer = find(listing);
      if (offer) offers.set(id, offer);
      if (offer) await storedPurchaseList.syncItemId(id, { ...offer, jg: offer.qian });
      else gone.push(id);
    }
    await purchaseList.remove(...gone);
    return offers;
  }

  @action async buy(chosen: readonly Purchase[]): Promise<void> {
    await this.own(open)(buyConfirm, { list: chosen.map(({ id }) => id), key: 'id', mode: '' });
  }

  @action async removeChosen(): Promise<void> {
    const chosen = needChosen(this.listings);
    if (await this.own(ask)(t('是否确定删除选中的域名？')))
      await purchaseList.remove(...chosen.map(({ id }) => id));
  }
}

/** The listings that the user has put aside. */
export default page(PurchaseListManageLogic, function PurchaseListManagePage({ logic }) {
  const { listings, offers } = logic;
  useLoading(offers);
  return (
    <Page title={t('一口价购买清单')} action={{ text: t('移除所选'), onTap: () => logic.removeChosen() }}>
      <LoadedView of={purchaseList} still>
        {() => (
          <List
            of={listings}
            head={<Column pad={[5, 0]}>{null}</Column>}
            row={(listing) => (
              <DomainRow
                of={listings}
                row={listing}
                domain={listing.ym}
                whole
                end={<Amount value={listing.qian} />}
                onTap={() => listings.ticks.toggle(listing)}
              />
            )}
            batch={{
              text: t('去付款'),
              none: t('请至少选择一条数据！'),
              onTap: (chosen) => logic.buy(chosen),
              middle: <SelectedTotal of={logic.total} />,
            }}
          />
        )}
      </LoadedView>
    </Page>
  );
});
