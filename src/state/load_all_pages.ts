import { loadPageOf, type PageLoader } from './page_loader';

const SIZE = 100;

/**
 * Loads all rows of a list, page by page. Use this for an operation on all rows, because a `PagedList` may have loaded
 * only some of them.
 *
 * Ends early if `isEnough` returns true for the rows that are loaded so far.
 */
export async function loadAllPages<Row, Query>(
  load: PageLoader<Row, Query>,
  query: Query,
  signal: AbortSignal,
  isEnough?: (rows: readonly Row[]) => boolean,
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
    if (isLast || got.rows.length === 0 || isEnough?.(rows)) return rows;
  }
}
