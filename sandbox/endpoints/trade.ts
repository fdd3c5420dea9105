/*
 * Runs the market of fixed prices: listing, buying and following domains, and showing saved
 * searches. All endpoints for listings share `world.listings`; a sale changes the listing, the
 * domain and the balances together in `sell`. Listings hold whole yuan, while balances and
 * payments count hundredths, hence the factor 100.
 */
import { done, pageOf, type Reply, refused } from '../reply';
import { type Account, day, type Listing, time, type World } from '../world';
import type { Endpoint, OpenEndpoint } from './index';

/** The market of fixed prices. */
export const trade: Readonly<Record<string, Endpoint>> = {
  /** Without `tongyi` nobody pays another price than the one they have seen. */
  'ykj/buy': (world, { id, jg, tongyi }, { account }) => {
    const listing = world.listings.get(Number(id));
    // Refuses unknown ids too, since their state is `undefined`.
    if (listing?.state !== 'on sale') return { ...refused('该域名已下架或已售出'), id };
    const about = { id, ym: listing.domain, qian: String(listing.price) };
    if (listing.seller === account.uid) return { ...refused('不能购买自己出售的域名'), ...about };
    // If the user saw 500 and the price is now 600, the reply asks with `ty`. Repeating the
    // request with `tongyi=1` buys at 600. A missing `jg` becomes NaN and counts as a different
    // price.
    if (Number(jg) !== listing.price && !Number(tongyi))
      return { ...refused(`价格已变为${listing.price}元，是否继续购买？`), ...about, ty: '1' };
    // Frozen money can't be spent: a balance of 60000 with 15000 frozen leaves 45000, too little
    // for a price of 500, which is 50000.
    if (account.balance - account.frozen < listing.price * 100)
      return { ...refused('余额不足，请先充值'), ...about, cz: 'cz' };
    // `sell` checks nothing itself, so it has to stay behind all the refusals above.
    sell(world, listing, account);
    return { ...done, msg: '购买成功', ...about };
  },

  'ykj/add_gz': (world, { id }, { account }) => follow(world, id, account, true),
  'ykj/qx_gz': (world, { id }, { account }) => follow(world, id, account, false),

  'newcha/diy_get': (_, __, { account }) => searches(account, 'drops'),
  'p/diy_get': (_, __, { account }) => searches(account, 'auctions'),
  'ykj/diy_get': (_, __, { account }) => searches(account, 'listings'),
};

export const market: Readonly<Record<string, OpenEndpoint>> = {
  'ykj/get_list_app': (world, form, { account }) => {
    // Empty words are dropped because every domain contains the empty text. With "ab,,cd", a
    // domain needs to contain "ab" or "cd", not both.
    const words = (form.gjz_cha ?? '').split(/[,\n]/).filter(Boolean);
    const found = [...world.listings.values()].filter(
      ({ state, domain }) =>
        state === 'on sale' && (words.length === 0 || words.some((word) => domain.includes(word))),
    );
    // The page size comes from `psize` and replaces a `limit` in the form.
    return pageOf(found, { ...form, limit: form.psize ?? '20' }, (listing) => rowOf(world, listing, account));
  },

  /** What `type` offers: quick searches, each with its conditions as in an address, or orders. */
  'app/get_formjson': (_, { type = '' }) => ({
    ...done,
    data: type.startsWith('kscx')
      ? Object.entries(QUICK).map(([label, conditions]) => ({ [label]: conditions }))
      : Object.entries(ORDERS).map(([code, label]) => ({ [code]: label })),
  }),
};

/**
 * The keyword of 五折区 is encoded twice, so it's still encoded once after the conditions have been
 * parsed as a query.
 */
const QUICK = {
  三数字: 'ymgc=1&ymcd_1=3&ymcd_2=3',
  双拼: 'ymgc=2&ymcd_1=6',
  五折区: `gjz_cha=${encodeURIComponent(encodeURIComponent('折'))}`,
  万元精品: 'jg_1=10000',
  COM: 'ymhz=com',
};
const ORDERS = { '': '默认排序', '1': '价格从低到高', '2': '价格从高到低' };

function sell(world: World, listing: Listing, buyer: Account): void {
  const { domain: name, price, seller } = listing;
  Object.assign(listing, { state: 'sold', buyer: buyer.uid, sold: Date.now() });
  Object.assign(world.domains.get(name)!, { owner: buyer.uid, received: Date.now(), group: 0 });
  // A positive amount is a cost. At a price of 500, the buyer is booked 50000 and the seller
  // -50000.
  world.pay(buyer, price * 100, 4, name);
  const account = world.accounts.get(seller);
  // A seller without an account in this world gets no booking; the sale still goes through.
  if (account) world.pay(account, -price * 100, 5, name);
}

/**
 * Followers are kept by account id without duplicates, so following twice, or unfollowing a
 * listing that isn't followed, gives the usual reply and changes nothing.
 */
function follow(world: World, id: string | undefined, { uid }: Account, follows: boolean): Reply {
  const listing = world.listings.get(Number(id));
  if (!listing) return refused('该域名已下架');
  if (follows) listing.followers.add(uid);
  else listing.followers.delete(uid);
  return { ...done, msg: follows ? '关注成功' : '取消关注成功', id };
}

const searches = ({ searches: all }: Account, of: string): Reply => ({
  ...done,
  data: all
    .filter((search) => search.market === of)
    .map(({ id, name, conditions }) => ({ id, mc: name, nr: conditions })),
});

/**
 * Builds a row of the list. It needs the domain to exist in `world.domains`. `cd` is the length
 * before the first dot, 3 for "abc.com". Without a signed-in viewer, `gz` is 0.
 */
function rowOf(
  world: World,
  { id, domain, seller, price, about, since, followers }: Listing,
  viewer?: Account,
) {
  const { expires } = world.domains.get(domain)!;
  return {
    id,
    ym: domain,
    jg: String(price),
    jj: about,
    cd: domain.indexOf('.'),
    mjid: seller,
    sid: seller,
    dpurl: `${world.site.url}shop/${seller}`,
    dqsj: day(expires),
    mj_sj: time(since),
    // Every tenth price is guaranteed.
    dx_fs: id % 10 === 0 ? '2' : '0',
    jj_icon2: id % 7 === 0 ? ['bd_rz', 'ymly'] : [],
    gz: viewer && followers.has(viewer.uid) ? 1 : 0,
  };
}
