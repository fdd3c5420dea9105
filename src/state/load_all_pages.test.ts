import { expect, test } from 'vitest';
import { loadAllPages } from './load_all_pages';

test('`loadAllPages()` returns each row once, even if the server repeats its last page', async () => {
  const rows = Array.from({ length: 230 }, (_, id) => id);
  for (const total of [undefined, 230, 500]) {
    const load = async ({ page, limit }: { page: number; limit: number }) => {
      const from = (Math.min(page, 3) - 1) * limit;
      return { rows: rows.slice(from, from + limit), total };
    };
    expect(await loadAllPages(load, undefined, new AbortController().signal)).toEqual(rows);
  }
});
