import { call, indexed } from '../call';

/** Moves the money of these sales, at least one, to the user's account at Hanlo. */
export const zHlSettlement = call('user_main/jiesuan_zh', {
  binding: true,
  loading: '',
  fields: (ids: readonly string[]) => ({ fs: '1', ...indexed('id', ids) }),
});
