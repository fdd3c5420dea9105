/*
 * Lets owners release domains for an auction and follows such a release to its end. A release is
 * open first, then has a running auction, and finally has a result in `end`; which changes are
 * allowed depends on this stage. One list per `World` holds the releases of all stages, and the
 * list endpoints are filters on it. A seller with an unpaid fee for an unsold auction of the same
 * domain has to pay first, and meanwhile the new release waits in a separate map. Forms arrive as
 * rows and are checked by `whatIsWrong` before `setUp` writes them.
 */
import { filterRows, oneOf } from '../conditions';
import { done, type Form, outcomes, pageOf, refused, type Reply } from '../reply';
import { BadRequest } from '../request';
import {
  type Account,
  type Auction,
  DAY,
  type Domain,
  formatDay,
  formatTime,
  inDays,
  lazyState,
  toAscii,
  type World,
} from '../world';
import type { Endpoint } from './index';
import { protectionRefusal } from './portfolio/domains';
import { rowsOf } from './selling/publish';

// Owners can release a domain for an auction before it expires. The auction takes place on the day that the owner has
// selected. All prices in this file are in whole yuan.

/** The times of day at which auctions end. The keys are the codes in requests. */
const SLOTS: Readonly<Record<string, string>> = { 1: '14:00-14:59', 2: '20:00-20:59', 3: '21:00-21:59' };

/**
 * The stage follows from two optional fields: neither is set while the release is open, `auction`
 * is set while it runs, and `end` once it is over.
 */
interface Release {
  readonly id: number;
  readonly domain: string;
  /** The result: a key of `ENDS`. Undefined until the auction has ended. */
  end?: keyof typeof ENDS;
  /** The running auction. Undefined before the start. */
  readonly auction?: Auction;
  reserve: number;
  /** Whether the seller has lowered the reserve price. This is allowed once. */
  isLowered: boolean;
  /**
   * Optional for the seller, so it is kept as text. The statistics count a missing value as 0.
   */
  cost: string;
  /**
   * Year, month and day with fixed widths, so that days can be compared as strings.
   */
  day: string;
  /**
   * A key of `SLOTS`.
   */
  slot: string;
  /** How many users have backordered the domain. */
  readonly wanted: number;
  /**
   * The price that counts after the end. While an auction runs, `priceOf` uses its last bid
   * instead.
   */
  readonly price: number;
  /**
   * Matters only for an unsold auction, the one result with a fee.
   */
  paidFee: boolean;
}

/**
 * Results below 7 had a buyer, and `priceOf` relies on this order. A new result needs a number on
 * the right side of 7.
 */
const ENDS = { 1: '交易成功', 4: '等待交割', 5: '买家违约', 7: '无人预订', 8: '未过保留价' } as const;
const UNSOLD = 8;

/**
 * `isBig`: whether the seller is a big client, who pays lower fees. `coupons`: how many coupons the seller has for the
 * fees of unsold auctions.
 */
const sellerOf = lazyState<Account, { isBig: boolean; coupons: number }>(() => ({
  isBig: false,
  coupons: 2,
}));
const UPGRADE_FEE = 500;

/** The auction terms of the account. The settings of the user's shop contain these fields too. */
export const auctionTermsOf = (account: Account): object =>
  sellerOf(account).isBig ? { pmzt: '1', pmdj: '2', pmsxf: '15' } : { pmzt: '1', pmdj: '1', pmsxf: '20' };

/**
 * The fee for an unsold auction, in yuan.
 */
const feeOf = (account: Account): number => (sellerOf(account).isBig ? 5 : 10);

/**
 * Builds the initial list from the trader's domains: up to 26 open releases, the running auctions
 * and up to 42 ended ones. Domains that are protected, on sale or already at auction are left out
 * of the open and the ended ones.
 */
export const releasesOf = lazyState((world: World): Release[] => {
  const { trader, auctions } = world;
  const { onSale, atAuction } = world.offered();
  const free = world
    .domainsOf(trader)
    .filter((domain) => domain.state === 0 && !domain.protected)
    .filter(({ name }) => !onSale.has(name) && !atAuction.has(name));
  const running = [...auctions.values()].filter(
    ({ seller, ends }) => seller === trader.uid && ends > Date.now(),
  );
  // The two slices don't overlap, so a domain doesn't start out as both open and ended.
  return [
    ...free.slice(0, 26).map(({ name }, i) => released(world, name, i)),
    ...running.map((auction, i) => ({ ...released(world, auction.domain, i), auction })),
    ...free.slice(30, 72).map(({ name }, i) => {
      // The results repeat every six releases and the paid fees every four, so unsold auctions
      // occur with and without payment: release 1 is unsold and unpaid, release 7 is unsold and
      // paid.
      const end = ([1, 8, 1, 4, 7, 5] as const)[i % 6]!;
      return { ...released(world, name, i), end, day: formatDay(inDays(-i - 1)), paidFee: i % 4 === 3 };
    }),
  ];
});

