/*
 * Keeps the registrars that domains can move to, and each user's login at them. The logins are a
 * map from registrar code to login, so there is at most one for each registrar. A quick transfer
 * is accepted only if this map has an entry for its registrar.
 */
import { filterRows } from '../../conditions';
import { done, pageOf, refused } from '../../reply';
import { type Account, lazyState } from '../../world';
import type { Endpoint } from '../index';

/**
 * The other registrars. `isQuick`: whether our registrar can move domains there itself, which is called a quick
 * transfer.
 */
export const OUTSIDE = [
  { zcs: 'yunhai', mc: '云海注册', gj: '中国', wz: 'https://yunhai.example', isQuick: true },
  { zcs: 'beichen', mc: '北辰网络', gj: '中国', wz: 'https://beichen.example', isQuick: true },
  { zcs: 'qingshi', mc: '青石数据', gj: '新加坡', wz: 'https://qingshi.example', isQuick: false },
];

/** The user's accounts at other registrars, by the code of the registrar. */
export const outsideAccountsOf = lazyState(
  ({ name }: Account) => new Map([['yunhai', `${name}@yunhai.example`]]),
);

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/zhuanchu_okzcs': (_, { fs }, { account }) => ({
    ...done,
    data: OUTSIDE.filter(({ isQuick }) => isQuick || fs !== '快速转出').map((registrar) => ({
      ...registrar,
      xx: outsideAccountsOf(account).get(registrar.zcs) ?? '',
      sm: '请填写您在该注册商的登录邮箱',
    })),
  }),

  'user_ym/set_zcszhxx': (_, { zcs = '', zhxx = '' }, { account }) => {
    // Only codes from `OUTSIDE` get into the map. The list below depends on this when it looks up
    // the name for each code.
    if (!zhxx || !OUTSIDE.some((each) => each.zcs === zcs)) return refused('请填写正确的账号信息');
    // Saving again for the same registrar replaces the old login.
    outsideAccountsOf(account).set(zcs, zhxx);
    return { ...done, msg: '保存成功' };
  },

  'user_ym/cha_zcszhxx': (_, form, { account }) =>
    pageOf(filterRows(outsideAccountsOf(account), form), form, ([id, zhxx]) => {
      // Here `id` is the registrar's code, which is what deleting expects, while `zcs` holds the
      // name.
      const { mc } = OUTSIDE.find(({ zcs }) => zcs === id)!;
      return { id, zcs: mc, mc, zhxx, uid: account.uid };
    }),

  'user_ym/del_zcszhxx': (_, { id = '' }, { account }) =>
    outsideAccountsOf(account).delete(id) ? { ...done, msg: '删除成功' } : refused('账号不存在'),
};
