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
} from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { answerWith, dataOf, pageOf, ServerAnswer } from '../replies';
import { savedSearches, searchSaver } from '../search/saved_searches';

/**
 * An auction. `qian` is the current price, `jssj` the time when the auction ends, and `sysj` the remaining time in
 * words.
 */
export const Auction = record({
  id: text,
  ym: text,
  sysj: text,
  qian: text,
  jssj: text,
  /** The length of the domain name. */
  cd: text,
  jj: text,
  /** The names of the domain's badges. */
  jj_icon2: texts,
  /** 0: the user can't bid yet. The right to bid costs `cr_qian2` yuan. -1: it isn't known whether the user can bid. */
  yd: intOr(-1),
  cr_qian2: text,
});
export type Auction = Infer<typeof Auction>;

export const getAuctions = call('p/get_list_app', {
  fields: ({ page, limit }: Pagination, filter: JsonObject) => ({ page, psize: limit, ...filter }),
  reply: pageOf(Auction),
});

export const getSavedAuctionSearches = savedSearches('p/diy_get');
export const saveAuctionSearch = searchSaver('p/diy_add');

// --- One auction ---

/** A fact about the domain. `k` is the label, and `v` the value as HTML. */
export const DomainFact = record({ v: text, k: text, dlxs: int });
export type DomainFact = Infer<typeof DomainFact>;

/** Whether the app shows a switch beside this fact. The switch hides the values of all facts, or shows them again. */
export const canBeHidden = ({ k }: Pick<DomainFact, 'k'>): boolean => k === '金牌显示';

/**
 * An auction as the signed-in user sees it. `qian` is the current price, `xqian` the bid step, and `zdqian` the lowest
 * possible bid.
 *
 * The winner may pay less than the price. So there are two kinds of bids:
 *
 * - Proxy bid: the user limits the price. The server bids for the user up to this price.
 * - Actual-paid bid: the user limits the amount that they really pay. The server bids only as much as is needed to
 * lead.
 *
 * `sj_qian` is the amount that the winner would really pay at the current price.
 */
export const AuctionDetail = record({
  qian_if: int,
  tc_sjsc: text,
  /** 1 if the user has hidden the auction from their lists. */
  isyc: int,
  /** The highest price of the leader's proxy bid. */
  dlqian: amount,
  /** The user's remark. */
  bz_sc: text,
  zdqian: text,
  /** The remaining time, in seconds. */
  sysj: int,
  /** 0: the user can't bid yet. The right to bid costs `cr_qian` yuan. */
  yd: int,
  tid: int,
  sj_qian: text,
  shuhui: int,
  /** The part of a proxy bid that is frozen in the user's balance. 0.1 means 10 %. 0 if the server sends no value. */
  bzj: decimal,
  ym: text,
  cr_qian: text,
  /**
   * Offline bidding means that the server bids while the user is away. `lxjj_gxsj` is the time of the last change,
   * `lxjj_zdcj` the budget, and `lxjj_zt` the state.
   */
  lxjj_gxsj: text,
  lxuid_sc2: text,
  id: text,
  gz2: int,
  ym2: text,
  dqian: text,
  dl_ts2: text,
  /** The leading bidder. */
  lxuid_sc: text,
  tc_num: int,
  dl_ts: text,
  lxjj_zdcj: amount,
  tid2: int,
  shengsj_sc: text,
  /** 1 if the auction has ended. */
  zt: int,
  /** A description of the domain. */
  jj: text,
  /** A note on the offline bidding, such as why it has stopped. */
  lxjj_sm: text,
  /** Explains how the domain is deleted. `sclx_txt` is the name of this kind of deletion. */
  sclx_ts: text,
  icon: text,
  /** The available balance. */
  yue: text,
  sclx_txt: text,
  /** If this number is above 1000, the page shows a link with which the user can apply for credit. */
  bzj2: decimal,
  jssj: text,
  tc_ts2: text,
  nl_num: int,
  /** 1 if the user leads the auction. After the end of the auction: 1 if the user has won. */
  iflx: int,
  bz: text,
  /** The current price as the page shows it. */
  qian_sc: text,
  tc_ts: text,
  lxjj_zt: intOr(9),
  sclx: text,
  lxjj_zttxt: text,
  /** More facts about the domain. */
  xdata: list(DomainFact),
  ewqian: text,
  tc_sjsc2: text,
  qian: text,
  xqian: text,
  /** 1 if the user follows the auction. */
  gz: int,
  /** The amount that the winner actually pays if the price rises by one step. */
  xsj_qian: text,
  lxjj: int,
  /** 1 if the user can place an actual-paid bid, which limits the amount that the user really pays. */
  ifsjchu: int,
  /** The address of a page that explains why the leader is secret. Empty if the leader is public. */
  lxurl: text,
  /** The names of the domain's badges. */
  jj_icon2: texts,
});
export type AuctionDetail = Infer<typeof AuctionDetail>;

