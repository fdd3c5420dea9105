import { data, link, nothing, text } from '#/navigation';

export const agentManage = link('/app/user/agent_manage', () => import('./agent_manage_page'), nothing);
export const referredUserList = link(
  '/app/user/underline_user',
  () => import('./referred_user_list_page'),
  nothing,
);
export const invitations = link('/app/user/invite_vip', () => import('./invitations_page'), nothing);
export const giveMembership = link('/app/user/give_vip', () => import('./give_membership_page'), nothing);
export const giveCoupon = link('/app/user/give_coupon', () => import('./give_coupon_page'), nothing);
/** With an invitation code. */
export const upgradeGoldAccount = link(
  '/app/user/upgrade_gold_account',
  () => import('./upgrade_gold_account_page'),
  data(text),
);
export const goldDiscounts = link('/app/zhekoujs', () => import('./gold_discounts_page'), nothing);
export const fixedPriceMarkup = link(
  '/app/user/fixed_price_markup',
  () => import('./fixed_price_markup_page'),
  nothing,
);
export const fixedPriceMarkupOpen = link(
  '/app/user/fixed_price_open',
  () => import('./fixed_price_markup_open_page'),
  nothing,
);
