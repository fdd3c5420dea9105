/*
 * Connects the app's addresses for the agent pages with the modules that draw them. Each module is
 * loaded through a dynamic `import()` inside a function, so its code isn't needed until the route
 * calls that function. This also lets the pages import these routes without a static import cycle.
 */
import { dataParam, linkRoute, noParams, text } from '#/navigation';

export const agentManage = linkRoute('/app/user/agent_manage', () => import('./agent_manage_page'), noParams);
/**
 * Address and file name are independent: `underline_user` leads to `referred_user_list_page`. A
 * file can be renamed without changing the address.
 */
export const referredUserList = linkRoute(
  '/app/user/underline_user',
  () => import('./referred_user_list_page'),
  noParams,
);
export const invitations = linkRoute('/app/user/invite_vip', () => import('./invitations_page'), noParams);
export const giveMembership = linkRoute(
  '/app/user/give_vip',
  () => import('./give_membership_page'),
  noParams,
);
export const giveCoupon = linkRoute('/app/user/give_coupon', () => import('./give_coupon_page'), noParams);
/** The parameter is an invitation code. It can be empty. */
export const upgradeGoldAccount = linkRoute(
  '/app/user/upgrade_gold_account',
  () => import('./upgrade_gold_account_page'),
  dataParam(text),
);
export const goldDiscounts = linkRoute('/app/zhekoujs', () => import('./gold_discounts_page'), noParams);
export const fixedPriceMarkup = linkRoute(
  '/app/user/fixed_price_markup',
  () => import('./fixed_price_markup_page'),
  noParams,
);
export const fixedPriceMarkupOpen = linkRoute(
  '/app/user/fixed_price_open',
  () => import('./fixed_price_markup_open_page'),
  noParams,
);
