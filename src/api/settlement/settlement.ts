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
import type { Pagination } from '#/state/page_loader';
import { call, indexedFields } from '../call';
import { answerWith, dataOrEmpty, pageOf } from '../replies';
import { BankAccount } from './bank_accounts';
import { SETTLEMENT_TYPES, type SettlementType } from './ways';

// In a settlement, the registrar pays out the proceeds of the user's sales. The codes of the targets: "99" the balance,
// "1" the Hanlo account, "98" a crypto wallet, "97" a bank account.

const sumText = withDefault(text, '0');

/**
 * The proceeds of the user's sales, in yuan: `zqian` in total, `jsqian` settled, and `qianx` not settled. `qian` is the
 * part of `qianx` that hasn't been sent to a target yet.
 */
export const SettlementSums = record({
  zqian: sumText,
  qian: sumText,
  kqian: sumText,
  jsqian: sumText,
  /**
   * The id of the bound Hanlo account, and the amounts there: `hlqian` waits for settlement, and `hljsqian` is settled.
   */
  hlid: text,
  hlqian: sumText,
  hljszqian: sumText,
  hljsqian: sumText,
  qianx: sumText,
  kqianx: sumText,
  bkqian: sumText,
});

export const PayeeContact = record({ skhm: text, kfyqm: text });

/** A crypto wallet with the address `qbdz` for the currency `bz` on the network `wl`. */
export const CryptoWallet = record({ id: text, bz: text, wl: text, qbdz: text, bz2: text });
export type CryptoWallet = Infer<typeof CryptoWallet>;

/** A currency for crypto wallets, with its networks. */
export const CryptoCurrency = record({ bz: text, wl: texts });
export type CryptoCurrency = Infer<typeof CryptoCurrency>;

/** Reads the currencies for crypto wallets, each with its networks. Currencies without a network are left out. */
const currencies = (value: unknown): readonly CryptoCurrency[] => {
  if (!isJsonObject(value)) return list(CryptoCurrency)(value);
  const trimmed = (networks: unknown) => texts(networks).map((each) => each.trim());
  return orderedEntries(value)
    .map(([bz, networks]) => ({ bz: bz.trim(), wl: trimmed(networks).filter(Boolean) }))
    .filter(({ bz, wl }) => bz !== '' && wl.length > 0);
};

export const SettlementOverview = record({
  /** The states and types of orders (`jsddzt`, `jsddlx`), and the states of settlements (`jsjlzt`). */
  jsddzt: choicesByLabel,
  jsddlx: choicesByLabel,
  jsddtj: orEmpty(SettlementSums),
  skzhxx: orEmpty(PayeeContact),
  minjsqian: amount,
  maxjsqian: amount,
  maxjsqian2: amount,
  jsjlzt: choicesByLabel,
  szhb_jssl: int,
  /** 1 if the crypto wallet `szhbsz` is bound. */
  isbdszhb: int,
  szhbsz: CryptoWallet,
  /** The currencies that a crypto wallet can have. */
  szqbpz: currencies,
  szqb_iskf: int,
  /** The bank accounts that can get a settlement. */
  jsyhkxx: list(BankAccount),
  /** The target of automatic settlements, see `SETTLEMENT_TYPES`. */
  jsfs: text,
  jsfstxt: text,
  /** The registrar's subsidy for settlements to the balance, in percent. */
  jsyebt: text,
  /** The price of a US dollar in yuan. */
  huilv: text,
});
export type SettlementOverview = Infer<typeof SettlementOverview>;

