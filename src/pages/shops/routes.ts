import { data, json, keys, link, maybe, nothing } from '#/navigation';

// --- Shops ---

/** A shop, by its id or its address. */
export const shopHome = link(
  '/app/shop',
  () => import('./shop_home_page'),
  keys({ dpid: maybe, dpurl: maybe }),
);
/** With the search that the shop's list shows. */
export const shopSearch = link(
  '/app/shop/search',
  () => import('./shop_search_page'),
  data(json(() => import('#/base/filter_params'), 'FilterMap')),
);
export const collectedShopList = link(
  '/app/user/shop/collect',
  () => import('./collected_shop_list_page'),
  nothing,
);
export const shopRanking = link(
  '/app/user/domain_price/dp_ranking_list',
  () => import('./shop_ranking_page'),
  nothing,
);

// --- The user's own ---

export const shopSetting = link('/app/user/shop/setting', () => import('./shop_setting_page'), nothing);
export const shopSign = link('/app/user/shop/sign', () => import('./shop_sign_page'), nothing);
export const shopUpgrade = link('/app/user/shop/upgrade', () => import('./shop_sign_page'), nothing);
/** Hands back the logo that the user has picked. */
export const shopLogoGallery = link(
  '/app/user/shop/logo_gallery',
  () => import('./shop_logo_gallery_page'),
  nothing,
);
export const shopLog = link('/app/user/shop/log', () => import('./shop_setting_page'), nothing);
