import type { RegistrationCoupon, RegistrationCoupons } from '#/api/registration';
import { t } from '#/base/i18n';
import { escapeHtml } from '#/ui';

/** A kind of coupon that pays for registrations. */
export interface CouponKind {
  /** The number that stands for this kind in the requests of `registerDomain`. */
  readonly couponKind: number;
  readonly label: string;
  readonly count: number;
  /**
   * HTML that says how many coupons there are, for which suffixes, and when they are used. Its links open the list of
   * coupons.
   */
  readonly notice: string;
}

const link = (count: string | number) => `<a href="yhq">${escapeHtml(count)}</a>`;

/** Returns the beginning of the notice, such as "您有(3)张域名注册券，其中". */
const buildRegisterTicketNoticePrefix = (kind: string, count: number) =>
  `${t('您有(')}${link(count)}${t(')张')}${kind}${t('，其中')}`;

const noticeOf = (kind: string, count: number, coupons: readonly RegistrationCoupon[], rule: string) =>
  [
    buildRegisterTicketNoticePrefix(kind, count),
    ...coupons.map(({ hz, sl }) => `${escapeHtml(hz)}(${link(sl)}),`),
    rule,
  ].join('');

export function couponKinds(has: RegistrationCoupons): readonly CouponKind[] {
  const usual = {
    couponKind: 1,
    label: t('注册券'),
    count: has.count,
    notice: noticeOf(
      t('域名注册券'),
      has.count,
      has.data,
      t('注册对应后缀域名时，系统将自动优先使用！注：溢价域名除外。'),
    ),
  };
  const cross = {
    couponKind: 2,
    label: t('交叉注册券'),
    count: has.count2,
    notice: noticeOf(
      t('域名交叉注册券'),
      has.count2,
      has.data2,
      t('使用时只能注册符合交叉注册条件的域名！注：交叉注册只能使用交叉注册劵。'),
    ),
  };
  return [usual, cross];
}
