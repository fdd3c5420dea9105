import type { Loan } from '#/api/funds/credit';
import type { UnprovenRecharge } from '#/api/funds/history';
import { app, keys, link, maybe, nothing, type Key, whole } from '#/navigation';

// --- Money ---

/** With the way of payment and the amount to begin with. */
export const recharge = link(
  '/app/user/account/recharge',
  () => import('./recharge_page'),
  keys({ type: maybe, payAmount: maybe }),
);
export const rechargeVerify = app<UnprovenRecharge, void>(
  '/app/user/account/recharge_verify',
  () => import('./recharge_verify_page'),
);
/** Only this word says yes. */
const isTrue: Key<boolean | undefined> = {
  read: (found) => /^true$/i.test(found ?? ''),
  write: (value) => (value ? 'true' : null),
};
/** Begins with the list of this number. `uid` is whose movements it shows; with `isJP` they are the same. */
export const fundsHistory = link(
  '/app/user/account/recharge_history',
  () => import('./funds_history_page'),
  keys({ uid: maybe, isJP: isTrue, index: whole }),
);

// --- Credit ---

export const borrowCredit = link(
  '/app/user/account/credit_limit_request',
  () => import('./borrow_credit_page'),
  nothing,
);
export const loanList = link(
  '/app/user/account/credit_limit_request_list',
  () => import('./loan_list_page'),
  nothing,
);
export const repaidLoanList = link(
  '/app/user/account/credit_limit_return_list',
  () => import('./repaid_loan_list_page'),
  nothing,
);
export const repaidLoanDetail = app<Loan, void>(
  '/app/user/account/credit_limit_return_list_detail',
  () => import('./repaid_loan_detail_page'),
);
export const creditRules = link(
  '/app/user/account/credit_limit_rules',
  () => import('./credit_rules_page'),
  nothing,
);

// --- Points and coupons ---

export const pointsHistory = link(
  '/app/user/account/integral_detail',
  () => import('./points_history_page'),
  nothing,
);
export const couponList = link('/app/user/account/coupon', () => import('./coupon_list_page'), nothing);
