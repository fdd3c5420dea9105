import type { ProtectionAnswer } from '#/api/security/removal';
import { hiddenParams, linkRoute, namedParams, noParams, oneOf, sheetRoute } from '#/navigation';

/** Begins with identities, operation protection, the ways to sign in, or quick verification. */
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
/** Binds an authenticator, or another one; hands back true when it has. */
export const authenticatorChange = linkRoute(
  '/app/user/setting/verify_change',
  () => import('./authenticator_change_page'),
  noParams,
);
/** The tab of the security centre, by an address of its own. */
export const protection = linkRoute('/app/user/operate_protect', () => import('./protection_tab'), noParams);
/** "1" changes the protection, "2" sets it up. */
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
/** Lifts the protection, with what the server has asked for; hands back whether it is lifted. */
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
