/*
 * Lists the auctions of an account and stores its marks, offline limits, reminders and general
 * bidding settings. A list request picks auctions by their state and their relation to the
 * account, then filters and sorts them, and rowOf builds the rows for the page. Limits and
 * reminders are stored in the marks of the auction under the uid of the account, so accounts don't
 * overwrite each other there. The general settings hang on the account instead.
 */
import { domainToUnicode } from 'node:url';
import { byCode, type Conditions, filterRows } from '../conditions';
import { done, type Form, itemsOf, pageOf, refused } from '../reply';
import { type Account, type Auction, formatTime, lazyState, suffixOf } from '../world';
import {
  afterDiscount,
  auctionOf,
  CONDITIONS,
  DEPOSIT,
  inWords,
  isPaidAllowed,
  isRunning,
  leads,
  leastOf,
  mark,
  marksOf,
  nameOf,
  offerOf,
  offlineOf,
  priceOf,
  secondsLeft,
  takesPart,
} from './auctions';
import type { Endpoint } from './index';

interface BidSettings {
  isHidden: boolean;
  /**
   * An amount as text: digits only, or empty. It goes to the app unchanged.
   */
  most: string;
  excluded: string;
}

/** The account's settings for all auctions. */
export const bidSettingsOf = lazyState<Account, BidSettings>(() => ({
  isHidden: false,
  most: '50000',
  excluded: '100020,100321',
}));

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /**
   * Lists running auctions. With `zt` 1, lists ended auctions instead.
   * By default, lists the auctions in which the user takes part. With `gz` 1, lists the auctions that the user follows.
   * With `gz` 2, lists the auctions that the user has hidden.
   */
  'user_main/jj_list': ({ auctions }, form, { account }) => {
    const mine = [...auctions.values()].filter((auction) => {
      // Both sides are booleans, so this drops running auctions when `zt` is 1 and ended ones
      // otherwise.
      if (isRunning(auction) === (form.zt === '1')) return false;
      if (form.gz === '1') return marksOf(auction).followers.has(account.uid);
      if (form.gz === '2') return marksOf(auction).hidden.has(account.uid);
      return takesPart(auction, account);
    });
    // The account's own conditions are spread last, so they replace shared conditions of the same
    // name.
    const found = sorted(filterRows(mine, form, { ...CONDITIONS, ...ownConditions(account) }), form);
    return pageOf(found, form, (auction) => rowOf(auction, account));
  },

  /** The filter options for the list of auctions, from label to value. */
  'user_main/v_jj': ({ auctions }, _, { account }) => {
    // Only auctions with an offer from this account count here, whether they are running or have
    // ended. The set then leaves each suffix once.
    const mine = [...auctions.values()].filter((auction) => offerOf(auction, account));
    const suffixes = [...new Set(mine.map(({ domain }) => suffixOf(domain)))];
    return {
      ...done,
      data: {
        xx: {
          ymhz: {
            不限: '',
            ...Object.fromEntries(suffixes.map((suffix) => [`.${domainToUnicode(suffix)}`, suffix])),
          },
          sclx: { 不限: '', Delete: '1', 预释放: '2', 用户拍卖: '3' },
        },
        yin: Number(bidSettingsOf(account).isHidden),
        nk: 0,
      },
    };
  },

  'p/pl_cz': (world, form, { account }) => {
    // Any `cz` other than 'gz' means hiding.
    const kind = form.cz === 'gz' ? 'followers' : 'hidden';
    for (const id of itemsOf(form, 'id')) mark(world, kind, id, account, form.fs === '1');
    return { ...done, msg: '操作成功' };
  },

  /**
   * Sets the limit `qian` for offline bids. The server places these bids while the user is away. `zt` 9 switches
   * offline bids off.
   */
  'user_main/set_jj_chujia': (world, { id_ym, qian, zt }, { account }) => {
    const auction = auctionOf(world, id_ym);
    // The three-minute limit comes before the look at `zt`, so near the end a request can't switch
    // offline bids off either.
    if (!auction || secondsLeft(auction) < 180) return refused('竞价即将结束，不能设置离线竞价');
    const { budgets } = marksOf(auction);
    // Number gives 0 for an empty text and NaN for a missing or malformed one, so the next branch
    // refuses all of these. The limit itself is stored as text.
    if (zt === '9') budgets.delete(account.uid);
    else if (!Number(qian)) return refused('请输入最高预算');
    else budgets.set(account.uid, qian!);
    return { ...done, msg: zt === '9' ? '已取消离线竞价' : '设置成功' };
  },

  'user_main/get_jjtx': (world, { id }, { account }) => {
    const auction = auctionOf(world, id);
    if (!auction) return refused('竞价信息不存在');
    // An account that never chose reminders has no entry, and then all four options show as off.
    const set = marksOf(auction).reminders.get(account.uid) ?? [];
    const options = [5, 10, 30, 60].map((minutes) => {
      // This code has to match what `user_main/add_jjtx_pl` stores: a stored 'wx_10' turns on the
      // option for 10 minutes.
      const code = `wx_${minutes}`;
      return [code, { lx: 'wx', fs: minutes, mc: `结束前${minutes}分钟`, is_sz: set.includes(code) ? 1 : 0 }];
    });
    return { ...done, data: Object.fromEntries(options) as object };
  },
  'user_main/add_jjtx_pl': (world, form, { account }) => {
    const auction = auctionOf(world, form.id);
    if (!auction) return refused('竞价信息不存在');
    // The new list replaces the old one, so a reminder that the request leaves out is switched
    // off.
    marksOf(auction).reminders.set(account.uid, itemsOf(form, 'lx'));
    return { ...done, msg: '设置成功', data: { ok: itemsOf(form, 'lx'), sb: [] } };
  },

  'user_main/yc_jjid': (_, { zt }, { account }) => {
    bidSettingsOf(account).isHidden = zt === '1';
    return { ...done, msg: '设置成功' };
  },
  'user_zh/chavbset': (_, { lx }, { account }) =>
    lx === '最大出价金额' ? { ...done, data: bidSettingsOf(account).most } : refused('没有该设置'),
  'user_main/set_cjqian': (_, { data = '' }, { account }) => {
    if (!/^\d*$/.test(data)) return refused('金额格式不正确');
    bidSettingsOf(account).most = data;
    return { ...done, msg: '设置成功' };
  },
  'user_main/v_jj_okuid': (_, _form, { account }) => ({ ...done, data: bidSettingsOf(account).excluded }),
  'user_main/jj_okid': (_, { okuid = '' }, { account }) => {
    if (!/^(\d+(,\d+)*)?$/.test(okuid)) return refused('UID格式不正确');
    bidSettingsOf(account).excluded = okuid;
    return { ...done, msg: '保存成功' };
  },
};

