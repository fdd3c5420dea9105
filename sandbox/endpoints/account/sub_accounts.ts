/*
 * Manages the account group of a leader: invitations, blocking, remarks, transfers of money or
 * points, and a look at a member's balances and domains. The group is lazy state per leader, and
 * handlers change its entries in place. An entry holds only the membership; the balances belong to
 * the account in the `World`. Handlers therefore look up the entry first, and those that need the
 * account itself go through `joined`, which also checks the state.
 */
import { filterRows } from '../../conditions';
import { done, itemsOf, pageOf, refused } from '../../reply';
import { type Account, DAY, formatTime, lazyState, toAscii, type World, yuan } from '../../world';
import { movePoints } from '../funds/points';
import type { Endpoint } from '../index';
import { countsOf, moneyOf } from './account';

/**
 * 1 and 99 count as joined, so a blocked member still belongs to the group. 0 and 2 don't.
 */
const STATES = { 0: '邀请中', 1: '正常', 2: '已拒绝', 99: '已封锁' } as const;

interface Member {
  readonly uid: number;
  state: keyof typeof STATES;
  remark: string;
  readonly since: number;
}

/**
 * The members of the account group that `leader` manages: the other accounts of the sandbox, and two accounts that were
 * invited but haven't joined.
 */
const groupOf = lazyState((leader: Account): Member[] => {
  const since = Date.now() - 400 * DAY;
  const member = (uid: number, state: Member['state'], remark = '') => ({ uid, state, remark, since });
  const others = [
    member(100517, 1, '店铺账户'),
    member(103942, 99, '旧账户'),
    member(104211, 0, '合伙人'),
    member(105872, 2),
  ];
  // The leader has to come first, because `v_zuxx` reads the date of the group from `members[0]`.
  // The filter prevents a second entry if the leader is one of the fixed accounts: for 100517,
  // three others remain.
  return [member(leader.uid, 1), ...others.filter(({ uid }) => uid !== leader.uid)];
});

/** The words for "points" in simplified and traditional Chinese. Apps send the word that the user sees. */
const POINTS = ['积分', '積分'];

/**
 * Skips the leader's own entry, so leaders can't block themselves or transfer to themselves.
 */
const find = (leader: Account, uid: string | undefined) =>
  groupOf(leader).find((member) => String(member.uid) === uid && member.uid !== leader.uid);
/**
 * An unknown uid is treated like state 0 and gives undefined. A joined member without an account
 * in the world gives undefined too, so callers have to check the result.
 */
const joined = ({ accounts }: World, leader: Account, uid: string | undefined) =>
  [1, 99].includes(find(leader, uid)?.state ?? 0) ? accounts.get(Number(uid)) : undefined;

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_zu/v_zuxx': (_, __, { account }) => {
    const members = groupOf(account);
    const count = (wanted: number[]) => members.filter(({ state }) => wanted.includes(state)).length;
    const data = { zuid: 1688, tjsj: formatTime(members[0]!.since), oksl: count([1, 99]), yqsl: count([0]) };
    return { ...done, data };
  },

  'user_zu/v_userlb': (_, form, { account }) => {
    const members = filterRows(groupOf(account), form);
    const row = ({ uid, state, remark, since }: Member) => {
      const own = uid === account.uid ? 1 : 0;
      const oksj = state === 0 || state === 2 ? '' : formatTime(since);
      const shown = { bz: remark, oksj, zt: state, zttxt: STATES[state] };
      // `id` is the uid plus 7, for example 100524 for 100517. `xiugai` finds the member with the
      // same offset, so change both together.
      return { uid, id: uid + 7, zuid: 1688, ...shown, iszhu: own, ziji: own, qxok: 1 };
    };
    // `uid` comes from the whole filtered list, not from the rows of the requested page.
    return { ...pageOf(members, form, row), uid: members.map(({ uid }) => String(uid)), yqok: 1 };
  },

  'user_zu/yaoqing': (_, { uid = '', bz = '', faznx }, { account }) => {
    const known = find(account, uid);
    // Sends a reminder for a pending invitation and changes no state.
    if (faznx === '1') return known?.state === 0 ? { ...done, msg: '站内信已发送' } : refused('邀请不存在');
    if (!/^\d{6}$/.test(uid)) return refused('账户不存在');
    if (known && known.state !== 2) return refused('该账户已在您的账户组中');
    // A member who rejected is invited again through the existing entry, which keeps its old
    // `since`.
    if (known) Object.assign(known, { state: 0, remark: bz });
    else groupOf(account).push({ uid: Number(uid), state: 0, remark: bz, since: Date.now() });
    return { ...done, msg: '邀请已发送，请等待对方同意' };
  },

  'user_zu/cl_fengjie': (_, { uid, fs }, { account }) => {
    const member = find(account, uid);
    // Blocking needs state 1, unblocking needs 99. An unknown member has no state and is refused
    // here as well.
    if (member?.state !== (fs === '1' ? 1 : 99)) return refused('账户状态已变化，请刷新后重试');
    member.state = fs === '1' ? 99 : 1;
    return { ...done, msg: fs === '1' ? '封锁成功' : '解封成功' };
  },

  'user_zu/zhuanyi': (world, { uid, qian = '', lx = '' }, { account }) => {
    const to = joined(world, account, uid);
    if (!to) return refused('账户不在您的账户组中');
    // Allows whole numbers from 1. A minus sign would otherwise reverse the direction of the
    // transfer.
    if (!/^[1-9]\d*$/.test(qian)) return refused('请输入正确的数量');
    const [from, into] = [`划转至账户${to.uid}`, `账户${account.uid}划入`];
    if (POINTS.includes(lx)) {
      if (account.points < Number(qian)) return refused('积分不足');
      movePoints(world, account, -Number(qian), from);
      movePoints(world, to, Number(qian), into);
    } else {
      // Comes before both movements, so that a refused transfer changes neither account. `qian` is
      // in yuan, while money is booked in hundredths: 50 becomes 5000.
      const short = world.insufficientFunds(account, Number(qian) * 100);
      if (short) return short;
      world.moveMoney(account, -Number(qian) * 100, 9, from);
      world.moveMoney(to, Number(qian) * 100, 9, into);
    }
    return { ...done, msg: '划转成功' };
  },

  'user_zu/xiugai': (_, { id, bz = '', lx }, { account }) => {
    // Searches the whole group instead of using `find`, so leaders can also edit the remark on
    // their own entry.
    const member = groupOf(account).find(({ uid }) => String(uid + 7) === id);
    if (!member || lx !== '备注') return refused('账户不在您的账户组中');
    member.remark = bz;
    return { ...done, msg: '修改成功' };
  },

  'user_zu/chakan': (world, { uid }, { account }) => {
    const member = joined(world, account, uid);
    if (!member) return refused('账户不在您的账户组中');
    const money = { ...moneyOf(member), jf: member.points, kjsqian: yuan(0) };
    return { ...done, data: { ...money, ymsl: countsOf(world, member) } };
  },

  'user_zu/chakanym': ({ domains }, form, { account }) => {
    const members = groupOf(account).map(({ uid }) => uid);
    // Names are converted because `domains` is keyed by the ASCII form. Unknown names turn into
    // empty lists, which `flatMap` drops.
    const found = itemsOf(form, 'ym').flatMap((name) => domains.get(toAscii(name)) ?? []);
    const own = found.filter(({ owner }) => members.includes(owner));
    return { ...done, data: own.map(({ name, owner }) => ({ ym: name, uid: owner })) };
  },
};
