import {
  byCode,
  type Conditions,
  dateRange,
  filterRows,
  nameConditions,
  numberRange,
  sortRows,
} from '../../conditions';
import { done, pageOf, refused, type Reply } from '../../reply';
import {
  type Account,
  DAY,
  formatDay,
  formatTime,
  historyOf,
  lazyState,
  type Listing,
  suffixOf,
  type World,
} from '../../world';
import type { Endpoint, OpenEndpoint } from '../index';
import { lastOffer, offersTaken } from '../offers';
import { earn } from '../settlement';

/** The changed prices that the user was asked to confirm, by listing id. */
const newPricesOf = lazyState(() => new Map<number, number>());

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /**
   * Buys a listing. If its price isn't the price `jg` that the user saw, the user first has to confirm the new price
   * with `tongyi` 1.
   */
  'ykj/buy': (world, { id, jg, tongyi }, { account }) => {
    const listing = world.listings.get(Number(id));
    if (listing?.state !== 'on sale') return { ...refused('该域名已下架或已售出'), id };
    const about = { id, ym: listing.domain, qian: String(listing.price) };
    if (listing.seller === account.uid) return { ...refused('不能购买自己出售的域名'), ...about };
    const asked = newPricesOf(account);
    const agrees = tongyi === '1' && asked.get(listing.id) === listing.price;
    if (Number(jg) !== listing.price && !agrees) {
      asked.set(listing.id, listing.price);
      return { ...refused(`价格已变为${listing.price}元，是否继续购买？`), ...about, ty: '1' };
    }
    if (account.balance - account.frozen < listing.price * 100)
      return { ...refused('余额不足，请先充值'), ...about, cz: 'cz' };
    world.sell(listing, account);
    earn(world.accounts.get(listing.seller), '一口价', listing.price, listing.domain);
    return { ...done, msg: '购买成功', ...about };
  },

  'ykj/add_gz': (world, { id }, { account }) => follow(world, id, account, true),
  'ykj/qx_gz': (world, { id }, { account }) => follow(world, id, account, false),
  'ykj/pl_qxgz': ({ listings }, { id = '' }, { account }) => {
    for (const each of id.split(',')) listings.get(Number(each))?.followers.delete(account.uid);
    return { ...done, msg: '取消关注成功' };
  },
};

/** The results of the safety checks, by the name of the check. */
const FOUND: Readonly<Record<string, string>> = {
  qqjc: '<font color="green">正常</font>',
  weixin: '<font color="green">未拦截</font>',
  qiang: '<font color="green">未被墙</font>',
  beian_hmd: '<font color="red">有黑名单记录</font>',
};

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'ykj/get_xq': (world, { id }, { account }) => {
    const listing = world.listings.get(Number(id));
    return listing ? { ...done, data: detailsOf(world, listing, account) } : refused('该域名不存在或已删除');
  },

  'ykj/cha': (_, { do: check = '' }) =>
    FOUND[check] ? { ...done, msg: FOUND[check] } : refused('没有这项检测'),

  /** The listings on sale. With `zt` 1, the sold ones. */
  'ykj/get_list_app': (world, form, { account }) => {
    const wanted = form.zt === '1' ? 'sold' : 'on sale';
    const all = [...world.listings.values()].filter(({ state }) => state === wanted);
    const found = filterRows(all, form, conditionsOf(world, account));
    const ofShop = form.tao && SHOP_ORDERS[form.jgpx ?? ''];
    if (ofShop) found.sort((a, b) => ofShop(world, a) - ofShop(world, b));
    else {
      sortRows(found, form, [
        ({ price }) => price,
        ({ domain }) => world.domains.get(domain)!.expires,
        ({ domain }) => domain.indexOf('.'),
      ]);
    }
    return pageOf(found, form, (listing) => rowOf(world, listing, account));
  },
};

/** The sort orders for a single shop. Each code has a fixed direction. */
const SHOP_ORDERS: Readonly<Record<string, (world: World, listing: Listing) => number>> = {
  0: (_, { id }) => id,
  1: (_, { domain }) => domain.indexOf('.'),
  3: (_, { price }) => price,
  5: (_, { since }) => since,
  7: ({ domains }, { domain }) => domains.get(domain)!.registered,
  17: (_, { price }) => -price,
  29: (_, { domain }) => -historyOf(domain).years,
  37: ({ domains }, { domain }) => domains.get(domain)!.expires,
  999: () => Math.random() - 0.5,
  // Ratings by search engines and other services. The sandbox makes them up.
  ...Object.fromEntries(
    [9, 11, 13, 19, 21, 23, 25, 27, 33, 39].map((code) => [
      code,
      (_: World, { id }: Listing) => (id * code) % 97,
    ]),
  ),
};

