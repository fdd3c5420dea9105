import type { LoadOptions } from './loadable';

/** Says which page of a list the server must send, and how many rows a page has. The first page has the number 1. */
export interface Pagination {
  readonly page: number;
  readonly limit: number;
}

/** One page of a list. Without `total`, the list ends with the first page that isn't full. */
export interface PageOf<Row, Extra = unknown> {
  readonly rows: readonly Row[];
  readonly total?: number;
  /** Other values in the reply, such as the total amount of all rows. */
  readonly extra?: Extra;
}

/** A call of the API, or a function that passes `options` on to the calls that it makes. */
export interface PageLoader<Row, Query, Extra = unknown> {
  (paging: Pagination, query: Query, options: LoadOptions): Promise<PageOf<Row, Extra>>;
  readonly with?: (options: LoadOptions) => PageLoader<Row, Query, Extra>;
}

/** The highest `limit` that the app asks for. */
const MAX_LIMIT = 500;
/** How many rows every server can send in one page. */
export const PAGE_SIZE = 20;
/** How often a load starts again because the number of rows on the server has changed. */
const MAX_RESTARTS = 2;

interface Wanted<Row> {
  readonly key: (row: Row) => string;
  /** How many rows the list should have. The last page can bring a few more. */
  readonly count: number;
  /** How many rows the server can send in one page. If it sends no `total`, a page with fewer rows is the last one. */
  readonly pageSize: number;
  /** The rows that the list already has. The load continues behind them. By default, there are none. */
  readonly known?: readonly Row[];
  /** The last `total` of the server, without the rows that the app has removed since then. */
  readonly total?: number;
  /** Whether the `known` rows may lack a row. */
  readonly mayLackRows?: boolean;
}

/** The result of `loadRows`. */
export interface LoadedRows<Row, Extra> extends PageOf<Row, Extra> {
  /** Whether the server has no further rows. */
  readonly isEnd: boolean;
  /** Whether a single reply contained the whole list. Otherwise, rows can have moved while the pages were loading. */
  readonly isExact: boolean;
  /** The `pageSize` for the next load. It changes only if the server sends pages of another size. */
  readonly pageSize: number;
  /** Whether rows came or went on the server while the pages were loading, so that the list may lack a row. */
  readonly mayLackRows: boolean;
}

/**
 * Loads pages until there are `count` rows, or until the list ends. Returns the `known` rows and the new ones. A row that
 * the server sends twice is returned once.
 *
 * When rows come or go on the server, the other rows can move to a page that is already loaded. The list would then lack
 * these rows. So if `total` has changed between two pages, all pages are loaded again when the list ends.
 */
export async function loadRows<Row, Extra>(
  load: (paging: Pagination) => Promise<PageOf<Row, Extra>>,
  { key, count, known = [], ...before }: Wanted<Row>,
  restarts = MAX_RESTARTS,
): Promise<LoadedRows<Row, Extra>> {
  let { pageSize, total, mayLackRows = false } = before;
  const missing = count - known.length;
  const requests = Math.max(1, Math.ceil(missing / MAX_LIMIT));
  let limit = Math.max(pageSize, Math.ceil(missing / requests));
  const rows = new Map(known.map((row) => [key(row), row]));
  let extra: Extra | undefined;
  let previous: string | undefined;
  let page = Math.floor(known.length / limit) + 1;
  for (;;) {
    const sent = await load({ page, limit });
    const { length } = sent.rows;
    if (page === 1 && length < pageSize && pageSize < limit && length !== sent.total) {
      limit = pageSize; // some servers send only a few rows if `limit` is above their maximum
      continue;
    }
    // A total of 0 isn't a change: some servers send it with an empty page.
    if (sent.total && total !== undefined && sent.total !== total) mayLackRows = true;
    total = sent.total || (total ?? sent.total);
    if (length === 0 && previous !== '' && rows.size < (total ?? 0)) {
      previous = ''; // some servers send an empty page by mistake, so the app asks once more
      continue;
    }
    const keys = sent.rows.map(key);
    for (const row of sent.rows) rows.set(key(row), row);
    if (page === 1) ({ extra } = sent);
    const isEnd =
      keys.join() === previous || // some servers repeat their last page
      rows.size === (total ?? 0) ||
      (length < pageSize && rows.size > (total ?? 0)); // a total below the number of rows is wrong
    if (isEnd && restarts > 0 && mayLackRows)
      return loadRows(load, { key, count: Math.max(count, rows.size), pageSize }, restarts - 1);
    const size = new Set(keys).size;
    if (size > limit) pageSize = size; // some servers ignore `limit`
    // Some servers have a maximum below `pageSize`. But if a page has fewer than `PAGE_SIZE` rows, the server has left out
    // some rows of this page.
    else if (page === 1 && !isEnd) pageSize = Math.min(pageSize, Math.max(size, PAGE_SIZE));
    if (page === 1) limit = Math.max(size, pageSize); // some servers have a maximum for `limit`
    if (isEnd || rows.size >= count) {
      const isExact = isEnd && page === 1;
      return { rows: [...rows.values()], total, extra, isEnd, isExact, pageSize, mayLackRows };
    }
    previous = keys.join();
    page++;
  }
}

export const loadPageOf = <Row, Query, Extra>(
  load: PageLoader<Row, Query, Extra>,
  paging: Pagination,
  query: Query,
  options: LoadOptions,
): Promise<PageOf<Row, Extra>> => (load.with?.(options) ?? load)(paging, query, options);

/**
 * Loads all rows of a list. Use this for an operation on all rows, because a `PagedList` may have loaded only some of
 * them.
 */
export async function loadAllPages<Row extends { readonly id: string; readonly ym: string }, Query>(
  load: PageLoader<Row, Query>,
  query: Query,
  signal: AbortSignal,
): Promise<readonly Row[]> {
  const { rows } = await loadRows((paging) => loadPageOf(load, paging, query, { signal, canRetry: true }), {
    key: ({ id, ym }) => `${id} ${ym}`,
    count: Number.MAX_SAFE_INTEGER,
    pageSize: PAGE_SIZE,
  });
  return rows;
}
