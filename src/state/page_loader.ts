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
