import {
  amount,
  decimal,
  type Infer,
  int,
  intOr,
  type JsonObject,
  list,
  record,
  text,
  texts,
  withDefault,
} from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { answerWith, dataOf, pageOf, ServerAnswer } from '../replies';
import { savedSearches, searchSaver } from '../search/saved_searches';

/** An auction: its price `qian` so far, when it ends `jssj`, and in how long `sysj`, in words. */
export const Auction = record({
  id: text,
  ym: text,
  sysj: text,
  qian: text,
  jssj: text,
  /** How long the name is. */
  cd: text,
  jj: text,
  /** The names of its badges. */
  jj_icon2: texts,
  /** 0: the user may not bid yet, which takes `cr_qian2`. */
  yd: intOr(-1),
  cr_qian2: text,
});
export type Auction = Infer<typeof Auction>;

/** The auctions that fit the conditions of a filter. */
export const getAuctions = call('p/get_list_app', {
  fields: ({ page, limit }: Pagination, filter: JsonObject) => ({ page, psize: limit, ...filter }),
  reply: pageOf(Auction),
});

export const getSavedAuctionSearches = savedSearches('p/diy_get');
export const saveAuctionSearch = searchSaver('p/diy_add');

// --- One auction ---

/** What else is known of the domain: `v`, which is HTML, under the label `k`. */
export const DomainFact = record({ v: text, k: text, dlxs: int });
export type DomainFact = Infer<typeof DomainFact>;

/** The user can hide what it says. */
export const canBeHidden = ({ k }: Pick<DomainFact, 'k'>): boolean => k === '金牌显示';

/**
 * An auction as the user sees it: the price `qian`, to be raised by `xqian`. Bids are made by proxy, up to `zdqian`, or
 * at the amount `sj_qian` that is really paid.
 */
export const AuctionDetail = record({
  qian_if: int,
  tc_sjsc: text,
  /** 1: hidden from the user's lists. */
  isyc: int,
  /** How far the proxy of the leader goes. */
  dlqian: amount,
  /** The user's own remark. */
  bz_sc: text,
  zdqian: text,
  /** How many seconds are left. */
  sysj: int,
  /** 0: the user may not bid yet, which takes `cr_qian`. */
  yd: int,
  tid: int,
  sj_qian: text,
  shuhui: int,
  /** What part of a bid is frozen: 0.1 is 10 %. */
  bzj: withDefault(decimal, undefined),
  ym: text,
  cr_qian: text,
  /** Bids while the user is away: since when, up to which budget `lxjj_zdcj`, and in what state `lxjj_zt`. */
  lxjj_gxsj: text,
  lxuid_sc2: text,
  id: text,
  gz2: int,
  ym2: text,
  dqian: text,
  dl_ts2: text,
  /** Who leads. */
  lxuid_sc: text,
  tc_num: int,
  dl_ts: text,
  lxjj_zdcj: amount,
  tid2: int,
  shengsj_sc: text,
  /** 1: it has ended. */
  zt: int,
  /** What is said about the domain. */
  jj: text,
  /** Why nothing is bid while the user is away. */
  lxjj_sm: text,
  /** How the domain is deleted: a note on it, and the way itself. */
  sclx_ts: text,
  icon: text,
  /** What the account can pay. */
  yue: text,
  sclx_txt: text,
  /** Above 1000 what a bid freezes is called a budget. */
  bzj2: decimal,
  jssj: text,
  tc_ts2: text,
  nl_num: int,
  /** 1: the user leads or, once it has ended, has won. */
  iflx: int,
  bz: text,
  /** The price as it is shown. */
  qian_sc: text,
  tc_ts: text,
  lxjj_zt: intOr(9),
  sclx: text,
  lxjj_zttxt: text,
  xdata: list(DomainFact),
  ewqian: text,
  tc_sjsc2: text,
  qian: text,
  xqian: text,
  /** 1: the user follows it. */
  gz: int,
  /** The next amount that can be paid. */
  xsj_qian: text,
  lxjj: int,
  /** 1: bids at the amount that is really paid are allowed. */
  ifsjchu: int,
  /** Why the leader stays unnamed. */
  lxurl: text,
  jj_icon2: texts,
});
export type AuctionDetail = Infer<typeof AuctionDetail>;

/** Whether bids are made while the user is away: they are, no longer, or the user hasn't asked for it. */
export type OfflineBidState = 'running' | 'closed' | 'unOpen';
const OFFLINE_BID_STATES: Readonly<Record<number, OfflineBidState>> = { 0: 'running', 2: 'closed' };

export const offlineBidState = ({ lxjj_zt }: Pick<AuctionDetail, 'lxjj_zt'>): OfflineBidState =>
  OFFLINE_BID_STATES[lxjj_zt] ?? 'unOpen';

/** `reqWay` tells the server what made the app ask: "init", "chujia", "periodRefresh", … */
export const getAuctionDetail = call('p/get_xq', {
  fields: (id: string, reqWay: string) => ({ id, reqWay }),
  reply: dataOf(AuctionDetail),
});

/** A bid of `qian` by `uid` at the time `sj`; with `dl` 1 a proxy has made it. */
export const BidRecord = record({ uid: text, qian: text, sj: text, dl: int });
export type BidRecord = Infer<typeof BidRecord>;

export const getBidRecords = call('p/get_cjjl', {
  quiet: true,
  fields: (id: string, reqWay: string) => ({ id, reqWay, _: Date.now() }),
  reply: answerWith(list(BidRecord)).parse,
});

/** `fs` "2" buys the right to bid, at the price "1". */
interface BidOptions {
  /** The price is what is really paid, not how far a proxy may go. */
  readonly isActualPaidMode?: boolean;
  readonly fs?: string;
}

export const bid = call('p/chujia', {
  idempotencyKey: ['id'],
  returnRefusal: true,
  fields: (id: string, price: string, { isActualPaidMode, fs }: BidOptions = {}) => ({
    id,
    jg: price,
    fs: fs || undefined,
    ifsjchu: isActualPaidMode ? '1' : undefined,
  }),
  reply: ServerAnswer.parse,
});

/** Sets the user's remark on the domain. */
export const updateRemark = call('p/addbz', {
  idempotencyKey: 'repeatable',
  fields: (ym: string, bz: string) => ({ ym, bz, _: Date.now() }),
});

export const toggleFollow = call('p/add_gz', {
  idempotencyKey: 'repeatable',
  fields: (id: string, isOn: boolean) => ({ fs: isOn ? '1' : '0', id }),
});

/** Hides it from the user's lists, or no longer does. */
export const toggleHide = call('p/add_yc', {
  idempotencyKey: 'repeatable',
  fields: (id: string, isOn: boolean) => ({ fs: isOn ? '1' : '0', id }),
});
