/*
 * Shows and sells memberships of the user's own account. A purchase is charged first and then
 * moves the end date in the lazy state, from which the profile and the membership page read.
 */
import { done, refused } from '../../reply';
import { type Account, DAY, formatTime, lazyState, yuan } from '../../world';
import type { Endpoint } from '../index';

/** The memberships: number of years (99 means forever), price in yuan, label, duration and description. */
const TERMS = [
  ['1', '199', '1年', '365天', '适合偶尔交易的用户'],
  ['3', '499', '3年', '1095天', '每年低至166元'],
  ['99', '1999', '永久', '终身有效', '一次开通，终身享受'],
] as const;

/** When the account's membership ends. 0 if the account never had one. */
export const membershipOf = lazyState<Account, { until: number }>(() => ({ until: 0 }));

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/v_vip': (_, _form, { account }) => {
    const { until } = membershipOf(account);
    // 1 means that the membership is running, 2 that it has ended, 0 that there never was one.
    const hy = until > Date.now() ? 1 : until > 0 ? 2 : 0;
    const data = {
      hqdqsj: until ? formatTime(until) : '',
      hy,
      kqian: yuan(account.balance - account.frozen),
      vip_info: TERMS,
    };
    return { ...done, data };
  },
  'user_main/czvip': (world, { sj }, { account }) => {
    const term = TERMS.find(([id]) => id === sj);
    if (!term) return refused('请选择期限');
    const short = world.charge(account, Number(term[1]) * 100, 2, '高级会员');
    if (short) return short;
    const own = membershipOf(account);
    // Time that is left isn't lost: with 100 days left, three years end in 1195 days. An ended
    // membership counts from now. "99" simply adds 99 years of 365 days.
    own.until = Math.max(own.until, Date.now()) + Number(sj) * 365 * DAY;
    return { ...done, msg: '开通成功' };
  },
};