/**
 * Derives varied but repeatable values from the index. Index 4 gives a reserve of 260, a cost of
 * "100", a day 6 days ahead, slot "2", 3 backorders and a price of 1500.
 */
const released = (world: World, domain: string, i: number): Release => ({
  id: world.newId(),
  domain,
  reserve: [500, 1200, 88, 3600, 260][i % 5]!,
  isLowered: false,
  cost: i % 3 === 0 ? '' : String(80 + i * 5),
  day: formatDay(inDays(2 + (i % 12))),
  slot: String((i % 3) + 1),
  wanted: i % 4 === 0 ? 3 : 0,
  price: [680, 1500, 2300][i % 3]!,
  paidFee: false,
});

/**
 * Only in this stage can a release be edited or cancelled.
 */
const isOpen = ({ end, auction }: Release): boolean => !end && !auction;
/**
 * Releases store the ASCII form of the name, so the input has to be converted before the
 * comparison.
 */
const openOf = (world: World, domain: string): Release | undefined =>
  releasesOf(world).find((release) => isOpen(release) && release.domain === toAscii(domain));
/**
 * A release without backorders, result 7, never matches, so it blocks no new release.
 */
const owing = (world: World, domain: string): Release | undefined =>
  releasesOf(world).find(
    (release) => release.end === UNSOLD && !release.paidFee && release.domain === toAscii(domain),
  );

/**
 * Releases that aren't published yet, by domain. The user first has to pay the fee for an earlier, unsold auction of
 * the same domain.
 */
