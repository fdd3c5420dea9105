import { text } from '#/base/record';
import { call } from '../call';
import { dataOrEmpty } from '../replies';
import { OwnChoicesAnswer } from '../search/own_choices';

/** `yin` is 1 if the id of the signed-in user is hidden from other users in auctions. */
export const getIdVisibility = call('user_main/v_jj', { reply: dataOrEmpty(OwnChoicesAnswer) });

export const setIdVisibility = call('user_main/yc_jjid', {
  idempotencyKey: 'repeatable',
  fields: (isHidden: boolean) => ({ zt: isHidden ? '1' : '0' }),
});

/**
 * Some accounts can see the id of the signed-in user even if it is hidden. Returns the ids of these accounts, separated
 * by commas.
 */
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
