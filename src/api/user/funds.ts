import { int, labels, type Of, pooled, record, type Source, text, texts } from '#/base/record';
import type { Paging } from '#/state/paged_list';
import { call } from '../call';
import { CzyzListData, RespCztuiListItem } from '../records/recharge_verify';
import { dataOf, pageOf } from '../replies';

// What came into the account and left it. Each list takes the conditions that its tab has to offer.

const filtered = (paging: Paging, filter: Source) => ({ ...paging, ...filter });

/** A movement of `qian` for the domain `ym`, after which `zqian` was there. */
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

export const getZjmxList = call('user_main/zjmx_list', { fields: filtered, reply: pageOf(ZjmxListData) });

/** An amount `dqian` that is frozen since `djsj`, and why `djsm`. */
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

export const getDjmxList = call('user_main/zjdj_list', { fields: filtered, reply: pageOf(DjmxListData) });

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

export const getCztuiList = call('user_main/cztui_list', {
  fields: filtered,
  reply: pageOf(RespCztuiListItem),
});

/** Those of which the user has to prove first that they were theirs. */
export const getCzyzList = call('user_main/czyz_list', { fields: filtered, reply: pageOf(CzyzListData) });

export const rechargeApplyRefund = call('user_main/cztui_sq', {
  binding: true,
  fields: (id: string) => ({ id }),
});

export const rechargeCancelRefund = call('user_main/cztui_sqqx', { fields: (id: string) => ({ id }) });