/**
 * Conditions that depend on the account. The first four accept every row: `user_main/jj_list` has
 * already applied `zt` and `gz`, and `myjj` and `yin` don't narrow the list.
 */
const ownConditions = (account: Account): Conditions<Auction> => ({
  myjj: () => true,
  yin: () => true,
  zt: () => true,
  gz: () => true,
  sfcj: (auction) => !!offerOf(auction, account),
  lxzt: byCode({ 1: (auction) => leads(auction, account), 2: (auction) => !leads(auction, account) }),
  zts: byCode({
    1: (auction) => leads(auction, account),
    2: (auction) => !leads(auction, account),
    // No auction ever matches this code, so the list comes back empty.
    3: () => false,
  }),
});

/**
 * Sorts the given array in place, by price if `field` is 'qian' and by end time otherwise. The
 * order is ascending unless the form asks for 'desc'. Without a field, ended auctions are reversed
 * too, so the latest end comes first, while running ones start with the next to end.
 */
function sorted(found: Auction[], { field, order, zt }: Form): Auction[] {
  const of = field === 'qian' ? priceOf : ({ ends }: Auction) => ends;
  found.sort((a, b) => of(a) - of(b));
  return order === 'desc' || (!field && zt === '1') ? found.reverse() : found;
}

function rowOf(auction: Auction, account: Account) {
  const { id, domain, step, ends, bids } = auction;
  const price = priceOf(auction);
  // In a running auction this only means that the account leads at the moment. The row reads it as
  // a win once the auction has ended.
  const won = leads(auction, account);
  // The default applies only while `paid` is undefined. Then ids divisible by 5 count as unpaid:
  // 10 is unpaid and 11 is paid. A stored false stays false.
  const { followers, proxies, paid = id % 5 !== 0 } = marksOf(auction);
  // Without a proxy bid this is 0, and the deposit is then worked out from the current price. With
  // one, the higher of the two counts.
  const own = proxies.get(account.uid) ?? 0;
  return {
    ...offlineOf(auction, account),
    id,
    ym: domain,
    jssj: formatTime(ends),
    sysj: secondsLeft(auction),
    shengsj_sc: inWords(secondsLeft(auction)),
    iflx: won ? 1 : 0,
    gz: followers.has(account.uid) ? 1 : 0,
    qian: String(price),
    dqian: won ? String(Math.ceil(Math.max(own, price) * DEPOSIT)) : '0',
    dlqian: won ? String(own) : '0',
    lxuid_sc2: won ? '' : `<b>${nameOf(bids.at(-1)?.uid ?? 0, account)}</b>`,
    zdqian: String(leastOf(auction)),
    xqian: String(step),
    ...(id % 3 === 1 && { dl_ts: '外部', wbqian: price + step, wbqianzt: id % 2 }),
    sj_qian: String(afterDiscount(price)),
    xsj_qian: String(afterDiscount(leastOf(auction))),
    ifsjchu: isPaidAllowed(auction) ? 1 : 0,
    zdcj: String(offerOf(auction, account)?.price ?? ''),
    bz: account.notes.get(domain) ?? '',
    ...(!isRunning(auction) && {
      dbzt: won ? '得标' : '失标',
      dbid: String(bids.at(-1)?.uid ?? ''),
      fk: won ? (paid ? '已付款' : '待扣款') : '',
    }),
  };
}
