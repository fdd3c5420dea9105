import { t } from '#/base/i18n';
import { orderedEntries } from '#/base/json';
import {
  amount,
  type Choice,
  choicesByLabel,
  type Infer,
  int,
  isJsonObject,
  list,
  mergedChoices,
  orEmpty,
  record,
  text,
  texts,
  withDefault,
} from '#/base/record';
import type { Reply } from '#/network/request';
import type { Pagination } from '#/state/paged_list';
import { call, indexedFields } from '../call';
import { answerWith, dataOf, pageOf } from '../replies';
import { BankAccount } from './bank_accounts';
import { SETTLEMENT_TYPES, type SettlementType } from './ways';

// What the user's sales have brought leaves the registrar in settlements: to the balance "99", the Hanlo account "1", a
// crypto wallet "98" or a bank account "97".

const sumText = withDefault(text, '0');

/** All of it `zqian`, what waits `qianx`, what waits here `qian`, and what is settled `jsqian`. */
export const SettlementSums = record({
  zqian: sumText,
  qian: sumText,
  kqian: sumText,
  jsqian: sumText,
  /** The bound Hanlo account, and what waits there, is settled there in all, and is settled there. */
  hlid: text,
  hlqian: sumText,
  hljszqian: sumText,
  hljsqian: sumText,
  qianx: sumText,
  kqianx: sumText,
  bkqian: sumText,
});

export const PayeeContact = record({ skhm: text, kfyqm: text });

/** A wallet `qbdz` for the currency `bz` on the network `wl`. */
export const CryptoWallet = record({ id: text, bz: text, wl: text, qbdz: text, bz2: text });
export type CryptoWallet = Infer<typeof CryptoWallet>;

/** A currency that a wallet can have, and its networks. */
export const CryptoCurrency = record({ bz: text, wl: texts });
export type CryptoCurrency = Infer<typeof CryptoCurrency>;

/** They come as a map from currency to networks; one without a network is of no use. */
const currencies = (value: unknown): readonly CryptoCurrency[] => {
  if (!isJsonObject(value)) return list(CryptoCurrency)(value);
  const trimmed = (networks: unknown) => texts(networks).map((each) => each.trim());
  return orderedEntries(value)
    .map(([bz, networks]) => ({ bz: bz.trim(), wl: trimmed(networks).filter(Boolean) }))
    .filter(({ bz, wl }) => bz !== '' && wl.length > 0);
};

export const SettlementOverview = record({
  /** States and types of orders, and states of settlements. */
  jsddzt: choicesByLabel,
  jsddlx: choicesByLabel,
  jsddtj: orEmpty(SettlementSums),
  skzhxx: orEmpty(PayeeContact),
  minjsqian: amount,
  maxjsqian: amount,
  maxjsqian2: amount,
  jsjlzt: choicesByLabel,
  szhb_jssl: int,
  /** 1 when the wallet `szhbsz` is bound. */
  isbdszhb: int,
  szhbsz: CryptoWallet,
  szqbpz: currencies,
  szqb_iskf: int,
  jsyhkxx: list(BankAccount),
  /** Where the money goes by itself: see `SETTLEMENT_TYPES`. */
  jsfs: text,
  jsfstxt: text,
  /** What the registrar adds to settlements to the balance, in percent. */
  jsyebt: text,
  /** What a US dollar costs. */
  huilv: text,
});
export type SettlementOverview = Infer<typeof SettlementOverview>;

export const getSettlementOverview = call('user_main/v_jsdd', {
  method: 'GET',
  reply: dataOf(SettlementOverview),
});

export const setSettlementType = call('user_main/set_jsfs', {
  idempotencyKey: 'repeatable',
  fields: (type: SettlementType) => ({ jsfs: SETTLEMENT_TYPES[type].jsfs }),
});

export const setCryptoWallet = call('user_main/set_jsqb', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  loading: '',
  returnRefusal: true,
  fields: ({ bz, wl, qbdz }: Pick<CryptoWallet, 'bz' | 'wl' | 'qbdz'>) => ({ bz, wl, qbdz }),
});

// --- Orders: what was sold and can be settled ---

/** The sale of `ymsl` domains `ymlb` for `zqian`, of which `qian` is the user's. */
export const SettlementOrder = record({
  id: text,
  /** See `orderType`. */
  lx: text,
  lxid: text,
  zqian: text,
  qian: text,
  ym: text,
  zt: text,
  sj: text,
  xzsj: text,
  /** "0" for those that the user settles by hand. */
  jstd: text,
  ddsm: text,
  zttxt: text,
  /** 1: it can't be chosen. */
  xzzt: int,
  ymsl: int,
  ymlb: texts,
  url: text,
});
export type SettlementOrder = Infer<typeof SettlementOrder>;

/** What the server calls them. */
export const SettlementOrderType = {
  fixedPrice: '一口价',
  entrustedSale: '委托出售',
  pushDomain: 'PUSH域名',
  goldDiscount: '金牌折扣',
  otherDiscount: '其他折扣',
  auction: '域名拍卖',
  unknown: '',
} as const;
export type SettlementOrderType = keyof typeof SettlementOrderType;

export function orderType({ lx }: Pick<SettlementOrder, 'lx'>): SettlementOrderType {
  const types = Object.keys(SettlementOrderType) as SettlementOrderType[];
  return types.find((type) => SettlementOrderType[type] === lx) ?? 'unknown';
}

