import { int, type Of, record, text, texts } from '#/base/record';

/** A recharge of which the user has to prove that it was theirs. */
export const CzyzListData = record({
  id: text,
  uid: text,
  /** The kind of proof. */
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
  /** Who may have sent a bank remittance. */
  wbxm: texts,
  tui_zttxt: text,
  yz_zttxt: text,
  /** The way of payment in the server's words, and the account that has paid. */
  sm2: text,
  sm3: text,
  pt: text,
  /** For how many days the proof is still taken. */
  yz_sysj: text,
  lb2: texts,
  pttxt: text,
  sl: int,
});
export type CzyzListData = Of<typeof CzyzListData>;
