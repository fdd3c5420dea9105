import { type Infer, type JsonObject, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { pageOf, rowsOf, ServerAnswer } from '../replies';

/** A listing of the user: its price `qian`, its remark `bz`, and its state as code `zt` and in words. */
export const MyListing = record({
  czlog: text,
  balx: text,
  sfba: text,
  mj_sj: text,
  /** When the domain expires. */
  dqsj: text,
  mj_uid: text,
  uid: text,
  /** When it was sold or, as long as it isn't, until when it is on sale. */
  jssj: text,
  qian: text,
  /** The price as it is shown. */
  wtqian: text,
  ym: text,
  /** Whether the registrar recommends it. */
  tj: text,
  zt: text,
  id: text,
  bajrs: text,
  zt_txt: text,
  yin: text,
  /** Only this account may buy it; "0" for everybody. */
  dx_uid: text,
  /** The price is guaranteed, see `isPriceGuaranteed`, until `bjsj`. */
  dx_fs: text,
  /** Who pays the fee, as code and in words. */
  sxf_cd: text,
  sxfcd_txt: text,
  sj: text,
  /** The ids of its groups. */
  zuid: texts,
  /** What the seller has paid for it. */
  zu: text,
  gxsj: text,
  bjsj: text,
  pxsj2: text,
  scwtqian: text,
  wtgxsj: text,
  yhpx: text,
  uidx: text,
  /** How often it was looked at. */
  rq: text,
  ymidn: text,
  bz: text,
});
export type MyListing = Infer<typeof MyListing>;

/** On sale, taken off, and sold. */
export const ListingState = { ON_SELLING: 0, ON_SOLD_OUT: 2, ON_SOLDED: 1 } as const;
export type ListingState = keyof typeof ListingState;

export interface MyListingsQuery {
  readonly status: ListingState;
  readonly words?: string;
  /** Only those of this day. */
  readonly date?: string;
  /** Conditions of the advanced filter. */
  readonly filter?: JsonObject;
  /** By price; in the server's own order when unset. */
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

/** What was done to a listing, when, and from which address. */
export const ListingEvent = record({ sm: text, czsj: text, czip: text });

export const getListingEvents = call('user_ym/ykj_rz', {
  fields: (id: string) => ({ id }),
  reply: rowsOf(ListingEvent),
});

// --- One listing at a time ---

/** Puts it on sale again. */
export const putOnSale = call('user_ym/ykj_shang', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (id: string) => ({ id }),
  reply: ServerAnswer.parse,
});

/** Takes it off. */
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

/** Has what is known of the domain looked up again. Its answer says how many points `jf` that took. */
export const refreshListingFacts = call('user_ym/ykj_hjfgx', {
  idempotencyKey: ['id'],
  returnRefusal: true,
  fields: (domain: string) => ({ id: domain }),
  reply: ServerAnswer.parse,
});

/** Makes it count as published today. Within 7 days of the last time that takes a point, and `usePoints`. */
export const refreshListingDate = call('user_ym/ykj_hjfgxsj', {
  idempotencyKey: ['id'],
  returnRefusal: true,
  fields: (domain: string, { usePoints }: { readonly usePoints: boolean }) => ({
    id: domain,
    is_qz: usePoints ? '1' : '0',
  }),
  reply: ServerAnswer.parse,
});

// --- What was sold ---

/** The sales of a day `mj_sj`: how many `sl`, for how much `wtqian`, their cost `zu`, the fees, and the profit `sy`. */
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

/** From the day `sj1` to the day `sj2`. */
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

/** The same for all the days together. */
const SalesExtra = record({ all: SalesOfDay });

export const getSales = call('user_ym/ykj_tj_user', {
  fields: soldDaysFields,
  reply: pageOf(SalesOfDay, SalesExtra),
});

// --- What the user bought ---

/** A domain that was bought from the account `mj_uid` for `qian`. */
export const BoughtDomain = record({
  uid: text,
  qian: text,
  ym: text,
  mj_sj: text,
  id: text,
  mj_uid: text,
});

/** By the time of the sale, if `ascending` is set. */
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
