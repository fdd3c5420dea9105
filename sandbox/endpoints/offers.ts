import { between, filterRows, matchesWords } from '../conditions';
import { done, type Form, outcomes, pageOf, refused, type Reply } from '../reply';
import {
  type Account,
  ACCOUNTS,
  DAY,
  formatDay,
  formatTime,
  lazyState,
  type Listing,
  type World,
} from '../world';
import type { Endpoint } from './index';
import { earn } from './settlement';

/** A buyer's offer below the price of a listing. A listing can have offers of several buyers. */
interface Offer {
  readonly id: number;
  readonly listing: Listing;
  readonly buyer: number;
  /** In whole yuan: the offered amount, and the price of the listing at that time. */
  readonly offered: number;
  readonly price: number;
  readonly at: number;
  state: keyof typeof STATES;
  changed?: number;
  /** The price that the seller named when refusing the offer. */
  expected?: string;
}
const STATES = {
  0: '等待卖家确认',
  2: '已取消',
  3: '等待付款',
  4: '交易成功',
  5: '买家违约',
  6: '卖家已拒绝',
} as const;

const [trader, shop] = ACCOUNTS;
const HOUR = DAY / 24;

/**
 * The offers of all accounts, newest first. At the start, these are the offers that the account `trader` has made or
 * received.
 */
const offersMade = lazyState((world: World): Offer[] => {
  const onSale = [...world.listings.values()].filter(
    ({ state, price }) => state === 'on sale' && price > 100,
  );
  const own = onSale.filter(({ seller }) => seller === trader.uid);
  const others = onSale.filter(({ seller }) => seller !== trader.uid);
  const offer = (listing: Listing, buyer: number, state: Offer['state'], i: number, part = 0.8): Offer => ({
    id: 8000 + i,
    listing,
    buyer,
    offered: Math.floor(listing.price * part),
    price: listing.price,
    at: Date.now() - (i % 30) * HOUR,
    state,
    ...(state !== 0 && { changed: Date.now() - (i % 30) * HOUR + HOUR / 2 }),
    ...(state === 6 && i % 2 === 0 && { expected: String(Math.floor(listing.price * 0.95)) }),
  });
  const received = ([0, 0, 0, 3, 0, 2, 6, 4, 5, 0, 6, 4] as const).map((state, i) =>
    // The first two offers are for the same domain, as an example of a listing with several offers.
    offer(own[i === 1 ? 0 : i]!, i === 0 ? shop.uid : 110_000 + i * 37, state, i, i === 1 ? 0.75 : 0.8),
  );
  const sent = ([3, 0, 3, 6, 3, 2, 0, 6, 4, 5] as const).map((state, i) =>
    offer(others[i * 7]!, trader.uid, state, 100 + i),
  );
  return [...received, ...sent];
});

const USUAL = { kjbl: '70', kjzuidj: '0', kjzdty: '100' };
/**
 * A seller's rules for offers. `kjbl`: the lowest offer, in percent of the price. `kjzuidj`: the lowest price of a
 * listing that accepts offers. `kjzdty`: the percentage from which an offer is accepted automatically.
 */
const rulesOf = lazyState((): Record<string, string> => ({ ...USUAL }));

/** Returns which offers a listing accepts. `tjkj` is "1" if the listing is too cheap for offers. */
export function offersTaken(world: World, { seller, price }: Listing) {
  const account = world.accounts.get(seller);
  const { kjbl, kjzuidj, kjzdty } = account ? rulesOf(account) : USUAL;
  return { kjbl, kjzdty, tjkj: price < Number(kjzuidj) ? '1' : '0' };
}

/** Returns the viewer's last offer for a listing, as the page of the listing shows it. */
export function lastOffer(world: World, { id }: Listing, viewer?: Account) {
  const own = offersOf(world).find(({ listing, buyer }) => listing.id === id && buyer === viewer?.uid);
  if (!own) return { ...refused(''), data: undefined };
  const { offered, expected = '', state } = own;
  const zt = state === 0 ? '0' : '1';
  const data = { zt, jyzt: state, jyzt_txt: STATES[state], qian: offered, mj_yxqian: expected };
  return { ...done, data };
}

