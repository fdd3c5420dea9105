/*
 * Keeps a history of an account's points that agrees with its current total. `changesOf` invents
 * the past by working backwards from that total, `movePoints` adds real changes in front of it,
 * and the list endpoint filters and pages the result.
 */
import { filterRows, oneOf } from '../../conditions';
import { done, pageOf } from '../../reply';
import { type Account, DAY, formatTime, lazyState, type World } from '../../world';
import type { Endpoint } from '../index';

interface Change {
  readonly id: number;
  readonly at: number;
  readonly kind: string;
  readonly points: number;
  readonly left: number;
  readonly about: string;
}

const KINDS = { 消费赠送: 40, 每日签到: 5, 积分兑换: -300, 推荐位出价: -120, 账户划转: 100 } as const;

/** The changes that led to the current points, newest first. */
const changesOf = lazyState(({ points }: Account): Change[] => {
  const kinds = Object.entries(KINDS);
  let left = points;
  // The step of 7 over five kinds mixes them in the order 0, 2, 4, 1, 3. An account without points
  // gets no history.
  return Array.from({ length: points > 0 ? 45 : 0 }, (_, i) => {
    const [kind, change] = kinds[(i * 7) % kinds.length]!;
    const row = { id: 88_000 - i, at: Date.now() - (i + 0.3) * 2 * DAY, kind, points: change, left };
    // `left` is the total after a change, so undoing the change gives the total for the next older
    // row. From 500 points, the first row is +40 with 500 left, the second -300 with 460 left, the
    // third has 760 left.
    left -= change;
    return { ...row, about: `${kind}${change > 0 ? '获得' : '使用'}积分` };
  });
});

export function movePoints(world: World, account: Account, points: number, about: string): void {
  // Has to come before the points change: a history first created afterwards would start from the
  // new total and then get this change on top.
  const changes = changesOf(account);
  account.points += points;
  const row = { id: world.newId(), at: Date.now(), kind: '账户划转', points, left: account.points, about };
  changes.unshift(row);
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/jf_fs': () => ({ ...done, data: Object.keys(KINDS) }),

  'user_main/jf_list': (_, form, { account }) => {
    const found = filterRows(changesOf(account), form, { fs: oneOf(({ kind }) => kind) });
    return pageOf(found, form, ({ id, at, kind, points, left, about }) => ({
      id,
      fs: kind,
      qian: points,
      sheng: left,
      sj: formatTime(at),
      sm: about,
    }));
  },
};
