import { type Infer, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { dataOf, pageOf } from '../replies';

// Users who buy and sell enough in a month get a reward.

/** The user's result in the month `riqi`: purchases `xfqian`, sales `xsqian`, and reward `tcqian`. */
export const ContestStanding = record({
  xfqian: text,
  xsqian: text,
  tcqian: text,
  /** The score of the previous month. 10 is the best. */
  pingfen: text,
  riqi: text,
  /** "1" if the user will get a reward. `tcsm` then explains the reward. */
  istc: text,
  tcsm: text,
});

export const getContestStanding = call('user_main/get_zzhdtj', {
  method: 'GET',
  reply: dataOf(ContestStanding),
});

/** The result of a past month, with the score `pf`. */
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

/**
 * A purchase or a sale that counts for the contest: kind `fs`, price `qian`, time `jlsj`, and kind of deletion `sclx`.
 * `iszhu` is "1" if `uid` is the main account of its group.
 */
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

/**
 * Selects purchases or sales (`lx`) of the month `riqi` on the days `sjfw`. `uid` contains account ids, one per line.
 * If it is empty, all accounts count.
 */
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
