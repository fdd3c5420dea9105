/*
 * Answers the requests for the account's overview pages with its profile, money and counts. The
 * three account endpoints build on `moneyOf`, and two of them add the totals from `turnover`.
 * Nothing here changes the account: the figures are computed anew from its movements, domains,
 * coupons and conversations for each request.
 */
import { done } from '../reply';
import { type Account, DAY, type World, yuan } from '../world';
import type { Endpoint } from './index';

export const user: Readonly<Record<string, Endpoint>> = {
  'user_main/app_index': (world, _, { account }) => {
    const { uid, name, phone, holder, points, movements, coupons, conversations } = account;
    const { spent, charged } = turnover(account);
    // `msgsl` adds up the unread messages of all conversations, not the conversations themselves.
    // `yhqsl` leaves out coupons that are used or expired.
    return {
      ...done,
      data: {
        ...moneyOf(account),
        uid,
        zh: name,
        sj: phone,
        rz: holder ? 1 : 0,
        rzxm: holder,
        jf: points,
        isdl: 0,
        ishy: 0,
        hydqsj: '',
        xfqian: spent,
        czqian: charged,
        baohu: account.protection === 'on' ? 1 : 0,
        msgsl: conversations.reduce((sum, { unread }) => sum + unread, 0),
        yhqsl: coupons.filter(({ until, used }) => !used && until > Date.now()).length,
        nlsl: movements.length,
        ymsl: countsOf(world, account),
        kefudz: '',
      },
    };
  },

  'user_main/u_info': (_, __, { account }) => {
    const { uid, name, phone, holder, points } = account;
    const { spent, charged } = turnover(account);
    const data = { uid, zh: name, sj: phone, rz: holder ? 1 : 0, rzxm: holder, jf: points, isdl: 0, ishy: 0 };
    // Fixed values that don't depend on the account.
    const off = { gjisrz: 0, gjrz_iskq: 0, wxrz: 0, mfabd: 0, sjdl: 1, dlyz: 0, msg: '', hydqsj: '' };
    const baohu = account.protection === 'on' ? 1 : 0;
    return { ...done, data: { ...data, ...off, ...moneyOf(account), xfqian: spent, czqian: charged, baohu } };
  },

  'user_main/index_data': (_, __, { account }) => {
    const { uid, name, phone, holder, protection } = account;
    const manager = { data: { qq: '800168168', sj: '4000168168', xm: '小沙' } };
    // This reply has its own format: the name is in `zhmc` instead of `zh`, and `rz` is text
    // instead of a number.
    const data = { uid, zhmc: name, sj: phone, rz: holder ? '1' : '0', rzxm: holder, hy: 0, hydqsj: '' };
    const baohu = protection === 'on' ? 1 : 0;
    return { ...done, data: { ...moneyOf(account), ...data, baohu, kf: manager, isjpdp: '0' } };
  },

  'user_zh/kefu': () => ({
    ...done,
    data: { sj: '4000168168', qq: '800168168', mrdh: '4000168168', mrqq: '800168168', wxewm: '', qqewm: '' },
  }),
};

/** The account's money, in yuan. */
export const moneyOf = ({ balance, frozen }: Account) => ({
  zqian: yuan(balance),
  dqian: yuan(frozen),
  kqian: yuan(balance - frozen),
});

/** What was spent and what was paid in. */
export function turnover({ movements }: Account) {
  // Adds absolute amounts, so the sign of a movement doesn't matter: -500 of kind 2 and -1500 of
  // kind 3 give 2000. The sum is converted to yuan only at the end.
  const sum = (kinds: readonly number[]) =>
    movements.reduce((total, { kind, amount }) => total + (kinds.includes(kind) ? Math.abs(amount) : 0), 0);
  // Movements of kinds that are in neither list count in neither total.
  return { spent: yuan(sum([2, 3, 4, 6])), charged: yuan(sum([1])) };
}

/**
 * The counts overlap: a domain that is on sale and expires next week is in `wdym`, `csz` and
 * `jjdq`.
 */
function countsOf(world: World, account: Account) {
  const domains = world.domainsOf(account);
  const { onSale, atAuction } = world.offered();
  // Read once, so that both ends of the 30 days are measured from the same moment. A domain that
  // expires in 29 days counts, but one that has already expired or has 31 days left doesn't.
  const now = Date.now();
  return {
    wdym: domains.length,
    dfk: domains.filter(({ state }) => state === 100).length,
    jjdq: domains.filter(({ expires }) => expires > now && expires < now + 30 * DAY).length,
    csz: domains.filter(({ name }) => onSale.has(name)).length,
    jjz: domains.filter(({ name }) => atAuction.has(name)).length,
    ydz: [...world.backorders.values()].filter(({ uid, state }) => uid === account.uid && state === 'waiting')
      .length,
  };
}
