import { expect, test } from 'vitest';
import { loadAllPages, loadRows, type PageOf, type Pagination } from './page_loader';

const upTo = (end: number, from = 0) => Array.from({ length: end - from }, (_, i) => from + i);

/** Returns the requested part of the rows. */
const pageOf = (rows: readonly number[], { page, limit }: Pagination): PageOf<number> => ({
  rows: rows.slice((page - 1) * limit, page * limit),
  total: rows.length,
});

type Reply = (paging: Pagination, request: number) => PageOf<number>;
const known = upTo(100);

test.each<[string, { known?: readonly number[]; total?: number; count: number }, Reply, string, number[]]>([
  [
    'asks for up to 500 rows at a time',
    { count: 1000 },
    (paging) => pageOf(upTo(3000), paging),
    '1*500 2*500',
    upTo(1000),
  ],
  [
    'asks for no more rows than necessary',
    { count: 510 },
    (paging) => pageOf(upTo(3000), paging),
    '1*255 2*255',
    upTo(510),
  ],
  [
    'loads only the next page after the known rows',
    { known, total: 200, count: 101 },
    (paging) => pageOf(upTo(200), paging),
    '3*50',
    upTo(150),
  ],
  [
    'goes on while a page has only known rows, because new rows have moved them',
    { known, total: 200, count: 101 },
    (paging) => pageOf([...upTo(-1, -61), ...upTo(200)], paging),
    '3*50 4*50',
    upTo(140),
  ],
  [
    'loads the whole list again if rows were removed before it ends, so that no row is missing',
    { known, total: 120, count: 101 },
    (paging) => pageOf(upTo(120, 10), paging),
    '3*50 1*110',
    upTo(120, 10),
  ],
  [
    'starts again only twice if the server removes rows before each reply',
    { count: 600 },
    (paging, request) => pageOf(upTo(600 - request), paging),
    '1*300 2*300 1*300 2*300 1*300 2*300',
    upTo(594),
  ],
  [
    'adapts to a server that sends at most 100 rows',
    { count: 250 },
    ({ page, limit }) => pageOf(upTo(3000), { page, limit: Math.min(limit, 100) }),
    '1*250 2*100 3*100',
    upTo(300),
  ],
  [
    'adapts to a server that sends at most 100 rows and no total',
    { count: 250 },
    ({ page, limit }) => ({ rows: pageOf(upTo(220), { page, limit: Math.min(limit, 100) }).rows }),
    '1*250 2*100 3*100',
    upTo(220),
  ],
  [
    'adapts to a server that sends only 20 rows if `limit` is above its maximum of 100',
    { count: 150 },
    ({ page, limit }) => pageOf(upTo(3000), { page, limit: limit > 100 ? 20 : limit }),
    '1*150 1*50 2*50 3*50',
    upTo(150),
  ],
  [
    'adapts to a server that always sends 20 rows',
    { count: 80 },
    ({ page }) => pageOf(upTo(3000), { page, limit: 20 }),
    '1*80 1*50 2*20 3*20 4*20',
    upTo(80),
  ],
  [
    'asks only once if `total` says that the few rows are the whole list',
    { count: 150 },
    (paging) => pageOf(upTo(20), paging),
    '1*150',
    upTo(20),
  ],
  [
    'returns a row once if the server sends it twice, and skips none of the next rows',
    { count: 150 },
    ({ page, limit }) => {
      const sent = pageOf(upTo(3000), { page, limit: Math.min(limit, 100) });
      return { ...sent, rows: [sent.rows[0]!, ...sent.rows] };
    },
    '1*150 2*100',
    upTo(200),
  ],
  [
    'ends if the server repeats its last page, even if the total is higher',
    { known, total: 999, count: 101 },
    () => ({ rows: upTo(100, 50), total: 999 }),
    '3*50 4*50',
    known,
  ],
  [
    'ends with a page that is empty twice, even if the server sends a total of 0 with it',
    { known, total: 130, count: 101 },
    () => ({ rows: [], total: 0 }),
    '3*50 3*50',
    known,
  ],
  [
    'goes on after a page that is empty only once',
    { count: 150 },
    (paging, request) => ({ ...pageOf(upTo(200), paging), ...(request < 2 && { rows: [] }) }),
    '1*150 1*50 2*50 3*50',
    upTo(150),
  ],
  [
    'asks again if the first page is empty, although the total is higher',
    { count: 0 },
    (paging, request) => ({ ...pageOf(upTo(200), paging), ...(request === 1 && { rows: [] }) }),
    '1*50 1*50',
    upTo(50),
  ],
  [
    'does not end with a short page if the total is higher',
    { count: 500 },
    ({ page }) => ({ rows: upTo(page * 70, (page - 1) * 70).filter((id) => id < 180), total: 999 }),
    '1*500 2*70 3*70 4*70 4*70',
    upTo(180),
  ],
])('`loadRows()` %s', async (_, wanted, reply, expected, rows) => {
  const requests: string[] = [];
  const load = async (paging: Pagination) => {
    requests.push(`${paging.page}*${paging.limit}`);
    return reply(paging, requests.length);
  };
  const loaded = await loadRows(load, { ...wanted, key: String, pageSize: 50 });
  expect([requests.join(' '), loaded.rows]).toEqual([expected, rows]);
});

test.each([
  ['more rows than requested', 'their number', 200, 200],
  ['fewer rows than the page size', 'their number', 30, 30],
  ['only a few rows, because it has left out the others', '20 rows', 3, 20],
  ['at most 100 rows', 'the old page size', 100, 50],
  ['some rows less, because rows have moved', 'the old page size', 149, 50],
])('if the server sends %s, the next load asks for %s', async (_, __, sent, expected) => {
  const load = async () => ({ rows: upTo(sent), total: 999 });
  expect((await loadRows(load, { key: String, count: 150, pageSize: 50 })).pageSize).toBe(expected);
});

test('`loadAllPages()` returns each row once, even if the server repeats its last page, and its rows change each second', async () => {
  const ids = upTo(2300).map(String);
  for (const total of [undefined, 2300, 5000]) {
    let seconds = 0;
    const load = async ({ page, limit }: Pagination) => {
      const from = (Math.min(page, 5) - 1) * limit;
      seconds++;
      return { rows: ids.slice(from, from + limit).map((id) => ({ id, ym: '', seconds })), total };
    };
    const rows = await loadAllPages(load, undefined, new AbortController().signal);
    expect(rows.map(({ id }) => id)).toEqual(ids);
    expect(seconds).toBeLessThan(7);
  }
});
