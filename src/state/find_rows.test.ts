import { expect, test } from 'vitest';
import { recordsChanged } from '#/base/topics';
import { PagedList } from './paged_list';

interface Row {
  readonly ym: string;
  readonly note: string;
}

/** Opens a list, loads all its rows and selects them. `requests` contains only the requests after that. */
async function openList(names: readonly string[], canSearch = true) {
  const server = { names, note: '' };
  const requests: { readonly words: string; readonly size: number }[] = [];
  const list = new PagedList<Row, string>({
    load: async ({ page, limit }, words) => {
      const parts = words.split(',');
      const found = server.names.filter((ym) => parts.some((part) => ym.includes(part)));
      const rows = found.slice((page - 1) * limit, page * limit);
      requests.push({ words, size: rows.length });
      return { rows: rows.map((ym) => ({ ym, note: server.note })), total: found.length };
    },
    key: ({ ym }) => ym,
    query: '',
    pageSize: 50,
    ...(canSearch && { queryForRows: (rows: readonly Row[]) => rows.map(({ ym }) => ym).join(',') }),
  });
  const leave = list.observe(() => true);
  await expect.poll(() => list.rows.length).toBeGreaterThan(0);
  while (list.hasMore) await list.loadMore();
  list.selection.toggleAll();
  requests.length = 0;
  const change = (...targets: string[]) => {
    server.note = 'new';
    recordsChanged.publish({ targets: new Set(targets), isFinal: false });
  };
  return { list, server, requests, leave, change };
}

const names = (count: number) => Array.from({ length: count }, (_, i) => `name${i}.example`);

test('if thousands of rows have changed, they are loaded in requests of 50 names, so that each URL stays short', async () => {
  const { list, requests, leave, change } = await openList(names(3000));
  change(...names(3000));
  await list.refresh();
  expect(list.rows.every(({ note }) => note === 'new')).toBe(true);
  expect([list.rows.length, list.selection.selected.length]).toEqual([3000, 3000]);
  expect(requests.length).toBeLessThan(70);
  expect(Math.max(...requests.map(({ words }) => words.length))).toBeLessThan(1000);
  leave();
});

test('a refresh updates the changed row "a.com" without loading thousands of rows with longer names, such as "xa.com"', async () => {
  const longer = names(3000).map((name) => `x${name}a.com`);
  const { list, requests, leave, change } = await openList(longer.toSpliced(2500, 0, 'a.com'));
  change('a.com');
  await list.refresh();
  expect(list.rows[2500]).toEqual({ ym: 'a.com', note: 'new' });
  expect(requests.reduce((sum, { size }) => sum + size, 0)).toBeLessThan(1000);
  leave();
});

test.each([
  [
    'if a new row was added at the start of the list, the selected rows stay selected after a refresh',
    ['new.example', ...names(1000)],
    1000,
  ],
  [
    'if a selected row has moved to the end of the list, it stays selected after a refresh',
    [...names(1000).slice(1), 'name0.example'],
    1000,
  ],
  [
    'if 40 selected rows were deleted, the remaining rows stay selected after a refresh',
    names(1000).slice(40),
    960,
  ],
])('after a change on the server, a refresh keeps the selection: %s', async (_, now, selected) => {
  const { list, server, leave } = await openList(names(1000));
  server.names = now;
  await list.refresh();
  while (list.hasMore) await list.loadMore();
  expect([list.rows.length, list.selection.selected.length]).toEqual([now.length, selected]);
  leave();
});

test("if a selected row changes its position, a refresh keeps the whole selection, even if the server can't search for rows by name", async () => {
  const [last, ...others] = names(1000).toReversed();
  const { list, server, leave, change } = await openList([...others, last!], false);
  server.names = [last!, ...others];
  change(last!);
  await list.refresh();
  expect([list.rows.length, list.selection.selected.length]).toEqual([1000, 1000]);
  leave();
});
