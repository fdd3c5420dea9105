/*
 * Provides the sellers' shops: the public page of a shop, the rankings, the shops that an account
 * has saved, and the settings and contract of the user's own shop. A shop has no list of listings.
 * Its offer is found by filtering the world's listings by seller, so a seller without an account
 * in the world has a shop too, with a name, an age and a logo derived from the `uid`. Settings,
 * logo, state and contract of real accounts are kept in `shopOf`. A shop can only close once
 * nothing is on sale, and signing a contract opens it again.
 */
import { filterRows, matchesWords } from '../conditions';
import { done, type Form, itemsOf, pageOf, refused } from '../reply';
import { type Account, DAY, formatDay, formatTime, lazyState, type Listing, type World } from '../world';
import { auctionTermsOf } from './auction_releases';
import type { Endpoint, OpenEndpoint } from './index';

/** How long the registrar checks the contract of a shop. */
const SIGNING_MS = 20_000;

interface Shop {
  /** 0 open, 1 closed. */
  state: 0 | 1;
  /** The form with the shop's settings, as the app sent it. */
  settings: Form;
  /**
   * The full URL that 'user_ym/dianpu_logo' sets, unlike `logoOf`, which returns a path without
   * the site.
   */
  logo: string;
  /** The type of the contract, and when the user signed it. */
  contract: { readonly type: keyof typeof CONTRACTS; readonly at: number };
}
const CONTRACTS = { 1: '个人', 2: '企业' } as const;
/**
 * `dpmc` is the name of the shop. `jgbl` is a percentage: the seller gets a warning if the price of a listing changes
 * by this percentage.
 */
const shopOf = lazyState((): Shop => ({
  state: 0,
  logo: '',
  contract: { type: 1, at: 0 },
  settings: {
    dpmc: '蓝海域名',
    csjl: '0',
    sfkf: '0',
    dxtx: '0',
    px: '0',
    jgbl: '20',
    kjbl: '50',
    kjzuidj: '0',
  },
}));

/**
 * The shops that an account has saved, by the seller's `uid`, each with a remark. At first, these are up to six shops.
 */
const collectedIn = lazyState(({ listings }: World) => {
  // Collected once per world, on the first use. Later listings don't change the shops that an
  // account starts with.
  const sellers = [...listings.values()].flatMap(({ seller, state }) =>
    state === 'on sale' ? [seller] : [],
  );
  return lazyState(({ uid }: Account) => {
    // The set removes repeated sellers and keeps the order in which they first appear. Of ten
    // other sellers, the last six are saved, and of two, both.
    const others = [...new Set(sellers)].filter((seller) => seller !== uid);
    return new Map(others.slice(-6).map((seller) => [seller, { remark: '' }]));
  });
});
const collectedOf = (world: World, account: Account) => collectedIn(world)(account);

/**
 * The order matters: `szyc` contains positions in this list, counted from 1. The code "2" hides
 * `dpmc`, so a new key has to go at the end.
 */
const HIDDEN = ['dptx', 'dpmc', 'dpid', 'mjxy', 'ykjdpid', 'mjid', 'kdsj'];
const ORDERS = { 默认: '0', 域名价格: '3', 发布时间: '5', 到期时间: '37', 域名长度: '1' };

/**
 * Accounts in the world use the name from their settings. For other sellers, the name comes from
 * the last three digits: 100517 gives "517号域名店".
 */
const nameOf = (world: World, uid: number): string => {
  const owner = world.accounts.get(uid);
  return owner ? shopOf(owner).settings.dpmc! : `${uid % 1000}号域名店`;
};
/**
 * Between 300 and 2799 days ago, depending on the `uid`: 100517 % 2500 is 517, which gives 817
 * days. The age is counted back from the current time, so it doesn't grow.
 */
const opened = (uid: number): number => Date.now() - (300 + (uid % 2500)) * DAY;
const hiddenIn = (settings: Form) => {
  const codes = itemsOf(settings, 'szyc');
  return Object.fromEntries(HIDDEN.map((key, at) => [key, codes.includes(String(at + 1)) ? '1' : '0']));
};
const onSale = ({ listings }: World, uid: number): readonly Listing[] =>
  [...listings.values()].filter(({ seller, state }) => seller === uid && state === 'on sale');

