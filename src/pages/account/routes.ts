/*
 * Gives other pages constants for opening the account pages, so that they don't have to spell out
 * paths. An entry joins a path, a function that imports the page module, and a description of the
 * parameters that the link carries. The import sits inside a function, so a page module is
 * requested when that function runs, not when this module loads. That is why the sub-account pages
 * can import their links from here although the links lead back to them.
 */
import { linkRoute, namedParams, noParams, oneOf, recordParam } from '#/navigation';

/**
 * Shared by the entries that take a record as their parameter. The names passed with it, such as
 * 'SubAccountDetailParams', are plain strings that match the types the pages import from
 * './params', so a rename there has to be repeated here.
 */
const params = () => import('./params');

// --- The account ---

export const mine = linkRoute('/app/mine', () => import('./mine_page'), noParams);
export const profile = linkRoute('/app/user/setting/profile', () => import('./profile_page'), noParams);
export const nicknameSignatureUpdate = linkRoute(
  '/app/user/setting/nickname_signature_update',
  () => import('./nickname_signature_update_page'),
  recordParam(params, 'NicknameSignatureUpdateParams'),
);
export const completeProfile = linkRoute(
  '/app/user/account/prefect_info',
  () => import('./complete_profile_page'),
  noParams,
);
export const upgradeMembership = linkRoute(
  '/app/user/setting/upgrade_membership',
  () => import('./upgrade_membership_page'),
  noParams,
);
export const contractManage = linkRoute(
  '/app/user/account/contract_manage',
  () => import('./contract_manage_page'),
  noParams,
);
export const accountCancellation = linkRoute(
  '/app/user/setting/account_cancellation',
  () => import('./account_cancellation_page'),
  noParams,
);

// --- Bound accounts ---

export const tesslyBind = linkRoute(
  '/app/user/setting/tessly_bind',
  () => import('./tessly_bind_page'),
  noParams,
);
/**
 * With `type` "0", the user binds a WeChat account. Otherwise, a new WeChat account replaces the one that is already
 * bound.
 * The page returns true if it has bound the WeChat account. It also returns true if no reply came, because the server
 * may have bound it.
 */
export const wechatBind = linkRoute(
  '/app/user/setting/we_chat_bind',
  () => import('./wechat_bind_page'),
  namedParams({ type: oneOf('0', '1', 'true') }),
);
export const alipaySignUp = linkRoute(
  '/app/user/account/alipay/signup',
  () => import('./alipay_sign_up_page'),
  noParams,
);
export const alipaySignUpList = linkRoute(
  '/app/user/account/alipay/signup/list',
  () => import('./alipay_sign_up_list_page'),
  noParams,
);

// --- Sub-accounts ---

export const subAccount = linkRoute(
  '/app/user/account/sub_account',
  () => import('./sub_account_page'),
  noParams,
);
export const subAccountInvite = linkRoute(
  '/app/user/account/sub_account/invite',
  () => import('./sub_account_invite_page'),
  recordParam(params, 'SubAccountInviteParams'),
);
export const subAccountDetail = linkRoute(
  '/app/user/account/sub_account/detail',
  () => import('./sub_account_detail_page'),
  recordParam(params, 'SubAccountDetailParams'),
);
export const subAccountDomainLookup = linkRoute(
  '/app/user/account/sub_account/domain_lookup',
  () => import('./sub_account_domain_lookup_page'),
  noParams,
);
/**
 * The lookup page opens this link with finished rows in `items`. The result page sends no request
 * of its own.
 */
export const subAccountDomainLookupResult = linkRoute(
  '/app/user/account/sub_account/domain_lookup_result',
  () => import('./sub_account_domain_lookup_result_page'),
  recordParam(params, 'SubAccountDomainLookupResultParams'),
);
