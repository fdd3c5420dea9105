import { roundUpToYuan } from '#/base/bids';
import { parseAmount } from '#/base/money';
import { amount, entries, type Infer, int, intOr, type JsonObject, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call, indexedFields } from '../call';
import { answerWith, pageOf, ServerAnswer } from '../replies';

/**
 * An auction that the user takes part in, at the price `qian`. Bids are made by proxy, up to `zdqian`, or at the amount
 * `sj_qian` that is really paid.
 */
export const MyAuction = record({
  id: text,
  ym: text,
  jssj: text,
  /** How many seconds are left. */
  sysj: int,
  /** 1: the user leads. */
  iflx: int,
  /** What is frozen of the user's money. */
  dqian: text,
  dlqian: text,
  /** How long it still lasts, in words. */
  shengsj_sc: text,
  lxuid_sc: text,
  qian: text,
  /** Who leads, as HTML. */
  lxuid_sc2: text,
  zdqian: text,
  /** When either isn't empty, the price `wbqian` elsewhere is known. */
  dl_ts: text,
  tc_ts: text,
  tc_num: int,
  wbqian: amount,
  /** 1: the price elsewhere calls for attention. */
  wbqianzt: int,
  /** 1: the user follows it. */
  gz: int,
  nk: text,
  sj_qian: text,
  /** The next amount that can be paid. */
  xsj_qian: text,
  /** 1: bids at the amount that is really paid are allowed. */
  ifsjchu: int,
  /** The most that the user has offered. */
  zdcj: text,
  /** Bids while the user is away: up to which budget, how, since when, and in what state, see `offlineBidState`. */
  lxjj_zdcj: text,
  lxjj_sm: text,
  lxjj_gxsj: text,
  lxjj_zttxt: text,
  lxjj_zt: intOr(9),
  /** Once it has ended: whether the user has won, and who has. */
  dbzt: text,
  dbid: text,
  bz: text,
  /** By how much a bid raises the price. */
  xqian: text,
  /** Whether a won domain is paid. */
  fk: text,
});
export type MyAuction = Infer<typeof MyAuction>;

export const minBidPrice = ({ zdqian }: Pick<MyAuction, 'zdqian'>): number => roundUpToYuan(zdqian);

export const step = ({ xqian }: Pick<MyAuction, 'xqian'>): number =>
  /\d/.test(xqian) ? roundUpToYuan(xqian) : 10;

export const outcomeText = ({ dbzt, fk }: Pick<MyAuction, 'dbzt' | 'fk'>): string =>
  dbzt === '得标' && fk === '待扣款' ? fk : dbzt;

/** What a bid at the amount really paid starts from; without any such amount, from the one `typed` for the proxy. */
export const actualPaidInitialPrice = (
  { xsj_qian, sj_qian }: Pick<MyAuction, 'xsj_qian' | 'sj_qian'>,
  typed: string,
): string =>
  [xsj_qian, sj_qian].map((each) => each.trim()).find((each) => parseAmount(each) > 0) ?? typed.trim();

/** What is paid now, and after the next bid. */
export function nextPrice({ sj_qian, xsj_qian }: Pick<MyAuction, 'sj_qian' | 'xsj_qian'>): string {
  const next = parseAmount(xsj_qian);
  return `${sj_qian}/${next < 1 ? '-' : next}`;
}

interface MyAuctions {
  /** "1" those that the user follows, "2" those that are hidden. */
  readonly gz?: string;
  /** Only those with a bid of the user. */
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

/** Which of these domains the user bids for: the first 500 or, of more than that, a further `page`. */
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

/** Follows ("gz") or hides ("yc") auctions, or no longer does. */
export const markAuctions = call('p/pl_cz', {
  idempotencyKey: 'repeatable',
  fields: (cz: 'gz' | 'yc', ids: readonly string[], isOn: boolean) => ({
    fs: isOn ? '1' : '2',
    cz,
    ...indexedFields('id', ids),
  }),
});

/** Lets the server bid up to a budget while the user is away; without one it no longer does. */
export const setOfflineBid = call('user_main/set_jj_chujia', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (id: string, budget: string | undefined) => ({
    id_ym: id,
    ...(budget === undefined ? { zt: '9' } : { qian: budget }),
  }),
  reply: ServerAnswer.parse,
});

// --- Reminders of the end, by WeChat ---

/** A reminder `mc` that the user can have. */
export const WechatReminder = record({
  lx: text,
  mc: text,
  fs: text,
  /** 1: it is set. */
  is_sz: int,
});
export type WechatReminder = Infer<typeof WechatReminder>;

export const getWechatReminders = call('user_main/get_jjtx', {
  fields: (id: string) => ({ id }),
  reply: (json) => entries(WechatReminder)(json.data).map(([, reminder]) => reminder),
});

/** The reminders that were set, and those that weren't. */
export const WechatRemindersResult = record({ ok: texts, sb: texts });

/** Sets these reminders for an auction, and no others. */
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
