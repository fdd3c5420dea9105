import { int, type Of, record, text } from '#/base/record';

/** What the registrar has written to the account: the title `bt`, and the text `nr` with tags. */
export const SiteMsgData = record({
  id: text,
  /** Whether it was read; the tabs of the list ask for one or the other. */
  zt: int,
  uid: text,
  zt_txt: text,
  lx: int,
  lx_txt: text,
  bt: text,
  sj: text,
  nr: text,
});
export type SiteMsgData = Of<typeof SiteMsgData>;
