/*
 * Answers the requests for an account's own data: its profile, totals, counters and service
 * contacts. Each handler is looked up by its request path and returns the shared `done` reply,
 * usually with a `data` object computed from the account at that moment. Three handlers build on
 * `profileOf`, which in turn takes its amounts from `moneyOf` and `turnover`. The handlers only
 * read state, except the one that resets `fromService`.
 */
import { done } from '../reply';
import { type Account, DAY, type World, yuan } from '../world';
import type { Endpoint } from './index';

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/app_index': (world, _, { account }) => {
    const { coupons, conversations } = account;
    // A coupon counts only while it is unused and its end lies in the future, so one that ends
    // exactly now is left out.
    const data = {
      ...profileOf(account),
      msgsl: conversations.reduce((sum, { unread }) => sum + unread, 0),
      yhqsl: coupons.filter(({ until, used }) => !used && until > Date.now()).length,
      ymsl: countsOf(world, account),
      kefudz: '',
    };
    return { ...done, data };
  },

  'user_main/u_info': (_, __, { account }) => {
    const services = {
      gjisrz: 0,
      gjrz_iskq: 0,
      wxrz: 0,
      mfabd: 0,
      sjdl: account.phoneSignsIn ? 1 : 0,
      dlyz: account.confirmsSignIn ? 1 : 0,
    };
    return { ...done, data: { ...profileOf(account), ...services, msg: '' } };
  },

  'user_main/index_data': (_, __, { account }) => {
    const manager = { data: { qq: '800168168', sj: '4000168168', xm: '小沙' } };
    return { ...done, data: { ...profileOf(account), zhmc: account.name, hy: 0, isjpdp: '0', kf: manager } };
  },

  'user_qt/huo_kfxx_wdsl': (_, __, { account }) => ({
    ...done,
    data: { wd_num: String(account.fromService) },
  }),

  'user_qt/qc_kfxx_wdsl': (_, __, { account }) => {
    // The account object keeps this change, so `user_qt/huo_kfxx_wdsl` then returns "0" until the
    // counter rises again.
    account.fromService = 0;
    return done;
  },

  /** A notice about bargains, which apps show once. */
  'user_main/tanxiaoxi': () => ({ ...done, data: { id: '', bt: '', nr: '', sj: '' } }),

  'user_zh/kefu': ({ site }) => {
    const codes = { wxewm: `${site.url}pub/img/kf/sha.png`, qqewm: `${site.url}pub/img/kf/qq.png` };
    const usual = { mrdh: '4000168168', mrqq: '800168168' };
    return { ...done, data: { sj: '13800138000', qq: '800168168', xm: '小沙', ...usual, ...codes } };
  },
};

/** The account's money, in yuan. */
export const moneyOf = ({ balance, frozen }: Account) => ({
  zqian: yuan(balance),
  dqian: yuan(frozen),
  kqian: yuan(balance - frozen),
});

/**
 * `baohu` is 1 only for 'on', so the states 'unset' and 'off' look the same here. `rz` follows
 * from `holder`: an empty holder gives 0.
 */
function profileOf(account: Account) {
  const { uid, name, phone, holder, points, protection } = account;
  const { spent, charged } = turnover(account);
  return {
    ...moneyOf(account),
    xfqian: spent,
    czqian: charged,
    uid,
    zh: name,
    sj: phone,
    rz: holder ? 1 : 0,
    rzxm: holder,
    jf: points,
    baohu: protection === 'on' ? 1 : 0,
    isdl: account.isAgent ? 1 : 0,
    ishy: 0,
    hydqsj: '',
  };
}

/** What was spent and what was paid in. */
export function turnover({ movements }: Account) {
  // The sign of an amount doesn't matter: movements of -30 (kind 2) and -20 (kind 3) add 50 to
  // what was spent. Kinds in neither list count nowhere.
  const sum = (kinds: readonly number[]) =>
    movements.reduce((total, { kind, amount }) => total + (kinds.includes(kind) ? Math.abs(amount) : 0), 0);
  return { spent: yuan(sum([2, 3, 4, 6])), charged: yuan(sum([1])) };
}

/**
 * The counts overlap, because one domain can pass several tests. `jjdq` leaves out domains that
 * have already expired.
 */
export function countsOf(world: World, account: Account) {
  const domains = world.domainsOf(account);
  // Both collections are searched by domain name, and only the account's own domains are looked up
  // in them.
  const { onSale, atAuction } = world.offered();
  const now = Date.now();
  return {
    wdym: domains.length,
    dfk: domains.filter(({ state }) => state === 100).length,
    jjdq: domains.filter(({ expires }) => expires > now && expires < now + 30 * DAY).length,
    csz: domains.filter(({ name }) => onSale.has(name)).length,
    jjz: domains.filter(({ name }) => atAuction.has(name)).length,
    ydz: [...world.backorders.values()].filter(({ uid, state }) => uid === account.uid && state === 'waiting')
      .length,
  };
}
