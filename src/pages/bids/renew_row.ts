import type { MyAuction } from '#/api/bids/bids';
import type { PagedList } from '#/state';

/**
 * Reloads one auction and returns it. Returns undefined if the auction isn't found. The typed amount stays, even if the
 * server has given the auction a new id.
 */
export async function renewRow<Query>(
  auctions: PagedList<MyAuction, Query, Readonly<Record<string, string>>>,
  id: string,
): Promise<MyAuction | undefined> {
  const fresh = await auctions.reloadRow(id);
  const typed = auctions.extra?.[id];
  if (fresh && typed !== undefined) auctions.extra = { ...auctions.extra, [fresh.id]: typed };
  return fresh;
}
