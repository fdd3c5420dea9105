import { choicesByLabel, type Infer, int, record, text } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call, indexedFields } from '../call';
import { dataOf, pageOf } from '../replies';

/** The coupon `yhq` of the kind `lx`, which holds until `dqsj`. */
export const Coupon = record({
  bz: text,
  dqsj: text,
  gxsj: text,
  id: text,
  lx: text,
  qian_txt: text,
  /** 1: it can be given to another account. */
  push: int,
  uid: text,
  yhq: text,
  zt: int,
  zt_txt: text,
  /** The registrar that it is for. */
  zcs: text,
});
export type Coupon = Infer<typeof Coupon>;

export const couponTitle = ({ lx, qian_txt }: Pick<Coupon, 'lx' | 'qian_txt'>): string =>
  qian_txt === '' ? lx : `${lx}[${qian_txt}元]`;

/** Coupons in the state `zt`, of the tab `yhqfs` and the kind `lx`, with the words `sou`. */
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

/** The kinds and states that a tab has to choose from. */
export const getCouponChoices = call('user_main/v_yhq', {
  fields: (yhqfs: string) => ({ yhqfs }),
  reply: dataOf(record({ lx: choicesByLabel, zt: choicesByLabel })),
});

/** Gives them to the account `uid`, whose address has to fit. */
export const pushCoupons = call('user_main/p_yhq_push', {
  onlyCode1: true,
  idempotencyKey: ['id'],
  fields: (ids: readonly string[], { uid, email }: { readonly uid: string; readonly email: string }) => ({
    uid,
    email,
    ...indexedFields('id', ids),
  }),
});
