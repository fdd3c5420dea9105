/*
 * Looks up listings on sale for a buyer, either by id and domain or from a pasted list of offers.
 * Both handlers only read the world, accept at most `MOST` entries and leave out what isn't on
 * sale instead of failing.
 */
import { done, itemsOf, refused } from '../../reply';
import { formatDay, formatTime, type Listing, toAscii, type World } from '../../world';
import type { Endpoint } from '../index';
import { lastOffer } from '../offers';
import { shownName } from './listings';

/** How many domains a request can contain. */
const MOST = 50;

const onSale = (world: World): Listing[] =>
  [...world.listings.values()].filter(({ state }) => state === 'on sale');

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** Returns the listings on sale with these ids or domains. */
  'ykj/get_buyinfo': (world, form) => {
    const [ids, names] = [itemsOf(form, 'id'), itemsOf(form, 'ym').map(toAscii)];
    if (ids.length + names.length > MOST) return refused(`一次最多查询${MOST}个域名`);
    // A hidden listing is compared by its masked name, so its full domain doesn't find it here.
    // Its id does.
    const found = onSale(world).filter(
      (listing) => ids.includes(String(listing.id)) || names.includes(shownName(listing)),
    );
    return { ...done, data: found.map((listing) => infoOf(world, listing)) };
  },

  /**
   * Returns the listings for a batch of offers. Each line is a domain, optionally followed by "|offer" and "|remark".
   */
  'ykj/pl_kj': (world, { gjz_cha = '' }, { account }) => {
    const lines = gjz_cha.split('\n').map((line) => line.split('|'));
    if (lines.length > MOST) return refused(`一次最多查询${MOST}个域名`);
    const listings = new Map(onSale(world).map((listing) => [listing.domain, listing]));
    // Keeps the order of the lines. "a.com|500|hi" gives `qianlb` "500" and `bz` "hi"; missing
    // parts become empty strings.
    const data = lines.flatMap(([name = '', qianlb = '', bz = '']) => {
      const listing = listings.get(toAscii(name));
      if (!listing) return [];
      const { id, domain: ym, seller, price } = listing;
      // Every listing whose id is divisible by 5 masks its seller: 100168 becomes "10**68".
      // Otherwise `mjid` is the plain number.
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
};

function infoOf(world: World, listing: Listing) {
  const { id, domain, price, seller, since } = listing;
  // Relies on each listing's domain being in `world.domains`. Without the entry, this line would
  // throw.
  const { expires, registrar } = world.domains.get(domain)!;
  return {
    id,
    ym: shownName(listing),
    zcs: registrar,
    qian: String(price),
    uid: seller,
    gxsj: formatTime(since),
    dqsj: formatDay(expires),
    gnzcstx: id % 6 === 0 ? '1' : '',
    dpurl: `${world.site.url}shop/${seller}`,
  };
}
