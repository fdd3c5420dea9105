import { done, refused } from '../reply';
import { historyOf, lazyState, SUFFIXES, suffixOf, toAscii, type World } from '../world';
import type { Endpoint, OpenEndpoint } from './index';
import { NEW, priceOf } from './portfolio/domains';
import { defaultTemplateOf } from './registrants/registrants';

/**
 * The price of the first year in yuan, and the kind of special offer: 0 none, 1 a discount of 20 %, 2 another offer.
 */
const PRICES: Readonly<Record<string, readonly [price: number, offer: number]>> = {
  com: [69, 1],
  cn: [29, 1],
  net: [79, 0],
  'com.cn': [29, 0],
  top: [9, 1],
  xyz: [8, 2],
  cc: [45, 0],
  vip: [28, 0],
  'xn--fiqs8s': [280, 0],
};
const shownSuffix = (suffix: string) => (suffix === 'xn--fiqs8s' ? '中国' : suffix);

/**
 * The number of free registrations by suffix: `1` with ordinary coupons, `2` with coupons that are valid for several
 * suffixes.
 */
const couponsOf = lazyState((): Readonly<Record<string, Record<string, number>>> => ({
  1: { com: 12, cn: 20, top: 3 },
  2: { xyz: 2 },
}));

const sumOf = (coupons: Readonly<Record<string, number>>) =>
  Object.values(coupons).reduce((sum, count) => sum + count, 0);
const rowsOf = (coupons: Readonly<Record<string, number>>, lx: string) =>
  Object.entries(coupons).map(([hz, sl]) => ({ hz, sl: String(sl), lx }));

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'reg/app': (world) => {
    const ymjg = Object.entries(PRICES).map(([suffix, [zcjg, cx]], i) => ({
      id: i + 1,
      hz: shownSuffix(suffix),
      px: i + 1,
      cx,
      zcjg,
      xfjg: SUFFIXES[suffix]!.renewal,
    }));
    const newest = [...world.domains.values()].filter(({ gone }) => !gone).slice(0, 8);
    return {
      ...done,
      data: {
        ymjg,
        last_reg: newest.map(({ name: ym, owner }) => ({ ym, uid: `${owner}`.slice(0, 3) + '***' })),
      },
    };
  },
};

