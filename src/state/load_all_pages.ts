import type { LoadOptions } from './loadable';

/** The page to load, for the server. The first page is 1. */
export interface Pagination {
  readonly page: number;
  readonly limit: number;
}

/** One page of a list. Without `total`, the list ends with the first page that isn't full. */
export interface PageOf<Row, Extra = unknown> {
  readonly rows: readonly Row[];
  readonly total?: number;
  /** Other values of the reply, such as the sum of all rows. */
  readonly extra?: Extra;
}

/** A call of the API, or a function that passes `options` on to the calls that it makes. */
export interface PageLoader<Row, Query, Extra = unknown> {
  (paging: Pagination, query: Query, options: LoadOptions): Promise<PageOf<Row, Extra>>;
  readonly with?: (options: LoadOptions) => PageLoader<Row, Query, Extra>;
}

export const loadPageOf = <Row, Query, Extra>(
  load: PageLoader<Row, Query, Extra>,
  paging: Pagination,
  query: Query,
  options: LoadOptions,
): Promise<PageOf<Row, Extra>> => (load.with?.(options) ?? load)(paging, query, options);

const SIZE = 100;

/** Loads all rows of a list, page by page. For operations on the whole list when no `PagedList` has loaded it. */
export async function loadAllPages<Row, Query>(
  load: PageLoader<Row, Query>,
  query: Query,
  signal: AbortSignal,
): Promise<readonly Row[]> {
  const rows: Row[] = [];
  let last = '';
  for (let page = 1; ; page++) {
    const got = await loadPageOf(load, { page, limit: SIZE }, query, { signal, canRetry: true });
    // Some servers have fewer pages than `total` says, and send the last page again.
    const sent = JSON.stringify(got.rows);
    if (sent === last) return rows;
    last = sent;
    rows.push(...got.rows);
    const isLast = got.total === undefined ? got.rows.length < SIZE : rows.length >= got.total;
    if (isLast || got.rows.length === 0) return rows;
  }
}
