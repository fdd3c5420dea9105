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
  /** Whether the server sends its last page again if the app asks for a later one. */
  readonly repeats: boolean;
}

/** A server on which rows come, go and change while a list loads. */
class Server {
  rows: readonly Row[] = [];
  /** How often the rows will change. Each change happens before a random reply. */
  changes = 0;
  private lastId = 0;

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
    const { sendsTotal, maximum, repeats } = this.kind;
    const size = Math.min(limit, maximum);
    const last = Math.max(1, Math.ceil(this.rows.length / size));
    const start = ((repeats ? Math.min(page, last) : page) - 1) * size;
    const rows = this.rows.slice(start, start + size);
    return sendsTotal ? { rows, total: this.rows.length } : { rows };
  };
}

const idsOf = (rows: readonly Row[]) => rows.map(({ id }) => id);

const openList = (server: Server) =>
  new PagedList({ load: server.load, key: ({ id }) => String(id), pageSize: 50 });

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
