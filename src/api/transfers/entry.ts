import { entries, type Infer, int, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { OptionTables } from '../option_tables';
import { answerWith, dataOrEmpty, pageOf, ServerAnswer } from '../replies';

// With a domain entry, the user can trade a domain here while the domain stays at another registrar. To do this, the
// user transfers the domain to the account `zinfo` at the other registrar.

/** A registrar for domain entries: website `url`, supported suffixes `hz`. */
export const EntryRegistrar = record({
  zcs: text,
  name: text,
  url: text,
  hz: text,
  zd: text,
  zh: text,
  /** The registrar's word for an account, such as "会员ID" (member id). The form uses this word. */
  zhlx: text,
  /** The maximum number of domains in a request. */
  sl: text,
});
export type EntryRegistrar = Infer<typeof EntryRegistrar>;

/** Returns the registrars, each with its code. */
export const getEntryRegistrars = call('user_rk/zcs', {
  loading: '',
  fields: () => ({ _: Date.now() }),
  reply: answerWith(entries(EntryRegistrar), { yhq: int }).parse,
});

/** Returns the user's account at the registrar as `msg`, and the fee per domain as `danjia`. */
export const getEntryAccount = call('user_rk/get_zid', {
  canRetry: true,
  fields: (zcs: string) => ({ zcs }),
  reply: record({ msg: text, danjia: text }).parse,
});

/** Checks whether the domain can be traded here while it stays at the registrar `zcs`. Returns the fee as `danjia`. */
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

/**
 * A request to trade the domains `ymlb` here, sent at `tjsj`. They stay at the registrar `zcs`, where `zid` is the
 * user's account.
 */
export const DomainEntry = record({
  id: text,
  qian: text,
  sm: text,
  tjsj: text,
  ymlb: texts,
  ymsl: text,
  zcs: text,
  zid: text,
  /**
   * The state. 0: the request can be cancelled. 1: the user still has to transfer the domains at the other registrar.
   */
  zt: int,
  zt_txt: text,
  zinfo: text,
  /** The registrar's name. The list page fills it in before it opens the detail page. */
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

/** The options of the filter: states `zt` and registrars `zcs`. */
export const getDomainEntryChoices = call('user_rk/v_data', {
  fields: () => ({ _: Date.now() }),
  reply: dataOrEmpty(OptionTables),
});

/** Reports that the user has transferred the domains at the other registrar. */
export const confirmHandover = call('user_rk/pushok', {
  idempotencyKey: ['id'],
  fields: (id: string) => ({ id }),
});
export const cancelDomainEntry = call('user_rk/quxiao', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
});
