import { dataParam, json, linkRoute, namedParams, noParams, optionalText } from '#/navigation';

// --- Shops ---

/** `dpid` is the id of the seller, and `dpurl` the address of the shop. */
export const shopHome = linkRoute(
  '/app/shop',
  () => import('./shop_home_page'),
  namedParams({ dpid: optionalText, dpurl: optionalText }),
);
/**
 * The argument contains the conditions that the list of the shop currently uses. Its field `tao` identifies the shop.
 */
export const shopSearch = linkRoute(
  '/app/shop/search',
  () => import('./shop_search_page'),
  dataParam(json(() => import('#/base/filter/filter_params'), 'FilterMap')),
);
export const collectedShopList = linkRoute(
  '/app/user/shop/collect',
  () => import('./collected_shop_list_page'),
  noParams,
);
export const shopRanking = linkRoute(
  '/app/user/domain_price/dp_ranking_list',
  () => import('./shop_ranking_page'),
  noParams,
);

// --- The user's own shop ---

export const shopSetting = linkRoute('/app/user/shop/setting', () => import('./shop_setting_page'), noParams);
export const shopSign = linkRoute('/app/user/shop/sign', () => import('./shop_sign_page'), noParams);
export const shopUpgrade = linkRoute('/app/user/shop/upgrade', () => import('./shop_sign_page'), noParams);
/** Returns the logo that the user has chosen. */
export const shopLogoGallery = linkRoute(
  '/app/user/shop/logo_gallery',
  () => import('./shop_logo_gallery_page'),
  noParams,
);
export const shopLog = linkRoute('/app/user/shop/log', () => import('./shop_setting_page'), noParams);
