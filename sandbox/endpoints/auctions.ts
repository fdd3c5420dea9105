import { domainToUnicode } from 'node:url';
import { type Conditions, filterRows, nameConditions, numberRange, oneOf, sortRows } from '../conditions';
import { done, pageOf, refused, type Reply } from '../reply';
import {
  type Account,
  ACCOUNTS,
  type Auction,
  formatDay,
  formatTime,
  lazyState,
  type World,
  yuan,
} from '../world';
import type { Endpoint, OpenEndpoint } from './index';
import { tellHall } from './messages/messages';
import { earn } from './settlement';

/** The price of the right to bid, in yuan. Only some auctions need this right. */
const FEE = 30;
/** The share of a bid that is frozen as a deposit. */
export const DEPOSIT = 0.1;
/** The server closes an auction this long after its end. */
const CLOSING_MS = 3000;

/** The settings and purchases of all accounts for one auction. The keys are the `uid` of the accounts. */
interface Marks {
  readonly followers: Set<number>;
  readonly hidden: Set<number>;
  /** The accounts that have bought the right to bid. */
  readonly entered: Set<number>;
  /** The limits of the proxy bids, by account. */
  readonly proxies: Map<number, number>;
  /** The limits of the offline bids, by account. The server places offline bids while the user is away. */
  readonly budgets: Map<number, string>;
  readonly reminders: Map<number, readonly string[]>;
  closing?: NodeJS.Timeout;
  /** Whether the winner had enough money. Undefined until the auction is closed. */
  paid?: boolean;
}
export const marksOf = lazyState(({ id }: Auction): Marks => ({
  followers: new Set(id % 6 === 0 ? [ACCOUNTS[0].uid] : []),
  hidden: new Set(id % 40 === 1 ? [ACCOUNTS[0].uid] : []),
  entered: new Set(),
  proxies: new Map(),
  budgets: new Map(id % 5 === 0 ? [[ACCOUNTS[0].uid, '2000']] : []),
  reminders: new Map(),
}));

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'p/get_list_app': ({ auctions }, form, { account }) => {
    const running = [...auctions.values()].filter(isRunning);
    const found = sortRows(filterRows(running, form, CONDITIONS), form, [
      priceOf,
      ({ ends }) => ends,
      ({ domain }) => domain.indexOf('.'),
    ]);
    return pageOf(found, form, (auction) => ({
      id: auction.id,
      ym: auction.domain,
      sysj: inWords(secondsLeft(auction)),
      qian: String(priceOf(auction)),
      jssj: formatTime(auction.ends),
      cd: String(auction.domain.indexOf('.')),
      jj: aboutOf(auction),
      jj_icon2: iconsOf(auction),
      yd: rightOf(auction, account),
      cr_qian2: String(FEE),
    }));
  },

  /** Returns one auction, by its id or its domain. */
  'p/get_xq': (world, { id }, { account }) => {
    const auction = auctionOf(world, id);
    return auction ? { ...done, data: detailsOf(auction, account) } : refused('竞价信息不存在');
  },
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** The last ten bids of an auction, newest first. */
  'p/get_cjjl': (world, { id }, { account }) => {
    const auction = auctionOf(world, id);
    if (!auction) return refused('竞价信息不存在');
    const { proxies } = marksOf(auction);
    const bids = auction.bids.slice(-10).reverse();
    return {
      ...done,
      msg: bids.length > 0 ? '' : '还没有人出价',
      data: bids.map(({ uid, price, at }) => ({
        uid: nameOf(uid, account),
        qian: String(price),
        sj: formatTime(at).slice(5),
        dl: (proxies.get(uid) ?? 0) > price ? 1 : 0,
      })),
    };
  },

  /**
   * Bids `jg` yuan. With `ifsjchu`, `jg` is what an agent really pays, after the discount. If the account needs the right
   * to bid, also buys this right. With `fs` 2, only buys the right.
   */
  'p/chujia': (world, { id, jg = '', fs, ifsjchu }, { account }) => {
    const auction = auctionOf(world, id);
    if (!auction || !isRunning(auction)) return refused('竞价已结束');
    if (!/^\d{1,8}$/.test(jg)) return refused('出价金额格式错误');
    if (ifsjchu && !isPaidAllowed(auction)) return refused('该域名不支持实付出价');
    if (fs !== '2') return bid(world, auction, account, ifsjchu ? beforeDiscount(Number(jg)) : Number(jg));
    if (rightOf(auction, account) !== 0) return refused('您已有出价资格');
    const short = world.charge(account, FEE * 100, 6, auction.domain);
    if (short) return short;
    marksOf(auction).entered.add(account.uid);
    return { ...done, msg: '闯入成功', ifcr: '1' };
  },

  'p/add_gz': (world, { id, fs }, { account }) => mark(world, 'followers', id, account, fs === '1'),
  'p/add_yc': (world, { id, fs }, { account }) => mark(world, 'hidden', id, account, fs === '1'),
  'p/addbz': (_, { ym = '', bz = '' }, { account }) => {
    account.notes.set(ym, bz);
    return { ...done, msg: '修改成功' };
  },

  /** The rankings of the auction hall. */
  'app/jjbang': ({ auctions }) => {
    const running = [...auctions.values()].filter(isRunning).sort((a, b) => priceOf(b) - priceOf(a));
    const row = (auction: Auction) => ({
      id: auction.id,
      ym: auction.domain,
      sysj: inWords(secondsLeft(auction)),
    });
    const bidders = running
      .slice(0, 8)
      .map(({ id }, place) => ({ uid: 2000 + (id % 7000), cjcs: 40 - place * 3 }));
    return {
      ...done,
      data: { hmjj: running.slice(0, 12).map(row), dkjj: bidders, cnxh: running.slice(20, 24).map(row) },
    };
  },
};

