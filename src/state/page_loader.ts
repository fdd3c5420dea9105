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

export const loadPageOf = <Row, Query, Extra>(
  load: PageLoader<Row, Query, Extra>,
  paging: Pagination,
  query: Query,
  options: LoadOptions,
): Promise<PageOf<Row, Extra>> => (load.with?.(options) ?? load)(paging, query, options);
