import { isAtLeast, parseAmount } from '#/base/money';
import { firstOf, type Infer, int, type JsonObject, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { pageOf } from '../replies';
import { savedSearches, searchSaver } from '../search/saved_searches';
import { isPriceGuaranteed } from './guarantee';

/**
 * A domain on sale at the fixed price `jg`. The purchase list stores these rows on the device, so rows from older app
 * versions must stay readable.
 */
export const Listing = record({
  /** The id under which other users see the seller. `sid` is the id of the seller's account. */
  mjid: firstOf(text, 'mjid', 'sid'),
  sid: text,
  /** The address of the seller's shop. */
  dpurl: text,
  pg_clt: text,
  /** Whether the price is guaranteed: see `isPriceGuaranteed`. */
  dx_fs: text,
  /** A description of the domain. `jj_icon2` contains the names of the domain's badges. */
  jj: text,
  /** The length of the domain name. */
  cd: int,
  /** 1 if the user follows the listing. */
  gz: int,
  ym: text,
  mj_sj: text,
  /** When the domain expires. */
  dqsj: text,
  id: int,
  lx: int,
  jg: text,
  lxtxt: text,
  jj_icon2: texts,
});
export type Listing = Infer<typeof Listing>;

export const takesOffers = (row: Pick<Listing, 'jg' | 'dx_fs'>): boolean =>
  !isPriceGuaranteed(row) && isAtLeast(parseAmount(row.jg), 20);

export const getListings = call('ykj/get_list_app', {
  fields: ({ page, limit }: Pagination, filter: JsonObject = {}) => ({
    page,
    psize: limit,
    fs: 'app',
    ...filter,
  }),
  reply: pageOf(Listing),
});

export const getSavedListingSearches = savedSearches('ykj/diy_get');
export const saveListingSearch = searchSaver('ykj/diy_add');

// --- Followed listings ---

export const followListing = call('ykj/add_gz', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id, _: Date.now() }),
});

export const unfollowListing = call('ykj/qx_gz', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
});

export const unfollowListings = call('ykj/pl_qxgz', {
  idempotencyKey: 'repeatable',
  fields: (ids: readonly string[]) => ({ id: ids.join(',') }),
});
