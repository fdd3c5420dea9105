import { sumOfKnown } from '#/base/money';
import { type Infer, int, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { answerWith, dataOf, pageOf } from '../replies';

/** `ed` is the credit limit: how much the account can borrow. */
export const Credit = record({ qian: text, ed: text, uid: text });

export const getCredit = call('user_main/v_xinyong', { reply: dataOf(Credit) });

/** Asks the server to calculate the credit limit again. */
export const recalculateCredit = call('user_main/p_jsxy', { idempotencyKey: 'repeatable' });

export const borrow = call('user_main/p_xinyong', {
  idempotencyKey: [],
  fields: (qian: string, sm: string, agreed: boolean) => ({ qian, sm, ok: agreed ? '1' : '0' }),
});

/** A loan of `qian` yuan on the credit of the account. */
export const Loan = record({
  id: text,
  /** When the user has asked for the loan. `oksj` is the time of the repayment. */
  jksj: text,
  /**
   * The number of hours for which the loan is free of charge. `cssj` is the number of hours since the end of this time.
   */
  mxsj: text,
  cssj: text,
  qian: text,
  /** The fee so far. */
  fwf: text,
  sm: text,
  uid: text,
  /** "1" if automatic repayment is off. */
  zd: text,
  /** 0 until the loan is repaid. */
  zt: int,
  zt_txt: text,
  oksj: text,
  oklixi: text,
  /** How many hours the loan has lasted. */
  sysj: text,
});
export type Loan = Infer<typeof Loan>;

/** Returns the loan plus its fee, rounded to whole yuan. Undefined if the loan or the fee is unknown. */
export function amountToRepay({ qian, fwf }: Pick<Loan, 'qian' | 'fwf'>): number | undefined {
  const total = sumOfKnown([qian, fwf]);
  return total === undefined ? undefined : Math.round(total);
}

export const isRepaidByItself = ({ zd }: Pick<Loan, 'zd'>): boolean => zd !== '1';

/** With `isReturned`, returns only loans that were repaid. Otherwise returns all loans. */
export const getLoans = call('user_main/xy_list', {
  fields: (paging: Pagination, { isReturned }: { readonly isReturned: boolean }) => ({
    ...paging,
    zt: isReturned ? '1' : '',
  }),
  reply: pageOf(Loan),
});

export const repayLoan = call('user_main/p_huan', {
  idempotencyKey: ['id'],
  fields: (id: string) => ({ id }),
});

/**
 * Switches automatic repayment on if it is off, and off if it is on. `data` in the reply is "1" if automatic repayment
 * is now off.
 */
export const toggleAutoRepayment = call('user_main/p_zdhk', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
  reply: answerWith(text).parse,
});
