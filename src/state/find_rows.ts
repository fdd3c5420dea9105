import { loadAllPages } from './load_all_pages';
import type { PageOf, Pagination } from './page_loader';

// Loads some rows of a long list again, for example the rows that the user has changed. The other rows aren't loaded.
// In this file, an old row is a row that the list already has. Its new row is what the server sends now.

/** How a list loads its rows. */
export interface RowSource<Row, Query> {
  readonly load: (paging: Pagination, query: Query) => Promise<PageOf<Row>>;
  readonly signal: AbortSignal;
  /** The query for all rows of the list. `queryForRows` turns it into a query for some of these rows. */
  readonly query: Query;
  readonly key: (row: Row) => string;
  /** Returns a value that stays the same if the server gives the row a new `key`. This value identifies the row. */
  readonly stableKey: ((row: Row) => string) | undefined;
  /** Returns a query that finds these rows. Undefined if the server can't search for them. */
  readonly queryForRows: ((rows: readonly Row[], query: Query) => Query) | undefined;
}

/** How many rows one request searches for. Their names must fit into the address of a `GET` request. */
const ROWS_PER_SEARCH = 50;

/**
 * A search ends after this number of results. There can be thousands of results, because the server also finds longer
 * names: a search for "a.com" finds "aa.com".
 */
const MAX_RESULTS = 500;

/** The maximum number of requests at the same time. */
const CONCURRENCY = 6;

interface Found<Row> {
  /** Maps each old row to the new row. */
  readonly found: ReadonlyMap<Row, Row>;
  /** The rows that weren't found, but may still exist: they can't be searched for, or there were too many results. */
  readonly unclear: readonly Row[];
}

/** Finds the new rows by searching for the names of the old rows. One request searches for many rows. */
export async function findByName<Row, Query>(
  rows: readonly Row[],
  { load, signal, query, key, stableKey = key, queryForRows }: RowSource<Row, Query>,
): Promise<Found<Row>> {
  if (!queryForRows) return { found: new Map(), unclear: rows };
  const groups = Array.from({ length: Math.ceil(rows.length / ROWS_PER_SEARCH) }, (_, i) =>
    rows.slice(i * ROWS_PER_SEARCH, (i + 1) * ROWS_PER_SEARCH),
  );
  const results = await inTurn(groups, async (group) => {
    const match = (sent: readonly Row[]) =>
      new Map([...matches(group, sent, stableKey), ...matches(group, sent, key)]);
    const isEnough = (sent: readonly Row[]) =>
      sent.length >= MAX_RESULTS || match(sent).size === group.length;
    const sent = await loadAllPages(load, queryForRows(group, query), signal, isEnough);
    const found = match(sent);
    return { found, unclear: sent.length < MAX_RESULTS ? [] : group.filter((row) => !found.has(row)) };
  });
  return {
    found: new Map(results.flatMap(({ found }) => [...found])),
    unclear: results.flatMap(({ unclear }) => unclear),
  };
}

interface Places<Row> {
  /** All rows of the list, in the order in which the server has sent them. */
  readonly all: readonly Row[];
  /**
   * The number of rows that the server has now, and had at the previous load. Undefined if the server doesn't say it.
   */
  readonly total: number | undefined;
  readonly previousTotal: number | undefined;
  readonly pageSize: number;
  /**
   * The number of the last page that the list has just loaded. The rows to find are neither on this page nor on the
   * pages before it.
   */
  readonly after: number;
}

/**
 * Finds rows by their place in the list. Loads the pages on which the rows must be now, if the server has kept their
 * order. Returns a map from the old rows to the new rows.
 */
export async function findByPlace<Row, Query>(
  rows: readonly Row[],
  { load, query, key }: RowSource<Row, Query>,
  { all, total = all.length, previousTotal = total, pageSize, after }: Places<Row>,
): Promise<ReadonlyMap<Row, Row>> {
  const shift = total - previousTotal;
  const end = Math.ceil(total / pageSize);
  const wanted = new Set(rows);
  const pages = new Set<number>();
  for (const [place, row] of wanted.size > 0 ? all.entries() : []) {
    if (!wanted.has(row)) continue;
    // The pages up to `after` were just loaded, and the row isn't on them. So only later pages can contain the row.
    const [first, last] = [Math.min(0, shift), Math.max(0, shift)].map((by) =>
      Math.max(after + 1, Math.floor((place + by) / pageSize) + 1),
    ) as [number, number];
    for (let page = first; page <= Math.min(last, end); page++) pages.add(page);
  }
  const loaded = await inTurn([...pages], (page) => load({ page, limit: pageSize }, query));
  return new Map(
    matches(
      rows,
      loaded.flatMap((page) => page.rows),
      key,
    ),
  );
}

/** Returns pairs of old and new rows with the same key. */
function matches<Row>(
  rows: readonly Row[],
  sent: readonly Row[],
  key: (row: Row) => string,
): readonly (readonly [Row, Row])[] {
  const known = new Map(sent.map((row) => [key(row), row]));
  return rows.flatMap((row) => {
    const fresh = known.get(key(row));
    return fresh ? [[row, fresh] as const] : [];
  });
}

async function inTurn<Item, Result>(
  items: readonly Item[],
  send: (item: Item) => Promise<Result>,
): Promise<readonly Result[]> {
  const results: Result[] = [];
  for (let i = 0; i < items.length; i += CONCURRENCY)
    results.push(...(await Promise.all(items.slice(i, i + CONCURRENCY).map(send))));
  return results;
}