const logoOf = (uid: number): string => `pub/img/dplogo/${(uid % 81) + 1}.png`;
const NAMES = ['青石', '远山', '灯塔', '竹林', '晨光', '云海', '果园', '湖畔', '松林'];

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'ykj/get_dpinfo': (world, { dpid }, { account }) => {
    const uid = Number(dpid);
    const owner = world.accounts.get(uid);
    const own = owner && shopOf(owner);
    const listings = onSale(world, uid);
    // A seller without an account only has a shop while something is on sale. An account's open
    // shop is shown even if it is empty.
    if (own?.state === 1 || (!own && listings.length === 0)) return refused('该店铺不存在或已关闭');
    const data = {
      dpmc: nameOf(world, uid),
      dplogo: own ? own.logo : world.site.url + logoOf(uid),
      sj: formatDay(opened(uid)),
      m_xinyong: String(uid % 9000),
      xyimg: Array<string>(1 + (uid % 4)).fill(`${world.site.url}pub/img/credit/gem.png`),
      kztxt: `已开张${Math.floor((Date.now() - opened(uid)) / DAY)}天`,
      sc: account && collectedOf(world, account).has(uid) ? 1 : 0,
      px: own?.settings.px ?? '0',
      dpycsz: hiddenIn(own?.settings ?? {}),
      lx: uid % 2 ? 2 : 1,
    };
    const tj = listings.slice(0, 2).map(({ id, domain, price }) => ({ id, ym: domain, qian: String(price) }));
    return { ...done, data, tj };
  },
  /**
   * Two rankings of last month's shops: by the number of sales, and by the sum of their prices. The sandbox counts all
   * listings instead of the sales.
   */
  'ykj/dpph': ({ listings }) => {
    const shops = new Map<number, { count: number; sum: number }>();
    for (const { seller, price } of listings.values()) {
      const shop = shops.get(seller) ?? { count: 0, sum: 0 };
      shops.set(seller, { count: shop.count + 1, sum: shop.sum + price });
    }
    // Each call sorts its own copy of the entries, so the two rankings don't affect each other.
    // The sixth place has an empty name and logo.
    const best = (by: 'count' | 'sum') =>
      [...shops]
        .sort(([, a], [, b]) => b[by] - a[by])
        .slice(0, 20)
        .map(([uid, shop], place) => ({
          uid,
          ssid: uid,
          total: shop[by],
          dpmc: place === 5 ? '' : `${NAMES[uid % NAMES.length]}域名`,
          dplogo: place === 5 ? '' : logoOf(uid),
        }));
    // Going back by the day of the month leads to the last day of the month before: March 15 minus
    // 15 days is the end of February, and the first seven characters are its year and month.
    const lastMonth = formatDay(Date.now() - Number(formatDay().slice(-2)) * DAY).slice(0, 7);
    return {
      ...done,
      data: { xsl: best('count'), xse: best('sum'), date: lastMonth },
    };
  },
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  // --- Saved shops ---
  'ykj/dianpu_sc': (world, { id }, { account }) => {
    if (onSale(world, Number(id)).length === 0) return refused('店铺不存在');
    // Saving a shop again clears its remark.
    collectedOf(world, account).set(Number(id), { remark: '' });
    return { ...done, msg: '收藏成功' };
  },
  'ykj/dianpu_qxsc': (world, { id }, { account }) =>
    collectedOf(world, account).delete(Number(id))
      ? { ...done, msg: '已取消收藏' }
      : refused('您未收藏该店铺'),
  'ykj/dianpu_bz': (world, { id, bz = '' }, { account }) => {
    const shop = collectedOf(world, account).get(Number(id));
    if (!shop) return refused('您未收藏该店铺');
    shop.remark = bz;
    return { ...done, msg: '设置成功' };
  },
  'user_ym/ykj_scdplist': (world, form, { account }) => {
    const shops = filterRows(collectedOf(world, account), form, {
      sou: ([uid], words) => matchesWords(String(uid), words),
    });
    return pageOf(shops, form, ([uid, { remark }]) => ({
      uid,
      sj: formatDay(opened(uid)),
      dpmc: nameOf(world, uid),
      mjid_yin: uid % 5 === 0 ? '1' : '0',
      dpurl: `${world.site.url}shop/${uid}`,
      bz: remark,
      m_xinyong: String(uid % 9000),
    }));
  },

  // --- The user's own shop ---
  'user_ym/dianpu_info': (world, __, { account }) => {
    const { state, settings, logo, contract } = shopOf(account);
    // The contract starts with the time 0, so the sample shop counts as signed. After
    // 'user_main/sq_ktdp', `qyzt` is 5 for 20 seconds and then 1.
    const isSigned = Date.now() > contract.at + SIGNING_MS;
    // The settings come first, so the fixed and computed fields below replace fields of the same
    // name that the app sent.
    const data = {
      ...settings,
      ...auctionTermsOf(account),
      uid: account.uid,
      kai: 1,
      zt: state,
      bzj: '1000',
      dplogo: logo,
      dpgg: settings.dpjj ?? '',
      scuid: 16,
      pxs: ORDERS,
      lx: '0',
      lxtxt: CONTRACTS[contract.type],
      qyzt: isSigned ? 1 : 5,
      qyht: isSigned ? `${world.site.url}contract/28` : '',
      dpycsz: hiddenIn(settings),
      sj: formatTime(opened(account.uid)),
    };
    return { ...done, data };
  },
  'user_ym/dianpu_edit': (_, form, { account }) => {
    if (!form.dpmc) return refused('请输入店铺名称');
    // Replaces all settings, so a field that the form leaves out is gone. The name is required
    // because `nameOf` shows it to others.
    shopOf(account).settings = form;
    return { ...done, msg: '修改成功' };
  },
  'user_ym/dianpu_logo': (world, { id }, { account }) => {
    const logo = `${world.site.url}pub/img/dplogo/${id}.png`;
    shopOf(account).logo = logo;
    return { ...done, data: logo };
  },
  'user_ym/qydianpu_guan': (world, { sm }, { account }) => {
    if (!sm) return refused('请输入关闭店铺的原因');
    // Checks for listings on sale before closing, so a closed shop doesn't leave offers behind at
    // that moment.
    const left = onSale(world, account.uid).length;
    if (left > 0)
      return refused(
        `您还有${left}个域名正在出售，请先<a href="/user/#/shop_list/fs=0">下架</a>后再关闭店铺`,
      );
    shopOf(account).state = 1;
    return { ...done, msg: '店铺已关闭' };
  },

  'user_main/v_qydp': (_, __, { account }) => ({
    ...done,
    data: {
      qylx: { 1: '个人签约', 2: '企业签约' },
      qian: '300',
      yhqian_txt: '',
      dplx: '0',
      isbdhl: '0',
      smxx: { lx: '1', hm: account.holder },
      skzhxx: { lxdz: '', kfyqm: '' },
      jiekuan: 0,
    },
  }),
  'user_main/sq_ktdp': (world, { qylx, yqm, chkagreement }, { account }) => {
    if (chkagreement !== '1') return refused('请先同意签约服务协议');
    if (!yqm) return refused('请输入邀请码');
    if (qylx !== '1' && qylx !== '2') return refused('请选择签约类型');
    // The charge comes after all the other checks, so a refused request costs nothing. 30,000 fen
    // are the 300 yuan that 'user_main/v_qydp' shows. If `charge` returns a reply, the contract
    // isn't signed.
    const short = world.charge(account, 30_000, 4, `${CONTRACTS[qylx]}签约`);
    if (short) return short;
    // Opens a closed shop again and restarts the check of the contract. The settings and the logo
    // stay.
    Object.assign(shopOf(account), { state: 0, contract: { type: qylx, at: Date.now() } });
    return { ...done, msg: '签约成功' };
  },
};
