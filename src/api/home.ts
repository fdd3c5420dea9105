import { textToBase64 } from '#/base/crypto';
import { flag, type Infer, int, list, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from './call';
import { answerWith, dataOf, pageOf } from './replies';

/** A notice with the title `bt`. A tap on the notice opens the address `dz`. */
export const Notice = record({ bt: text, dz: text, sj: text });

export const getNotices = call('news/news_list', {
  fields: ({ page, limit }: Pagination = { page: 1, limit: 4 }) => ({ page, limit }),
  reply: pageOf(Notice),
});

// --- Menu. `MenuItem` and `MenuSection` are also stored on the device ---

export const MenuItem = record({
  name: text,
  icon: text,
  /** The path of the page that the item opens. */
  link: text,
  /** Whether the user has added the item to the home page. `sort` is its position there. */
  isPrefs: flag,
  sort: int,
});
export type MenuItem = Infer<typeof MenuItem>;

export const MenuSection = record({ data: list(MenuItem), title: text });
export type MenuSection = Infer<typeof MenuSection>;

export const getMenus = call('app/get_appjson', {
  fields: () => ({ lx: 'menu' }),
  reply: answerWith(list(MenuSection)).parse,
});

const entry = (name: string, icon: string, link: string) => MenuItem.parse({ name, icon, link });

/** Menu items that are built into the app. */
export const offlineBidsEntry = entry(
  '离线竞价设置',
  'lixianjjsz.png',
  '/app/user/domain_bidding/offline_bid/set',
);
export const contractsEntry = entry('合同管理', 'hetongguanli.png', '/app/user/account/contract_manage');
export const contestEntry = entry('至尊活动', 'zhizunhuodong.png', '/app/user/domain_price/supreme/supreme');
export const subAccountsEntry = entry('子账户', 'zizhanghu.png', '/app/user/account/sub_account');
export const offersMadeEntry = entry(
  '我提交的砍价',
  'kanjiafa.png',
  '/app/user/domain_price/kanjia/list/send',
);
export const offersReceivedEntry = entry(
  '我收到的砍价',
  'kanjiashou.png',
  '/app/user/domain_price/kanjia/list/recv',
);

// --- Banners ---

/** The picture `imgurl`, which opens `url` when tapped. Shown from `kssj` until `jssj`. */
export const Banner = record({
  jssj: text,
  imgurl: text,
  url_ms: text,
  id: text,
  body: text,
  fs: text,
  kssj: text,
  url: text,
});

export const getBanners = call('app/get_banner', {
  fields: () => ({ fs: 'appindex' }),
  reply: answerWith(list(Banner)).parse,
});

// --- Scanned QR codes ---

/**
 * A QR code of the registrar's website. `type` says what the user can do with the QR code. "smdl": sign in on the
 * website with `token`. "srrz": prove their identity for the operation `cz`.
 */
export const ScannedCode = record({ cz: text, type: text, url: text, token: text });
export type ScannedCode = Infer<typeof ScannedCode>;

/** How to open a scanned link. Headers and cookies may only be sent to the registrar's own pages. */
export const ScannedLink = record({ header: text, url: text, cookie_set: text });

export const checkScannedLink = call('user_zh/app_ewm_sy', {
  canRetry: true,
  fields: (scanned: string) => ({ url: textToBase64(scanned) }),
  reply: dataOf(ScannedLink),
});
