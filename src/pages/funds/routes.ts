import type { RespCreditLimitRequestListData } from '#/api/funds/credit';
import type { CzyzListData } from '#/api/funds/history';
import { app, keys, link, maybe, nothing, type Key, whole } from '#/navigation';

// --- Money ---

/** With the way of payment and the amount to begin with. */
export const recharge = link(
  '/app/user/account/recharge',
  () => import('./recharge_page'),
  keys({ type: maybe, payAmount: maybe }),
);
export const rechargeVerify = app<CzyzListData, void>(
  '/app/user/account/recharge_verify',
  () => import('./recharge_verify_page'),
);
/** Only this word says yes. */
const isTrue: Key<boolean | undefined> = {
  read: (found) => /^true$/i.test(found ?? ''),
  write: (value) => (value ? 'true' : null),
};
/** Begins with the list of this number. `uid` is whose movements it shows; with `isJP` they are the same. */
export const rechargeHistory = link(
  '/app/user/account/recharge_history',
  () => import('./recharge_history_page'),
  keys({ uid: maybe, isJP: isTrue, index: whole }),
);

// --- Credit ---

export const creditLimitRequest = link(
  '/app/user/account/credit_limit_request',
  () => import('./credit_limit_request_page'),
  nothing,
);
export const creditLimitRequestList = link(
  '/app/user/account/credit_limit_request_list',
  () => import('./credit_limit_request_list_page'),
  nothing,
);
export const creditLimitReturnList = link(
  '/app/user/account/credit_limit_return_list',
  () => import('./credit_limit_return_list_page'),
  nothing,
);
export const creditLimitReturnListDetail = app<RespCreditLimitRequestListData, void>(
  '/app/user/account/credit_limit_return_list_detail',
  () => import('./credit_limit_return_list_detail_page'),
);
export const creditLimitRules = link(
  '/app/user/account/credit_limit_rules',
  () => import('./credit_limit_rules_page'),
  nothing,
);

// --- Points and coupons ---

export const integralDetail = link(
  '/app/user/account/integral_detail',
  () => import('./integral_detail_page'),
  nothing,
);
export const couponList = link('/app/user/account/coupon', () => import('./coupon_list_page'), nothing);
