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
export const MAX_LIMIT = 500;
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
  /** The `total` of the server when it sent the first of the `known` rows. */
  readonly total?: number;
}

/** The result of `loadRows`. */
export interface LoadedRows<Row, Extra> extends PageOf<Row, Extra> {
  /** Whether the server has no further rows. */
  readonly isEnd: boolean;
  /** Whether a single reply contained the whole list. Otherwise, rows can have moved while the pages were loading. */
  readonly isExact: boolean;
  /** The `pageSize` for the next load. It changes only if the server sends more rows than requested. */
  readonly pageSize: number;
}

/**
 * Loads pages until there are `count` rows, or until the list ends. Returns the `known` rows and the new ones.
 *
 * When rows come or go on the server, the other rows can move to a page that is already loaded. The list would then lack
 * these rows. So if `total` has changed when the list ends, all its pages are loaded again.
 */
export async function loadRows<Row, Extra>(
  load: (paging: Pagination) => Promise<PageOf<Row, Extra>>,
  { key, count, known = [], ...before }: Wanted<Row>,
  restarts = MAX_RESTARTS,
): Promise<LoadedRows<Row, Extra>> {
  let { pageSize, total } = before;
  const missing = count - known.length;
  const requests = Math.max(1, Math.ceil(missing / MAX_LIMIT));
  let limit = Math.max(pageSize, Math.ceil(missing / requests));
  const rows = [...known];
  let extra: Extra | undefined;
  let previous = '';
  for (let page = Math.floor(known.length / limit) + 1; ; page++) {
    const sent = await load({ page, limit });
    const { length } = sent.rows;
    const places = new Map(rows.map((row, place) => [key(row), place]));
    const keys = sent.rows.map(key).join();
    for (const row of sent.rows) rows[places.get(key(row)) ?? rows.length] = row;
    if (page === 1) ({ extra } = sent);
    total ??= sent.total;
    const isEnd =
      length === 0 ||
      keys === previous || // some servers repeat their last page
      rows.length === sent.total ||
      (length < pageSize && rows.length > (sent.total ?? 0)); // a total below the number of rows is wrong
    // A total of 0 isn't a change: some servers send it with an empty page.
    if (isEnd && restarts > 0 && sent.total && sent.total !== total)
      return loadRows(load, { key, count: Math.max(count, rows.length), pageSize }, restarts - 1);
    if (length > limit) pageSize = length; // some servers ignore `limit`
    if (page === 1) limit = Math.max(length, pageSize); // some servers have a maximum for `limit`
    if (isEnd || rows.length >= count)
      return { rows, total, extra, isEnd, isExact: isEnd && page === 1, pageSize };
    previous = keys;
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
export async function loadAllPages<Row, Query>(
  load: PageLoader<Row, Query>,
  query: Query,
  signal: AbortSignal,
): Promise<readonly Row[]> {
  const { rows } = await loadRows((paging) => loadPageOf(load, paging, query, { signal, canRetry: true }), {
    key: (row) => JSON.stringify(row),
    count: Number.MAX_SAFE_INTEGER,
    pageSize: PAGE_SIZE,
  });
  return rows;
}