export const auctionOf = ({ auctions }: World, name = ''): Auction | undefined =>
  auctions.get(Number(name)) ??
  [...auctions.values()].findLast(({ domain }) => [domain, domainToUnicode(domain)].includes(name));

export const nameOf = (uid: number, { uid: own }: Account): string =>
  uid === own ? `您(${uid % 10_000})` : `${String(uid)[0]}**${uid % 10}(${uid % 10_000})`;

/**
 * Whether the account may bid. 0: only after buying the right to bid. 1: yes, the account has already bid or bought
 * this right. 2: yes, every account may bid.
 */
function rightOf(auction: Auction, account?: Account): number {
  if (account && (offerOf(auction, account) || marksOf(auction).entered.has(account.uid))) return 1;
  return auction.id % 3 === 0 ? 0 : 2;
}
export const isPaidAllowed = ({ id }: Auction): boolean => id % 2 === 0;
/** Returns what an agent really pays for a bid: 10 % less, rounded up to whole yuan. */
export const afterDiscount = (price: number): number => Math.ceil((price * 9) / 10);
/** Returns the highest bid for which an agent really pays no more than `budget`. */
const beforeDiscount = (budget: number): number => Math.floor((budget * 10) / 9);
const aboutOf = ({ id }: Auction): string => ['双拼，品牌词', '', '行业词，适合建站', '--'][id % 4]!;
const iconsOf = ({ id }: Auction): readonly string[] => (id % 7 === 0 ? ['bd_rz', 'ymly'] : []);
export const leastOf = (auction: Auction): number =>
  auction.bids.length > 0 ? priceOf(auction) + auction.step : auction.start;

/**
 * Places a proxy bid with the limit `most`. The server only bids as much as is necessary to lead. To take the lead,
 * `most` must be higher than the limit of the current leader. If the account needs the right to bid, it also pays the fee,
 * but only if the bid is accepted.
 */