const WORDS = ['8', '365', '-cloud', 'shop', 'bao', 'wang'];

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /**
   * Suggests the name with all suffixes, similar names, and domains that others sell. The name with ".com" is in two of
   * the lists.
   */
  'reg/tj_list': (world, { ym = '' }) => {
    const asked = toAscii(ym.toLowerCase());
    const label = asked.split('.')[0]!;
    if (!label) return refused('请输入要查询的域名');
    const wanted = asked.includes('.') ? [asked] : [];
    const exact = new Set([...wanted, ...Object.keys(PRICES).map((ending) => `${label}.${ending}`)]);
    const similar = WORDS.flatMap((word) =>
      ['com', 'cn', 'top'].map((ending) => `${label}${word}.${ending}`),
    );
    const first = <Item>(items: ReadonlyMap<number, Item>) => items.values().next().value!;
    const offered = [first(world.listings), first(world.auctions), first(world.drops)];
    const item = (name: string) => ({ ym: name, key: keyOf(name), lx: 1 });
    return {
      ...done,
      data: {
        cx: [...exact].map(item),
        gxq: similar.map(item),
        tj: [`${label}.com`, ...offered.map(({ domain }) => domain)].map(item),
      },
    };
  },

  'reg/cha': (world, { ym = '', key }) =>
    key === keyOf(ym)
      ? { ...done, ym, ...standingOf(world, ym) }
      : { ...refused('查询已过期，请重新查询'), ym },

  'reg/get_mrmb': (_, __, { account }) => ({ ...done, data: defaultTemplateOf(account)?.name }),

  'reg/get_zcq': (_, __, { account }) => {
    const { 1: usual, 2: cross } = couponsOf(account);
    return {
      ...done,
      data: rowsOf(usual!, '1'),
      count: sumOf(usual!),
      data2: rowsOf(cross!, '2'),
      count2: sumOf(cross!),
    };
  },

  /**
   * Registers a domain. By default, the user pays with a coupon, or with money if there is no coupon. With `syyhq` 1 or
   * 2, the user can only pay with a coupon of this kind.
   * If the domain costs more than usual, `qr` must contain its price as the user's consent.
   */
  'reg/p_reg': (world, { ym = '', syyhq = '0', fzid, qr }, { account }) => {
    const name = toAscii(ym.toLowerCase());
    const suffix = suffixOf(name);
    if (!(suffix in PRICES)) return refused('暂不支持注册该后缀的域名');
    const { zt, jg = 0, yijia } = standingOf(world, name);
    if (zt !== 1) return refused('域名已被注册');
    if (yijia && qr !== `${jg}`) return { ...refused('该域名为溢价域名，请确认购买'), yijia, qr: `${jg}` };
    const coupons = couponsOf(account)[syyhq === '2' ? 2 : 1]!;
    const isFree = !yijia && (coupons[suffix] ?? 0) > 0;
    if (!isFree && syyhq !== '0') return refused('可用注册券数量不足，已停止注册');
    const short = isFree ? undefined : world.charge(account, jg * 100, 2, name);
    if (short) return short;
    if (isFree) coupons[suffix]!--;
    const { id } = world.add({ name, owner: account.uid, group: Number(fzid) });
    return { ...done, msg: '注册成功', ym, id, qian: isFree ? 0 : jg };
  },
  'user_ym/buqian': (world, { ym = '' }, { account }) => {
    const domain = world.ownDomain(account, ym);
    if (domain?.state !== 100) return refused('该域名无需付款');
    const price = priceOf(domain).renewal * 100;
    if (account.balance - account.frozen < price) return { code: 2, msg: '余额不足，请先充值' };
    world.pay(account, price, 2, domain.name);
    domain.state = 0;
    return { ...done, msg: '付款成功' };
  },
  /** Deletes a domain soon after its registration, for a fee. With `yz` 1, only checks whether this is possible. */
  'user_ym/ymreg_sc': (world, { ym = '', yz }, { account }) => {
    const domain = world.ownDomain(account, ym);
    if (!domain || Date.now() - domain.registered > NEW) return refused('域名已过新注期，不支持删除');
    const fee = suffixOf(domain.name) === 'com' ? 30 : 8.5;
    // The user's payment for the registration. Undefined if the registration was free, for example because of a coupon.
    const payment = account.movements.find(
      ({ kind, amount, ...paid }) =>
        kind === 2 && amount < 0 && paid.domain === domain.name && !paid.isRefunded,
    );
    if (yz === '1')
      return { ...done, msg: payment ? '可以删除，注册费用将退回您的账户' : '可以删除', qian: fee };
    const short = world.charge(account, fee * 100, 8, domain.name);
    if (short) return short;
    if (payment) world.refund(account, payment);
    domain.gone = { at: Date.now(), reason: 2 };
    return { ...done, msg: '删除成功' };
  },
};

/** The key of a suggested domain. 'reg/cha' only accepts a domain together with this key. */
const keyOf = (name: string): string => Buffer.from(name).toString('base64url');

interface Standing {
  readonly zt: number;
  readonly msg: string;
  readonly id?: number;
  readonly jg?: number;
  readonly yijia?: '1';
}

/** Returns whether a domain can be registered. If not, `zt` and `msg` say why. */
export function standingOf(world: World, name: string): Standing {
  const of = <Item extends { readonly domain: string }>(items: ReadonlyMap<number, Item>) =>
    [...items.values()].find(({ domain }) => domain === name);
  const sale = of(world.listings);
  if (sale?.state === 'on sale') return { zt: 3, msg: '出售中', id: sale.id };
  const auction = of(world.auctions);
  if (auction && auction.ends > Date.now()) return { zt: 4, msg: '竞价中', id: auction.id };
  if (of(world.drops)) return { zt: 5, msg: '预订中' };
  const held = world.domains.get(name);
  if ((held && !held.gone) || historyOf(name).filed) return { zt: 2, msg: '已注册' };
  const [usual] = PRICES[suffixOf(name)] ?? [0];
  const isPremium = /^[^.]{1,5}\.(?:vip|xyz)$/.test(name);
  return { zt: 1, msg: '未注册', jg: isPremium ? usual * 20 : usual, ...(isPremium && { yijia: '1' }) };
}
