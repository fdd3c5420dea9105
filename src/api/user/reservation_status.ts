import { flag, labels, type Of, record } from '#/base/record';
import { call } from '../call';
import { dataOf } from '../replies';

/** By what the user's reservations of domains can be chosen: their states, kinds and accounts. */
export const OrderStatusData = record({
  zt: labels,
  lx: labels,
  /** The user may set a budget for what is won while nobody is there. */
  isdl: flag,
  zuid: labels,
});
export type OrderStatusData = Of<typeof OrderStatusData>;

export const getUserYdStatus = call('user_yd/v_yd', { reply: dataOf(OrderStatusData) });