function follow(world: World, id: string | undefined, { uid }: Account, follows: boolean): Reply {
  const listing = world.listings.get(Number(id));
  if (!listing) return refused('该域名已下架');
  if (follows) listing.followers.add(uid);
  else listing.followers.delete(uid);
  return { ...done, msg: follows ? '关注成功' : '取消关注成功', id };
}

export const shownName = ({ domain, hidden }: Listing): string =>
  hidden ? `${domain[0]}***.${suffixOf(domain)}` : domain;

/** Returns the seller's `uid`. `shop` is this `uid`, or the address of the shop that each listing contains. */
const shopIn = (shop: string): number => Number(decodeURIComponent(shop).split('/').at(-1));

const isGuaranteed = ({ id }: Listing) => id % 10 === 0;

/** The conditions that this market can be filtered by. */
function conditionsOf(world: World, viewer?: Account): Conditions<Listing> {
  const of = ({ domain }: Listing) => world.domains.get(domain)!;
  const now = Date.now();
  const listedFor = (limit: number) => (listing: Listing) => now - listing.since < limit * DAY;
  const soldFor = (from: number, to: number) => (listing: Listing) => {
    const ago = (Date.parse(formatDay(now)) - Date.parse(formatDay(listing.sold))) / DAY;
    return ago >= from && ago <= to;
  };
  return {
    ...nameConditions(({ domain }) => domain),
    ...numberRange('jg', ({ price }) => price),
    ...numberRange('dqsj', (listing) => Math.floor((of(listing).expires - now) / DAY)),
    ...dateRange('zcsj', (listing) => of(listing).registered),
    dx_fs: byCode({ 2: isGuaranteed }),
    pxsj: byCode({ 1: listedFor(1), 3: listedFor(3), 7: listedFor(7) }),
    gzsx: byCode({ 1: (listing) => !!viewer && listing.followers.has(viewer.uid) }),
    zt: () => true,
    /**
     * When the listing was sold: 1 today, 2 yesterday, 3 the day before yesterday, 7 in the last 30 days, 9 in the last
     * year.
     */
    cjsj: byCode({
      1: soldFor(0, 0),
      2: soldFor(1, 1),
      3: soldFor(2, 2),
      7: soldFor(0, 30),
      9: soldFor(0, 365),
    }),
    /** `tao` is a single shop. `zuuid` is "all" for all sellers in the account's group, or a list of their `uid`s. */
    tao: (listing, shop) => shopIn(shop) === listing.seller,
    zuuid: ({ seller }, uids) =>
      uids === 'all' ? world.accounts.has(seller) : uids.split(',').includes(String(seller)),
  };
}

const STATES = { 'on sale': ['0', '出售中'], sold: ['1', '已出售'], 'taken off': ['2', '已下架'] } as const;

/** `ykjkj_dongbl` is the deposit for an offer, as a share of its amount. */
function detailsOf(world: World, listing: Listing, viewer?: Account) {
  const { domain, price, state, sold } = listing;
  const { registered, registrar, received } = world.domains.get(domain)!;
  const [zt, zttxt] = STATES[state];
  const { kjbl, tjkj } = offersTaken(world, listing);
  return {
    ...rowOf(world, listing, viewer),
    uid: listing.seller,
    qian: String(price),
    zt,
    zttxt,
    zcsj: formatDay(registered),
    zcs: registrar,
    dbsj: formatDay(received),
    dbsjsm: '',
    ms: listing.about,
    rq: 16 + (listing.id % 900),
    ykjkj_dongbl: '0.1',
    kjbl,
    tjkj,
    mj_sj: sold ? formatTime(sold) : '',
    tuihb2: `${world.site.url}poster/${listing.id}.htm`,
    kanjia: lastOffer(world, listing, viewer),
  };
}

function rowOf(world: World, listing: Listing, viewer?: Account) {
  const { id, domain, seller, price, about, since, followers } = listing;
  const { expires } = world.domains.get(domain)!;
  return {
    id,
    ym: shownName(listing),
    jg: String(price),
    jj: about,
    cd: domain.indexOf('.'),
    mjid: seller,
    sid: seller,
    dpurl: `${world.site.url}shop/${seller}`,
    dqsj: formatDay(expires),
    mj_sj: formatTime(since),
    // "2" means a guaranteed price. In the sandbox, every tenth listing has one.
    dx_fs: isGuaranteed(listing) ? '2' : '0',
    jj_icon2: id % 7 === 0 ? ['bd_rz', 'ymly'] : [],
    gz: viewer && followers.has(viewer.uid) ? 1 : 0,
  };
}
