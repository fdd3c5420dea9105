import { spawn } from 'node:child_process';
import { once } from 'node:events';
import fs, { cpSync, existsSync, mkdirSync, readdirSync } from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { NodeHost } from '#/platform/browser_calls';
import { lockFolder } from '../host/folder_lock';
import { newFolder, nodeHost } from './desk';

const CHANGES = ['open', 'write', 'ftruncate', 'rename', 'unlink', 'rm', 'mkdir', 'rmdir'];

/**
 * Runs the job, and copies the folder before each change of a file. Each copy contains the data that would remain if
 * the host was killed at this moment. Returns the copies, and the folder itself as the last item.
 */
async function killedAtEachChange(folder: string, job: () => Promise<void>): Promise<readonly string[]> {
  const copies: string[] = [];
  let copying = false;
  const calls = fs as unknown as Record<string, (...args: unknown[]) => unknown>;
  for (const name of CHANGES.map((change) => `${change}Sync`)) {
    const change = calls[name]!;
    vi.spyOn(calls, name).mockImplementation((...args) => {
      if (!copying) {
        copying = true;
        const copy = newFolder();
        cpSync(folder, copy, { recursive: true });
        copies.push(copy);
        copying = false;
      }
      return change(...args);
    });
  }
  // `writeFileSync` opens and writes a file in one call. Here, two calls replace it, so that the test can copy the
  // folder before each of them.
  vi.spyOn(fs, 'writeFileSync').mockImplementation((place, content) => {
    const file = fs.openSync(place as string, 'w');
    fs.writeSync(file, content as Uint8Array);
    fs.closeSync(file);
  });
  syncBuiltinESMExports();
  await job();
  vi.restoreAllMocks();
  syncBuiltinESMExports();
  return [...copies, folder];
}

const sql = (host: NodeHost, file: string, ...statements: readonly string[]) =>
  host.sql({ file, statements: statements.map((text) => ({ sql: text })) });

/** Creates a lock like the one that earlier versions left behind when they were killed. */
const leaveLock = (folder: string) => mkdirSync(join(folder, 'databases', 'list.lock'));

test('if the host is killed while it writes, each stored value is the old or the new one', async () => {
  const folder = newFolder();
  const host = nodeHost({}, folder);
  const write = (state: string) =>
    host.writeFile({ path: 'session', bytes: new TextEncoder().encode(state) });
  await write('old');
  await host.writeSecret({ name: 'token', value: 'old' });
  for (const file of ['list', 'past'])
    await sql(
      host,
      file,
      'CREATE TABLE items (id INTEGER PRIMARY KEY, state TEXT, data BLOB)',
      `WITH RECURSIVE numbers(id) AS (SELECT 1 UNION ALL SELECT id + 1 FROM numbers WHERE id < 300)
         INSERT INTO items SELECT id, 'old', randomblob(400) FROM numbers`,
    );

  const left = await killedAtEachChange(folder, async () => {
    await write('new');
    await host.writeSecret({ name: 'token', value: 'new' });
    await sql(host, 'list', "UPDATE items SET state = 'new'");
    await host.deleteDatabase({ file: 'past' });
  });

  const broken = left.find((place) => existsSync(join(place, 'databases', 'list-journal')))!;
  const deleted = newFolder();
  cpSync(broken, deleted, { recursive: true });
  leaveLock(deleted);
  await nodeHost({}, deleted).deleteDatabase({ file: 'list' });
  expect(readdirSync(join(deleted, 'databases')), 'no file of the database "list" is left').toEqual(['past']);

  const found = new Set<string>();
  for (const place of left) {
    leaveLock(place);
    const next = nodeHost({}, place);
    const [states = []] = await sql(next, 'list', 'SELECT DISTINCT state FROM items');
    found.add(
      [
        new TextDecoder().decode((await next.readFile({ path: 'session' }))!),
        await next.readSecret({ name: 'token' }),
        states.map(({ state }) => state).join(' and '),
        (await next.hasDatabase({ file: 'past' })) ? 'there' : 'gone',
      ].join(', '),
    );
  }
  expect([...found]).toEqual([
    'old, old, old, there',
    'new, old, old, there',
    'new, new, old, there',
    'new, new, new, there',
    'new, new, new, gone',
  ]);
});

/** Starts a process that locks the folder, and then sends `signal` to itself. */
function lockAndSignal(folder: string, signal: 'SIGKILL' | 'SIGSTOP') {
  const program = `require('node:net').createServer().listen('running-1', () => {
    console.log('locked');
    process.kill(process.pid, '${signal}');
  })`;
  return spawn(process.execPath, ['-e', program], { cwd: folder, stdio: ['ignore', 'pipe', 'inherit'] });
}

test('only one host can lock a folder, until this host closes or is killed', async () => {
  const folder = newFolder();
  await once(lockAndSignal(folder, 'SIGKILL'), 'exit');
  const lock = () => lockFolder(folder, Promise.resolve('http://127.0.0.1:5173/'));
  const starts = await Promise.allSettled([lock(), lock(), lock()]); // three hosts start at the same time
  const [first, ...more] = starts.flatMap((start) => (start.status === 'fulfilled' ? start.value : []));
  expect(more).toEqual([]);
  await expect(lock()).rejects.toThrow('http://127.0.0.1:5173/');
  first!.close();
  (await lock()).close();
});

test("if the process that has locked the app's data folder is suspended, another process can't lock the folder and reports an error", async () => {
  const folder = newFolder();
  const stopped = lockAndSignal(folder, 'SIGSTOP');
  onTestFinished(() => void stopped.kill('SIGKILL'));
  await once(stopped.stdout, 'data');
  await expect(lockFolder(folder, Promise.resolve(''))).rejects.toThrow('does not respond');
});
