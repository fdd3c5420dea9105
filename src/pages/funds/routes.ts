import type { Loan } from '#/api/funds/credit';
import type { UnprovenRecharge } from '#/api/funds/history';
import {
  internalRoute,
  linkRoute,
  namedParams,
  noParams,
  optionalText,
  type ParamCodec,
  wholeNumber,
} from '#/navigation';

// --- Money ---

/** `type` is the payment method that is selected first, and `payAmount` the amount that is filled in. */
export const recharge = linkRoute(
  '/app/user/account/recharge',
  () => import('./recharge_page'),
  namedParams({ type: optionalText, payAmount: optionalText }),
);
export const rechargeVerify = internalRoute<UnprovenRecharge, void>(
  '/app/user/account/recharge_verify',
  () => import('./recharge_verify_page'),
);
/** Only the text "true" means true. It can be in upper or lower case. */
const isTrue: ParamCodec<boolean | undefined> = {
  read: (found) => /^true$/i.test(found ?? ''),
  write: (value) => (value ? 'true' : null),
};
/**
 * `index` selects the first visible tab: 0 movements, 1 frozen amounts, 2 refunds, 3 verifications. `uid` is the
 * account whose movements are shown. `isJP` has no effect.
 */
export const fundsHistory = linkRoute(
  '/app/user/account/recharge_history',
  () => import('./funds_history_page'),
  namedParams({ uid: optionalText, isJP: isTrue, index: wholeNumber }),
);

// --- Credit ---

export const borrowCredit = linkRoute(
  '/app/user/account/credit_limit_request',
  () => import('./borrow_credit_page'),
  noParams,
);
export const loanList = linkRoute(
  '/app/user/account/credit_limit_request_list',
  () => import('./loan_list_page'),
  noParams,
);
export const repaidLoanList = linkRoute(
  '/app/user/account/credit_limit_return_list',
  () => import('./repaid_loan_list_page'),
  noParams,
);
export const repaidLoanDetail = internalRoute<Loan, void>(
  '/app/user/account/credit_limit_return_list_detail',
  () => import('./repaid_loan_detail_page'),
);
export const creditRules = linkRoute(
  '/app/user/account/credit_limit_rules',
  () => import('./credit_rules_page'),
  noParams,
);

// --- Points and coupons ---

export const pointsHistory = linkRoute(
  '/app/user/account/integral_detail',
  () => import('./points_history_page'),
  noParams,
);
export const couponList = linkRoute('/app/user/account/coupon', () => import('./coupon_list_page'), noParams);
