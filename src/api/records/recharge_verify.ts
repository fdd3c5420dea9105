import { pairs } from '#/base/json';
import { int, type Of, record, text, texts } from '#/base/record';

/** Some lines come as maps, of which the values are for the user. */
const lines = (value: unknown): readonly string[] => {
  const shown = (line: unknown) =>
    typeof line === 'object' && line !== null ? pairs(line).map(([, each]) => each) : line;
  return texts(Array.isArray(value) ? value.flatMap(shown) : value);
};

/** A recharge that can go back to where it came from. */
export const RespCztuiListItem = record({
  id: text,
  uid: text,
  /** The kind of proof that it was the user's. */
  sm: text,
  /** The number of the order. */
  did: text,
  qian: text,
  sj: text,
  /** Whether it is paid back: 0 when it isn't, since when `tui_sj` and why `tui_sm`. */
  tui_zt: int,
  tui_sj: text,
  tui_sm: text,
  /** 9 waits for the proof. */
  yz_zt: int,
  wbxm: text,
  tui_zttxt: text,
  yz_zttxt: text,
  /** The way of payment in the server's words, and the account that has paid. */
  sm2: text,
  sm3: text,
  pt: text,
  /** For how many days the proof is still taken. */
  yz_sysj: text,
});
export type RespCztuiListItem = Of<typeof RespCztuiListItem>;

/** A recharge of which the user has to prove that it was theirs. */
export const CzyzListData = record({
  ...RespCztuiListItem.fields,
  /** Who may have sent a bank remittance. */
  wbxm: texts,
  /** The ways of payment, `sl` recharges in all. */
  lb2: lines,
  pttxt: text,
  sl: int,
});
export type CzyzListData = Of<typeof CzyzListData>;

export const isZfb = ({ sm2 }: Pick<CzyzListData, 'sm2'>): boolean => sm2 === '支付宝';
export const isBank = ({ sm2 }: Pick<CzyzListData, 'sm2'>): boolean => sm2 === '银行汇款';
export const names = (row: Pick<CzyzListData, 'sm2' | 'wbxm'>): readonly string[] =>
  isBank(row) ? row.wbxm : [];
export const verifyDaysLeft = (row: Pick<CzyzListData, 'yz_sysj'>): number => int(row.yz_sysj);
