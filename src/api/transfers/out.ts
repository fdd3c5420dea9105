import { t } from '#/base/i18n';
import { type Infer, int, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call, indexedFields } from '../call';
import { optionsOf } from '../options';
import { RenewalCheck } from '../renewal';
import { pageOf, parseBatchAnswer, rowsOf } from '../replies';

// Transfers of domains to another registrar. The server identifies the transfer methods by their names, such as "普通转出"
// and "快速转出". For zh-HK, the app sends these names in traditional characters. Only the list of registrars is always
// requested with the simplified name.

/**
 * A registrar in the country `gj`, with the code `zcs`, the name `mc` and the website `wz`. `xx` is the user's account
 * there, which gets the domains.
 */
export const TargetRegistrar = record({ gj: text, sm: text, wz: text, xx: text, zcs: text, mc: text });
export type TargetRegistrar = Infer<typeof TargetRegistrar>;

export const getTargetRegistrars = call('user_ym/zhuanchu_okzcs', {
  canRetry: true,
  fields: (quick: boolean) => ({ fs: quick ? '快速转出' : '' }),
  reply: rowsOf(TargetRegistrar),
});

/** Code -99 means that the user hasn't entered an account at the other registrar yet. */
export const checkTransferOut = call('user_ym/zhuanchu_yz', {
  quiet: true,
  returnRefusal: true,
  fields: (way: string, ym: string, zcs: string) => ({ fs: t(way), zcs, ym }),
  reply: RenewalCheck.parse,
});

export const sendTransfersOut = call('user_ym/zhuanchu_add', {
  idempotencyKey: ['ym'],
  fields: (domains: readonly string[], way: string, reasons: readonly string[], zcs: string) => ({
    fs: t(way),
    zcs,
    ...indexedFields('sm', reasons),
    ...indexedFields('ym', domains),
  }),
  reply: parseBatchAnswer,
});

/** A transfer to the registrar `zcs`, requested at `sj`. */
export const TransferOut = record({
  /** The reason for a failure. */
  code: text,
  id: text,
  /** 1 if the transfer code can't be sent again. */
  ok_del: int,
  sj: text,
  uid: text,
  ym: text,
  /** The user's reason for the transfer. */
  zc_sm: text,
  /** The state. 2: failed. */
  zt: int,
  zt_txt: text,
  /** The name of the transfer method. */
  fs: text,
  zcs: text,
  /** 1 if the user can cancel the transfer. */
  qxok: int,
});
export type TransferOut = Infer<typeof TransferOut>;

const isOpen = ({ zt, fs }: Pick<TransferOut, 'zt' | 'fs'>): boolean => zt === 1 && fs === '普通转出';
export const canSelect = (row: Pick<TransferOut, 'zt' | 'fs' | 'qxok'>): boolean =>
  row.qxok !== 0 || isOpen(row);
export const canSendAgain = (row: Pick<TransferOut, 'zt' | 'fs' | 'ok_del'>): boolean =>
  isOpen(row) && row.ok_del !== 1;

export const getTransfersOut = call('user_ym/zhuanchu_list', {
  fields: (
    paging: Pagination,
    { zt, zcs, fs, sou }: Readonly<Record<'zt' | 'zcs' | 'fs' | 'sou', string>>,
  ) => ({
    ...paging,
    zt,
    zcs,
    fs: t(fs),
    sou,
  }),
  reply: pageOf(TransferOut),
});

export const getTransferOutStates = optionsOf('zczt', { zczt: '1' });
export const getTransferOutRegistrars = optionsOf('zczcs', { zczcs: '1' });

const operation = (fs: string) => ({
  operation: fs,
  returnRefusal: true,
  fields: (id: string) => ({ id, fs }),
});
/** The user confirms that the domain has been transferred. */
export const confirmTransferOut = call('user_ym/zhuanchu_cz', {
  idempotencyKey: ['id'],
  ...operation('wyzc'),
});
export const cancelTransferOut = call('user_ym/zhuanchu_cz', { idempotencyKey: ['id'], ...operation('qx') });
export const resendTransferCode = call('user_ym/zhuanchu_cz', {
  idempotencyKey: ['id'],
  ...operation('cxfs'),
});
/**
 * The same for the selected rows of a batch. The server expects another `fs` for them. The `operation` is the same: if a
 * code was requested for a single row, and no reply came, the app must ask before the batch requests it again.
 */
export const resendTransferCodeInBatch = call('user_ym/zhuanchu_cz', {
  idempotencyKey: ['id'],
  ...operation('plfs'),
  operation: 'cxfs',
});
