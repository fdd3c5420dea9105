/*
 * Declares the addresses of the settings, security, certification and help pages, each with a
 * loader for its page and a description of its arguments. Other code opens a page through these
 * constants and not by writing the address. `nothing` marks a page without arguments, `keys` names
 * them one by one, `data` takes a single value, and `unwritten` is for values that must stay out
 * of the address. The loaders are functions, so a page's module is imported only when its loader
 * runs.
 */
import type { RespOperateProtect } from '#/api/records/operate_protect';
import { data, json, keys, link, maybe, nothing, oneOf, sheet, text, unwritten } from '#/navigation';
import { soon } from '../unknown/routes';
import type { CertificationUpdate } from './params';

/**
 * Passed on as a function, so `./params` isn't loaded with the routes. The `import type` above
 * doesn't load it either, as types are gone at run time.
 */
const params = () => import('./params');

/**
 * `soon` is itself the loader here, shared by many of the routes below, where others import a page
 * of their own.
 */
export const setting = link('/app/setting', soon, nothing);
/** Begins with identities, operation protection, the ways to sign in, or quick verification. */
export const safeCenter = link(
  '/app/user/setting/safe_center',
  () => import('./safe_center/safe_center_page'),
  keys({ type: oneOf('identify', 'operate', 'login', 'quick') }),
);
export const updatePassword = link('/app/user/setting/update_password', soon, nothing);
export const accountManage = link('/app/user/setting/account_manage', soon, nothing);
export const tesslyBind = link('/app/user/setting/tessly_bind', soon, nothing);
export const accountCancellation = link('/app/user/setting/account_cancellation', soon, nothing);
export const operateProtect = link('/app/user/operate_protect', soon, nothing);
/** Lifts the protection, with what the server has asked for; hands back whether it is lifted. */
export const operateProtectRemove = sheet(
  '/app/user/operate_protect/remove',
  () => import('./operate_protect/operate_protect_remove_page'),
  unwritten<RespOperateProtect | undefined>(undefined),
);
/** "1" changes the protection, "2" sets it up. */
export const operateProtectEdit = link(
  '/app/user/operate_protect/edit',
  soon,
  unwritten<{ readonly fs: '1' | '2' }>({ fs: '2' }),
);
export const operateProtectMibao = link('/app/user/operate_protect/mibao', soon, nothing);
/**
 * Takes no arguments, unlike `operateProtectRemove`, which gets the server's answer about the
 * protection.
 */
export const operateProtectQuickRemove = link(
  '/app/user/operate_protect/quick_remove',
  () => import('./operate_protect/operate_protect_quick_remove_page'),
  nothing,
);
export const alipaySignUp = link('/app/user/account/alipay/signup', soon, nothing);
export const alipaySignUpList = link('/app/user/account/alipay/signup/list', soon, nothing);
export const profile = link('/app/user/setting/profile', soon, nothing);
/** `type` is "personal" or "company". It hands back true when a certification was sent. */
export const certificationAdd = link(
  '/app/user/setting/certification_add',
  soon<boolean>,
  keys({ type: maybe }),
);
export const certificationList = link('/app/user/setting/certification_list', soon, nothing);
export const certificationCenter = link('/app/user/setting/certification_center', soon, nothing);
/**
 * `soon<boolean>` gives the type of what the page hands back to its opener, here and on the routes
 * below.
 */
export const certificationPhone = link('/app/user/setting/certification_phone', soon<boolean>, nothing);
// Names and numbers of persons never stand in an address.
const update = unwritten<Partial<CertificationUpdate>>({});
/**
 * Shares `update` with the next route, so a change to it affects both. The fallback is an empty
 * object and all fields are optional, so code that reads the argument has to cope with none being
 * set.
 */
export const certificationUpdate = link('/app/user/setting/certification_update', soon<boolean>, update);
export const certificationUpdateNfdl = link(
  '/app/user/setting/certification_update_nfdl',
  soon<boolean>,
  update,
);
/**
 * Takes no argument, so nothing about the certification can be handed over when it opens.
 */
export const certificationOwnerUpdate = link(
  '/app/user/setting/certification_owner_update',
  soon<boolean>,
  nothing,
);
export const upgradeMembership = link('/app/user/setting/upgrade_membership', soon<boolean>, nothing);
export const verifyChange = link('/app/user/setting/verify_change', soon<boolean>, nothing);
/**
 * The type is looked up in `./params` by this string, so a rename there has to be made here as
 * well.
 */
export const nicknameSignatureUpdate = link(
  '/app/user/setting/nickname_signature_update',
  soon,
  data(json(params, 'NicknameSignatureUpdatePageParams')),
);
/**
 * The address is a string of its own: renaming the constant leaves it alone, while changing it
 * breaks links that already use it.
 */
export const prefectInfo = link('/app/user/account/prefect_info', soon, nothing);
export const aboutUs = link('/app/about_us', soon, nothing);
export const networkDiagnostics = link('/app/setting/network_diagnostics', soon, nothing);
export const contactUs = link('/app/contact_us', soon, nothing);
export const sysPermissionSet = link('/app/sys_permission_set', soon, nothing);
/** A text by its key, such as "jpzhsjgz". */
export const settingText = link('/app/setting/text', soon, data(text));
export const updateLog = link('/app/update_log', soon, nothing);
export const feedBack = link('/app/user/feedback', soon, nothing);
export const customerCenter = link('/app/customer_center', soon, nothing);
export const questionList = link('/app/user/customer_center/question_list', soon, nothing);
/** "1" changes the bound account. */
export const wechatBind = link(
  '/app/user/setting/we_chat_bind',
  soon<boolean>,
  keys({ type: oneOf('0', '1', 'true') }),
);
export const languageChange = link('/app/language', soon, nothing);
