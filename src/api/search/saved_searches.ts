import { type Infer, int, type JsonObject, record, text } from '#/base/record';
import { savedSearchesChanged } from '#/base/topics';
import type { Reply } from '#/network/request';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { pageOf, rowsOf } from '../replies';

/** A search that the user has saved under the name `mc`, with its conditions `nr` written as in an address. */
export const SavedSearch = record({ id: text, mc: text, nr: text });
export type SavedSearch = Infer<typeof SavedSearch>;

export const shortName = ({ mc }: Pick<SavedSearch, 'mc'>): string => {
  const letters = Array.from(mc);
  return letters.length > 10 ? `${letters.slice(0, 10).join('')}...` : mc;
};

/** Reads the searches that are saved for one market; each market has a path of its own. */
export const savedSearches = (path: string) =>
  call(path, { quiet: true, fields: () => ({ _: Date.now() }), reply: rowsOf(SavedSearch) });

/** Saves one more: its conditions, and its name as `diyname`. */
export const searchSaver = (path: string) => {
  const save = call(path, {
    idempotencyKey: 'repeatable',
    quiet: true,
    fields: (search: JsonObject) => search,
  });
  return async (search: JsonObject): Promise<Reply> => {
    const reply = await save(search);
    if (reply.code === 1) savedSearchesChanged.publish({});
    return reply;
  };
};

// --- Those of all markets ---

/** Such a search, and the market that it is for. */
export const MarketSearch = record({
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
export type MarketSearch = Infer<typeof MarketSearch>;

export const getMarketSearches = call('user_main/mysz_list', {
  fields: (paging: Pagination, { lx }: { readonly lx: string }) => ({ ...paging, lx }),
  reply: pageOf(MarketSearch),
});

export const deleteMarketSearches = call('user_main/mysz_del', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id }),
});
