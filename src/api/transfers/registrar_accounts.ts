import { type Infer, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { pageOf } from '../replies';

/** The user's account `zhxx` at the registrar `zcs`, whose name is `mc`. Transferred domains go to this account. */
export const RegistrarAccount = record({
  id: text,
  sj: text,
  uid: text,
  zcs: text,
  zhxx: text,
  mc: text,
});
export type RegistrarAccount = Infer<typeof RegistrarAccount>;

export const getRegistrarAccounts = call('user_ym/cha_zcszhxx', {
  fields: (paging: Pagination) => ({ ...paging }),
  reply: pageOf(RegistrarAccount),
});

/** Saves the user's account at a registrar. Replaces the account that was saved before for this registrar. */
export const saveRegistrarAccount = call('user_ym/set_zcszhxx', {
  idempotencyKey: 'repeatable',
  loading: '',
  fields: (zhxx: string, zcs: string) => ({ zcs, zhxx }),
});

export const deleteRegistrarAccount = call('user_ym/del_zcszhxx', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
});
