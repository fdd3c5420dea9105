import { type Infer, int, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call, indexedFields } from '../call';
import { optionsOf } from '../options';
import { pageOf, parseBatchAnswer, ServerAnswer } from '../replies';

// Transfers of domains from another registrar.

/**
 * Checks a line with a domain and its transfer code. Returns the fee, and the conditions that the user has to accept.
 */
export const checkTransferIn = call('user_ym/zhuanru_ymyz', {
  quiet: true,
  returnRefusal: true,
  fields: (line: string) => ({ ym: line }),
  reply: ServerAnswer.parse,
});

/**
 * Requests transfers. Each line contains a domain and its transfer code.
 * `qr` confirms that the user accepts the prices. For each line, it contains the `yijia` that the check of this line
 * has returned.
 */
export const sendTransfersIn = call('user_ym/zhuanru_add', {
  idempotencyKey: ['ym'],
  quiet: true,
  returnRefusal: true,
  fields: (lines: readonly string[], remark: string, qr: readonly string[]) => ({
    bzsm: remark,
    ...indexedFields('ym', lines),
    ...indexedFields('qr', qr),
  }),
  reply: parseBatchAnswer,
});

/** A transfer that was requested at `sj` for the fee `qian`. The domain holder has to confirm it by email. */
export const TransferIn = record({
  id: text,
  qian: text,
  sj: text,
  sm: text,
  uid: text,
  /**
   * `whoisemail` is the holder's email address. `whoisemailzt` is its state. 0 and 2: the address is unknown. 1: the
   * server is looking up the address. Other values: the address is known, and the email can be sent again.
   */
  whoisemail: text,
  whoisemailzt: int,
  ym: text,
  /** The state. 0: in progress. 1: done. `zt_txt` is the state as text, which may contain HTML. */
  zt: int,
  zt_txt: text,
});
export type TransferIn = Infer<typeof TransferIn>;

export const getTransfersIn = call('user_ym/zhuanru_list', {
  fields: (paging: Pagination, { zt, sou }: { readonly zt: string; readonly sou: string }) => ({
    ...paging,
    zt,
    sou,
  }),
  reply: pageOf(TransferIn),
});

export const getTransferInStates = optionsOf('zrzt', { zrzt: '1' });

/** Asks the server to update the state of the transfer. */
export const refreshTransferIn = call('user_ym/zhuanru_ok', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (id: string) => ({ id }),
});

/** Looks up the holder's email address, and sends the email with which the holder confirms the transfer. */
export const writeToHolder = call('user_ym/zhuanru_whoisemail', {
  idempotencyKey: 'repeatable',
  fields: (ym: string) => ({ ym }),
});
