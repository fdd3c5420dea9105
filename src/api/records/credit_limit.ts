import { amountOf, sum } from '#/base/money';
import { int, type Of, record, text } from '#/base/record';

/** Money `qian` that the user has borrowed on the account's credit. */
export const RespCreditLimitRequestListData = record({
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
  /** Whether it returns by itself. */
  zd: text,
  /** 0 while it is borrowed. */
  zt: int,
  zt_txt: text,
  oksj: text,
  oklixi: text,
  /** For how many hours it was used. */
  sysj: text,
});
export type RespCreditLimitRequestListData = Of<typeof RespCreditLimitRequestListData>;

/** What goes back: the loan with its fee, in whole yuan. */
export const needReturnAmount = ({
  qian,
  fwf,
}: Pick<RespCreditLimitRequestListData, 'qian' | 'fwf'>): number =>
  Math.round(sum([amountOf(qian), amountOf(fwf)]));

export const isAuto = ({ zd }: Pick<RespCreditLimitRequestListData, 'zd'>): boolean => zd !== '1';

const TONES: Readonly<Record<number, 'primary' | 'success'>> = { 0: 'primary', 1: 'success' };
export const statusColor = ({ zt }: Pick<RespCreditLimitRequestListData, 'zt'>) => TONES[zt] ?? 'content';
