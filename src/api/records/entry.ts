import { int, type Of, record, text, texts } from '#/base/record';

/** Domains `ymlb` that stay at the registrar `zcs`, in the user's account `zid` there, and come to be traded here. */
export const RespEntryListData = record({
  id: text,
  /** The fee. */
  qian: text,
  sm: text,
  tjsj: text,
  ymlb: texts,
  ymsl: text,
  zcs: text,
  zid: text,
  /** 0 can be taken back; 1 waits for the user to hand the domains over at that registrar. */
  zt: int,
  zt_txt: text,
  zinfo: text,
  /** The registrar's name, which comes from the list of registrars. */
  registrar: text,
});
export type RespEntryListData = Of<typeof RespEntryListData>;
