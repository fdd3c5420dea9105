import { type Infer, int, record, text } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call, indexedFields } from '../call';
import { optionsOf } from '../options';
import { RenewalCheck } from '../renewal';
import { pageOf, parseBatchAnswer, rowsOf } from '../replies';

// Domains go to another registrar. The ways there are known by their names: "普通转出", "快速转出", …

/** A registrar `zcs` with the name `mc` and the website `wz`; the domains go to the user's account `xx` there. */
export const TargetRegistrar = record({ gj: text, sm: text, wz: text, xx: text, zcs: text, mc: text });
export type TargetRegistrar = Infer<typeof TargetRegistrar>;

export const getTargetRegistrars = call('user_ym/zhuanchu_okzcs', {
  fields: (quick: boolean) => ({ fs: quick ? '快速转出' : '' }),
  reply: rowsOf(TargetRegistrar),
});

/** Refused with -99 as long as the user has named no account at that registrar. */
export const checkTransferOut = call('user_ym/zhuanchu_yz', {
  quiet: true,
  returnRefusal: true,
  fields: (way: string, ym: string, zcs: string) => ({ fs: way, zcs, ym }),
  reply: RenewalCheck.parse,
});

export const sendTransfersOut = call('user_ym/zhuanchu_add', {
  idempotencyKey: ['ym'],
  fields: (domains: readonly string[], way: string, reasons: readonly string[], zcs: string) => ({
    fs: way,
    zcs,
    ...indexedFields('sm', reasons),
    ...indexedFields('ym', domains),
  }),
  reply: parseBatchAnswer,
});

/** A domain on its way to the registrar `zcs` since `sj`. */
export const TransferOut = record({
  /** Why it has failed. */
  code: text,
  id: text,
  /** 1 when the transfer code can't be sent again. */
  ok_del: int,
  sj: text,
  uid: text,
  ym: text,
  /** Why the user moves it. */
  zc_sm: text,
  /** 2: it has failed. */
  zt: int,
  zt_txt: text,
  /** The way that it takes. */
  fs: text,
  zcs: text,
  /** 1 when the user can take the request back. */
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
    fs,
    sou,
  }),
  reply: pageOf(TransferOut),
});

export const getTransferOutStates = optionsOf('zczt', { zczt: '1' });
export const getTransferOutRegistrars = optionsOf('zczcs', { zczcs: '1' });

const OPERATIONS = {
  /** The user says that the domain has left. */
  out: 'wyzc',
  cancel: 'qx',
  reason: 'reason',
  /** Sends the transfer code again: for one domain, and for each of several. */
  reSend: 'cxfs',
  plfs: 'plfs',
} as const;
export type TransferOutAction = keyof typeof OPERATIONS;

export const changeTransferOut = call('user_ym/zhuanchu_cz', {
  idempotencyKey: ['id', 'fs'],
  returnRefusal: true,
  fields: (ids: readonly string[], operation: TransferOutAction) => ({ id: ids, fs: OPERATIONS[operation] }),
});
