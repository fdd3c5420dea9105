import { expect, test } from 'vitest';
import type { PageOf, Pagination } from './page_loader';
import { PagedList } from './paged_list';

// Compares lists with a simple model: the rows of the server, and the ids that the user has selected.

const RUNS = 300;

interface Row {
  readonly id: number;
  readonly note: number;
}

/** Returns a function that returns pseudo-random integers below `end`. Each seed always gives the same numbers. */
function randomFrom(seed: number): (end: number) => number {
  let state = seed;
  return (end) => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed);
    return ((mixed ^ (mixed >>> 14)) >>> 0) % end;
  };
}

interface Kind {
  readonly sendsTotal: boolean;
  /** The highest number of rows in one page. */
  readonly maximum: number;
  /** How many rows the server sends if `limit` is above the maximum. By default, this is the maximum. */
  readonly fallback?: number;
  /** Whether the server sends its last page again if the app asks for a later one. */
  readonly repeats: boolean;
  /** Whether a page is sometimes empty by mistake, but not twice in a row. */
  readonly losesPages?: boolean;
  /** Whether some rows are there twice: before the server divides the rows into pages, or after that. */
  readonly doublesRows?: 'before' | 'after';
}

const doubled = (rows: readonly Row[]) => rows.flatMap((row) => (row.id % 40 === 0 ? [row, row] : [row]));

/** A server on which rows come, go and change while a list loads. */
class Server {
  rows: readonly Row[] = [];
  /** How often the rows will change. Each change happens before a random reply. */
  changes = 0;
  private lastId = 0;
  private hasLostPage = false;

  constructor(
    private readonly kind: Kind,
    private readonly random: (end: number) => number,
  ) {
    this.add(random(1500));
  }

  private add(count: number): void {
    const rows = Array.from({ length: count }, () => ({ id: ++this.lastId, note: 0 }));
    this.rows = this.rows.toSpliced(this.random(this.rows.length + 1), 0, ...rows);
  }

  private change(): void {
    this.changes--;
    const count = 1 + this.random(5);
    const kind = this.random(3);
    if (kind === 0) this.add(count);
    else if (kind === 1) this.rows = this.rows.toSpliced(this.random(this.rows.length), count);
    else this.rows = this.rows.map(({ id, note }) => ({ id, note: note + (id % count) }));
  }

  readonly load = async ({ page, limit }: Pagination): Promise<PageOf<Row>> => {
    if (this.changes > 0 && this.random(3) === 0) this.change();
    const { sendsTotal, maximum, fallback = maximum, repeats, losesPages, doublesRows } = this.kind;
    const all = doublesRows === 'before' ? doubled(this.rows) : this.rows;
    const size = limit > maximum ? fallback : limit;
    const last = Math.max(1, Math.ceil(all.length / size));
    const start = ((repeats ? Math.min(page, last) : page) - 1) * size;
    this.hasLostPage = !!losesPages && !this.hasLostPage && this.random(4) === 0;
    const rows = this.hasLostPage ? [] : all.slice(start, start + size);
    return {
      rows: doublesRows === 'after' ? doubled(rows) : rows,
      ...(sendsTotal && { total: all.length }),
    };
  };
}

const idsOf = (rows: readonly Row[]) => rows.map(({ id }) => id);

const openList = (server: Server) =>
  new PagedList({ load: server.load, key: ({ id }) => String(id), pageSize: 50 });

/** Waits until all running loads have ended. The server needs no time, so its replies come before the next task. */
const flushTasks = () => new Promise((done) => setTimeout(done));

async function loadToEnd(list: PagedList<Row>): Promise<void> {
  while (list.hasMore) await list.loadMore();
}

