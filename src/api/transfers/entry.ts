import { entries, type Infer, int, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { OptionTables } from '../option_tables';
import { answerWith, dataOf, pageOf, ServerAnswer } from '../replies';

// Domains that stay at another registrar come to be traded here: the user hands them over to an account there.

/** A registrar with the website `url` and the suffixes `hz`. */
export const EntryRegistrar = record({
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
export type EntryRegistrar = Infer<typeof EntryRegistrar>;

/** The registrars by their codes. */
export const getEntryRegistrars = call('user_rk/zcs', {
  loading: '',
  fields: () => ({ _: Date.now() }),
  reply: answerWith(entries(EntryRegistrar), { yhq: int }).parse,
});

/** The user's account at that registrar, and what a domain costs. */
export const getEntryAccount = call('user_rk/get_zid', {
  fields: (zcs: string) => ({ zcs }),
  reply: record({ msg: text, danjia: text }).parse,
});

/** Answers with the fee `danjia`. */
export const checkDomainEntry = call('user_rk/ymyz', {
  quiet: true,
  returnRefusal: true,
  fields: (zcs: string, ym: string) => ({ zcs, ym }),
  reply: record({ ...ServerAnswer.fields, danjia: text }).parse,
});

export const submitDomainEntry = call('user_rk/add', {
  idempotencyKey: ['ymlb'],
  fields: (domains: readonly string[], zcs: string, zid: string) => ({ zid, zcs, ymlb: domains.join(',') }),
});

/** Domains `ymlb` that stay at the registrar `zcs`, in the user's account `zid` there, and come to be traded here. */
export const DomainEntry = record({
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
export type DomainEntry = Infer<typeof DomainEntry>;

export const getDomainEntries = call('user_rk/ruku_list', {
  fields: (paging: Pagination, { zt, zcs }: { readonly zt: string; readonly zcs: string }) => ({
    ...paging,
    zt,
    zcs,
  }),
  reply: pageOf(DomainEntry),
});

/** The states `zt` and the registrars `zcs` by which the list can be filtered. */
export const getDomainEntryChoices = call('user_rk/v_data', {
  fields: () => ({ _: Date.now() }),
  reply: dataOf(OptionTables),
});

/** The user has handed the domains over. */
export const confirmHandover = call('user_rk/pushok', {
  idempotencyKey: ['id'],
  fields: (id: string) => ({ id }),
});
export const cancelDomainEntry = call('user_rk/quxiao', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
});