export const getSettlementOverview = call('user_main/v_jsdd', {
  method: 'GET',
  reply: dataOrEmpty(SettlementOverview),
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

// --- Orders: sales that can be settled ---

/**
 * A sale of the domains `ymlb` for `zqian`, of which the user gets `qian`. `ymsl` is the number of domains, and `ddsm`
 * a description.
 */
export const SettlementOrder = record({
  id: text,
  /** The type of the order, as text. `orderType` converts it. */
  lx: text,
  lxid: text,
  zqian: text,
  qian: text,
  ym: text,
  zt: text,
  sj: text,
  xzsj: text,
  /** The code of the target. "0" if the user settles the order by hand. */
  jstd: text,
  ddsm: text,
  zttxt: text,
  /** 1: the order can't be selected. */
  xzzt: int,
  ymsl: int,
  ymlb: texts,
  url: text,
});
export type SettlementOrder = Infer<typeof SettlementOrder>;

/** The order types. Each value is the text that the server sends for the type. */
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

/** Whether the registrar adds a subsidy if the order is settled to the balance. */
export const canEnjoyBalanceSubsidy = (order: Pick<SettlementOrder, 'lx'>): boolean =>
  ['fixedPrice', 'pushDomain', 'auction'].includes(orderType(order));

/** Selects orders by the words `sou`, the type `lx`, the period `sj` and the target `jstd`. */
export interface SettlementOrdersQuery {
  readonly sou: string;
  readonly state: Choice;
  readonly lx: string;
  readonly sj?: string;
  readonly jstd?: string;
}

/**
 * Returns the target that the request must contain for the selected state. The server uses the code "3" for two states:
 * "settled" and "waiting at Hanlo". To get the orders that wait at Hanlo, the request also needs the target "1".
 *
 * If the user has selected a target, the request contains the user's target instead.
 */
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

/**
 * Settles orders. `fs` is the code of the target that gets the money. If the target is a bank account, `qbid` is its
 * id.
 */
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

/** Sends the proceeds of the orders to the user's Hanlo account. `ids` must not be empty. */
export const settleToHanlo = (ids: readonly string[]): Promise<Reply> => settleOrders('1', ids);

// --- Settlements: payouts that are done or in progress ---

/**
 * A settlement of `zqian` yuan, or `jzqian` US dollars, to the account or wallet `qbdz`. `bz2` is the user's remark.
 */
export const Settlement = record({
  id: text,
  /** The target as text (`jsfs_lx`) and as a code (`jstd`). */
  jsfs_lx: text,
  jstd: text,
  zqian: text,
  jzqian: text,
  /** The currency (`bz`) and its exchange rate (`huilv`). */
  bz: text,
  huilv: text,
  qbdz: text,
  /**
   * The state. "0": waiting. "1": done. "2": failed. "3": in progress. "4": cancelled. "7" and "9": under review. "8":
   * documents are missing.
   */
  zt: text,
  zttxt: text,
  sj: text,
  bz2: text,
  /** When the money is expected to arrive. */
  js_ycdksj: text,
  /** The comment of the reviewer. */
  js_shsm: text,
});
export type Settlement = Infer<typeof Settlement>;

export const canSupplement = ({ zt }: Pick<Settlement, 'zt'>): boolean => zt === '8';
export const canCancel = ({ zt, jstd }: Pick<Settlement, 'zt' | 'jstd'>): boolean =>
  ['7', '9'].includes(zt) && ['1', '97', '98'].includes(jstd);
export const settlementState = (item: Pick<Settlement, 'zt' | 'zttxt'>): string =>
  canSupplement(item) ? t('待补充') : item.zttxt;

/**
 * Selects settlements by the number `jssou`, the target `jstd` and the state `zt`. The list is only filtered by date if
 * both `from` and `to` are set.
 */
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
  // In some replies, the rows and their `count` are inside `data`.
  reply: (json) => pageOf(Settlement)(isJsonObject(json.data) ? json.data : json),
});

/** The settled amounts: in total, to the balance, to Hanlo, to crypto wallets, and to bank accounts. */
const SettlementTotals = record({
  zqian: text,
  yeqian: text,
  hlqian: text,
  szjsqian: text,
  yhjsqian: text,
});

/** The totals `jszjtj`, and the options of the filter: targets `jsfs_lx` and states `jszjzt`. */
export const SettlementsSummary = record({
  jszjtj: orEmpty(SettlementTotals),
  jsfs_lx: mergedChoices(choicesByLabel),
  jszjzt: mergedChoices(choicesByLabel),
});

export const getSettlementsSummary = call('user_main/szhb_jszj', {
  method: 'GET',
  reply: dataOrEmpty(SettlementsSummary),
});

/** An order in a settlement. `jsqian` is its settled amount, and `ddsm` a description. */
export const SettledOrder = record({ id: text, lx: text, jsqian: text, ddsm: text, sj: text });
export type SettledOrder = Infer<typeof SettledOrder>;

export const getSettledOrders = call('user_main/cha_jiesuanmx', {
  canRetry: true,
  loading: '',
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
