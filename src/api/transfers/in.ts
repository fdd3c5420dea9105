import { type Infer, int, record, text } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call, indexedFields } from '../call';
import { optionsOf } from '../options';
import { pageOf, parseBatchAnswer, ServerAnswer } from '../replies';

// Domains come from another registrar.

/** Takes a domain with its transfer code, and answers with the fee and what the user has to agree to. */
export const checkTransferIn = call('user_ym/zhuanru_ymyz', {
  quiet: true,
  returnRefusal: true,
  fields: (line: string) => ({ ym: line }),
  reply: ServerAnswer.parse,
});

/** `qr` has for each line, in their order, the `yijia` that its check has answered: that agrees to the price. */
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

/** A domain on its way here since `sj`, for the fee `qian`. Its holder has to agree by e-mail. */
export const TransferIn = record({
  id: text,
  qian: text,
  sj: text,
  sm: text,
  uid: text,
  /** The holder's address, and its state: 0 and 2 unknown, 1 being looked up, else the e-mail can go out again. */
  whoisemail: text,
  whoisemailzt: int,
  ym: text,
  /** 0 under way, 1 done; and the same in words, which may have tags. */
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

/** Has the server look how the transfer stands. */
export const refreshTransferIn = call('user_ym/zhuanru_ok', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (id: string) => ({ id }),
});

/** Looks up the holder's address, and writes to it. */
export const writeToHolder = call('user_ym/zhuanru_whoisemail', {
  idempotencyKey: 'repeatable',
  fields: (ym: string) => ({ ym }),
});
