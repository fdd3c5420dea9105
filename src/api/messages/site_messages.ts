import { digits, type Infer, int, record, text } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { dataOf, pageOf } from '../replies';

/** What the registrar has written to the account: the title `bt`, and the text `nr` with tags. */
export const SiteMessage = record({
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
export type SiteMessage = Infer<typeof SiteMessage>;

/** With `zt` "0" those that nobody has read yet, with "1" the others. */
export const getSiteMessages = call('user_main/msg_list', {
  fields: (paging: Pagination, zt: string) => ({ ...paging, zt }),
  reply: pageOf(SiteMessage),
});

export const deleteSiteMessages = call('user_main/del_xiaoxi', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
});

// --- From the customer service ---

export const UnreadServiceMessages = record({ wd_num: digits });

export const getUnreadServiceMessages = call('user_qt/huo_kfxx_wdsl', {
  quiet: true,
  returnRefusal: true,
  reply: (json) => dataOf(UnreadServiceMessages)(json).wd_num,
});

export const readServiceMessages = call('user_qt/qc_kfxx_wdsl', {
  idempotencyKey: 'repeatable',
  quiet: true,
  returnRefusal: true,
});