/**
 * Whether the server bids while the user is away. "running": the server bids. "closed": the server has stopped bidding.
 * "unOpen": the user hasn't switched offline bidding on.
 */
export type OfflineBidState = 'running' | 'closed' | 'unOpen';
const OFFLINE_BID_STATES: Readonly<Record<number, OfflineBidState>> = { 0: 'running', 2: 'closed' };

export const offlineBidState = ({ lxjj_zt }: Pick<AuctionDetail, 'lxjj_zt'>): OfflineBidState =>
  OFFLINE_BID_STATES[lxjj_zt] ?? 'unOpen';

/**
 * `reqWay` tells the server why the app sends the request: "init" for the first load, "chujia" after a bid,
 * "periodRefresh" for a regular refresh, and others.
 */
export const getAuctionDetail = call('p/get_xq', {
  fields: (id: string, reqWay: string) => ({ id, reqWay }),
  reply: dataOf(AuctionDetail),
});

/** A bid of `qian` yuan by the user `uid` at the time `sj`. `dl` is 1 for a proxy bid. */
export const BidRecord = record({ uid: text, qian: text, sj: text, dl: int });
export type BidRecord = Infer<typeof BidRecord>;

export const getBidRecords = call('p/get_cjjl', {
  quiet: true,
  fields: (id: string, reqWay: string) => ({ id, reqWay, _: Date.now() }),
  reply: answerWith(list(BidRecord)).parse,
});

interface BidOptions {
  /** Whether this is an actual-paid bid. By default, it is a proxy bid. `AuctionDetail` explains both kinds. */
  readonly isActualPaidMode?: boolean;
}

export const bid = call('p/chujia', {
  idempotencyKey: ['id'],
  returnRefusal: true,
  fields: (id: string, price: string, { isActualPaidMode }: BidOptions = {}) => ({
    id,
    jg: price,
    ifsjchu: isActualPaidMode ? '1' : undefined,
  }),
  reply: ServerAnswer.parse,
});

/** Buys the right to bid in an auction. */
export const enterAuction = call('p/chujia', {
  idempotencyKey: ['id'],
  operation: '2',
  quiet: true,
  returnRefusal: true,
  fields: (id: string) => ({ id, jg: '1', fs: '2' }),
  reply: ServerAnswer.parse,
});

export const updateRemark = call('p/addbz', {
  idempotencyKey: 'repeatable',
  fields: (ym: string, bz: string) => ({ ym, bz, _: Date.now() }),
});

export const toggleFollow = call('p/add_gz', {
  idempotencyKey: 'repeatable',
  fields: (id: string, isOn: boolean) => ({ fs: isOn ? '1' : '0', id }),
});

/** Hides the auction from the user's lists, or shows it there again. */
export const toggleHide = call('p/add_yc', {
  idempotencyKey: 'repeatable',
  fields: (id: string, isOn: boolean) => ({ fs: isOn ? '1' : '0', id }),
});
