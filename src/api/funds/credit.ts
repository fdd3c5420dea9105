import { parseAmount, sum } from '#/base/money';
import { type Infer, int, record, text } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { answerWith, dataOf, pageOf } from '../replies';

/** The account can borrow up to `ed`. */
export const Credit = record({ qian: text, ed: text, uid: text });

export const getCredit = call('user_main/v_xinyong', { reply: dataOf(Credit) });

/** Has the server work out anew how much that is. */
export const recalculateCredit = call('user_main/p_jsxy', { idempotencyKey: 'repeatable' });

/** Borrows. */
export const borrow = call('user_main/p_xinyong', {
  idempotencyKey: [],
  fields: (qian: string, sm: string, agreed: boolean) => ({ qian, sm, ok: agreed ? '1' : '0' }),
});

/** Money `qian` that the user has borrowed on the account's credit. */
export const Loan = record({
  id: text,
  jksj: text,
  /** For how many hours it costs nothing, and how many are over. */
  mxsj: text,
  cssj: text,
  qian: text,
  /** The fee. */
  fwf: text,
  sm: text,
  uid: text,
  /** "1": it is not paid back by itself. */
  zd: text,
  /** 0 while it is borrowed. */
  zt: int,
  zt_txt: text,
  oksj: text,
  oklixi: text,
  /** For how many hours it was used. */
  sysj: text,
});
export type Loan = Infer<typeof Loan>;

/** What goes back: the loan with its fee, in whole yuan. */
export const amountToRepay = ({ qian, fwf }: Pick<Loan, 'qian' | 'fwf'>): number =>
  Math.round(sum([parseAmount(qian), parseAmount(fwf)]));

export const isRepaidByItself = ({ zd }: Pick<Loan, 'zd'>): boolean => zd !== '1';

/** Those that were paid back, or all. */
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

/** Turns over whether it is paid back by itself: it no longer is when `data` is "1". */
export const toggleAutoRepayment = call('user_main/p_zdhk', {
  idempotencyKey: ['id'],
  fields: (id: string) => ({ id }),
  reply: answerWith(text).parse,
});