function bid(world: World, auction: Auction, account: Account, most: number): Reply {
  const { domain, bids, step } = auction;
  const { proxies } = marksOf(auction);
  const least = leastOf(auction);
  if (most < least) return refused(`出价不能低于当前最低出价${least}元`);
  const { uid } = account;
  const deposit = Math.ceil(most * DEPOSIT) * 100;
  const fee = rightOf(auction, account) === 0 ? FEE * 100 : 0;
  const short =
    (fee > 0 && world.insufficientFunds(account, deposit + fee)) ||
    world.replaceFreeze(account, deposit, '竞价冻结', domain);
  if (short) return short;
  if (fee > 0) world.pay(account, fee, 6, domain);
  const leader = bids.at(-1);
  proxies.set(uid, most);
  closeInTime(world, auction);
  if (leader?.uid === uid) return { ...done, msg: '代理价已修改，当前领先' };
  const other = leader && Math.max(leader.price, proxies.get(leader.uid) ?? 0);
  const leads = other === undefined || most > other;
  const price = leads ? Math.min(most, Math.max(least, (other ?? 0) + step)) : most;
  const at = Date.now();
  bids.push({ uid, price, at });
  if (!leads) bids.push({ uid: leader!.uid, price: Math.min(other, most + step), at });
  const loser = leads ? leader && world.accounts.get(leader.uid) : account;
  if (loser) world.release(loser, domain);
  tellHall(world, { uid, name: String(uid % 10_000), text: '', domain, price });
  return { ...done, msg: leads ? '出价成功，当前领先' : '出价成功，但已被他人的代理价超过' };
}

/**
 * Closes an auction after its end: the highest bidder pays the highest bid and gets the domain. If the end has been
 * postponed, waits for the new end.
 */
function closeInTime(world: World, auction: Auction): void {
  const { domain, bids } = auction;
  const marks = marksOf(auction);
  clearTimeout(marks.closing);
  marks.closing = setTimeout(
    () => {
      if (isRunning(auction)) return closeInTime(world, auction);
      const winner = world.accounts.get(bids.at(-1)!.uid);
      if (!winner) return;
      world.release(winner, domain);
      marks.paid = !world.charge(winner, priceOf(auction) * 100, 6, domain);
      if (!marks.paid) return;
      const { uid: owner } = winner;
      world.add({ ...world.domains.get(domain), name: domain, owner, received: Date.now(), group: 0 });
      earn(world.accounts.get(auction.seller ?? 0), '域名拍卖', priceOf(auction), domain);
    },
    Math.max(0, auction.ends - Date.now()) + CLOSING_MS,
  );
  marks.closing.unref();
}

export function mark(
  world: World,
  kind: 'followers' | 'hidden',
  id: string | undefined,
  { uid }: Account,
  isOn: boolean,
): Reply {
  const auction = auctionOf(world, id);
  if (!auction) return refused('竞价信息不存在');
  if (isOn) marksOf(auction)[kind].add(uid);
  else marksOf(auction)[kind].delete(uid);
  return { ...done, msg: isOn ? '设置成功' : '取消成功' };
}

function detailsOf(auction: Auction, account?: Account) {
  const { id, domain, step, ends, bids } = auction;
  const { followers, hidden, proxies } = marksOf(auction);
  const { uid = 0, balance = 0, frozen = 0 } = account ?? {};
  const leader = bids.at(-1);
  const isPublic = id % 4 !== 0;
  return {
    ...(account && offlineOf(auction, account)),
    id,
    ym: domain,
    sysj: secondsLeft(auction),
    jssj: formatTime(ends),
    zt: Date.now() > ends + CLOSING_MS ? 1 : 0,
    iflx: account && leads(auction, account) ? 1 : 0,
    yd: rightOf(auction, account),
    gz: followers.has(uid) ? 1 : 0,
    isyc: hidden.has(uid) ? 1 : 0,
    ifsjchu: isPaidAllowed(auction) ? 1 : 0,
    qian: String(priceOf(auction)),
    qian_sc: String(priceOf(auction)),
    zdqian: String(leastOf(auction)),
    xqian: String(step),
    sj_qian: String(afterDiscount(priceOf(auction))),
    xsj_qian: String(afterDiscount(leastOf(auction))),
    bzj: String(DEPOSIT),
    bzj2: id % 2 === 0 ? 2000 : 0,
    yue: yuan(balance - frozen),
    cr_qian: String(FEE),
    dlqian: (leader?.uid === uid && proxies.get(uid)) || 0,
    lxuid_sc: leader ? (isPublic ? nameOf(leader.uid, { uid } as Account) : '保密') : '暂无',
    lxurl: isPublic ? '' : 'help/35.htm',
    bz_sc: account?.notes.get(domain) ?? '',
    jj: aboutOf(auction),
    jj_icon2: iconsOf(auction),
    sclx_txt: 'Delete',
    sclx_ts: '域名过期后未续费，由注册局删除后重新竞价。',
    xdata: [
      { k: '金牌显示', v: `<font color="red">可省${step}元</font>` },
      { k: '外部价格', v: `${priceOf(auction) + step}元` },
      { k: '实付价格', v: `${afterDiscount(priceOf(auction))}元` },
    ],
  };
}

