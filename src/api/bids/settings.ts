import { text } from '#/base/record';
import { call } from '../call';
import { dataOrEmpty } from '../replies';
import { OwnChoicesAnswer } from '../search/own_choices';

/** `yin` is 1 if other users can't see the user's id in auctions. */
export const getIdVisibility = call('user_main/v_jj', { reply: dataOrEmpty(OwnChoicesAnswer) });

export const setIdVisibility = call('user_main/yc_jjid', {
  idempotencyKey: 'repeatable',
  fields: (isHidden: boolean) => ({ zt: isHidden ? '1' : '0' }),
});

/** Returns the ids of the users who can see the user's id even if it is hidden. They are separated by commas. */
export const getExcludedAccounts = call('user_main/v_jj_okuid', { reply: ({ data }) => text(data) });

export const setExcludedAccounts = call('user_main/jj_okid', {
  idempotencyKey: 'repeatable',
  fields: (uids: readonly string[]) => ({ okuid: uids.join(',') }),
});

/**
 * Returns the highest amount that the user can bid. The user sets this limit as a protection against typing errors.
 * Empty if there is no limit.
 */
export const getHighestBid = call('user_zh/chavbset', {
  fields: () => ({ lx: '最大出价金额' }),
  reply: ({ data }) => text(data),
});

export const setHighestBid = call('user_main/set_cjqian', {
  idempotencyKey: 'repeatable',
  fields: (data: string) => ({ data }),
});
