import { followListing, type Listing, unfollowListing } from '#/api/market/listings';
import { isHiddenName, toCompareKey } from '#/base/domain_names';
import { t } from '#/base/texts';
import { listingFollowed, listingsBought } from '#/base/topics';
import { own, type Place } from '#/navigation';
import type { PagedList } from '#/state';
import { toast } from '#/ui';

interface Named {
  readonly id: string | number;
  readonly ym: string;
}

/**
 * Finds a listing among others: by its id or, as it may have a new one by now, by its name. That must be whole and stand
 * there once, since another listing has another price.
 */
export function finderIn<Row extends Named>(rows: readonly Row[]): (listing: Named) => Row | undefined {
  const byId = new Map(rows.map((row) => [String(row.id), row]));
  const byName = new Map<string, Row | undefined>();
  for (const row of rows) {
    const name = toCompareKey(row.ym);
    byName.set(name, byName.has(name) ? undefined : row);
  }
  return ({ id, ym }) =>
    byId.get(String(id)) ?? (isHiddenName(ym) ? undefined : byName.get(toCompareKey(ym)));
}

/** Shows in a list of the market what was done on other pages: which listings the user follows by now, or has bought. */
export function hearOfListings<Query>(list: PagedList<Listing, Query>, until: AbortSignal): void {
  listingFollowed.follow(({ followed, ...listing }) => {
    list.change((rows) => {
      const meant = finderIn(rows)(listing);
      return rows.map((row) => (row === meant ? { ...row, gz: followed ? 1 : 0 } : row));
    });
  }, until);
  listingsBought.follow((bought) => {
    list.change((rows) => rows.filter(({ id }) => !bought.includes(String(id))));
  }, until);
}

/** Follows a listing, or no longer does, and tells all pages that show it. */
export async function turnFollowed(page: Place, { id, ym, gz }: Named & Pick<Listing, 'gz'>): Promise<void> {
  const followed = gz !== 1;
  await own(page, followed ? followListing : unfollowListing)(String(id));
  toast(followed ? t('关注成功') : t('取消关注成功'));
  listingFollowed.send({ id: String(id), ym, followed });
}
