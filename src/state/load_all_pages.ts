import { loadPageOf, type PageLoader } from './paged_list';

const SIZE = 100;

/** Every row of a list, page after page: for a job over all of them, which no list on the screen holds. */
export async function loadAllPages<Row, Query>(
  load: PageLoader<Row, Query>,
  query: Query,
  signal: AbortSignal,
): Promise<readonly Row[]> {
  const rows: Row[] = [];
  let last = '';
  for (let page = 1; ; page++) {
    const got = await loadPageOf(load, { page, limit: SIZE }, query, { signal, canRetry: true });
    // Some servers know fewer pages than their total says, and send the last one again.
    const sent = JSON.stringify(got.rows);
    if (sent === last) return rows;
    last = sent;
    rows.push(...got.rows);
    const isLast = got.total === undefined ? got.rows.length < SIZE : rows.length >= got.total;
    if (isLast || got.rows.length === 0) return rows;
  }
}
