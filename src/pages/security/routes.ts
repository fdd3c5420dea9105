import type { ProtectionAnswer } from '#/api/security/removal';
import { keys, link, nothing, oneOf, sheet, unwritten } from '#/navigation';

/** Begins with identities, operation protection, the ways to sign in, or quick verification. */
export const securityCenter = link(
  '/app/user/setting/safe_center',
  () => import('./security_center_page'),
  keys({ type: oneOf('identify', 'operate', 'login', 'quick') }),
);
export const updatePassword = link(
  '/app/user/setting/update_password',
  () => import('./update_password_page'),
  nothing,
);
/** Binds an authenticator, or another one; hands back true when it has. */
export const authenticatorChange = link(
  '/app/user/setting/verify_change',
  () => import('./authenticator_change_page'),
  nothing,
);
/** The tab of the security centre, by an address of its own. */
export const protection = link('/app/user/operate_protect', () => import('./protection_tab'), nothing);
/** "1" changes the protection, "2" sets it up. */
export const protectionEdit = link(
  '/app/user/operate_protect/edit',
  () => import('./protection_edit_page'),
  unwritten<{ readonly fs: '1' | '2' }>({ fs: '2' }),
);
export const protectionQuestion = link(
  '/app/user/operate_protect/mibao',
  () => import('./protection_question_page'),
  nothing,
);
/** Lifts the protection, with what the server has asked for; hands back whether it is lifted. */
export const protectionRemove = sheet(
  '/app/user/operate_protect/remove',
  () => import('./protection_remove_page'),
  unwritten<ProtectionAnswer | undefined>(undefined),
);
export const protectionQuickRemove = link(
  '/app/user/operate_protect/quick_remove',
  () => import('./protection_quick_remove_page'),
  nothing,
);
