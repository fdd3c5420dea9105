/*
 * Lends money to an account against a fixed limit and takes it back with a fee for lateness.
 * Borrowing adds a loan and pays the amount into the balance; repaying takes the amount plus the
 * fee out and closes the loan. The fee and the remaining credit aren't stored but computed from
 * the loans each time, so they change as time passes or a loan closes.
 */
import { filterRows, oneOf } from '../../conditions';
import { done, pageOf, refused } from '../../reply';
import { type Account, formatTime, lazyState, type World, yuan } from '../../world';
import type { Endpoint } from '../index';

const HOUR = 3_600_000;
/**
 * Only full hours beyond these cost a fee.
 */
const FREE_HOURS = 24;

/** Money that the account has borrowed from the registrar, in yuan. */
interface Loan {
  readonly id: number;
  readonly at: number;
  readonly amount: number;
  readonly reason: string;
  /**
   * Absent while the loan is open, which is how `isOpen` tells.
   */
  returned?: number;
  byItself: boolean;
}

/** The loans of an account, newest first. */
const loansOf = lazyState((): Loan[] => {
  // `hours` is how long ago the loan began, and `returned` how many hours after that it was paid
  // back. Without `returned`, the loan stays open.
  const loan = (id: number, hours: number, amount: number, returned?: number) => {
    const at = Date.now() - hours * HOUR;
    return { id, at, amount, reason: '竞价补款', byItself: true, returned: returned && at + returned * HOUR };
  };
  // The two open loans leave 5000 - 800 - 500 = 3700 yuan of credit.
  return [loan(7203, 3, 800), loan(7188, 41, 500), loan(7051, 900, 2000, 20), loan(6904, 3000, 1200, 30)];
});
const LIMIT = 5000;

const isOpen = ({ returned }: Loan): boolean => returned === undefined;
/**
 * An open loan is measured up to now and a returned one up to its return, so its fee stops
 * growing. Part hours are dropped: after 24.9 hours there is still no fee, after 25 there is one
 * overdue hour.
 */
const hoursOf = ({ at, returned = Date.now() }: Loan): number => Math.floor((returned - at) / HOUR);
const overdue = (loan: Loan): number => Math.max(0, hoursOf(loan) - FREE_HOURS);
/**
 * A thousandth of the loan for each overdue hour. Loan 7188 starts at 41 hours, so 17 are overdue
 * and cost 17 * 500 / 1000 = 8.50 yuan.
 */
const feeOf = (loan: Loan): number => (overdue(loan) * loan.amount) / 1000;
const leftOf = (account: Account): number =>
  loansOf(account)
    .filter(isOpen)
    .reduce((left, { amount }) => left - amount, LIMIT);

/**
 * Finds nothing for a returned loan as well as for an unknown id, so callers refuse both alike.
 */
const open = (account: Account, id: string | undefined) =>
  loansOf(account).find((loan) => String(loan.id) === id && isOpen(loan));

/**
 * Loans are in yuan but `moveMoney` takes hundredths, hence the factor 100. Adding at the front
 * keeps the newest loan first.
 */
const lend = (world: World, account: Account, amount: number, reason: string) => {
  loansOf(account).unshift({ id: world.newId(), at: Date.now(), amount, reason, byItself: true });
  world.moveMoney(account, amount * 100, 10, '申请信用额度');
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/v_xinyong': (_, __, { account }) => {
    const { uid, balance, frozen } = account;
    return { ...done, data: { uid, qian: yuan(balance - frozen), ed: leftOf(account).toFixed(2) } };
  },

  'user_main/p_jsxy': () => ({ ...done, msg: '您的信用额度大约可以调整到5000元' }),

  'user_main/p_xinyong': (world, { qian = '', sm = '', ok }, { account }) => {
    if (ok !== '1') return refused('请阅读并同意《本站信用额度规则》');
    // Accepts only whole yuan without a sign or leading zero, so `Number(qian)` below is at least
    // 1.
    if (!sm || !/^[1-9]\d*$/.test(qian)) return refused('请输入申请额度和申请原因');
    if (Number(qian) > leftOf(account)) return refused('申请金额不能大于您的信用额度');
    lend(world, account, Number(qian), sm);
    return { ...done, msg: '申请成功，请在24小时内归还' };
  },

  'user_main/xy_list': (_, form, { account }) =>
    pageOf(
      filterRows(loansOf(account), form, { zt: oneOf((loan) => (isOpen(loan) ? 0 : 1)) }),
      form,
      (loan) => ({
        id: loan.id,
        uid: account.uid,
        jksj: formatTime(loan.at),
        mxsj: FREE_HOURS,
        cssj: overdue(loan),
        qian: loan.amount,
        fwf: feeOf(loan).toFixed(2),
        sm: loan.reason,
        zd: loan.byItself ? '0' : '1',
        zt: isOpen(loan) ? 0 : 1,
        zt_txt: isOpen(loan) ? '未归还' : '已归还',
        oksj: loan.returned ? formatTime(loan.returned) : '',
        oklixi: loan.returned ? feeOf(loan).toFixed(2) : '',
        sysj: hoursOf(loan),
      }),
    ),

  'user_main/p_huan': (world, { id }, { account }) => {
    const loan = open(account, id);
    if (!loan) return refused('该申请已归还');
    // In hundredths of a yuan, rounded because the fee can have fractions: 500 yuan with a fee of
    // 8.50 gives 50850.
    const due = Math.round((loan.amount + feeOf(loan)) * 100);
    const short = world.insufficientFunds(account, due);
    if (short) return short;
    world.moveMoney(account, -due, 10, `归还信用额度 ${loan.id}`);
    // Set only after the funds check has passed, so a refused repayment leaves the loan open.
    loan.returned = Date.now();
    return { ...done, msg: '归还成功' };
  },

  /** Toggles automatic repayment. The request doesn't contain the new state. */
  'user_main/p_zdhk': (_, { id }, { account }) => {
    const loan = open(account, id);
    if (!loan) return refused('该申请已归还');
    loan.byItself = !loan.byItself;
    return { ...done, msg: '设置成功', data: loan.byItself ? '0' : '1' };
  },
};
