import { digits, type Infer, int, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { dataOrEmpty, pageOf } from '../replies';

/** A message from the registrar to the account: title `bt`, and text `nr`, which contains HTML. */
export const SiteMessage = record({
  id: text,
  /** 1 if the message has been read. Unread and read messages are separate tabs. */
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

/** `zt` "0" returns the unread messages, "1" the read ones. */
export const getSiteMessages = call('user_main/msg_list', {
  fields: (paging: Pagination, zt: string) => ({ ...paging, zt }),
  reply: pageOf(SiteMessage),
});

export const deleteSiteMessages = call('user_main/del_xiaoxi', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
});

// --- Messages of the customer service ---

export const UnreadServiceMessages = record({ wd_num: digits });

export const getUnreadServiceMessages = call('user_qt/huo_kfxx_wdsl', {
  quiet: true,
  returnRefusal: true,
  reply: (json) => dataOrEmpty(UnreadServiceMessages)(json).wd_num,
});

export const readServiceMessages = call('user_qt/qc_kfxx_wdsl', {
  idempotencyKey: 'repeatable',
  quiet: true,
  returnRefusal: true,
});
