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
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { dataOf, pageOf } from '../replies';

// What came into the account and left it.

/** The lists of what has happened to the account's money, in the order of their tabs. */
export type FundsList = 'detail' | 'freeze' | 'refund' | 'verify';

/** What the user has set to find something in one of them. */
export interface FundsFilter {
  readonly keyword: string;
  /** "2026-03-01". */
  readonly startDate: string;
  readonly endDate: string;
  /** The code of a kind of movement. */
  readonly typeOption: string;
  /** A group of movements, or a kind of frozen money. */
  readonly project: string;
}

/** Each list takes the conditions that its tab has to offer. One day alone stands for both ends. */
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

/** A movement of `qian` for the domain `ym`, after which `zqian` was there; with `zt` 1 it was paid back. */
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

/** Another account's, if `uid` names one that this one has brought. */
export const getMovements = call('user_main/zjmx_list', {
  fields: (paging: Pagination, { uid, ...filter }: FundsFilter & { readonly uid: string }) => ({
    ...paging,
    zjmx_chauid: uid,
    ...conditionsOf('detail', filter),
  }),
  reply: pageOf(Movement),
});

/** An amount `dqian` that is frozen since `djsj`, and why `djsm`; with `zt` "1" it no longer is. */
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

/** The account's figures, and what its movements can be filtered by: their kinds `lx` and groups `zu`. */
export const MovementChoices = record({
  isdl: int,
  /** Spent, and recharged. */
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

/** The same for frozen amounts, whose kinds have no codes. */
export const FrozenAmountChoices = record({ ...MovementChoices.fields, lx: texts });
export type FrozenAmountChoices = Infer<typeof FrozenAmountChoices>;

export const getFrozenAmountChoices = call('user_main/v_zj', {
  fields: () => ({ fs: '2' }),
  reply: dataOf(FrozenAmountChoices),
});

// --- Recharges that can go back to where they came from ---

/** Some lines come as maps, of which the values are for the user. */
const lines = (value: unknown): readonly string[] => {
  const shown = (line: unknown) =>
    typeof line === 'object' && line !== null ? orderedEntries(line).map(([, each]) => each) : line;
  return texts(Array.isArray(value) ? value.flatMap(shown) : value);
};

/** A recharge that can go back to where it came from. */
export const RefundableRecharge = record({
  id: text,
  uid: text,
  /** The kind of proof that it was the user's. */
  sm: text,
  /** The number of the order. */
  did: text,
  qian: text,
  sj: text,
  /** Whether it goes back: 0 when it doesn't, 2 when that has failed, why `tui_sm` says, and 3 while it is asked for. */
  tui_zt: int,
  tui_sj: text,
  tui_sm: text,
  /** 9 waits for the proof. */
  yz_zt: int,
  wbxm: text,
  tui_zttxt: text,
  yz_zttxt: text,
  /** The way of payment in the server's words, and the account that has paid. */
  sm2: text,
  sm3: text,
  pt: text,
  /** For how many days the proof is still taken. */
  yz_sysj: text,
});
export type RefundableRecharge = Infer<typeof RefundableRecharge>;

/** A recharge of which the user has to prove that it was theirs. */
export const UnprovenRecharge = record({
  ...RefundableRecharge.fields,
  /** Who may have sent a bank remittance. */
  wbxm: texts,
  /** The ways of payment, `sl` recharges in all. */
  lb2: lines,
  pttxt: text,
  sl: int,
});
export type UnprovenRecharge = Infer<typeof UnprovenRecharge>;

export const isByAlipay = ({ sm2 }: Pick<UnprovenRecharge, 'sm2'>): boolean => sm2 === '支付宝';
export const isByBank = ({ sm2 }: Pick<UnprovenRecharge, 'sm2'>): boolean => sm2 === '银行汇款';
export const payerNames = (row: Pick<UnprovenRecharge, 'sm2' | 'wbxm'>): readonly string[] =>
  isByBank(row) ? row.wbxm : [];
export const daysToProve = (row: Pick<UnprovenRecharge, 'yz_sysj'>): number => int(row.yz_sysj);

export const getRefundableRecharges = call('user_main/cztui_list', {
  fields: filtered('refund'),
  reply: pageOf(RefundableRecharge),
});

/** Those of which the user has to prove first that they were theirs. */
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
