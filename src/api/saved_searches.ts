import type { Source } from '#/base/record';
import { MyFilterSettingChangeEvent } from '#/base/topics';
import type { Reply } from '#/network/request';
import { call } from './call';
import { SaveSearchData } from './records/save_search';
import { rowsOf } from './replies';

/** The searches that the user has saved for a market: fixed prices "ykj", auctions "p", or deleted domains "newcha". */
export function savedSearches(market: 'ykj' | 'p' | 'newcha') {
  const add = call(`${market}/diy_add`, { quiet: true, fields: (search: Source) => search });
  return {
    getSaveSearchParams: call(`${market}/diy_get`, {
      quiet: true,
      fields: () => ({ _: Date.now() }),
      reply: rowsOf(SaveSearchData),
    }),
    /** Lets the lists of saved searches know. */
    addSearchParams: async (search: Source): Promise<Reply> => {
      const reply = await add(search);
      if (reply.code === 1) MyFilterSettingChangeEvent.send({});
      return reply;
    },
  };
}
