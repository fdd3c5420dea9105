import { int, type Of, record, text } from '#/base/record';
import type { Paging } from '#/state/paged_list';
import { call } from '../call';
import { pageOf } from '../replies';

/** A search that the user has saved under the name `mc`, with its conditions `nr` written as in an address. */
export const RespDomainQueryManageListData = record({
  id: text,
  /** 1 for domains to be reserved, 2 for fixed prices, else for auctions; and the same in words. */
  lx: int,
  lx_txt: text,
  mc: text,
  /** Without "=" and "&" it is the value of the condition `mc`. */
  nr: text,
  sj: text,
  uid: text,
});
export type RespDomainQueryManageListData = Of<typeof RespDomainQueryManageListData>;

export const domainQueryManageList = call('user_main/mysz_list', {
  fields: (paging: Paging, lx: string) => ({ ...paging, lx }),
  reply: pageOf(RespDomainQueryManageListData),
});

export const domainQueryManageDel = call('user_main/mysz_del', {
  fields: (id: string) => ({ id }),
});