export const canSelect = ({ xzzt, jstd, zt }: Pick<SettlementOrder, 'xzzt' | 'jstd' | 'zt'>): boolean =>
  xzzt !== 1 && jstd === '0' && zt !== '1';

/** The registrar adds something to it when it is settled to the balance. */
export const canEnjoyBalanceSubsidy = (order: Pick<SettlementOrder, 'lx'>): boolean =>
  ['fixedPrice', 'pushDomain', 'auction'].includes(orderType(order));

/** Orders with the words `sou`, of the type `lx`, of the time `sj`, that go to `jstd`. */
export interface SettlementOrdersQuery {
  readonly sou: string;
  readonly state: Choice;
  readonly lx: string;
  readonly sj?: string;
  readonly jstd?: string;
}

/** Two states share the code "3": without a place to go to, that is what is settled, or what waits at Hanlo. */
const placeOf = ({ value, label }: Choice) =>
  value === '3' && label !== '已结算' && label !== '已結算' ? '1' : '';

export const getSettlementOrders = call('user_main/get_jsddlb', {
  method: 'GET',
  fields: (paging: Pagination, { sou, state, lx, sj = '', jstd }: SettlementOrdersQuery) => ({
    ...paging,
    sou,
    xzzt: state.value,
    lx,
    sj,
    jstd: jstd || placeOf(state),
  }),
  reply: pageOf(SettlementOrder),
});

/** Settles these orders by the way `fs`; a bank account is named by its id `qbid`. */
export const settleOrders = call('user_main/jiesuan_zh', {
  onlyCode1: true,
  idempotencyKey: ['id'],
  loading: '',
  fields: (
    fs: string,
    ids: readonly string[],
    { qbid, bz2 }: { readonly qbid?: string; readonly bz2?: string } = {},
  ) => ({ fs, ...indexedFields('id', ids), qbid: qbid || undefined, bz2: bz2 || undefined }),
});

/** Moves the money of these sales, at least one, to the user's account at Hanlo. */
export const settleToHanlo = (ids: readonly string[]): Promise<Reply> => settleOrders('1', ids);

// --- Settlements: what has left, or is about to ---

/** A settlement of `zqian` yuan, or `jzqian` US dollars, to the account or wallet `qbdz`. */
export const Settlement = record({
  id: text,
  /** The way in words, and as code. */
  jsfs_lx: text,
  jstd: text,
  zqian: text,
  jzqian: text,
  /** The currency, and what it cost. */
  bz: text,
  huilv: text,
  qbdz: text,
  /** "0" waits, "1" done, "2" failed, "3" under way, "4" cancelled, "7" and "9" looked at, "8" lacks papers. */
  zt: text,
  zttxt: text,
  sj: text,
  /** The user's remark. */
  bz2: text,
  /** When it should be there. */
  js_ycdksj: text,
  /** What whoever looked at it had to say. */
  js_shsm: text,
});
export type Settlement = Infer<typeof Settlement>;

export const canSupplement = ({ zt }: Pick<Settlement, 'zt'>): boolean => zt === '8';
export const canCancel = ({ zt, jstd }: Pick<Settlement, 'zt' | 'jstd'>): boolean =>
  ['7', '9'].includes(zt) && ['1', '97', '98'].includes(jstd);
export const settlementState = (item: Pick<Settlement, 'zt' | 'zttxt'>): string =>
  canSupplement(item) ? t('待补充') : item.zttxt;

/** Settlements with the number `jssou`, from one day to another, to `jstd`, in the state `zt`. */
export interface SettlementsQuery {
  readonly jssou: string;
  readonly from?: string;
  readonly to?: string;
  readonly jstd?: string;
  readonly zt: string;
}

export const getSettlements = call('user_main/szhb_jsjl', {
  method: 'GET',
  fields: (paging: Pagination, { jssou, from, to, jstd = '', zt }: SettlementsQuery) => ({
    ...paging,
    jssou: jssou.trim(),
    sj: from && to ? `${from}_${to}` : '',
    jstd,
    zt,
  }),
  // Some answers have the whole page under "data".
  reply: (json) => pageOf(Settlement)(isJsonObject(json.data) ? json.data : json),
});

/** In all, to the balance, to Hanlo, to crypto wallets, and to bank accounts. */
const SettlementTotals = record({
  zqian: text,
  yeqian: text,
  hlqian: text,
  szjsqian: text,
  yhjsqian: text,
});

/** With the ways and states to choose from. */
export const SettlementsSummary = record({
  jszjtj: orEmpty(SettlementTotals),
  jsfs_lx: mergedChoices(choicesByLabel),
  jszjzt: mergedChoices(choicesByLabel),
});

export const getSettlementsSummary = call('user_main/szhb_jszj', {
  method: 'GET',
  reply: dataOf(SettlementsSummary),
});

/** An order that the settlement was for, and its amount `jsqian`. */
export const SettledOrder = record({ id: text, lx: text, jsqian: text, ddsm: text, sj: text });
export type SettledOrder = Infer<typeof SettledOrder>;

export const getSettledOrders = call('user_main/cha_jiesuanmx', {
  onlyCode1: true,
  fields: (id: string) => ({ id }),
  reply: answerWith(list(SettledOrder)).parse,
});

export const cancelSettlement = call('user_main/szhbjs_quxiao', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
});

export const setSettlementRemark = call('user_main/gai_jsbz', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: (jsid: string, bz2: string) => ({ jsid, bz2 }),
});
