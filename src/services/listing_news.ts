import type { Listing } from '#/api/market/listings';
import { isSameDomain } from '#/base/domain_names';
import { listingFollowed, listingsBought } from '#/base/topics';
import type { PagedList } from '#/state';

/** Shows in a list of the market what was done on other pages: which listings the user follows by now, or has bought. */
export function hearOfListings<Query>(list: PagedList<Listing, Query>, until: AbortSignal): void {
  listingFollowed.follow(({ domain, followed }) => {
    const gz = followed ? 1 : 0;
    list.change((rows) => rows.map((row) => (isSameDomain(row.ym, domain) ? { ...row, gz } : row)));
  }, until);
  listingsBought.follow((bought) => {
    list.change((rows) => rows.filter(({ id }) => !bought.includes(String(id))));
  }, until);
}

/** Tells all pages of what a row of a list has changed. */
export const tellFollowed = ({ ym: domain, gz }: Listing): void =>
  listingFollowed.send({ domain, followed: gz === 1 });
