import { parseJson } from '#/base/json';
import { filledLines } from '#/base/lines';
import { decoded } from '#/base/plain_text';
import type { Given, Reader } from '#/base/record';

// How the arguments of pages stand in addresses. Servers, messages and older pages write these addresses too, so keys and
// what their absence means stay as they are. Whatever an address holds, reading it gives arguments.

export interface Query<Args> {
  read(query: URLSearchParams): Args | Promise<Args>;
  write(args: Args): Readonly<Record<string, string>>;
}

/** One argument: its text in the address, or null when its key is missing. */
export interface Key<T> {
  read(text: string | null): T | Promise<T>;
  write(value: T): string | null;
}

/** The page takes no arguments. */
export const nothing: Query<void> = { read: () => undefined, write: () => ({}) };

/** The page takes one argument, under "data". */
export const data = <T>(key: Key<T>): Query<T> => ({
  read: (query) => key.read(query.get('data')),
  write: (value) => written('data', key.write(value)),
});

/** The page takes several arguments, or one with a name of its own. */
export function keys<T extends object>(table: { readonly [K in keyof T]: Key<T[K]> }): Query<Given<T>> {
  const all = Object.entries<Key<unknown>>(table);
  return {
    read: async (query) => {
      const values = await Promise.all(all.map(([name, key]) => key.read(query.get(name))));
      return Object.fromEntries(all.map(([name], i) => [name, values[i]])) as Given<T>;
    },
    write: (args) =>
      Object.assign({}, ...all.map(([name, key]) => written(name, key.write(args[name as keyof Given<T>])))),
  };
}

/** The arguments never stand in the address; a page that is opened by its address gets these. */
export const unwritten = <Args>(usual: Args): Query<Args> => ({ read: () => usual, write: () => ({}) });

const written = (name: string, text: string | null): Record<string, string> =>
  text === null ? {} : { [name]: text };

export const text: Key<string> = {
  read: (found) => found ?? '',
  write: (value) => value || null,
};

/** An empty text is one, a missing key is none. */
export const maybe: Key<string | undefined> = {
  read: (found) => found ?? undefined,
  write: (value) => value ?? null,
};

/** One of these; the first when the address says nothing, or something else. */
export const oneOf = <T extends string>(first: T, ...others: readonly T[]): Key<T> => ({
  read: (found) => others.find((each) => each === found) ?? first,
  write: (value) => (value === first ? null : value),
});

/** A whole number, such as that of the tab to begin with; 0 when there is none. */
export const whole: Key<number> = {
  read: (found) => (/^[+-]?\d{1,9}$/.test(found ?? '') ? Number(found) : 0),
  write: (value) => (value === 0 ? null : String(value)),
};

/** The names of domains. */
export const domains: Key<readonly string[]> = {
  read: (found) => (found ?? '').split(/[,\r\n]/).flatMap((name) => name.trim() || []),
  write: (value) => value.join(',') || null,
};
/** Lines with more in them than a name: only a new one ends the last. */
export const lines: Key<readonly string[]> = {
  read: (found) => filledLines(found ?? ''),
  write: (value) => value.join('\n') || null,
};

/**
 * A record as JSON, or none. Its reader is one of a module that is only loaded for an address which has it, since the
 * start loads all tables of routes. `plain` says what a text means that is no JSON.
 */
export const json = <Module, Name extends keyof Module>(
  load: () => Promise<Module>,
  name: Name,
  plain?: (found: string) => object,
): Key<RecordOf<Module[Name]> | undefined> => ({
  read: async (found) => {
    if (!found) return undefined;
    const read = (await load())[name] as (value: unknown) => RecordOf<Module[Name]> | null;
    const inner = decoded(found); // some were encoded twice
    return read(parsed(found) ?? parsed(inner) ?? plain?.(inner)) ?? undefined;
  },
  write: (value) => (value === undefined ? null : JSON.stringify(value)),
});

/** A record of which only a part is ever written, such as its domains without their codes. An older address may have all. */
export const inPart = <T>(key: Key<T | undefined>, part: (whole: T) => T): Key<T | undefined> => ({
  ...key,
  write: (whole) => key.write(whole && part(whole)),
});

/** The page takes one record, as JSON under "data"; without it, what is read from nothing. */
export const args = <Module, Name extends keyof Module>(
  load: () => Promise<Module>,
  name: Name,
): Query<RecordOf<Module[Name]>> => {
  const key = json(load, name);
  return {
    read: async (query) => {
      const { of } = (await load())[name] as Reader<RecordOf<Module[Name]>>;
      return (await key.read(query.get('data'))) ?? of({});
    },
    write: (value) => written('data', key.write(value)),
  };
};
type RecordOf<Read> = Read extends (value: unknown) => infer T ? NonNullable<T> : never;

function parsed(found: string): object | undefined {
  try {
    const value = parseJson(found);
    return typeof value === 'object' && value !== null ? value : undefined;
  } catch {
    return undefined;
  }
}
