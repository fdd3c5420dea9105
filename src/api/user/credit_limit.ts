import { type Of, record, text } from '#/base/record';
import type { Paging } from '#/state/paged_list';
import { call } from '../call';
import { RespCreditLimitRequestListData } from '../records/credit_limit';
import { dataOf, pageOf } from '../replies';

/** The account can borrow up to `ed`. */
export const RespCreditLimitInfoData = record({ qian: text, ed: text, uid: text });
export type RespCreditLimitInfoData = Of<typeof RespCreditLimitInfoData>;

export const creditLimitInfo = call('user_main/v_xinyong', { reply: dataOf(RespCreditLimitInfoData) });

/** Has the server work out anew how much that is. */
export const calculateLimit = call('user_main/p_jsxy');

/** Borrows. */
export const creditLimitRequest = call('user_main/p_xinyong', {
  binding: true,
  fields: (qian: string, sm: string, agreed: boolean) => ({ qian, sm, ok: agreed ? '1' : '0' }),
});

/** Those to pay back, or all. */
export const creditLimitRequestList = call('user_main/xy_list', {
  fields: (paging: Paging, { toReturn }: { readonly toReturn: boolean }) => ({
    ...paging,
    zt: toReturn ? '1' : '',
  }),
  reply: pageOf(RespCreditLimitRequestListData),
});

export const creditLimitRequestListReturn = call('user_main/p_huan', {
  binding: true,
  fields: (id: string) => ({ id }),
});

/** Switches whether it is paid back by itself. */
export const creditLimitRequestListAutoReturn = call('user_main/p_zdhk', {
  fields: (id: string) => ({ id }),
});
