import type { MyAuction } from '#/api/bids/bids';
import type { PagedList } from '#/state';

/** Loads one auction anew, and answers it. What was typed for it stays, also when it has come under another id. */
export async function renewRow<Query>(
  auctions: PagedList<MyAuction, Query, Readonly<Record<string, string>>>,
  id: string,
): Promise<MyAuction | undefined> {
  const fresh = await auctions.reloadRow(id);
  const typed = auctions.extra?.[id];
  if (fresh && typed !== undefined) auctions.extra = { ...auctions.extra, [fresh.id]: typed };
  return fresh;
}
