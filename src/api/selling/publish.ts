import { removeGrouping } from '#/base/money';
import {
  editableAmount,
  type FieldReader,
  flag,
  type Infer,
  type JsonObject,
  record,
  text,
} from '#/base/record';
import { call, columnFields, indexedFields } from '../call';
import { isPriceGuaranteed } from '../market/guarantee';
import { optionsOf } from '../options';
import { parseBatchAnswer, rowsOf } from '../replies';

/** How long a listing stays for sale. `id` is the number of days. */
export const SellPeriod = record({ id: text, text });
export type SellPeriod = Infer<typeof SellPeriod>;

export const LONG_SELL: SellPeriod = { id: '9999', text: '长期出售' };
/** The option "don't change": each edited listing keeps its current period. */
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

/**
 * Reads a field that stores the original value of the field `key`, from before the user has edited the draft. If the
 * draft is parsed again after an edit, the original value stays the same.
 */
const atFirst =
  (key: string): FieldReader<string> =>
  (value, source) =>
    text(value ?? source[key]);

/** The draft of a new listing, or of a change to a listing: price `qian` and description `jj`. */
export const ListingDraft = record({
  /** The price that the seller once paid for the domain. "0" if it is unknown. */
  zu: editableAmount,
  jj: text,
  qian: editableAmount,
  id: text,
  ym: text,
  ymidn: text,
  /** The kind of price guarantee (`dx_fs`, see `isPriceGuaranteed`), and the date on which it ends (`bjsj`). */
  dx_fs: text,
  bjsj: text,
  /** The ids of the listing's groups, separated by "|". */
  zuid: (value) => text(value).replaceAll(',', '|'),
  /** The id of the only account that may buy the domain. "0" if all accounts may. */
  dx_uid: text,
  faptuid: text,
  period: SellPeriod,
  /** The side that pays the fee: "1" the seller, "0" the buyer. */
  sxf_cd: text,
  jssj: text,
  /** Whether the price guarantee was added in this draft. Until the draft is sent, the user can remove it. */
  isNewGuarantee: flag,
  originalPrice: atFirst('qian'),
  originalDescription: atFirst('jj'),
});
export type ListingDraft = Infer<typeof ListingDraft>;

export const mustKeepGuarantee = (row: Pick<ListingDraft, 'dx_fs' | 'isNewGuarantee'>): boolean =>
  isPriceGuaranteed(row) && !row.isNewGuarantee;

const FEES: Readonly<Record<string, string>> = { 1: '卖家承担', 0: '买家承担' };
export const feeText = ({ sxf_cd }: Pick<ListingDraft, 'sxf_cd'>): string => FEES[sxf_cd] ?? '--';
/** Selects the rows to edit: new listings by their domains `ymlb`, existing listings by their `ids`. */
export interface ListingDraftsRequest {
  /** "2" for changes of fixed-price listings. "1" for new listings, and for all requests about auctions. */
  readonly xgfs: string;
  /** The operation: "1" creates a listing, "2" changes a listing. */
  readonly czfs: string;
  readonly fzid?: string;
  /** The kind of sale: "1" at a fixed price, "2" to a single buyer, "3" by auction. */
  readonly csfs?: string;
  readonly ids?: readonly string[];
  readonly ymlb?: readonly string[];
  readonly dx_uid?: string;
  /**
   * "tessly" for auctions. `ymlb` is then sent as one text with a domain per line. Otherwise it is sent as indexed
   * fields.
   */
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

/** Returns the drafts that the seller can edit. */
export const getListingDrafts = call('user_ym/ykj_fabu_yz', {
  canRetry: true,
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

/** Changes listings. With `isSynPut`, also puts them up for sale. */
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

// --- Suggestions for prices ---

/** Returns the fee that buyers pay in addition to the price, as a fraction of the price. */
export const getBuyerSurcharges = optionsOf('fudu', { fz: 1, qydp: '1' });

/**
 * A price `cb` that the server suggests for the domain `ym`: what the user once paid for the domain, or its former
 * reserve price. `bz` is a remark.
 */
export const FormerPrice = record({ cb: text, ym: text, bz: text });

export const getFormerCosts = call('user_ym/cha_ymcb', {
  canRetry: true,
  fields: (ym: string) => ({ ym }),
  reply: rowsOf(FormerPrice),
});

export const getFormerReservePrices = call('user_ym/cha_pmcb', {
  canRetry: true,
  fields: (ym: string) => ({ ym }),
  reply: rowsOf(FormerPrice),
});
