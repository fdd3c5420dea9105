import { removeGrouping } from '#/base/money';
import { type FieldReader, flag, type Infer, type JsonObject, record, text } from '#/base/record';
import { call, columnFields, indexedFields } from '../call';
import { isPriceGuaranteed } from '../market/guarantee';
import { optionsOf } from '../options';
import { parseBatchAnswer, rowsOf } from '../replies';

/** For how many days a domain is on sale. */
export const SellPeriod = record({ id: text, text });
export type SellPeriod = Infer<typeof SellPeriod>;

export const LONG_SELL: SellPeriod = { id: '9999', text: '长期出售' };
/** For changes that leave the period as it is. */
export const NO_EDIT: SellPeriod = { id: '0', text: '不修改' };
export const SELL_PERIODS: readonly SellPeriod[] = [
  { id: '3', text: '3天' },
  { id: '7', text: '7天' },
  { id: '10', text: '10天' },
  { id: '15', text: '15天' },
  { id: '30', text: '1个月' },
  { id: '60', text: '2个月' },
  { id: '90', text: '3个月' },
  LONG_SELL,
];

/** Pages hand rows on while their user changes them: the first value then stands under a key of its own. */
const atFirst =
  (key: string): FieldReader<string> =>
  (value, source) =>
    text(value ?? source[key]);

/** A domain that is to be put on sale, or a listing to be changed: its price `qian` and its description `jj`. */
export const ListingDraft = record({
  /** What the seller has paid for it; "0" when nobody knows. */
  zu: text,
  jj: text,
  qian: text,
  id: text,
  ym: text,
  ymidn: text,
  /** The price is guaranteed, see `isPriceGuaranteed`, until `bjsj`. */
  dx_fs: text,
  bjsj: text,
  /** The ids of its groups, with "|" between them. */
  zuid: (value) => text(value).replaceAll(',', '|'),
  /** Only this account may buy it; "0" for everybody. */
  dx_uid: text,
  faptuid: text,
  period: SellPeriod,
  /** Who pays the fee: "1" the seller, "0" the buyer. */
  sxf_cd: text,
  jssj: text,
  /** The guarantee was given here and not sent yet: it can still be taken back. */
  is_local_baojia_editable: flag,
  original_qian: atFirst('qian'),
  original_jj: atFirst('jj'),
});
export type ListingDraft = Infer<typeof ListingDraft>;

export const mustKeepGuarantee = (row: Pick<ListingDraft, 'dx_fs' | 'is_local_baojia_editable'>): boolean =>
  isPriceGuaranteed(row) && !row.is_local_baojia_editable;

const FEES: Readonly<Record<string, string>> = { 1: '卖家承担', 0: '买家承担' };
export const feeText = ({ sxf_cd }: Pick<ListingDraft, 'sxf_cd'>): string => FEES[sxf_cd] ?? '--';
/** What is to be put on sale or changed: domains `ymlb`, or listings by their `ids`. */
export interface ListingDraftsRequest {
  /** "2" for changes of listings, else "1". */
  readonly xgfs: string;
  /** The operation: "1" a new listing, "2" a change. */
  readonly czfs: string;
  readonly fzid?: string;
  /** The kind of sale: "1" at a fixed price, "2" to one buyer alone, "3" by auction. */
  readonly csfs?: string;
  readonly ids?: readonly string[];
  readonly ymlb?: readonly string[];
  readonly dx_uid?: string;
  /** "tessly" for auctions, which take their domains line by line. */
  readonly pmlx?: string;
}

export const draftsFields = (request: ListingDraftsRequest): JsonObject => {
  const { xgfs, czfs, fzid, csfs, ids = [], ymlb = [], dx_uid, pmlx } = request;
  const inLines = csfs === '3' && pmlx === 'tessly';
  return {
    xgfs,
    czfs,
    fzid,
    csfs,
    ...indexedFields('ids', ids),
    ...(inLines ? { ymlb: ymlb.join('\n') } : indexedFields('ymlb', ymlb)),
    dx_uid,
    pmlx,
  };
};

/** The rows for the seller to fill in. */
export const getListingDrafts = call('user_ym/ykj_fabu_yz', {
  fields: draftsFields,
  reply: rowsOf(ListingDraft),
});

const publishFields = (rows: readonly ListingDraft[]): JsonObject => ({
  chkagreement: '1',
  ...columnFields({
    ym: rows.map(({ ym }) => ym),
    qian: rows.map(({ qian }) => removeGrouping(qian)),
    jssj: rows.map(({ period }) => period?.id ?? ''),
    jj: rows.map(({ jj }) => jj),
    cbqian: rows.map(({ zu }) => removeGrouping(zu)),
    dx_uid: rows.map(({ dx_uid }) => dx_uid),
    sxf_cd: rows.map(({ sxf_cd }) => sxf_cd.trim()),
    dx_fs: rows.map(({ dx_fs }) => dx_fs || '0'),
    bjsj: rows.map(({ bjsj }) => bjsj),
    zuid: rows.map(({ zuid }) => zuid),
  }),
});

export const publishListings = call('user_ym/ykj_add', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: publishFields,
  reply: parseBatchAnswer,
});

/** Changes listings, and with `isSynPut` puts them on sale as well. */
export const updateListings = call('user_ym/ykj_edit', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (rows: readonly ListingDraft[], { isSynPut }: { readonly isSynPut: boolean }) => ({
    ...publishFields(rows),
    ...columnFields({ id: rows.map(({ id }) => id) }),
    fabu: isSynPut ? '1' : undefined,
  }),
  reply: parseBatchAnswer,
});

// --- What helps to find a price ---

/** By what part of the price a buyer pays more. */
export const getBuyerSurcharges = optionsOf('fudu', { fz: 1, qydp: '1' });

/** What the domain `ym` has cost, or was offered for, at some time: `cb`, with a remark. */
export const FormerPrice = record({ cb: text, ym: text, bz: text });

export const getFormerCosts = call('user_ym/cha_ymcb', {
  fields: (ym: string) => ({ ym }),
  reply: rowsOf(FormerPrice),
});

export const getFormerReservePrices = call('user_ym/cha_pmcb', {
  fields: (ym: string) => ({ ym }),
  reply: rowsOf(FormerPrice),
});
