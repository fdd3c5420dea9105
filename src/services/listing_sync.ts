import { followListing, type Listing, unfollowListing } from '#/api/market/listings';
import { isHiddenName, toCompareKey } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { listingFollowed, listingsBought } from '#/base/topics';
import { type PageScope, whileOpen } from '#/navigation';
import type { PagedList } from '#/state';
import { toast } from '#/ui';

interface Named {
  readonly id: string | number;
  readonly ym: string;
}

/**
 * Returns a function that finds a listing in `rows` by its id. The server may have given the listing a new id. So if no
 * row has the id, the function searches for the domain.
 *
 * The search finds nothing if the server hides a part of the domain. It also finds nothing if several rows have this
 * domain, because their prices can differ.
 */
export function createFinder<Row extends Named>(rows: readonly Row[]): (listing: Named) => Row | undefined {
  const byId = new Map(rows.map((row) => [String(row.id), row]));
  const byName = new Map<string, Row | undefined>();
  for (const row of rows) {
    const name = toCompareKey(row.ym);
    byName.set(name, byName.has(name) ? undefined : row);
  }
  return ({ id, ym }) =>
    byId.get(String(id)) ?? (isHiddenName(ym) ? undefined : byName.get(toCompareKey(ym)));
}

/** Updates a list of the market after changes on other pages: when the user follows, unfollows or buys a listing. */
export function syncListings<Query>(list: PagedList<Listing, Query>, signal: AbortSignal): void {
  listingFollowed.subscribe(({ followed, ...listing }) => {
    list.change((rows) => {
      const meant = createFinder(rows)(listing);
      return rows.map((row) => (row === meant ? { ...row, gz: followed ? 1 : 0 } : row));
    });
  }, signal);
  listingsBought.subscribe((bought) => {
    list.change((rows) => rows.filter(({ id }) => !bought.includes(String(id))));
  }, signal);
}

/** Follows the listing, or unfollows it if the user already follows it. Updates all pages that show it. */
export async function toggleFollowed(
  page: PageScope,
  { id, ym, gz }: Named & Pick<Listing, 'gz'>,
): Promise<void> {
  const followed = gz !== 1;
  await whileOpen(page, followed ? followListing : unfollowListing)(String(id));
  toast(followed ? t('关注成功') : t('取消关注成功'));
  listingFollowed.publish({ id: String(id), ym, followed });
}