const waitingOf = lazyState<World, Map<string, Release>>(() => new Map());

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /**
   * Returns the rows of the release form, for the user's domains in `ymlb`. With `czfs` 2, returns only domains that
   * are already released, so that the user can change them.
   */
  'user_pm/pm_fabu_yz': (world, form, { account }) => {
    if (form.csfs !== '3' || form.pmlx !== 'tessly') throw new BadRequest('not for auctions');
    const lines = (form.ymlb ?? '').split('\n').map((line) => line.split('|'));
    const data = lines.flatMap(([name = '', qian = '', scsj = '', a = '', b = '']) => {
      const open = openOf(world, name);
      // A price in the line replaces the stored reserve. An empty one adds no field, so the stored
      // reserve stays.
      if (form.czfs === '2')
        return open ? [{ ...rowOf(open, account), ...(qian && { qian }), id: String(open.id) }] : [];
      const domain = world.ownDomain(account, name);
      // Names that the user doesn't own or has already released are dropped without a message. The
      // request is refused only if no row is left.
      if (!domain || open) return [];
      // The fourth column is a time slot only if it equals a label from `SLOTS`. Otherwise it is
      // read as the cost, and the slot becomes "2". For example, "name|500||300" gives a price of
      // 500, a day 4 days ahead, slot "2" and a cost of 300.
      const slot = Object.keys(SLOTS).find((code) => SLOTS[code] === a);
      const terms = { qian, scsj: scsj || formatDay(inDays(4)), sfsjd: slot ?? '2', cbqian: slot ? b : a };
      return [{ ...termsOf(account), ym: domain.name, ...terms }];
    });
    if (data.length === 0) return refused(form.czfs === '2' ? '没有可以修改的域名' : '没有可以发布的域名');
    return { ...done, data, count: data.length, sfsjd: SLOTS };
  },

  'user_pm/pm_ymyz': (world, { ym = '' }, { account }) => {
    const domain = world.ownDomain(account, ym);
    const wrong = domain ? whyNot(domain) : '域名不在您的账号下';
    return wrong ? refused(wrong) : { ...done, msg: '符合释放条件' };
  },

  'user_pm/pm_add': (world, form, { account }) =>
    outcomes(
      rowsOf(form, COLUMNS).map((row) => {
        const ym = row.ymlb!;
        const domain = world.ownDomain(account, ym);
        // A missing domain always yields a message, so `domain` is defined wherever the code goes
        // on below.
        const wrong = domain
          ? openOf(world, ym)
            ? '域名已在释放中'
            : (protectionRefusal(domain) ?? whatIsWrong(row))
          : '域名不在您的账号下';
        if (wrong) return { ...refused(wrong), ym };
        // `wanted` has to be reset: index 0 would give the new release 3 backorders, and `pm_qx`
        // would then refuse to cancel it.
        const release = setUp({ ...released(world, domain!.name, 0), wanted: 0 }, row);
        // The release is complete but not in the list yet. The map holds one release per domain,
        // so another attempt replaces the one that waits. `pm_zflpf` publishes it after the
        // payment.
        if (owing(world, ym)) {
          waitingOf(world).set(release.domain, release);
          return { ...refused('该域名有未支付的流拍费', -33), ym, lpf: String(feeOf(account)) };
        }
        releasesOf(world).unshift(release);
        return { ...done, msg: '发布成功', ym };
      }),
    ),

  'user_pm/pm_edit': (world, form) =>
    outcomes(
      rowsOf(form, [...COLUMNS, 'id']).map((row) => {
        const release = openOf(world, row.ymlb!);
        // The id has to belong to the open release of this domain. Without an open release the
        // comparison fails too, so `release` exists when `setUp` runs.
        const wrong = release?.id === Number(row.id) ? whatIsWrong(row) : '该记录不存在';
        if (wrong) return { ...refused(wrong), ym: row.ymlb };
        setUp(release!, row);
        return { ...done, msg: '修改成功', ym: row.ymlb };
      }),
    ),

  /** The user's releases whose auction hasn't started. */
  'user_pm/pm_sfz': (world, form, { account }) => listOf(world, form, account, isOpen),
  'user_pm/pm_jjz': (world, form, { account }) =>
    listOf(world, form, account, ({ auction, end }) => !!auction && !end),
  'user_pm/pm_jjjs': (world, form, { account }) => listOf(world, form, account, ({ end }) => !!end),

  'user_pm/pm_qx': (world, { id }) => {
    const releases = releasesOf(world);
    const place = releases.findIndex((release) => release.id === Number(id) && isOpen(release));
    if (place < 0) return refused('该记录不存在');
    // A release that users have already backordered can't be withdrawn.
    if (releases[place]!.wanted > 0) return refused('已进入预订期，不支持取消');
    releases.splice(place, 1);
    return { ...done, msg: '取消成功' };
  },

  'user_pm/pm_jblj': (world, form) =>
    outcomes(
      rowsOf({ ...form, chkagreement: '1' }, ['idlb', 'qianlb']).map(({ idlb, qianlb }) => {
        const release = releasesOf(world).find(({ id, auction }) => auction && id === Number(idlb));
        if (!release) return refused('该记录不存在');
        const about = { ym: release.domain };
        const price = Number(qianlb);
        if (release.isLowered) return { ...refused('每场拍卖仅可降低一次保留价'), ...about };
        // The comparisons are negated so that NaN, from text that isn't a number, is refused as
        // well. With a reserve of 1200 and a last bid of 900, prices above 900 and below 1200 are
        // accepted.
        if (!(price < release.reserve)) return { ...refused('保留价只能改低'), ...about };
        if (!(price > priceOf(release))) return { ...refused('保留价必须高于当前价格'), ...about };
        Object.assign(release, { reserve: price, isLowered: true });
        return { ...done, msg: '修改成功', ...about };
      }),
    ),

  'user_pm/pm_jg': (world, { sou = '' }) => {
    const release = releasesOf(world).find(({ domain, end }) => end === 4 && domain === toAscii(sou));
    if (!release) return refused('没有等待交割的记录');
    // The release now counts as sold, so `pm_tj_user` includes it on the day of its auction.
    release.end = 1;
    return { ...done, msg: '交割成功' };
  },

  'user_pm/pm_lpf_yz': (world, { ym = '' }, { account }) =>
    owing(world, ym) ? { ...done, data: { qian: String(feeOf(account)) } } : refused('该域名无需支付流拍费'),

  /**
   * Pays the fee for an unsold auction, with a coupon if `zffs` is "lpq". With `fulp` 1, also publishes the new release
   * that waits for this payment.
   */
  'user_pm/pm_zflpf': (world, { ym = '', fulp, zffs }, { account }) => {
    const unsold = owing(world, ym);
    if (!unsold) return refused('该域名无需支付流拍费');
    const seller = sellerOf(account);
    // Checked before anything changes. The coupon is used up only after this check, and a failed
    // charge returns before the fee is marked as paid.
    if (zffs === 'lpq' && seller.coupons === 0) return refused('您没有可用的流拍券');
    const short = zffs === 'lpq' ? undefined : world.charge(account, feeOf(account) * 100, 6, unsold.domain);
    if (short) return short;
    if (zffs === 'lpq') seller.coupons--;
    unsold.paidFee = true;
    const waiting = waitingOf(world).get(unsold.domain);
    if (fulp !== '1' || !waiting) return { ...done, msg: '流拍费支付成功' };
    // Removed from the map before it goes into the list, so that a later payment can't publish the
    // same release again.
    waitingOf(world).delete(unsold.domain);
    releasesOf(world).unshift(waiting);
    return { ...done, msg: '支付成功，已发布释放' };
  },

  /** The sales per day from `sj1` to `sj2`, and their total. With `ismai` 0, the list includes days without sales. */
  'user_pm/pm_tj_user': (world, { sj1 = '', sj2 = '', ismai, ...form }, { account }) => {
    const sales = new Map<string, Release[]>();
    // Creates the empty days first, from `sj2` back to `sj1`, both included. The sales are then
    // added to these entries.
    if (ismai === '0')
      for (let at = Date.parse(sj2); formatDay(at) >= sj1; at -= DAY) sales.set(formatDay(at), []);
    for (const release of releasesOf(world))
      if (release.end === 1 && release.day >= sj1 && release.day <= sj2)
        sales.set(release.day, [...(sales.get(release.day) ?? []), release]);
    // Latest day first. The days are strings that sort in order of time.
    const days = filterRows(sales, form).sort(([a], [b]) => b.localeCompare(a));
    // Example: sales of 680 and 1500 yuan with costs of 85 in total, at a commission of 20
    // percent, give `qian` 2180, `sxf` 436 and `sy` 2180 - 85 - 436 = 1659.
    const sum = (sold: readonly Release[]) => {
      const [sl, qian] = [sold.length, sold.reduce((total, { price }) => total + price, 0)];
      const yhcb = sold.reduce((total, { cost }) => total + Number(cost), 0);
      const sxf = (qian * Number(termsOf(account).bl)) / 100;
      return { sl, qian, yhcb, sxf, sy: qian - yhcb - sxf };
    };
    return {
      ...pageOf(days, form, ([jssj, sold]) => ({ jssj, ...sum(sold) })),
      all: sum(days.flatMap(([, sold]) => sold)),
    };
  },

  /** The prices at which the domains were on sale before, as far as they are known. */
  'user_ym/cha_ykjcb': (world, { ym = '' }, { account }) => ({
    ...done,
    data: ym.split(',').flatMap((name) => {
      const domain = world.ownDomain(account, name);
      // No price is known for ids divisible by 4. Otherwise it follows from the id: 35 gives 300 +
      // 5 * 10 = 350.
      return domain && domain.id % 4 > 0
        ? [{ ym: domain.name, cb: String(300 + (domain.id % 30) * 10) }]
        : [];
    }),
  }),

  'user_agent/tsagent_kaiqian': () => ({ ...done, data: String(UPGRADE_FEE), yqm: '', tsuid: '' }),
  'user_agent/tsagent_kai': (world, { xieyi, qian1, yqm, ists, user, pass }, { account }) => {
    const seller = sellerOf(account);
    // A request without consent or with another fee throws, while wrong input by the user below
    // gets a normal refusal.
    if (xieyi !== '1' || qian1 !== String(UPGRADE_FEE)) throw new BadRequest('needs consent and the fee');
    if (seller.isBig) return refused('您已是大客户');
    if (!/^[a-z]{2}\d{3}$/.test(yqm ?? '')) return refused('邀请码不正确');
    if (ists === '1' && !(user && pass)) return refused('Tessly账户或密码不正确');
    const short = world.charge(account, UPGRADE_FEE * 100, 6, '');
    if (short) return short;
    // Set only after the charge. From now on, the fee is 5 instead of 10 yuan and the commission
    // 15 instead of 20 percent.
    seller.isBig = true;
    return { ...done, msg: '开通成功' };
  },
};

