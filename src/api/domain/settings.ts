import { int, record, text } from '#/base/record';
import type { Paging } from '#/state/paged_list';
import { call, indexed } from '../call';
import { pageOf, results } from '../replies';

/** Guards domains against changes, or no longer does. */
export const protectDomains = call('user_ym/ymbaohu', {
  changes: true,
  fields: (domains: readonly string[], isOn: boolean) => ({
    fs: isOn ? '1' : '0',
    ...indexed('ym', domains),
  }),
  reply: results,
});

/** Sets the password that lets somebody manage these domains alone. */
export const setDomainPassword = call('user_ym/glmm_gai', {
  changes: true,
  fields: (domains: readonly string[], glmm: string) => ({ glmm, ...indexed('ym', domains) }),
  reply: results,
});

/** Moves domains to another interface `jk` of the registry. */
export const moveToInterface = call('user_ym/zhuanjk_add', {
  binding: true,
  once: ['ym'],
  fields: (domains: readonly string[], fzid: string, jk: string) => ({ fzid, jk, ...indexed('ym', domains) }),
  reply: results,
});

/** Such a move, begun at `sj`, with its fee `qian`. */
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
    paging: Paging,
    { zt, zjk, sou }: { readonly zt: string; readonly zjk: string; readonly sou: string },
  ) => ({ ...paging, zt, zjk, sou }),
  reply: pageOf(InterfaceMove),
});
