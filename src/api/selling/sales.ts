import { type Infer, type JsonObject, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { pageOf, rowsOf, ServerAnswer } from '../replies';

/** A listing of the user: price `qian`, remark `bz`, state as a code `zt` and as text `zt_txt`. */
export const MyListing = record({
  czlog: text,
  balx: text,
  sfba: text,
  mj_sj: text,
  /** The expiry date of the domain. */
  dqsj: text,
  mj_uid: text,
  uid: text,
  /** The time of the sale. If the domain isn't sold yet, the time when the listing ends. */
  jssj: text,
  qian: text,
  /** The price to display. */
  wtqian: text,
  ym: text,
  /** Whether the registrar recommends the listing. */
  tj: text,
  zt: text,
  id: text,
  bajrs: text,
  zt_txt: text,
  yin: text,
  /** The id of the only account that may buy the domain. "0" if all accounts may. */
  dx_uid: text,
  /** The kind of price guarantee, see `isPriceGuaranteed`. `bjsj` is the date on which it ends. */
  dx_fs: text,
  /** The side that pays the fee, as a code and as text. */
  sxf_cd: text,
  sxfcd_txt: text,
  sj: text,
  /** The ids of the listing's groups. */
  zuid: texts,
  /** The price that the seller once paid for the domain. */
  zu: text,
  gxsj: text,
  bjsj: text,
  pxsj2: text,
  scwtqian: text,
  wtgxsj: text,
  yhpx: text,
  uidx: text,
  /** The number of views. */
  rq: text,
  ymidn: text,
  bz: text,
});
export type MyListing = Infer<typeof MyListing>;

/** The codes of the states "for sale", "taken off sale" and "sold". */
export const ListingState = { ON_SELLING: 0, ON_SOLD_OUT: 2, ON_SOLDED: 1 } as const;
export type ListingState = keyof typeof ListingState;

export interface MyListingsQuery {
  readonly status: ListingState;
  readonly words?: string;
  /** Returns only the listings that were sold on this day. */
  readonly date?: string;
  /** The conditions of the advanced filter. */
  readonly filter?: JsonObject;
  /**
   * Sorts by price: in ascending order if true, in descending order if false. By default, the server chooses the order.
   */
  readonly ascending?: boolean;
}

export const getMyListings = call('user_ym/ykj_list', {
  fields: (paging: Pagination, { status, words, date, filter, ascending }: MyListingsQuery) => ({
    ...paging,
    fs: ListingState[status],
    gjz_cha: words,
    oksj: date,
    ...filter,
    ...(ascending !== undefined && {
      order: ascending ? 'asc' : 'desc',
      field: status === 'ON_SOLDED' ? 'wtqian' : 'qian',
    }),
  }),
  reply: pageOf(MyListing),
});

/** An entry in the history of a listing: description `sm`, time `czsj`, and IP address `czip`. */
export const ListingEvent = record({ sm: text, czsj: text, czip: text });

export const getListingEvents = call('user_ym/ykj_rz', {
  fields: (id: string) => ({ id }),
  reply: rowsOf(ListingEvent),
});

// --- Operations on a single listing ---

/** Puts a listing up for sale again. */
export const putOnSale = call('user_ym/ykj_shang', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (id: string) => ({ id }),
  reply: ServerAnswer.parse,
});

/** Takes a listing off sale. */
export const takeOffSale = call('user_ym/ykj_xia', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (id: string) => ({ id }),
  reply: ServerAnswer.parse,
});

export const deleteListing = call('user_ym/ykj_del', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (id: string) => ({ id }),
  reply: ServerAnswer.parse,
});

/**
 * Asks the server to look up the properties of the domain again, such as its search-engine entries. `jf` of the reply
 * is the number of points that this has cost.
 */
export const refreshListingFacts = call('user_ym/ykj_hjfgx', {
  idempotencyKey: ['id'],
  returnRefusal: true,
  fields: (domain: string) => ({ id: domain }),
  reply: ServerAnswer.parse,
});

/**
 * Sets the publication date of the listing to today. If the last publication is less than 7 days ago, this costs a
 * point and requires `usePoints`.
 */
export const refreshListingDate = call('user_ym/ykj_hjfgxsj', {
  idempotencyKey: ['id'],
  returnRefusal: true,
  fields: (domain: string, { usePoints }: { readonly usePoints: boolean }) => ({
    id: domain,
    is_qz: usePoints ? '1' : '0',
  }),
  reply: ServerAnswer.parse,
});

// --- Sales statistics ---

/** The sales of the day `mj_sj`: number `sl`, turnover `wtqian`, cost `zu`, fees `mj_sxf`, and profit `sy`. */
export const SalesOfDay = record({
  sl: text,
  zu: text,
  qian: text,
  wtqian: text,
  mj_sxf: text,
  sy: text,
  mj_sj: text,
  doc_count: text,
});

/** The period from `sj1` to `sj2`. */
export interface SalesQuery {
  readonly sj1: string;
  readonly sj2: string;
  readonly onlySoldDays: boolean;
}

export const soldDaysFields = (paging: Pagination, { sj1, sj2, onlySoldDays }: SalesQuery): JsonObject => ({
  ...paging,
  sj1,
  sj2,
  ismai: onlySoldDays ? '1' : '0',
});

/** The totals of the whole period. */
const SalesExtra = record({ all: SalesOfDay });

export const getSales = call('user_ym/ykj_tj_user', {
  fields: soldDaysFields,
  reply: pageOf(SalesOfDay, SalesExtra),
});

// --- Purchases ---

/** A domain that the user has bought from the account `mj_uid` for `qian`. */
export const BoughtDomain = record({
  uid: text,
  qian: text,
  ym: text,
  mj_sj: text,
  id: text,
  mj_uid: text,
});

/**
 * Returns the user's purchases. `ascending` sorts them by the time of the sale: in ascending order if true, in
 * descending order if false. By default, the server chooses the order.
 */
export const getBoughtDomains = call('user_ym/ykj_oklist', {
  fields: (
    paging: Pagination,
    { sou, ascending }: { readonly sou: string; readonly ascending?: boolean },
  ) => ({
    ...paging,
    sou,
    field: 'mj_sj',
    order: ascending === undefined ? '' : ascending ? 'asc' : 'desc',
  }),
  reply: pageOf(BoughtDomain),
});
