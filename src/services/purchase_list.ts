import { Listing } from '#/api/market/listings';
import { accountChanged, listingsBought } from '#/base/topics';
import { derived, Resource } from '#/state';
import { storedPurchaseList } from '#/storage';

/** The fixed-price listings that the user has put aside, the newest first: one list, on every page that shows it. */
class PurchaseList extends Resource<readonly Listing[]> {
  constructor() {
    super({
      load: () => storedPurchaseList.getList(Listing),
      reloadOn: [accountChanged],
      reloadOnShow: true,
    });
  }

  @derived get count(): number {
    return this.value?.length ?? 0;
  }
  has(id: number | string): boolean {
    return this.value?.some((listing) => String(listing.id) === String(id)) ?? false;
  }

  /** False when the device can keep none of them. */
  async add(...listings: readonly Listing[]): Promise<boolean> {
    let isKept = false;
    for (const listing of listings)
      isKept =
        (await storedPurchaseList.add(listing)) > 0 ||
        (await storedPurchaseList.contains(listing.id)) ||
        isKept;
    await this.refresh();
    return isKept;
  }

  async remove(...ids: readonly string[]): Promise<void> {
    await Promise.all(ids.map((id) => storedPurchaseList.delete(id)));
    await this.refresh();
  }

  /** Takes off what the user `uid` has bought, whoever is signed in by now, and tells the pages that offer it. */
  async bought(uid: string, ...ids: readonly string[]): Promise<void> {
    if (ids.length === 0) return;
    await Promise.all(ids.map((id) => storedPurchaseList.delete(id, uid)));
    await this.refresh();
    listingsBought.publish(ids);
  }
}

export const purchaseList = new PurchaseList();
// What one user has put aside is no other's affair, not even for a moment.
accountChanged.subscribe(() => {
  purchaseList.value = undefined;
});
