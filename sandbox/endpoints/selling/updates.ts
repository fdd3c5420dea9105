import { done, refused, type Reply } from '../../reply';
import { type Account, DAY, lazyState } from '../../world';
import type { Endpoint, OptionTable } from '../index';
import { note, onSale } from './terms';

// Updates the publication time of listings.
// If this time is at least a week old, the update is free. Otherwise, the update costs one point. An update in the
// queue always costs one point.
// Instead of paying the first three points, each account uses up its three free updates.

const freeOf = lazyState<Account, { left: number }>(() => ({ left: 3 }));

export const tables: Readonly<Record<string, OptionTable>> = {
  /**
   * `fudu` is the fee that buyers pay in addition to the price, as a fraction of the price. `mfsycs` is the number of
   * free updates that are left.
   */
  qydp: (account) => ({ fudu: 0.15, mfsycs: freeOf(account).left, gxfb_ists: 1 }),
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/ykj_hjfgxsj': (world, { id = '', is_qz }, { account }) => {
    const listing = onSale(world, id);
    if (listing?.seller !== account.uid) return refused('域名不在您的一口价出售列表中');
    const isYoung = Date.now() - listing.since < 7 * DAY;
    if (isYoung && is_qz !== '1') return refused('发布时间未超过7天，不能更新');
    const paid = isYoung ? pay(account) : { ...done, jf: 0 };
    if (paid.code < 1) return paid;
    Object.assign(listing, { since: Date.now() });
    note(listing, '更新发布时间');
    return { ...paid, msg: '更新成功' };
  },

  'user_ym/ykj_hjfgx': (world, { id = '' }, { account }) => {
    if (!onSale(world, id)) return refused('域名不在一口价出售中');
    const paid = pay(account);
    return paid.code < 1 ? paid : { ...paid, msg: '已进入更新队列' };
  },
};

function pay(account: Account): Reply {
  const free = freeOf(account);
  if (free.left > 0) {
    free.left--;
    return { ...done, jf: 0 };
  }
  if (account.points < 1) return refused('积分不足');
  Object.assign(account, { points: account.points - 1 });
  return { ...done, jf: 1 };
}
