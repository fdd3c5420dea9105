import { entries, int, type Of, record, text, texts } from '#/base/record';
import type { Paging } from '#/state/paged_list';
import { call } from '../call';
import { RespVDataMap } from '../option_tables';
import { dataOf, pageOf, resp, RespBase } from '../replies';

// Domains that stay at another registrar come to be traded here: the user hands them over to an account there.

/** A registrar with the website `url` and the suffixes `hz`. */
export const RegistrarItem = record({
  zcs: text,
  name: text,
  url: text,
  hz: text,
  zd: text,
  zh: text,
  /** What it calls its accounts. */
  zhlx: text,
  /** The most domains at once. */
  sl: text,
});
export type RegistrarItem = Of<typeof RegistrarItem>;

/** The registrars by their codes. */
export const entryRegistrar = call('user_rk/zcs', {
  loading: '',
  fields: () => ({ _: Date.now() }),
  reply: resp(entries(RegistrarItem), { yhq: int }).of,
});

/** The user's account at that registrar, and what a domain costs. */
export const entryRegistrarAccount = call('user_rk/get_zid', {
  fields: (zcs: string) => ({ zcs }),
  reply: record({ msg: text, danjia: text }).of,
});

/** Answers with the fee `danjia`. */
export const entryVerify = call('user_rk/ymyz', {
  quiet: true,
  mayRefuse: true,
  fields: (zcs: string, ym: string) => ({ zcs, ym }),
  reply: record({ ...RespBase.fields, danjia: text }).of,
});

export const entrySubmit = call('user_rk/add', {
  binding: true,
  fields: (domains: readonly string[], zcs: string, zid: string) => ({ zid, zcs, ymlb: domains.join(',') }),
});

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

const TONES: Readonly<Record<number, 'title' | 'warning' | 'link' | 'success' | 'error'>> = {
  0: 'title',
  1: 'warning',
  2: 'link',
  3: 'success',
  4: 'error',
  9: 'title',
};
export const entryTone = ({ zt }: Pick<RespEntryListData, 'zt'>) => TONES[zt] ?? 'content';

export const entryList = call('user_rk/ruku_list', {
  fields: (paging: Paging, { zt, zcs }: { readonly zt: string; readonly zcs: string }) => ({
    ...paging,
    zt,
    zcs,
  }),
  reply: pageOf(RespEntryListData),
});

/** The states `zt` and the registrars `zcs` by which the list can be filtered. */
export const getRkVDataMap = call('user_rk/v_data', {
  fields: () => ({ _: Date.now() }),
  reply: dataOf(RespVDataMap),
});

/** The user has handed the domains over. */
export const entryPushOk = call('user_rk/pushok', { binding: true, fields: (id: string) => ({ id }) });
export const entryCancel = call('user_rk/quxiao', { binding: true, fields: (id: string) => ({ id }) });