/** The state of the account's offline bidding in an auction. */
export function offlineOf(auction: Auction, { uid }: Account) {
  const budget = marksOf(auction).budgets.get(uid);
  const isOver = secondsLeft(auction) < 180;
  const [lxjj_zt, lxjj_zttxt] = !budget ? [9, '未开启'] : isOver ? [2, '已关闭'] : [0, '运行中'];
  return {
    lxjj_zt,
    lxjj_zttxt,
    lxjj_zdcj: budget ?? '0',
    lxjj_sm: budget ? (isOver ? '竞价即将结束，不再执行' : '等待执行') : '',
    lxjj_gxsj: budget ? formatTime() : '',
  };
}

export const isRunning = ({ ends }: Auction): boolean => ends > Date.now();
export const secondsLeft = ({ ends }: Auction): number => Math.max(0, Math.round((ends - Date.now()) / 1000));
export const priceOf = ({ bids, start }: Auction): number => bids.at(-1)?.price ?? start;
/** Returns the highest bid of an account. Undefined if it hasn't bid. */
export const offerOf = ({ bids }: Auction, { uid }: Account) => bids.findLast((bid) => bid.uid === uid);
/**
 * Whether the account takes part in an auction: it has bid or bought the right to bid, and hasn't hidden the auction.
 */
export function takesPart(auction: Auction, account: Account): boolean {
  const { entered, hidden } = marksOf(auction);
  return (!!offerOf(auction, account) || entered.has(account.uid)) && !hidden.has(account.uid);
}
/** The number of running auctions in which the account takes part. */
export const biddingIn = ({ auctions }: World, account: Account): number =>
  [...auctions.values()].filter((auction) => isRunning(auction) && takesPart(auction, account)).length;
export const leads = ({ bids }: Auction, { uid }: Account): boolean => bids.at(-1)?.uid === uid;

/** Filters for the remaining time of an auction, in seconds. The keys are the codes in requests. */
const TIMES: Readonly<Record<string, (seconds: number) => boolean>> = {
  999: (left) => left > 30,
  998: (left) => left > 60,
  995: (left) => left < 15 * 60,
  997: (left) => left < 30 * 60,
  996: (left) => left < 60 * 60,
};

export const CONDITIONS: Conditions<Auction> = {
  ...nameConditions(({ domain }) => domain),
  ...numberRange('qian', priceOf),
  ...numberRange('jg', priceOf),
  jssj: (auction, value) => TIMES[value]?.(secondsLeft(auction)) ?? formatDay(auction.ends) === value,
  /** How the domain came up for auction: 1 after its deletion, 2 before its deletion, 3 auctioned by a user. */
  sclx: oneOf(({ id, seller }) => (seller ? 3 : (id % 2) + 1)),
};

export function inWords(seconds: number): string {
  const [days, hours, minutes] = [seconds / 86_400, (seconds / 3600) % 24, (seconds / 60) % 60].map(
    Math.floor,
  );
  return days ? `${days}天${hours}时` : hours ? `${hours}时${minutes}分` : `${minutes}分${seconds % 60}秒`;
}
