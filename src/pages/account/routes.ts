import { data, json, keys, link, nothing, oneOf } from '#/navigation';

const params = () => import('./params');

// --- The account ---

export const mine = link('/app/mine', () => import('./mine_page'), nothing);
export const profile = link('/app/user/setting/profile', () => import('./profile_page'), nothing);
export const nicknameSignatureUpdate = link(
  '/app/user/setting/nickname_signature_update',
  () => import('./nickname_signature_update_page'),
  data(json(params, 'NicknameSignatureUpdateParams')),
);
export const completeProfile = link(
  '/app/user/account/prefect_info',
  () => import('./complete_profile_page'),
  nothing,
);
export const upgradeMembership = link(
  '/app/user/setting/upgrade_membership',
  () => import('./upgrade_membership_page'),
  nothing,
);
export const contractManage = link(
  '/app/user/account/contract_manage',
  () => import('./contract_manage_page'),
  nothing,
);
export const accountCancellation = link(
  '/app/user/setting/account_cancellation',
  () => import('./account_cancellation_page'),
  nothing,
);

// --- Bound accounts ---

export const tesslyBind = link('/app/user/setting/tessly_bind', () => import('./tessly_bind_page'), nothing);
/** "1" changes the bound account. It hands back true once one is bound. */
export const wechatBind = link(
  '/app/user/setting/we_chat_bind',
  () => import('./wechat_bind_page'),
  keys({ type: oneOf('0', '1', 'true') }),
);
export const alipaySignUp = link(
  '/app/user/account/alipay/signup',
  () => import('./alipay_sign_up_page'),
  nothing,
);
export const alipaySignUpList = link(
  '/app/user/account/alipay/signup/list',
  () => import('./alipay_sign_up_list_page'),
  nothing,
);

// --- Sub-accounts ---

export const subAccount = link('/app/user/account/sub_account', () => import('./sub_account_page'), nothing);
export const subAccountInvite = link(
  '/app/user/account/sub_account/invite',
  () => import('./sub_account_invite_page'),
  data(json(params, 'SubAccountInviteParams')),
);
export const subAccountDetail = link(
  '/app/user/account/sub_account/detail',
  () => import('./sub_account_detail_page'),
  data(json(params, 'SubAccountDetailParams')),
);
export const subAccountDomainLookup = link(
  '/app/user/account/sub_account/domain_lookup',
  () => import('./sub_account_domain_lookup_page'),
  nothing,
);
export const subAccountDomainLookupResult = link(
  '/app/user/account/sub_account/domain_lookup_result',
  () => import('./sub_account_domain_lookup_result_page'),
  data(json(params, 'SubAccountDomainLookupResultParams')),
);