test.each<[string, Kind]>([
  ['sends a total', { sendsTotal: true, maximum: 500, repeats: false }],
  ['sends a total and at most 100 rows', { sendsTotal: true, maximum: 100, repeats: false }],
  [
    'sends a total, at most 30 rows, and repeats its last page',
    { sendsTotal: true, maximum: 30, repeats: true },
  ],
  ['sends no total', { sendsTotal: false, maximum: 500, repeats: false }],
  [
    'sends no total, at most 100 rows, and repeats its last page',
    { sendsTotal: false, maximum: 100, repeats: true },
  ],
  ['sends a total and always 70 rows', { sendsTotal: true, maximum: 0, fallback: 70, repeats: false }],
  [
    'sends a total, and only 20 rows if the app asks for more than 100',
    { sendsTotal: true, maximum: 100, fallback: 20, repeats: false },
  ],
  [
    'sends no total, and only 20 rows if the app asks for more than 100',
    { sendsTotal: false, maximum: 100, fallback: 20, repeats: false },
  ],
  [
    'sends a total, always 20 rows, and sometimes an empty page',
    { sendsTotal: true, maximum: 20, repeats: false, losesPages: true },
  ],
  [
    'sends a total, at most 100 rows, and some rows twice',
    { sendsTotal: true, maximum: 100, repeats: false, doublesRows: 'before' },
  ],
  [
    'sends no total, at most 100 rows, and some rows twice',
    { sendsTotal: false, maximum: 100, repeats: false, doublesRows: 'before' },
  ],
  [
    'sends a total, at most 100 different rows, and some of them twice',
    { sendsTotal: true, maximum: 100, repeats: false, doublesRows: 'after' },
  ],
])(
  'after random changes on the server and in the app, a refresh shows the right rows and the right selection, if the server %s',
  async (_, kind) => {
    for (let seed = 0; seed < RUNS; seed++) {
      const random = randomFrom(seed);
      const server = new Server(kind, random);
      const list = openList(server);
      const selected = new Set<number>();
      server.changes = Infinity;
      await list.refresh();
      for (let step = random(30); step > 0; step--) {
        const action = random(10);
        const row = list.rows[random(list.rows.length || 1)];
        if (action < 6) await list.loadMore();
        else if (action < 7) await list.refresh();
        else if (action < 8 && row) {
          server.rows = server.rows.filter(({ id }) => id !== row.id);
          list.remove(String(row.id));
        } else if (row) {
          list.selection.toggle(row);
          if (!selected.delete(row.id)) selected.add(row.id);
        }
      }
      server.changes = 0;
      await list.refresh();
      await loadToEnd(list);
      expect(list.rows, `seed ${seed}`).toEqual(server.rows);
      const expected = idsOf(server.rows).filter((id) => selected.has(id));
      expect(idsOf(list.selection.selected), `seed ${seed}`).toEqual(expected);
    }
  },
);

test.each([500, 100])(
  'if rows come or go once while the user loads the whole list, no row is missing at its end (at most %i rows in a page)',
  async (maximum) => {
    for (let seed = 0; seed < RUNS; seed++) {
      const server = new Server({ sendsTotal: true, maximum, repeats: false }, randomFrom(seed));
      const list = openList(server);
      server.changes = 1;
      await list.refresh();
      await loadToEnd(list);
      expect(idsOf(list.rows), `seed ${seed}`).toEqual(idsOf(server.rows));
    }
  },
);

test('if the user deletes a row while the list loads, no other row is missing at its end', async () => {
  for (let seed = 0; seed < RUNS; seed++) {
    const random = randomFrom(seed);
    const server = new Server({ sendsTotal: true, maximum: 100, repeats: false }, random);
    const list = openList(server);
    const leave = list.observe(() => true);
    const waitForSomeReplies = async () => {
      for (let step = random(20); step > 0; step--) await Promise.resolve();
    };
    await flushTasks();
    for (let step = random(15); step > 0; step--) await list.loadMore();
    const { id = 0 } = list.rows[random(list.rows.length)] ?? {};
    void (random(3) > 0 ? list.refresh() : list.loadMore());
    await waitForSomeReplies();
    server.rows = server.rows.filter((row) => row.id !== id);
    await waitForSomeReplies();
    list.remove(String(id));
    await flushTasks();
    await loadToEnd(list);
    expect(idsOf(list.rows), `seed ${seed}`).toEqual(idsOf(server.rows));
    leave();
  }
});
