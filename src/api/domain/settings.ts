import { int, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call, indexedFields } from '../call';
import { pageOf, parseBatchAnswer } from '../replies';

/** Protects domains against changes, or removes this protection. */
export const protectDomains = call('user_ym/ymbaohu', {
  idempotencyKey: 'repeatable',
  fields: (domains: readonly string[], isOn: boolean) => ({
    fs: isOn ? '1' : '0',
    ...indexedFields('ym', domains),
  }),
  reply: parseBatchAnswer,
});

/**
 * Sets the password for the management panel of these domains. With this password, another person can manage the
 * domains without access to the whole account.
 */
export const setDomainPassword = call('user_ym/glmm_gai', {
  idempotencyKey: 'repeatable',
  fields: (domains: readonly string[], glmm: string) => ({ glmm, ...indexedFields('ym', domains) }),
  reply: parseBatchAnswer,
});

/**
 * Moves domains to another registrar interface. An interface is the connection to the company that registers the
 * domain, in mainland China or abroad. `jk` is the code of the new interface.
 */
export const moveToInterface = call('user_ym/zhuanjk_add', {
  idempotencyKey: ['ym'],
  fields: (domains: readonly string[], fzid: string, jk: string) => ({
    fzid,
    jk,
    ...indexedFields('ym', domains),
  }),
  reply: parseBatchAnswer,
});

/** A move of a domain to another registrar interface. `sj` is the time when the move started, and `qian` the fee. */
export const InterfaceMove = record({
  dqsj: text,
  gxsj: text,
  id: text,
  jk: text,
  jk_txt: text,
  qian: text,
  sj: text,
  sm: text,
  uid: text,
  ym: text,
  zt: int,
  zt_txt: text,
});

export const getInterfaceMoves = call('user_ym/zhuanjk_list', {
  fields: (
    paging: Pagination,
    { zt, zjk, sou }: { readonly zt: string; readonly zjk: string; readonly sou: string },
  ) => ({ ...paging, zt, zjk, sou }),
  reply: pageOf(InterfaceMove),
});
