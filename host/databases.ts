import sqlite, { type Database } from 'node-sqlite3-wasm';
import { existsSync, mkdirSync, rmSync } from 'node:fs';
import { type Host, HostError, type SqlRow, type SqlValue } from '../src/platform/host';
import { resolveBelow } from './documents';

// Turns off the file locks of the SQLite package. If a process is killed while it writes, its lock stays. The package
// would then never roll back the unfinished transaction.
// No lock is needed: only this process uses the folder, and it runs one job at a time. The option `nolock` only works
// if SQLite opens a file by its URI. The package doesn't enable URIs, so this code adds the flag for them.
const READ_ADDRESS = 0x40;
type OpenDatabase = (file: number, result: number, flags: number, system: number) => number;
const inside = sqlite as unknown as { _sqlite3_open_v2: OpenDatabase };
const openDatabase = inside._sqlite3_open_v2;
inside._sqlite3_open_v2 = (file, result, flags, system) =>
  openDatabase(file, result, flags | READ_ADDRESS, system);

export function databases(folder: string): Pick<Host, 'sql' | 'hasDatabase' | 'deleteDatabase'> {
  function open(file: string): Database {
    const place = resolveBelow(folder, file);
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    // Earlier versions of the app locked the database. Deletes a lock that they have left.
    rmSync(`${place}.lock`, { recursive: true, force: true });
    return new sqlite.Database(`file:${place.replace(/[%?#]/g, encodeURIComponent)}?nolock=1`);
  }

  return {
    sql: async ({ file, statements }) => {
      const database = open(file);
      try {
        database.exec('BEGIN IMMEDIATE');
        const rows = statements.map(({ sql, values = [] }) => database.all(sql, [...values]).map(plain));
        database.exec('COMMIT');
        return rows;
      } catch (error) {
        throw new HostError('failed', (error as Error).message);
      } finally {
        // Closing the database also rolls back a transaction that wasn't committed.
        database.close();
      }
    },
    hasDatabase: async ({ file }) => existsSync(resolveBelow(folder, file)),
    deleteDatabase: async ({ file }) => {
      const place = resolveBelow(folder, file);
      // Also deletes the journal of a killed process, because the journal contains rows too.
      for (const part of ['.lock', '-journal', '']) rmSync(place + part, { recursive: true, force: true });
    },
  };
}

const plain = (row: object): SqlRow =>
  Object.fromEntries(
    Object.entries(row as Record<string, SqlValue | bigint>).map(([column, value]) => [
      column,
      typeof value === 'bigint' ? Number(value) : value,
    ]),
  );