/**
 * The form fields that make up one row of a new release. `pm_edit` also needs the release's id.
 */
const COLUMNS = ['ymlb', 'qianlb', 'cbqianlb', 'scsjlb', 'sfsjdlb'];
type Row = ReturnType<typeof rowsOf>[number];

/**
 * Returns the message for the first mistake, or undefined if the row can be used. The price is
 * required, the cost may be empty, and both may have decimals.
 */
function whatIsWrong({ qianlb, cbqianlb, scsjlb, sfsjdlb }: Row): string | undefined {
  if (!/^\d+(\.\d+)?$/.test(qianlb!) || !/^(\d+(\.\d+)?)?$/.test(cbqianlb!)) return '价格不正确';
  // The pattern has to come first: only with fixed widths does the string comparison match the
  // order of the days. The earliest day is tomorrow.
  if (!/^\d{4}-\d\d-\d\d$/.test(scsjlb!) || scsjlb! < formatDay(inDays(1))) return '释放日期不正确';
  return sfsjdlb! in SLOTS ? undefined : '请选择结拍时间';
}

/**
 * Changes the given release and also returns it. `pm_edit` needs the change in place, `pm_add` the
 * returned object. The row must have passed `whatIsWrong`, as nothing is checked here.
 */
const setUp = (release: Release, { qianlb, cbqianlb, scsjlb, sfsjdlb }: Row): Release =>
  Object.assign(release, { reserve: Number(qianlb), cost: cbqianlb, day: scsjlb, slot: sfsjdlb });

