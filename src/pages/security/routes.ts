import type { RespOperateProtect } from '#/api/security/removal';
import { keys, link, nothing, oneOf, sheet, unwritten } from '#/navigation';

/** Begins with identities, operation protection, the ways to sign in, or quick verification. */
export const safeCenter = link(
  '/app/user/setting/safe_center',
  () => import('./safe_center_page'),
  keys({ type: oneOf('identify', 'operate', 'login', 'quick') }),
);
export const updatePassword = link(
  '/app/user/setting/update_password',
  () => import('./update_password_page'),
  nothing,
);
/** Binds an authenticator, or another one; hands back true when it has. */
export const verifyChange = link(
  '/app/user/setting/verify_change',
  () => import('./verify_change_page'),
  nothing,
);
/** The tab of the security centre, by an address of its own. */
export const operateProtect = link(
  '/app/user/operate_protect',
  () => import('./operate_protect_tab'),
  nothing,
);
/** "1" changes the protection, "2" sets it up. */
export const operateProtectEdit = link(
  '/app/user/operate_protect/edit',
  () => import('./operate_protect_edit_page'),
  unwritten<{ readonly fs: '1' | '2' }>({ fs: '2' }),
);
export const operateProtectMibao = link(
  '/app/user/operate_protect/mibao',
  () => import('./operate_protect_mibao_page'),
  nothing,
);
/** Lifts the protection, with what the server has asked for; hands back whether it is lifted. */
export const operateProtectRemove = sheet(
  '/app/user/operate_protect/remove',
  () => import('./operate_protect_remove_page'),
  unwritten<RespOperateProtect | undefined>(undefined),
);
export const operateProtectQuickRemove = link(
  '/app/user/operate_protect/quick_remove',
  () => import('./operate_protect_quick_remove_page'),
  nothing,
);
