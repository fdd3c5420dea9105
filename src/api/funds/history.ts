import { pairs } from '#/base/json';
import { int, labels, type Of, pooled, record, type Source, text, texts } from '#/base/record';
import type { Paging } from '#/state/paged_list';
import { call } from '../call';
import { dataOf, pageOf } from '../replies';

// What came into the account and left it.

/** The lists of what has happened to the account's money, in the order of their tabs. */
export type RechargeHistoryType = 'detail' | 'freeze' | 'refund' | 'verify';

/** What the user has set to find something in one of them. */
export interface AccountHistoryFilterModel {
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
function conditionsOf(list: RechargeHistoryType, filter: AccountHistoryFilterModel): Source {
  const { keyword: sou, startDate, endDate, typeOption: lx, project } = filter;
  if (list === 'freeze') return { lx: project, sou };
  const [from, to] = [startDate || endDate, endDate || startDate];
  const sj = from && `${from}_${to}`;
  return list === 'detail' ? { lx, zu: project, sou, sj } : { sj };
}

const filtered = (list: RechargeHistoryType) => (paging: Paging, filter: AccountHistoryFilterModel) => ({
  ...paging,
  ...conditionsOf(list, filter),
});

/** A movement of `qian` for the domain `ym`, after which `zqian` was there; with `zt` 1 it was paid back. */
export const ZjmxListData = record({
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
export type ZjmxListData = Of<typeof ZjmxListData>;

/** Another account's, if `uid` names one that this one has brought. */
export const getZjmxList = call('user_main/zjmx_list', {
  fields: (paging: Paging, { uid, ...filter }: AccountHistoryFilterModel & { readonly uid: string }) => ({
    ...paging,
    zjmx_chauid: uid,
    ...conditionsOf('detail', filter),
  }),
  reply: pageOf(ZjmxListData),
});

/** An amount `dqian` that is frozen since `djsj`, and why `djsm`; with `zt` "1" it no longer is. */
export const DjmxListData = record({
  uid: text,
  djsj: text,
  ym: text,
  zt: text,
  id: text,
  lx: text,
  dqian: text,
  djsm: text,
});
export type DjmxListData = Of<typeof DjmxListData>;

export const getDjmxList = call('user_main/zjdj_list', {
  fields: filtered('freeze'),
  reply: pageOf(DjmxListData),
});

/** The account's figures, and what its movements can be filtered by: their kinds `lx` and groups `zu`. */
export const ZjConfigData = record({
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
  lx: pooled(labels),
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
export type ZjConfigData = Of<typeof ZjConfigData>;

export const getZjConfigByZj = call('user_main/v_zj', {
  fields: () => ({ fs: '1' }),
  reply: dataOf(ZjConfigData),
});

/** The same for frozen amounts, whose kinds have no codes. */
export const DjConfigData = record({ ...ZjConfigData.fields, lx: texts });
export type DjConfigData = Of<typeof DjConfigData>;

export const getZjConfigByDj = call('user_main/v_zj', {
  fields: () => ({ fs: '2' }),
  reply: dataOf(DjConfigData),
});

// --- Recharges that can go back to where they came from ---

/** Some lines come as maps, of which the values are for the user. */
const lines = (value: unknown): readonly string[] => {
  const shown = (line: unknown) =>
    typeof line === 'object' && line !== null ? pairs(line).map(([, each]) => each) : line;
  return texts(Array.isArray(value) ? value.flatMap(shown) : value);
};

/** A recharge that can go back to where it came from. */
export const RespCztuiListItem = record({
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
export type RespCztuiListItem = Of<typeof RespCztuiListItem>;

/** A recharge of which the user has to prove that it was theirs. */
export const CzyzListData = record({
  ...RespCztuiListItem.fields,
  /** Who may have sent a bank remittance. */
  wbxm: texts,
  /** The ways of payment, `sl` recharges in all. */
  lb2: lines,
  pttxt: text,
  sl: int,
});
export type CzyzListData = Of<typeof CzyzListData>;

export const isZfb = ({ sm2 }: Pick<CzyzListData, 'sm2'>): boolean => sm2 === '支付宝';
export const isBank = ({ sm2 }: Pick<CzyzListData, 'sm2'>): boolean => sm2 === '银行汇款';
export const names = (row: Pick<CzyzListData, 'sm2' | 'wbxm'>): readonly string[] =>
  isBank(row) ? row.wbxm : [];
export const verifyDaysLeft = (row: Pick<CzyzListData, 'yz_sysj'>): number => int(row.yz_sysj);

export const getCztuiList = call('user_main/cztui_list', {
  fields: filtered('refund'),
  reply: pageOf(RespCztuiListItem),
});

/** Those of which the user has to prove first that they were theirs. */
export const getCzyzList = call('user_main/czyz_list', {
  fields: filtered('verify'),
  reply: pageOf(CzyzListData),
});

export const rechargeApplyRefund = call('user_main/cztui_sq', {
  binding: true,
  fields: (id: string) => ({ id }),
});

export const rechargeCancelRefund = call('user_main/cztui_sqqx', {
  binding: true,
  fields: (id: string) => ({ id }),
});
