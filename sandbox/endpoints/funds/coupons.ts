/*
 * Lists an account's coupons, offers the filters for that list and gives coupons to other
 * accounts. A coupon stores neither its code nor its state: `codeOf` and `stateOf` work them out
 * on each request, and the list and the transfer both rely on them.
 */
import { filterRows, matchesWords, oneOf } from '../../conditions';
import { done, itemsOf, pageOf, refused } from '../../reply';
import { type Coupon, DAY, formatTime } from '../../world';
import type { Endpoint } from '../index';

/**
 * For id 3 and a `from` of 1712345678901, the slice is 234567 and the code SB3234567. A transfer
 * finds coupons by this code, so a change to the format must suit both.
 */
const codeOf = ({ id, from }: Coupon): string => `SB${id}${String(from).slice(3, 9)}`;
/** Whether a coupon can be given to another account. Birthday coupons can't. */
const canGo = ({ name }: Coupon): boolean => !name.includes('生日');

/**
 * The order of the codes matters: `isValid` and the filter options take those below 2 as valid.
 */
const STATES = { 0: '未使用', 1: '使用中', 2: '已过期', 3: '已使用' } as const;
/**
 * A used coupon stays used after it expires, because that check comes first.
 */
function stateOf({ until, used, id }: Coupon): keyof typeof STATES {
  if (used) return 3;
  if (until < Date.now()) return 2;
  return id === 3 ? 1 : 0;
}
const isValid = (coupon: Coupon): boolean => stateOf(coupon) < 2;

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** Lists the valid coupons. With `yhqfs` 2, lists the used and expired coupons instead. */
  'user_main/yhq_list': (_, { yhqfs = '', ...form }, { account }) => {
    // Comparing the two booleans keeps valid coupons on the normal tab and the others when `yhqfs`
    // is 2.
    const ofTab = account.coupons.filter((coupon) => isValid(coupon) === (yhqfs !== '2'));
    const found = filterRows<Coupon>(ofTab, form, {
      sou: (coupon, words) => matchesWords(codeOf(coupon).toLowerCase(), words),
      lx: oneOf(({ name }) => name),
      // The code 0 stands for all states.
      zt: (coupon, state) => state === '0' || String(stateOf(coupon)) === state,
    });
    return pageOf(found, form, (coupon) => ({
      id: coupon.id,
      yhq: codeOf(coupon),
      lx: coupon.name,
      qian_txt: coupon.value,
      zt: stateOf(coupon),
      zt_txt: STATES[stateOf(coupon)],
      push: canGo(coupon) ? 1 : 0,
      uid: account.uid,
      dqsj: formatTime(coupon.until),
      gxsj: formatTime(coupon.from + DAY),
      zcs: coupon.id === 1 ? '国际' : '',
      bz: '',
    }));
  },

  'user_main/v_yhq': (_, { yhqfs }, { account }) => {
    const names = new Set(account.coupons.map(({ name }) => name));
    // `>=` is evaluated before `===`, so this offers states 2 and 3 for the second tab, and 0 and
    // 1 otherwise.
    const states = Object.entries(STATES).filter(([state]) => Number(state) >= 2 === (yhqfs === '2'));
    const lx = Object.fromEntries([...names].map((name) => [name, name]));
    return {
      ...done,
      data: { lx: [lx], zt: [Object.fromEntries(states.map(([state, name]) => [name, state]))] },
    };
  },

  'user_main/p_yhq_push': ({ accounts }, { uid, email, ...form }, { account }) => {
    const to = accounts.get(Number(uid));
    if (!to || to === account || to.email !== email) return refused('账户ID与邮箱不匹配');
    const codes = itemsOf(form, 'id');
    const given = account.coupons.filter((coupon) => codes.includes(codeOf(coupon)) && isValid(coupon));
    // The transfer is all or nothing. If one of three codes is unknown or expired, only two
    // coupons are found and the lengths differ, so nothing moves.
    if (given.length !== codes.length || !given.every(canGo)) return refused('优惠券不存在，或不支持转赠');
    account.coupons = account.coupons.filter((coupon) => !given.includes(coupon));
    to.coupons.push(...given);
    return { ...done, msg: `成功转赠${given.length}张优惠券` };
  },
};
