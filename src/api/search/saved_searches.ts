import { type Infer, int, type JsonObject, record, text } from '#/base/record';
import { savedSearchesChanged } from '#/base/topics';
import type { Reply } from '#/network/request';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { pageOf, rowsOf } from '../replies';

/** A search that the user has saved with the name `mc`. `nr` contains the conditions as a query string. */
export const SavedSearch = record({ id: text, mc: text, nr: text });
export type SavedSearch = Infer<typeof SavedSearch>;

export const shortName = ({ mc }: Pick<SavedSearch, 'mc'>): string => {
  const letters = Array.from(mc);
  return letters.length > 10 ? `${letters.slice(0, 10).join('')}...` : mc;
};

/** Creates a call that returns the saved searches of one market. Each market has its own path. */
export const savedSearches = (path: string) =>
  call(path, { quiet: true, fields: () => ({ _: Date.now() }), reply: rowsOf(SavedSearch) });

/** Creates a function that saves a search. Its argument contains the conditions, and the name as `diyname`. */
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

// --- Saved searches of all markets ---

/** A saved search with its market. */
export const MarketSearch = record({
  id: text,
  /** The market: 1 backorders, 2 fixed prices, any other value auctions. `lx_txt` is its name. */
  lx: int,
  lx_txt: text,
  mc: text,
  /**
   * The conditions as a query string. If the text contains no "=" and no "&", it is the value of a single condition.
   * `mc` is then the name of this condition.
   */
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
