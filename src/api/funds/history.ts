import { orderedEntries } from '#/base/json';
import {
  choicesByLabel,
  type Infer,
  int,
  type JsonObject,
  mergedChoices,
  record,
  text,
  texts,
} from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { dataOf, pageOf } from '../replies';

// The history of the account's money. A "movement" is an amount that the account has received or paid.

/** The lists in the history of the account's money, in the order of their tabs. */
export type FundsList = 'detail' | 'freeze' | 'refund' | 'verify';

/** The filter that the user has set for a list of the payment history. */
export interface FundsFilter {
  readonly keyword: string;
  /** A date, such as "2026-03-01". */
  readonly startDate: string;
  readonly endDate: string;
  /** The code of the kind of movement. */
  readonly typeOption: string;
  /**
   * The group of movements that the user has selected, by its name. In the list "freeze", this is the kind of frozen
   * money.
   */
  readonly project: string;
}

/**
 * Returns only the conditions that the tab of this list offers. If the user has set only one of the two dates, this
 * date is both the start and the end.
 */
function conditionsOf(list: FundsList, filter: FundsFilter): JsonObject {
  const { keyword: sou, startDate, endDate, typeOption: lx, project } = filter;
  if (list === 'freeze') return { lx: project, sou };
  const [from, to] = [startDate || endDate, endDate || startDate];
  const sj = from && `${from}_${to}`;
  return list === 'detail' ? { lx, zu: project, sou, sj } : { sj };
}

const filtered = (list: FundsList) => (paging: Pagination, filter: FundsFilter) => ({
  ...paging,
  ...conditionsOf(list, filter),
});

/**
 * An amount `qian` that the account has received or paid for the domain `ym`. `zqian` is the balance afterwards. `zt`
 * is 1 if the amount was refunded.
 */
export const Movement = record({
  id: text,
  fs: text,
  lx: int,
  lx_txt: text,
  qian: text,
  qt: int,
  sj: text,
  sm: text,
  uid: text,
  ym: text,
  zqian: text,
  zt: int,
  zu: text,
});

/**
 * Returns the movements of the signed-in account if `uid` is empty. Agents can also set `uid` to the id of a user whom
 * they have brought to the registrar.
 */
export const getMovements = call('user_main/zjmx_list', {
  fields: (paging: Pagination, { uid, ...filter }: FundsFilter & { readonly uid: string }) => ({
    ...paging,
    zjmx_chauid: uid,
    ...conditionsOf('detail', filter),
  }),
  reply: pageOf(Movement),
});

/** An amount `dqian` that was frozen at `djsj`. `djsm` says why. `zt` is "1" if the amount isn't frozen any more. */
export const FrozenAmount = record({
  uid: text,
  djsj: text,
  ym: text,
  zt: text,
  id: text,
  lx: text,
  dqian: text,
  djsm: text,
});

export const getFrozenAmounts = call('user_main/zjdj_list', {
  fields: filtered('freeze'),
  reply: pageOf(FrozenAmount),
});

/** The balances of the account, and the filter options for its movements: kinds `lx` and groups `zu`. */
export const MovementChoices = record({
  isdl: int,
  /** The money spent so far. `czqian` is the money recharged so far. */
  xfqian: text,
  nlsl: int,
  chaxiashu: int,
  hydqsj: text,
  czqian: text,
  kqian: text,
  rz: int,
  rzxm: text,
  jdqian: text,
  ishy: int,
  sjdl: int,
  lx: mergedChoices(choicesByLabel),
  zh: text,
  baohu: int,
  uid: int,
  zqian: text,
  sj: text,
  zu: texts,
  jf: int,
  gzsl: int,
  dqian: text,
});
export type MovementChoices = Infer<typeof MovementChoices>;

export const getMovementChoices = call('user_main/v_zj', {
  fields: () => ({ fs: '1' }),
  reply: dataOf(MovementChoices),
});

/** Like `MovementChoices`, but for frozen amounts. The kinds `lx` of frozen amounts have only names, no codes. */
export const FrozenAmountChoices = record({ ...MovementChoices.fields, lx: texts });
export type FrozenAmountChoices = Infer<typeof FrozenAmountChoices>;

export const getFrozenAmountChoices = call('user_main/v_zj', {
  fields: () => ({ fs: '2' }),
  reply: dataOf(FrozenAmountChoices),
});

// --- Recharges that can be refunded ---

/**
 * Reads a list of texts. The server sends some items of the list as maps. Each value of such a map becomes a separate
 * text.
 */
const lines = (value: unknown): readonly string[] => {
  const shown = (line: unknown) =>
    typeof line === 'object' && line !== null ? orderedEntries(line).map(([, each]) => each) : line;
  return texts(Array.isArray(value) ? value.flatMap(shown) : value);
};

/** A recharge that can be refunded to the account that has paid it. */
export const RefundableRecharge = record({
  id: text,
  uid: text,
  /** The kind of recharge. `getProofCode` needs it as `lx`. */
  sm: text,
  /** The order number. */
  did: text,
  qian: text,
  sj: text,
  /** The state of the refund. 0: not requested. 2: failed, and `tui_sm` says why. 3: requested. */
  tui_zt: int,
  tui_sj: text,
  tui_sm: text,
  /** 9 if the user still has to verify the recharge. */
  yz_zt: int,
  wbxm: text,
  tui_zttxt: text,
  yz_zttxt: text,
  /**
   * The payment method, in words. `sm3` is the official account that the user must follow in the payment app to verify
   * the recharge.
   */
  sm2: text,
  sm3: text,
  pt: text,
  /** The number of days in which the user can still verify the recharge. */
  yz_sysj: int,
});
export type RefundableRecharge = Infer<typeof RefundableRecharge>;

/** A recharge that the user has to verify: they must confirm that the payment was theirs. */
export const UnprovenRecharge = record({
  ...RefundableRecharge.fields,
  /** For a bank transfer: the names of the persons who may have paid. */
  wbxm: texts,
  /** Texts about the payments. `pttxt` is the payment method, and `sl` the number of recharges. */
  lb2: lines,
  pttxt: text,
  sl: int,
});
export type UnprovenRecharge = Infer<typeof UnprovenRecharge>;

export const isByAlipay = ({ sm2 }: Pick<UnprovenRecharge, 'sm2'>): boolean => sm2 === '支付宝';
export const isByBank = ({ sm2 }: Pick<UnprovenRecharge, 'sm2'>): boolean => sm2 === '银行汇款';
export const payerNames = (row: Pick<UnprovenRecharge, 'sm2' | 'wbxm'>): readonly string[] =>
  isByBank(row) ? row.wbxm : [];

export const getRefundableRecharges = call('user_main/cztui_list', {
  fields: filtered('refund'),
  reply: pageOf(RefundableRecharge),
});

/** Returns the recharges that need a verification by the user. */
export const getUnprovenRecharges = call('user_main/czyz_list', {
  fields: filtered('verify'),
  reply: pageOf(UnprovenRecharge),
});

export const requestRefund = call('user_main/cztui_sq', {
  onlyCode1: true,
  idempotencyKey: ['id'],
  fields: (id: string) => ({ id }),
});

export const cancelRefund = call('user_main/cztui_sqqx', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
});
