import sqlite, { type Database } from 'node-sqlite3-wasm';
import { existsSync, mkdirSync, rmdirSync, rmSync, statSync } from 'node:fs';
import { type Host, HostError, type SqlRow, type SqlValue } from '../src/platform/host';
import { below } from './documents';

/** No job takes this long; who holds a lock longer has died with it. */
const LONGEST_JOB_MS = 10_000;

export function databases(folder: string): Pick<Host, 'sql' | 'hasDatabase' | 'deleteDatabase'> {
  function open(file: string): Database {
    const place = below(folder, file);
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    const lock = statSync(`${place}.lock`, { throwIfNoEntry: false });
    if (lock && Date.now() - lock.mtimeMs > LONGEST_JOB_MS) rmdirSync(`${place}.lock`);
    return new sqlite.Database(place);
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
        // Takes back what was not committed.
        database.close();
      }
    },
    hasDatabase: async ({ file }) => existsSync(below(folder, file)),
    deleteDatabase: async ({ file }) => rmSync(below(folder, file), { force: true }),
  };
}

const plain = (row: object): SqlRow =>
  Object.fromEntries(
    Object.entries(row as Record<string, SqlValue | bigint>).map(([column, value]) => [
      column,
      typeof value === 'bigint' ? Number(value) : value,
    ]),
  );
