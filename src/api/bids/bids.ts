import { roundUpToYuan } from '#/base/bids';
import { amountText, isAtLeast, parseAmount } from '#/base/money';
import { amount, entries, type Infer, int, intOr, type JsonObject, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call, indexedFields } from '../call';
import { answerWith, pageOf, ServerAnswer } from '../replies';

/**
 * An auction in which the user takes part. `qian` is the current price, and `zdqian` the lowest possible bid. `sj_qian`
 * is the amount that the winner actually pays at the current price. See `AuctionDetail` for the two kinds of bids.
 */
export const MyAuction = record({
  id: text,
  ym: text,
  jssj: text,
  /** The remaining time, in seconds. */
  sysj: int,
  /** 1 if the user leads the auction. */
  iflx: int,
  /** The user's money that is frozen for this auction. */
  dqian: text,
  /** The highest price of the leader's proxy bid. */
  dlqian: text,
  /** The remaining time, in words. */
  shengsj_sc: text,
  lxuid_sc: text,
  qian: text,
  /** The leading bidder, as HTML. */
  lxuid_sc2: text,
  zdqian: text,
  /** `wbqian` is the price of the domain on other websites. It is only known if `dl_ts` or `tc_ts` isn't empty. */
  dl_ts: text,
  tc_ts: text,
  tc_num: int,
  wbqian: amount,
  /** 1 if the app should highlight `wbqian`, the price of the domain on other websites. */
  wbqianzt: int,
  /** 1 if the user follows the auction. */
  gz: int,
  nk: text,
  sj_qian: text,
  /** The amount that the winner actually pays if the price rises by one step. */
  xsj_qian: text,
  /** 1 if the user can place an actual-paid bid, which limits the amount that the user really pays. */
  ifsjchu: int,
  /** The highest bid of the user. */
  zdcj: text,
  /**
   * Offline bidding means that the server bids while the user is away. `lxjj_zdcj` is the budget, `lxjj_sm` a note, and
   * `lxjj_gxsj` the time of the last change. For the state `lxjj_zt`, see `offlineBidState`.
   */
  lxjj_zdcj: text,
  lxjj_sm: text,
  lxjj_gxsj: text,
  lxjj_zttxt: text,
  lxjj_zt: intOr(9),
  /** Whether the user has won the ended auction, in words. `dbid` is the user id of the winner. */
  dbzt: text,
  dbid: text,
  bz: text,
  /** The bid step: by how much a bid must be higher than the one before. */
  xqian: text,
  /** Whether the user has paid for a won domain, in words. */
  fk: text,
});
export type MyAuction = Infer<typeof MyAuction>;

export const minBidPrice = ({ zdqian }: Pick<MyAuction, 'zdqian'>): number | undefined =>
  roundUpToYuan(zdqian);

export const step = ({ xqian }: Pick<MyAuction, 'xqian'>): number => roundUpToYuan(xqian) ?? 10;

export const outcomeText = ({ dbzt, fk }: Pick<MyAuction, 'dbzt' | 'fk'>): string =>
  dbzt === '得标' && fk === '待扣款' ? fk : dbzt;

/**
 * Returns the amount that the field for an actual-paid bid contains at first. This is `xsj_qian`, or `sj_qian` if
 * `xsj_qian` is missing. If both are missing, it is `typed`, the amount from the field for a proxy bid.
 */
export const actualPaidInitialPrice = (
  { xsj_qian, sj_qian }: Pick<MyAuction, 'xsj_qian' | 'sj_qian'>,
  typed: string,
): string =>
  [xsj_qian, sj_qian].map((each) => each.trim()).find((each) => isAtLeast(parseAmount(each), 0.01)) ??
  typed.trim();

/**
 * Returns two amounts, such as "1,200/1,300": what the winner really pays at the current price, and after the next bid. If
 * the second amount is unknown, it is shown as "-".
 */
export function nextPrice({ sj_qian, xsj_qian }: Pick<MyAuction, 'sj_qian' | 'xsj_qian'>): string {
  const next = parseAmount(xsj_qian);
  return `${amountText(sj_qian)}/${isAtLeast(next, 1) ? amountText(next) : '-'}`;
}

interface MyAuctions {
  /** "1": only auctions that the user follows. "2": only auctions that the user has hidden. */
  readonly gz?: string;
  /** Whether to return only auctions in which the user has bid. */
  readonly sfcj?: boolean;
  readonly extra?: JsonObject;
}

export const getMyAuctions = call('user_main/jj_list', {
  fields: (paging: Pagination, { gz, sfcj, extra }: MyAuctions = {}) => ({
    ...paging,
    myjj: '1',
    gz: gz || undefined,
    sfcj: sfcj ? '1' : undefined,
    ...extra,
  }),
  reply: pageOf(MyAuction),
});

/**
 * Returns the auctions of the given domains, but only those in which the user takes part. Each page has up to 500
 * auctions. By default, returns the first page.
 */
export const findMyAuctions = call('user_main/jj_list', {
  fields: (domains: readonly string[], page?: number) => ({
    page,
    yin: '1',
    myjj: '1',
    psize: 500,
    gjz_cha: domains.join(','),
  }),
  reply: pageOf(MyAuction),
});

/** Follows auctions ("gz") or hides them ("yc"). If `isOn` is false, unfollows the auctions or shows them again. */
export const markAuctions = call('p/pl_cz', {
  idempotencyKey: 'repeatable',
  fields: (cz: 'gz' | 'yc', ids: readonly string[], isOn: boolean) => ({
    fs: isOn ? '1' : '2',
    cz,
    ...indexedFields('id', ids),
  }),
});

/**
 * Switches offline bidding on: the server bids up to a budget while the user is away. Without a budget, switches
 * offline bidding off.
 */
export const setOfflineBid = call('user_main/set_jj_chujia', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (id: string, budget: string | undefined) => ({
    id_ym: id,
    ...(budget === undefined ? { zt: '9' } : { qian: budget }),
  }),
  reply: ServerAnswer.parse,
});

// --- WeChat reminders before the end of an auction ---

/** A reminder that the user can switch on. `mc` is its name. */
export const WechatReminder = record({
  lx: text,
  mc: text,
  fs: text,
  /** 1 if the reminder is on. */
  is_sz: int,
});
export type WechatReminder = Infer<typeof WechatReminder>;

export const getWechatReminders = call('user_main/get_jjtx', {
  fields: (id: string) => ({ id }),
  reply: (json) => entries(WechatReminder)(json.data).map(([, reminder]) => reminder),
});

/** `ok` contains the reminders that were set, and `sb` those that failed. */
export const WechatRemindersResult = record({ ok: texts, sb: texts });

/** Replaces all reminders of an auction with the given reminders. */
export const setWechatReminders = call('user_main/add_jjtx_pl', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (id: string, reminders: readonly WechatReminder[]) => ({
    ...indexedFields(
      'lx',
      reminders.map(({ lx, fs }) => `${lx}_${fs}`),
    ),
    id,
  }),
  reply: answerWith(WechatRemindersResult).parse,
});