/**
 * Returns an offer as a row of a list. `side` is the name of the field for the offered amount: `wtqian` in the seller's
 * list, `qian` in the buyer's list.
 */
function rowOf(
  { id, listing, buyer, offered, price, at, state, changed, expected }: Offer,
  side: 'wtqian' | 'qian',
) {
  const left = Math.max(1, Math.ceil((at + 2 * DAY - Date.now()) / HOUR));
  return {
    id,
    ymid: listing.id,
    ym: listing.domain,
    mjuid: buyer,
    zt: [0, 3].includes(state) ? '0' : '1',
    jyzt: String(state),
    jyzt_txt: STATES[state],
    tjsj: formatTime(at),
    gxsj: changed ? formatTime(changed) : '',
    tydqsj: `${Math.floor(left / 24)}天 ${left % 24}小时`,
    czxs: state === 3 ? '1' : '0',
    fudqsj: state === 3 ? formatDay(at + 3 * DAY) : '',
    mj_yxqian: expected ?? '',
    [side]: offered,
    [`${side}2`]: price,
  };
}

function listOf(offers: readonly Offer[], form: Form, side: 'wtqian' | 'qian'): Reply {
  const found = filterRows(offers, form, {
    jyzt: ({ state }, code) => String(state) === code,
    sj: between(({ at }) => at),
    sou: ({ listing }, words) => matchesWords(listing.domain, words),
  });
  const jyzt = Object.fromEntries(Object.entries(STATES).map(([code, text]) => [text, code]));
  return { ...pageOf(found, form, (offer) => rowOf(offer, side)), jyzt };
}

function end(world: World, offer: Offer, state: Offer['state']): void {
  Object.assign(offer, { state, changed: Date.now() });
  const buyer = world.accounts.get(offer.buyer);
  if (buyer && state !== 3) world.release(buyer, offer.listing.domain);
}

/** Returns all offers. First cancels open offers whose listing is no longer on sale. */
function offersOf(world: World): Offer[] {
  const offers = offersMade(world);
  for (const offer of offers)
    if ([0, 3].includes(offer.state) && offer.listing.state !== 'on sale') end(world, offer, 2);
  return offers;
}

/**
 * Makes an offer. If the buyer already has an open offer for this listing, the new offer replaces the old offer. The
 * request then needs `ty` 2.
 */
