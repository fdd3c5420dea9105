import { int, type Of, record, text } from '#/base/record';
import type { Paging } from '#/state/paged_list';
import { call, indexed } from '../call';
import { optionsOf } from '../options';
import { RespDomainOutRenewVerifyModel } from '../renewal';
import { pageOf, results, rowsOf } from '../replies';

// Domains go to another registrar. The ways there are known by their names: "普通转出", "快速转出", …

/** A registrar `zcs` with the name `mc` and the website `wz`; the domains go to the user's account `xx` there. */
export const RespOutZcsListData = record({ gj: text, sm: text, wz: text, xx: text, zcs: text, mc: text });
export type RespOutZcsListData = Of<typeof RespOutZcsListData>;

export const outRegistrar = call('user_ym/zhuanchu_okzcs', {
  fields: (quick: boolean) => ({ fs: quick ? '快速转出' : '' }),
  reply: rowsOf(RespOutZcsListData),
});

/** Refused with -99 as long as the user has named no account at that registrar. */
export const outVerify = call('user_ym/zhuanchu_yz', {
  quiet: true,
  mayRefuse: true,
  fields: (way: string, ym: string, zcs: string) => ({ fs: way, zcs, ym }),
  reply: RespDomainOutRenewVerifyModel.of,
});

export const outSubmit = call('user_ym/zhuanchu_add', {
  binding: true,
  fields: (domains: readonly string[], way: string, reasons: readonly string[], zcs: string) => ({
    fs: way,
    zcs,
    ...indexed('sm', reasons),
    ...indexed('ym', domains),
  }),
  reply: results,
});

/** A domain on its way to the registrar `zcs` since `sj`. */
export const OutListData = record({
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
export type OutListData = Of<typeof OutListData>;

const isOpen = ({ zt, fs }: Pick<OutListData, 'zt' | 'fs'>): boolean => zt === 1 && fs === '普通转出';
export const canSelect = (row: Pick<OutListData, 'zt' | 'fs' | 'qxok'>): boolean =>
  row.qxok !== 0 || isOpen(row);
export const isShowReSendButton = (row: Pick<OutListData, 'zt' | 'fs' | 'ok_del'>): boolean =>
  isOpen(row) && row.ok_del !== 1;

const TONES: Readonly<Record<number, 'warning' | 'error' | 'link' | 'success'>> = {
  0: 'warning',
  1: 'warning',
  2: 'error',
  5: 'link',
  7: 'link',
  9: 'link',
  10: 'success',
};
export const statusColor = ({ zt }: Pick<OutListData, 'zt'>) => TONES[zt] ?? 'content';

export const outList = call('user_ym/zhuanchu_list', {
  fields: (paging: Paging, { zt, zcs, fs, sou }: Readonly<Record<'zt' | 'zcs' | 'fs' | 'sou', string>>) => ({
    ...paging,
    zt,
    zcs,
    fs,
    sou,
  }),
  reply: pageOf(OutListData),
});

export const outStatus = optionsOf('zczt', { zczt: '1' });
export const outRegistrarType = optionsOf('zczcs', { zczcs: '1' });

const OPERATIONS = {
  /** The user says that the domain has left. */
  out: 'wyzc',
  cancel: 'qx',
  reason: 'reason',
  /** Sends the transfer code again: for one domain, and for each of several. */
  reSend: 'cxfs',
  plfs: 'plfs',
} as const;
export type DomainOutApiType = keyof typeof OPERATIONS;

export const out = call('user_ym/zhuanchu_cz', {
  binding: true,
  mayRefuse: true,
  fields: (ids: readonly string[], operation: DomainOutApiType) => ({ id: ids, fs: OPERATIONS[operation] }),
});
