/*
 * Answers a seller's requests about their listings: it lists them, puts them on sale or takes them
 * off, deletes them, shows their log and sums up the sales per day. It also lists bought domains.
 * The listings live in `world.listings`, which all sellers share, so the seller's requests only
 * reach listings whose `seller` is the account's `uid`. Details such as cost, fee and guarantee
 * come from `termsOf`. Both changes between on sale and taken off go through `turn`, which also
 * writes the log, and a listing must be taken off before it can be deleted.
 */
import {
  byCode,
  type Conditions,
  dateRange,
  filterRows,
  matchesWords,
  nameConditions,
  numberRange,
} from '../../conditions';
import { done, pageOf, refused, type Reply } from '../../reply';
import { type Account, DAY, formatDay, formatTime, type Listing, type World } from '../../world';
import type { Endpoint } from '../index';
import { protectionRefusal } from '../portfolio/domains';
import { FEES, note, ownListing, termsOf } from './terms';

/** The states of a listing with their labels, by the request field `fs`. */
const STATES = {
  0: ['on sale', '出售中'],
  2: ['taken off', '已下架'],
  1: ['sold', '已售出'],
} as const;

/**
 * The listings that the account bought. Also includes every fourth sale of other sellers, as if the account had bought
 * the domain and resold it later.
 */
const boughtBy = ({ listings }: World, { uid }: Account): Listing[] =>
  [...listings.values()].filter(
    ({ id, state, buyer, seller }) => state === 'sold' && (buyer === uid || (id % 4 === 0 && seller !== uid)),
  );

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/ykj_list': (world, form, { account }) => {
    const fs = Number(form.fs) as keyof typeof STATES;
    const [wanted, label] = STATES[fs];
    const mine = [...world.listings.values()].filter(
      ({ seller, state }) => seller === account.uid && state === wanted,
    );
    const found = filterRows(mine, form, conditionsOf(world));
    // Sorts by price whatever column `field` names, ascending unless `order` is "desc". Without
    // `field`, the rows keep the order in which `filterRows` returns them.
    if (form.field) found.sort((a, b) => (a.price - b.price) * (form.order === 'desc' ? -1 : 1));
    return pageOf(found, form, (listing) => {
      const { id, domain, price, about, since, until, sold, buyer } = listing;
      const { cost, fee, guarantee, guaranteedUntil, groups, buyer: buyerOnly } = termsOf(listing);
      return {
        id,
        ym: domain,
        qian: String(price),
        wtqian: String(price),
        bz: about,
        zt: String(fs),
        zt_txt: label,
        dqsj: formatDay(world.domains.get(domain)?.expires),
        gxsj: formatTime(since),
        sj: formatTime(since),
        jssj: formatTime(sold ?? until),
        mj_sj: sold ? formatTime(sold) : '',
        mj_uid: buyer ? String(buyer) : '',
        dx_uid: buyerOnly,
        dx_fs: guarantee,
        bjsj: guaranteedUntil,
        zuid: groups,
        zu: cost,
        sxf_cd: fee,
        sxfcd_txt: FEES[fee],
        tj: id % 12 === 0 ? '已推荐' : '未推荐',
        rq: 16 + (id % 900),
      };
    });
  },

  'user_ym/ykj_shang': (world, { id }, { account }) => {
    const listing = ownListing(world, account, id);
    if (!listing) return refused('该记录不存在或已售出');
    // A listing can only go on sale while the account still owns the domain and
    // `protectionRefusal` has no objection. The ownership check comes first because the other
    // check needs the domain.
    const domain = world.ownDomain(account, listing.domain);
    const wrong = domain ? protectionRefusal(domain) : '域名不在您的账号下';
    return wrong ? refused(wrong) : turn(listing, 'on sale', '上架');
  },
  'user_ym/ykj_xia': (world, { id }, { account }) => {
    const listing = ownListing(world, account, id);
    if (!listing) return refused('该记录不存在或已售出');
    const { guarantee, guaranteedUntil } = termsOf(listing);
    // Days compare as strings, and the last day still counts: a guarantee until today blocks the
    // request, one until yesterday doesn't.
    if (guarantee !== '0' && guaranteedUntil >= formatDay()) return refused('保价期间域名不可下架');
    return turn(listing, 'taken off', '下架');
  },
  'user_ym/ykj_del': (world, { id }, { account }) => {
    const listing = ownListing(world, account, id);
    // A sold or foreign listing is undefined here and is refused like one that is on sale. Sold
    // listings therefore stay in the world, where the daily sales need them.
    if (listing?.state !== 'taken off') return refused('请先下架再删除');
    world.listings.delete(listing.id);
    return { ...done, msg: '删除成功' };
  },

  'user_ym/ykj_rz': (world, { id }, { account }) => {
    // Doesn't use `ownListing`, because that hides sold listings. The seller can still read the
    // log after the sale.
    const listing = world.listings.get(Number(id));
    if (listing?.seller !== account.uid) return refused('该记录不存在');
    return { ...done, data: termsOf(listing).log };
  },

  /** The sales per day from `sj1` to `sj2`, and their total. With `ismai` 0, the list includes days without sales. */
  'user_ym/ykj_tj_user': (world, { sj1 = '', sj2 = '', ismai, ...form }, { account }) => {
    const sales = new Map<string, Listing[]>();
    // Adds an empty entry per day, going back from `sj2` to `sj1`. From May 1 to May 3, this gives
    // three entries, and the loop below fills those that have sales.
    if (ismai === '0')
      for (let at = Date.parse(sj2); formatDay(at) >= sj1; at -= DAY) sales.set(formatDay(at), []);
    for (const listing of world.listings.values()) {
      const sold = listing.sold ? formatDay(listing.sold) : '';
      if (listing.seller === account.uid && sold && sold >= sj1 && sold <= sj2)
        sales.set(sold, [...(sales.get(sold) ?? []), listing]);
    }
    const days = filterRows(sales, form).sort(([a], [b]) => b.localeCompare(a));
    // Only the rows are split into pages. `all` adds up the days on all pages, so it doesn't
    // change from page to page.
    return {
      ...pageOf(days, form, ([mj_sj, sold]) => ({ mj_sj, ...sumOf(sold) })),
      all: sumOf(days.flatMap(([, sold]) => sold)),
    };
  },
  'user_ym/ykj_oklist': (world, form, { account }) => {
    const found = filterRows(boughtBy(world, account), form, {
      sou: ({ domain }, words) => matchesWords(domain, words),
    });
    // Newest sale first unless `order` is "asc". The sort relies on `boughtBy`, which only returns
    // listings in the state "sold".
    found.sort((a, b) => (a.sold! - b.sold!) * (form.order === 'asc' ? 1 : -1));
    return pageOf(found, form, ({ id, domain, price, seller, sold }) => ({
      id,
      ym: domain,
      qian: String(price),
      mj_sj: formatTime(sold),
      uid: account.uid,
      mj_uid: seller,
    }));
  },
};

