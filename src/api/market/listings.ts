import { parseAmount } from '#/base/money';
import { firstOf, type Infer, int, type JsonObject, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { pageOf } from '../replies';
import { savedSearches, searchSaver } from '../search/saved_searches';
import { isPriceGuaranteed } from './guarantee';

/**
 * A domain on sale at the fixed price `jg`. The purchase list keeps these on the device: rows that are stored there must
 * still be read.
 */
export const Listing = record({
  /** The id of the seller as others see it, and the account. */
  mjid: firstOf(text, 'mjid', 'sid'),
  sid: text,
  /** Opens the seller's shop. */
  dpurl: text,
  pg_clt: text,
  /** The price is guaranteed, see `isPriceGuaranteed`. */
  dx_fs: text,
  /** What is known of the domain, in words; `jj_icon2` names pictures for it. */
  jj: text,
  /** The length of its name. */
  cd: int,
  /** 1 when the user follows it. */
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
  !isPriceGuaranteed(row) && parseAmount(row.jg) >= 20;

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

// --- Following ---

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