export function makeOffer(world: World, { id, jg, ty }: Form, account: Account): Reply {
  const listing = world.listings.get(Number(id));
  const offered = Number(jg);
  if (listing?.state !== 'on sale') return refused('该域名已下架或已售出');
  if (listing.seller === account.uid) return refused('不能对自己出售的域名砍价');
  if (offered >= listing.price) return refused('您的报价高于售价，可直接购买');
  const { kjbl, kjzdty, tjkj } = offersTaken(world, listing);
  if (tjkj === '1') return refused('该域名不接受砍价');
  if (!Number.isInteger(offered) || offered < Math.floor(listing.price * (Number(kjbl) / 100)))
    return refused('报价低于卖家可接受的最低价');
  const offers = offersOf(world);
  const last = offers.find(
    (offer) => offer.listing === listing && offer.buyer === account.uid && offer.state === 0,
  );
  if (last && ty !== '2') return { ...refused('您已报过价，是否替换原报价？', -11), ty: 2 };
  const deposit = [account, offered * 10, '砍价保证金', listing.domain] as const;
  const short = last ? world.replaceFreeze(...deposit) : world.freeze(...deposit);
  if (short) return short;
  if (last) Object.assign(last, { state: 2, changed: Date.now() });
  const agreed = offered * 100 >= listing.price * Number(kjzdty);
  const { price } = listing;
  const base = { id: world.newId(), listing, buyer: account.uid, offered, price, at: Date.now() };
  offers.unshift({ ...base, state: agreed ? 3 : 0 });
  return { ...done, msg: '报价已提交，等待卖家确认' };
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'ykj/addkj': (world, form, { account }) =>
    form.tongyi === '1' ? makeOffer(world, form, account) : refused('请先同意交易协议'),

  'user_ym/mylist': (world, form, { account }) =>
    listOf(
      offersOf(world).filter(({ listing }) => listing.seller === account.uid),
      form,
      'wtqian',
    ),
  'user_ym/tjlist': (world, form, { account }) =>
    listOf(
      offersOf(world).filter(({ buyer }) => buyer === account.uid),
      form,
      'qian',
    ),

  /**
   * With `tongyi` 1, accepts the offer `id`. The listing keeps its price for all other buyers until this buyer has paid.
   * With another `tongyi`, refuses the offer.
   *
   * Without `id`, the request changes nothing: the app only tests whether the seller can accept or refuse offers now.
   */
  'user_ym/kjzt': (world, { id, tongyi, yxqian }, { account }) => {
    if (!id) return done;
    const offers = offersOf(world);
    const offer = offers.find((each) => String(each.id) === id && each.listing.seller === account.uid);
    if (!offer) return refused('砍价不存在');
    const { listing, offered, price } = offer;
    if (offer.state !== 0) return refused(`该砍价${STATES[offer.state]}，无法操作`);
    if (tongyi !== '1') {
      const expected = Number(yxqian ?? 0);
      if (expected !== 0 && !(expected > offered && expected < price)) return refused('预期价格不正确');
      end(world, offer, 6);
      if (expected) offer.expected = yxqian;
      return { ...done, msg: '已拒绝该砍价' };
    }
    if (listing.state !== 'on sale') return refused('该域名已下架或已售出');
    end(world, offer, 3);
    // Refuses all other open offers for this listing.
    for (const other of offers) if (other.listing === listing && other.state === 0) end(world, other, 6);
    return { ...done, msg: '已同意，等待买家付款' };
  },

  /** Pays for an accepted offer. From 10,000 yuan, the user has to confirm with `ty` 1. */
  'user_ym/pay': (world, { id, ty }, { account }) => {
    const offer = offersOf(world).find((each) => String(each.id) === id && each.buyer === account.uid);
    if (offer?.state !== 3) return refused('该砍价订单无法支付', -5);
    const { listing, offered } = offer;
    if (offered >= 10_000 && ty !== '1')
      return { ...refused(`本次支付金额为${offered}元，是否确认支付？`, -11), ty: 1 };
    if (world.insufficientFunds(account, offered * 100)) return refused('余额不足，请先充值', -110);
    end(world, offer, 4);
    world.sell(Object.assign(listing, { price: offered }), account);
    earn(world.accounts.get(listing.seller), '一口价', offered, listing.domain);
    return { ...done, msg: '支付成功' };
  },

  'user_ym/qx': (world, { id }, { account }) => {
    const offer = offersOf(world).find((each) => String(each.id) === id && each.buyer === account.uid);
    if (offer?.state !== 0) return refused('卖家已处理，无法取消');
    end(world, offer, 2);
    return { ...done, msg: '取消成功' };
  },

  'user_ym/my_kj_info': (_, __, { account }) => ({
    ...done,
    data: { uid: account.uid, ...rulesOf(account) },
  }),
  'user_ym/dianpu_xgset': (_, { kjbl, kjzuidj, kjzdty }, { account }) => {
    if ([kjbl, kjzdty].some((part) => Number(part ?? 0) > 100)) return refused('比例不能超过100%');
    for (const [name, value] of Object.entries({ kjbl, kjzuidj, kjzdty }))
      if (value !== undefined) rulesOf(account)[name] = value;
    return { ...done, msg: '设置成功' };
  },
  'ykj/pl_addkj': (world, { idlb = '', qianlb = '', ymlb = '', ty = '' }, { account }) => {
    const [ids, prices] = [idlb, qianlb].map((column) => column.split(','));
    return outcomes(
      ymlb.split(',').map((ym, i) => {
        const [id, jg] = [ids![i]!, prices![i]!];
        return { ...makeOffer(world, { id, jg, ty }, account), ym, id, qian: jg };
      }),
    );
  },
};