/**
 * Refuses a change to the state that the listing already has, so a repeated request adds no second
 * log entry. Callers check the owner and the other conditions first.
 */
function turn(listing: Listing, state: Listing['state'], verb: string): Reply {
  if (listing.state === state) return refused(`域名已${verb}`);
  listing.state = state;
  note(listing, verb);
  return { ...done, msg: `${verb}成功` };
}

function sumOf(sold: readonly Listing[]) {
  const sum = (of: (listing: Listing) => number) => sold.reduce((total, listing) => total + of(listing), 0);
  const [price, cost] = [sum((listing) => listing.price), sum((listing) => Number(termsOf(listing).cost))];
  // Rounds up per listing, not once for the sum: 15% of 1010 is 151.5 and becomes 152, so two such
  // sales cost 304. With a cost of 252, one of them leaves 1010 - 252 - 152 = 606 as `sy`.
  const fees = sum((listing) => (termsOf(listing).fee === '1' ? Math.ceil(listing.price * 0.15) : 0));
  return { sl: sold.length, wtqian: price, zu: cost, mj_sxf: fees, sy: price - cost - fees };
}

/**
 * Depends on the world because the expiry time is stored with the domain and not with the listing.
 */
const conditionsOf = (world: World): Conditions<Listing> => ({
  ...nameConditions(({ domain }) => domain),
  ...numberRange('jg', ({ price }) => price),
  ...dateRange('dqsj', ({ domain }) => world.domains.get(domain)!.expires),
  ...dateRange('mjsj', ({ sold }) => sold ?? 0),
  ...dateRange('gxsj', ({ since }) => since),
  /**
   * 1: the seller can renew the publication time for free. 0: not yet, because the publication time is less than a week
   * old.
   */
  ifgx: byCode({
    // A listing that is exactly seven days old belongs here. The limit has to match the one in
    // 'user_ym/ykj_hjfgxsj', which decides whether an update costs a point.
    1: ({ since }) => Date.now() - since >= 7 * DAY,
    0: ({ since }) => Date.now() - since < 7 * DAY,
  }),
  dx_fs: byCode({ 2: (listing) => termsOf(listing).guarantee !== '0' }),
  /** The day of the sale. */
  oksj: ({ sold }, value) => !!sold && formatDay(sold) === value,
});