/**
 * Returns why a domain can't be released, or undefined if it can: it has to be registered for at
 * least 7 days, have at least 30 days left, and pass the protection check.
 */
function whyNot(domain: Domain): string | undefined {
  if (domain.registered > inDays(-7)) return '注册不满7天';
  return domain.expires < inDays(30) ? '到期时间不足30天' : protectionRefusal(domain);
}

/**
 * `lpf` is the fee for an unsold auction in yuan, `bl` the commission in percent. Both are text,
 * so calculations convert `bl` first.
 */
const termsOf = (account: Account) => ({
  lpf: String(feeOf(account)),
  bl: sellerOf(account).isBig ? '15' : '20',
});

/**
 * Turns a stored release back into the field names of the release form, so that the form can be
 * filled in for a change.
 */
const rowOf = ({ domain, reserve, cost, day: scsj, slot: sfsjd }: Release, account: Account) => ({
  ...termsOf(account),
  ym: domain,
  qian: String(reserve),
  cbqian: cost,
  scsj,
  sfsjd,
});

/**
 * A running auction has the price of its last bid, or 0 without bids. An ended one has its price
 * only if there was a buyer. An open release has 0.
 */
const priceOf = ({ auction, end, price }: Release): number =>
  auction ? (auction.bids.at(-1)?.price ?? 0) : end && end < 7 ? price : 0;

/** How the release ended. Before its end, 2 with backorders and 0 without backorders. */
const stateOf = ({ end, wanted }: Release): number => end ?? (wanted > 0 ? 2 : 0);

function listOf(world: World, form: Form, account: Account, fits: (release: Release) => boolean): Reply {
  // The list belongs to the trader, so other accounts get an empty page.
  const mine = account === world.trader ? releasesOf(world).filter(fits) : [];
  return pageOf(filterRows(mine, form, { sfzt: oneOf(stateOf) }), form, (release) => {
    const { id, domain, end, auction, reserve, isLowered, cost, wanted, slot, paidFee } = release;
    const price = priceOf(release);
    const { bl } = termsOf(account);
    // `cbqian` is what remains for the seller after the commission: a price of 1500 at 20 percent
    // gives "1200.00". `zt` is "0" only while the fee for an unsold auction is unpaid.
    return {
      id: String(id),
      ym: domain,
      jjid: String(auction?.id ?? ''),
      dqsj: formatDay(world.domains.get(domain)?.expires ?? inDays(40)),
      scsj: release.day,
      sfsjd: SLOTS[slot],
      blj: String(reserve),
      yhcbqian: cost,
      bl,
      qian: `${price}.00`,
      cbqian: (price * (1 - Number(bl) / 100)).toFixed(2),
      yd_ren: String(wanted),
      yd_jg: wanted > 0 ? String(reserve / 2) : '',
      sfzt: String(stateOf(release)),
      sfzt_txt: end ? ENDS[end] : wanted > 0 ? '预订中' : '释放中',
      zt: end === UNSOLD && !paidFee ? '0' : '1',
      jssj: auction ? formatTime(auction.ends) : end ? `${release.day} 21:30:00` : '',
      bljok: price >= reserve ? '1' : '0',
      ifblj: isLowered ? '1' : '0',
    };
  });
}
