/*
 * Reports an account's money: its totals, its movements, its frozen amounts and the options for
 * narrowing the two lists. Both lists filter arrays kept on the account and let `pageOf` build the
 * rows, while the totals come from `moneyOf` and `turnover`. Nothing here changes the account.
 */
import { done, pageOf } from '../reply';
import { MOVEMENTS, time, yuan } from '../world';
import { moneyOf, turnover } from './account';
import type { Endpoint } from './index';

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_zh/get_yue': (_, __, { account }) => {
    const { spent, charged } = turnover(account);
    return { ...done, ...moneyOf(account), xfqian: spent, czqian: charged };
  },

  'user_main/zjmx_list': (_, form, { account }) => {
    // `ym` serves as the search text only when the request has no `sou`. With neither, the text is
    // empty and matches every movement.
    const { lx, ym = '', sou = ym } = form;
    const found = account.movements.filter(
      ({ kind, about }) => (!lx || kind === Number(lx)) && about.includes(sou),
    );
    // The sign of `amount` decides the direction shown, and zero counts as income.
    return pageOf(found, form, ({ id, at, kind, amount, balance, about, domain }) => ({
      id,
      uid: account.uid,
      fs: amount < 0 ? '支出' : '收入',
      lx: kind,
      lx_txt: MOVEMENTS[kind],
      qian: yuan(amount),
      zqian: yuan(balance),
      sj: time(at),
      sm: about,
      ym: domain,
      zt: 1,
      zu: '',
    }));
  },

  'user_main/zjdj_list': (_, form, { account }) => {
    // The kinds of freezes are compared as they are, whereas those of movements are numbers and
    // need `Number(lx)` first.
    const found = account.freezes.filter(({ kind }) => !form.lx || kind === form.lx);
    return pageOf(found, form, ({ id, at, kind, amount, about, domain }) => ({
      id,
      uid: account.uid,
      lx: kind,
      dqian: yuan(amount),
      djsj: time(at),
      djsm: about,
      ym: domain,
      zt: '冻结中',
    }));
  },

  /** What the two lists can be narrowed to: `fs` 1 is the first, 2 the second. */
  'user_main/v_zj': (_, { fs }, { account }) => {
    // Makes a separate object for each kind, with the code as its key and the label as its value.
    const kinds = Object.entries(MOVEMENTS).map(([kind, label]) => ({ [kind]: label }));
    const lx = fs === '2' ? account.freezes.map(({ kind }) => kind) : kinds;
    const { spent, charged } = turnover(account);
    const { uid, name: zh, points: jf } = account;
    return {
      ...done,
      data: { ...moneyOf(account), uid, zh, jf, xfqian: spent, czqian: charged, lx, zu: [] },
    };
  },
};
