/*
 * Answers questions about listings on sale, passes on offers for many domains at once, and lists
 * what an account has bought. Lookups start from onSale, so sold listings don't turn up there,
 * while boughtBy picks only sold ones. Offers themselves are made and remembered by the offers
 * module; this code only splits the request and joins the results. The ranking of shops needs no
 * account and is computed anew for each request.
 */
import { fitting, holds } from '../conditions';
import { done, itemsOf, outcomes, pageOf, refused } from '../reply';
import { type Account, ascii, day, type Listing, time, type World } from '../world';
import type { Endpoint, OpenEndpoint } from './index';
import { lastOffer, makeOffer } from './offers';

/** No list of theirs may be longer. */
const MOST = 50;

const onSale = (world: World): Listing[] =>
  [...world.listings.values()].filter(({ state }) => state === 'on sale');

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** What is on sale of these, by id or by domain. */
  'ykj/get_buyinfo': (world, form) => {
    const [ids, names] = [itemsOf(form, 'id'), itemsOf(form, 'ym').map(ascii)];
    // Ids and names count together: 30 ids and 21 names are too many.
    if (ids.length + names.length > MOST) return refused(`一次最多查询${MOST}个域名`);
    const found = onSale(world).filter(
      ({ id, domain }) => ids.includes(String(id)) || names.includes(domain),
    );
    return { ...done, data: found.map((listing) => infoOf(world, listing)) };
  },

  /** The same for offers: each line may have one behind its domain, and a remark. */
  'ykj/pl_kj': (world, { gjz_cha = '' }, { account }) => {
    const lines = gjz_cha.split('\n').map((line) => line.split('|'));
    if (lines.length > MOST) return refused(`一次最多查询${MOST}个域名`);
    // The map spares a search through all listings for each line.
    const listings = new Map(onSale(world).map((listing) => [listing.domain, listing]));
    // An empty array drops the line from the result, so names that aren't on sale vanish without
    // an error. The other lines keep the order of the request.
    const data = lines.flatMap(([name = '', qianlb = '', bz = '']) => {
      const listing = listings.get(ascii(name));
      if (!listing) return [];
      const { id, domain: ym, seller, price } = listing;
      // Hides the middle of the seller's number if the id is divisible by 5: 123456 becomes
      // 12**56.
      const mjid = id % 5 === 0 ? `${String(seller).slice(0, 2)}**${String(seller).slice(-2)}` : seller;
      return {
        id,
        ym,
        mjid,
        jg: price,
        dqsj: infoOf(world, listing).dqsj,
        last_qian: lastOffer(world, listing, account).data?.qian ?? '',
        bz,
        qianlb,
      };
    });
    return { ...done, data };
  },

  'ykj/pl_addkj': (world, { idlb = '', qianlb = '', ymlb = '', ty = '' }, { account }) => {
    // The columns belong together by position. With ids '7,8' and prices '100,200', the second
    // name gets id 8 and price 200.
    const [ids, prices] = [idlb, qianlb].map((column) => column.split(','));
    return outcomes(
      ymlb.split(',').map((ym, i) => {
        const [id, jg] = [ids![i]!, prices![i]!];
        return { ...makeOffer(world, { id, jg, ty }, account), ym, id, qian: jg };
      }),
    );
  },

  /** The names that the account follows. */
  'user_ym/get_gzym': ({ listings }, _, { account }) => ({
    ...done,
    data: [...listings.values()]
      .filter(({ state, followers }) => state === 'on sale' && followers.has(account.uid))
      .map(({ domain }) => domain),
  }),

  'user_ym/ykj_oklist': (world, form, { account }) => {
    const found = fitting(boughtBy(world, account), form, {
      sou: ({ domain }, words) => holds(domain, words),
    });
    // Latest purchase first, unless the form asks for 'asc'. Listings from boughtBy are sold, so a
    // sale time is expected here.
    found.sort((a, b) => (a.sold! - b.sold!) * (form.order === 'asc' ? 1 : -1));
    return pageOf(found, form, ({ id, domain, price, seller, sold }) => ({
      id,
      ym: domain,
      qian: String(price),
      mj_sj: time(sold),
      uid: account.uid,
      mj_uid: seller,
    }));
  },
};

/** Some were bought long ago, and have gone to others since. */
const boughtBy = ({ listings }: World, { uid }: Account): Listing[] =>
  [...listings.values()].filter(
    ({ id, state, buyer, seller }) => state === 'sold' && (buyer === uid || (id % 4 === 0 && seller !== uid)),
  );

function infoOf(world: World, { id, domain, price, seller, since }: Listing) {
  // Each listing's domain has to exist in `world.domains`. Otherwise, the destructuring throws.
  const { expires, registrar } = world.domains.get(domain)!;
  return {
    id,
    ym: domain,
    zcs: registrar,
    qian: String(price),
    uid: seller,
    gxsj: time(since),
    dqsj: day(expires),
    gnzcstx: id % 6 === 0 ? '1' : '',
    dpurl: `${world.site.url}shop/${seller}`,
  };
}

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  /** The best shops of the last month, by the number and by the sum of their sales. */
  'ykj/dpph': ({ listings }) => {
    // One tally per seller: prices of 100 and 250 give a count of 2 and a sum of 350.
    const shops = new Map<number, { count: number; sum: number }>();
    for (const { seller, price } of listings.values()) {
      const shop = shops.get(seller) ?? { count: 0, sum: 0 };
      shops.set(seller, { count: shop.count + 1, sum: shop.sum + price });
    }
    // Sorts a fresh array, so both rankings can use the same map. At most 20 shops remain, and the
    // sixth has an empty name.
    const best = (by: 'count' | 'sum') =>
      [...shops]
        .sort(([, a], [, b]) => b[by] - a[by])
        .slice(0, 20)
        .map(([uid, shop], place) => ({
          uid,
          ssid: uid,
          total: shop[by],
          dpmc: place === 5 ? '' : `${NAMES[uid % NAMES.length]}域名`,
        }));
    const last = new Date();
    // Day 0 is the last day of the month before, in January that of December. Only the first seven
    // characters of the date are sent.
    last.setDate(0);
    return { ...done, data: { xsl: best('count'), xse: best('sum'), date: day(last.getTime()).slice(0, 7) } };
  },
};

/**
 * The uid picks the name: uid 20 gives index 2, as 20 % 9 is 2. The list is read only when a
 * request arrives, so it can stand below its use.
 */
const NAMES = ['青石', '远山', '灯塔', '竹林', '晨光', '云海', '果园', '湖畔', '松林'];
