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
