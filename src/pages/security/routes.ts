import type { ProtectionAnswer } from '#/api/security/removal';
import { hiddenParams, linkRoute, namedParams, noParams, oneOf, sheetRoute } from '#/navigation';

/**
 * `type` is the tab that opens first: "identify" for certifications, "operate" for the operation protection, "login"
 * for the ways to sign in, "quick" for fingerprints.
 */
export const securityCenter = linkRoute(
  '/app/user/setting/safe_center',
  () => import('./security_center_page'),
  namedParams({ type: oneOf('identify', 'operate', 'login', 'quick') }),
);
export const updatePassword = linkRoute(
  '/app/user/setting/update_password',
  () => import('./update_password_page'),
  noParams,
);
/** Binds an authenticator to the account. If an authenticator is already bound, the new one replaces it. */
export const authenticatorChange = linkRoute(
  '/app/user/setting/verify_change',
  () => import('./authenticator_change_page'),
  noParams,
);
/** This address opens the security centre with the tab for the operation protection. */
export const protection = linkRoute('/app/user/operate_protect', () => import('./protection_tab'), noParams);
/** `fs` is "1" to change the ways to lift the protection, "2" to set them up. */
export const protectionEdit = linkRoute(
  '/app/user/operate_protect/edit',
  () => import('./protection_edit_page'),
  hiddenParams<{ readonly fs: '1' | '2' }>({ fs: '2' }),
);
export const protectionQuestion = linkRoute(
  '/app/user/operate_protect/mibao',
  () => import('./protection_question_page'),
  noParams,
);
/** Lifts the operation protection with the form that the server has sent. The result is true if it was lifted. */
export const protectionRemove = sheetRoute(
  '/app/user/operate_protect/remove',
  () => import('./protection_remove_page'),
  hiddenParams<ProtectionAnswer | undefined>(undefined),
);
export const protectionQuickRemove = linkRoute(
  '/app/user/operate_protect/quick_remove',
  () => import('./protection_quick_remove_page'),
  noParams,
);
