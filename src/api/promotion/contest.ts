import { type Infer, record, text } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { dataOf, pageOf } from '../replies';

// Who buys and sells enough in a month gets a reward.

/** How the user stands in the month `riqi`: spent `xfqian`, sold for `xsqian`, and the reward `tcqian`. */
export const ContestStanding = record({
  xfqian: text,
  xsqian: text,
  tcqian: text,
  /** The score of last month; 10 is the best. */
  pingfen: text,
  riqi: text,
  /** "1": there will be a reward, which `tcsm` explains. */
  istc: text,
  tcsm: text,
});

export const getContestStanding = call('user_main/get_zzhdtj', {
  method: 'GET',
  reply: dataOf(ContestStanding),
});

/** The same for a month that is over, with its score `pf`. */
export const ContestMonth = record({
  id: text,
  riqi: text,
  riqi_txt: text,
  xfqian: text,
  xsqian: text,
  tcqian: text,
  pf: text,
});
export type ContestMonth = Infer<typeof ContestMonth>;

export const getContestMonths = call('user_main/get_zzhdtj_list', {
  method: 'GET',
  fields: (paging: Pagination, { field, order }: { readonly field: string; readonly order: string }) => ({
    ...paging,
    sjfw: '',
    field,
    order,
  }),
  reply: pageOf(ContestMonth),
});

/** A purchase or a sale that counts, for `qian`. */
export const ContestTrade = record({
  uid: text,
  iszhu: text,
  ym: text,
  fs: text,
  sclx: text,
  qian: text,
  jlsj: text,
});
export type ContestTrade = Infer<typeof ContestTrade>;

/** Purchases or sales `lx` of the month `riqi` in the days `sjfw`, of the account `uid` or of all. */
export interface ContestTradesQuery {
  readonly lx: string;
  readonly riqi: string;
  readonly sjfw: string;
  readonly uid: string;
}

export const getContestTrades = call('user_main/get_zztj_xq', {
  method: 'GET',
  fields: (paging: Pagination, { lx, riqi, sjfw, uid }: ContestTradesQuery) => ({
    ...paging,
    lx,
    riqi,
    sjfw,
    uid,
  }),
  reply: pageOf(ContestTrade),
});
