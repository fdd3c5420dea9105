import { amountText } from '#/base/money';
import { choicesByLabel, type Infer, int, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call, indexedFields } from '../call';
import { dataOf, pageOf } from '../replies';

/** The coupon `yhq`. `lx` is its kind. It is valid until `dqsj`. */
export const Coupon = record({
  bz: text,
  dqsj: text,
  gxsj: text,
  id: text,
  lx: text,
  qian_txt: text,
  /** 1 if the user can give the coupon to another account. */
  push: int,
  uid: text,
  yhq: text,
  zt: int,
  zt_txt: text,
  /** The registrar for which the coupon is valid. */
  zcs: text,
});
export type Coupon = Infer<typeof Coupon>;

export const couponTitle = ({ lx, qian_txt }: Pick<Coupon, 'lx' | 'qian_txt'>): string =>
  qian_txt === '' ? lx : `${lx}[${amountText(qian_txt)}元]`;

/** The filter for coupons: state `zt`, tab `yhqfs`, kind `lx`, and search words `sou`. */
export interface CouponQuery {
  readonly zt: string;
  readonly yhqfs?: string;
  readonly lx?: string;
  readonly sou?: string;
}

export const getCoupons = call('user_main/yhq_list', {
  method: 'GET',
  fields: (paging: Pagination, { zt, yhqfs, lx, sou }: CouponQuery) => ({
    ...paging,
    zt,
    yhqfs: yhqfs || undefined,
    lx: lx || undefined,
    sou: sou?.trim() || undefined,
  }),
  reply: pageOf(Coupon),
});

/** Returns the filter options of a tab: kinds `lx` and states `zt`. */
export const getCouponChoices = call('user_main/v_yhq', {
  fields: (yhqfs: string) => ({ yhqfs }),
  reply: dataOf(record({ lx: choicesByLabel, zt: choicesByLabel })),
});

/** Gives coupons to the account `uid`. `email` must be the e-mail address of this account. */
export const pushCoupons = call('user_main/p_yhq_push', {
  onlyCode1: true,
  idempotencyKey: ['id'],
  fields: (ids: readonly string[], { uid, email }: { readonly uid: string; readonly email: string }) => ({
    uid,
    email,
    ...indexedFields('id', ids),
  }),
});
