import { Listing } from '#/api/market/listings';
import { accountChanged, listingsBought } from '#/base/topics';
import { derived, Resource } from '#/state';
import { storedPurchaseList } from '#/storage';

/**
 * The fixed-price listings that the user has put on the purchase list, the newest first. All pages share this object.
 */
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

  /** Returns false if the device could store none of the listings. */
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

  /**
   * Removes the listings that the user `uid` has bought, even if another account is signed in now. Also tells the pages
   * that offer these listings.
   */
  async bought(uid: string, ...ids: readonly string[]): Promise<void> {
    if (ids.length === 0) return;
    await Promise.all(ids.map((id) => storedPurchaseList.delete(id, uid)));
    await this.refresh();
    listingsBought.publish(ids);
  }
}

export const purchaseList = new PurchaseList();
// The list is emptied at once. Otherwise, the new account would see the purchase list of the previous account while its
// own list is loading.
accountChanged.subscribe(() => {
  purchaseList.value = undefined;
});
