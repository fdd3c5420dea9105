import { text } from '#/base/record';
import { call } from '../call';
import { dataOf } from '../replies';
import { OwnChoicesAnswer } from '../search/own_choices';

/** Its `yin` says whether others see the user's id at auctions. */
export const getIdVisibility = call('user_main/v_jj', { reply: dataOf(OwnChoicesAnswer) });

export const setIdVisibility = call('user_main/yc_jjid', {
  idempotencyKey: 'repeatable',
  fields: (isHidden: boolean) => ({ zt: isHidden ? '1' : '0' }),
});

/** The ids of accounts as they were stored, with "," between them. */
export const getExcludedAccounts = call('user_main/v_jj_okuid', { reply: ({ data }) => text(data) });

export const setExcludedAccounts = call('user_main/jj_okid', {
  idempotencyKey: 'repeatable',
  fields: (uids: readonly string[]) => ({ okuid: uids.join(',') }),
});

/** The most that the account can bid. */
export const getHighestBid = call('user_zh/chavbset', {
  fields: () => ({ lx: '最大出价金额' }),
  reply: ({ data }) => text(data),
});

export const setHighestBid = call('user_main/set_cjqian', {
  idempotencyKey: 'repeatable',
  fields: (data: string) => ({ data }),
});
