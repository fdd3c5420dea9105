import { between, filterRows, matchesWords, oneOf } from '../../conditions';
import { done, pageOf } from '../../reply';
import {
  type Account,
  DAY,
  formatTime,
  type Freeze,
  lazyState,
  type Movement,
  MOVEMENTS,
  yuan,
} from '../../world';
import { moneyOf, turnover } from '../account/account';
import type { Endpoint } from '../index';

/** The kinds of movements, by the label of their group. A movement is an entry in the account's payment history. */
const GROUPS: Readonly<Record<string, readonly number[]>> = {
  账户资金: [1, 7],
  域名费用: [2, 3, 8],
  域名交易: [4, 5, 6],
};
const groupOf = (kind: number): string =>
  Object.keys(GROUPS).find((group) => GROUPS[group]!.includes(kind)) ?? '其他';

/** One frozen amount that was released again, as an example for the list. */
const releasedOf = lazyState(({ freezes: [last] }: Account): Freeze[] =>
  last ? [{ ...last, id: 9000 + last.id, at: last.at - 9 * DAY }] : [],
);

/**
 * Returns the id of the order that a movement belongs to. The sandbox combines registrations and renewals into orders
 * of two.
 */
const orderOf = ({ id, kind }: Movement): number => (kind === 2 || kind === 3 ? id - (id % 2) : id);

function rowOf({ uid }: Account, movement: Movement) {
  const { at, kind, amount, balance, about, domain, isRefunded } = movement;
  return {
    id: orderOf(movement),
    uid,
    fs: amount < 0 ? '支出' : '收入',
    lx: kind,
    lx_txt: MOVEMENTS[kind],
    qian: yuan(amount),
    zqian: yuan(balance),
    sj: formatTime(at),
    sm: about,
    ym: domain,
    zt: isRefunded ? 1 : 0,
    zu: groupOf(kind),
  };
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/zjmx_list': ({ accounts }, { zjmx_chauid: uid, ...form }, { account }) => {
    const { movements } = accounts.get(Number(uid)) ?? account;
    const found = filterRows<Movement>(movements, form, {
      lx: oneOf(({ kind }) => kind),
      zu: oneOf(({ kind }) => groupOf(kind)),
      sou: (movement, words) => matchesWords(movement.about, words) || String(orderOf(movement)) === words,
      sj: between(({ at }) => at),
    });
    return pageOf(found, form, (movement) => rowOf(account, movement));
  },

  'user_main/zjdj_list': (_, form, { account }) => {
    const released = releasedOf(account);
    const found = filterRows<Freeze>([...account.freezes, ...released], form, {
      lx: oneOf(({ kind }) => kind),
      sou: ({ id, about }, words) => matchesWords(about, words) || String(id) === words,
    });
    return pageOf(found, form, (freeze) => ({
      id: freeze.id,
      uid: account.uid,
      lx: freeze.kind,
      dqian: yuan(freeze.amount),
      djsj: formatTime(freeze.at),
      djsm: freeze.about,
      ym: freeze.domain,
      zt: released.includes(freeze) ? '1' : '0',
    }));
  },

  /** The filter options: with `fs` 2 for the list of frozen money, otherwise for the list of movements. */
  'user_main/v_zj': (_, { fs }, { account }) => {
    const kinds = Object.entries(MOVEMENTS).map(([kind, label]) => ({ [label]: kind }));
    const lx = fs === '2' ? [...new Set(account.freezes.map(({ kind }) => kind))] : kinds;
    const { spent, charged } = turnover(account);
    const { uid, name: zh, points: jf } = account;
    const zu = fs === '2' ? [] : Object.keys(GROUPS);
    return {
      ...done,
      data: { ...moneyOf(account), uid, zh, jf, xfqian: spent, czqian: charged, lx, zu },
    };
  },
};
