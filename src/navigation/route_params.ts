import { parseJson } from '#/base/json';
import { nonBlankLines } from '#/base/lines';
import { decodeUrlText } from '#/base/plain_text';
import type { Schema, WithOptionalKeys } from '#/base/record';

// How the arguments of pages stand in addresses. Servers, messages and older pages write these addresses too, so keys and
// what their absence means stay as they are. Whatever an address holds, reading it gives arguments.

export interface ParamsCodec<Args> {
  read(query: URLSearchParams): Args | Promise<Args>;
  write(args: Args): Readonly<Record<string, string>>;
}

/** One argument: its text in the address, or null when its key is missing. */
export interface ParamCodec<T> {
  read(text: string | null): T | Promise<T>;
  write(value: T): string | null;
}

/** The page takes no arguments. */
export const noParams: ParamsCodec<void> = { read: () => undefined, write: () => ({}) };

/** The page takes one argument, under "data". */
export const dataParam = <T>(key: ParamCodec<T>): ParamsCodec<T> => ({
  read: (query) => key.read(query.get('data')),
  write: (value) => written('data', key.write(value)),
});

/** The page takes several arguments, or one with a name of its own. */
export function namedParams<T extends object>(table: {
  readonly [K in keyof T]: ParamCodec<T[K]>;
}): ParamsCodec<WithOptionalKeys<T>> {
  const all = Object.entries<ParamCodec<unknown>>(table);
  return {
    read: async (query) => {
      const values = await Promise.all(all.map(([name, key]) => key.read(query.get(name))));
      return Object.fromEntries(all.map(([name], i) => [name, values[i]])) as WithOptionalKeys<T>;
    },
    write: (args) =>
      Object.assign(
        {},
        ...all.map(([name, key]) => written(name, key.write(args[name as keyof WithOptionalKeys<T>]))),
      ),
  };
}

/** The arguments never stand in the address; a page that is opened by its address gets these. */
export const hiddenParams = <Args>(usual: Args): ParamsCodec<Args> => ({
  read: () => usual,
  write: () => ({}),
});

const written = (name: string, text: string | null): Record<string, string> =>
  text === null ? {} : { [name]: text };

export const text: ParamCodec<string> = {
  read: (found) => found ?? '',
  write: (value) => value || null,
};

/** An empty text is one, a missing key is none. */
export const optionalText: ParamCodec<string | undefined> = {
  read: (found) => found ?? undefined,
  write: (value) => value ?? null,
};

/** One of these; the first when the address says nothing, or something else. */
export const oneOf = <T extends string>(first: T, ...others: readonly T[]): ParamCodec<T> => ({
  read: (found) => others.find((each) => each === found) ?? first,
  write: (value) => (value === first ? null : value),
});

/** A whole number, such as that of the tab to begin with; 0 when there is none. */
export const wholeNumber: ParamCodec<number> = {
  read: (found) => (/^[+-]?\d{1,9}$/.test(found ?? '') ? Number(found) : 0),
  write: (value) => (value === 0 ? null : String(value)),
};

/** The names of domains. */
export const domains: ParamCodec<readonly string[]> = {
  read: (found) => (found ?? '').split(/[,\r\n]/).flatMap((name) => name.trim() || []),
  write: (value) => value.join(',') || null,
};
/** Lines with more in them than a name: only a new one ends the last. */
export const lines: ParamCodec<readonly string[]> = {
  read: (found) => nonBlankLines(found ?? ''),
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
): ParamCodec<RecordOf<Module[Name]> | undefined> => ({
  read: async (found) => {
    if (!found) return undefined;
    const read = (await load())[name] as (value: unknown) => RecordOf<Module[Name]> | null;
    const inner = decodeUrlText(found); // some were encoded twice
    return read(parsed(found) ?? parsed(inner) ?? plain?.(inner)) ?? undefined;
  },
  write: (value) => (value === undefined ? null : JSON.stringify(value)),
});

/** A record of which only a part is ever written, such as its domains without their codes. An older address may have all. */
export const partialRecord = <T>(
  key: ParamCodec<T | undefined>,
  part: (whole: T) => T,
): ParamCodec<T | undefined> => ({
  ...key,
  write: (whole) => key.write(whole && part(whole)),
});

/** The page takes one record, as JSON under "data"; without it, what is read from nothing. */
export const recordParam = <Module, Name extends keyof Module>(
  load: () => Promise<Module>,
  name: Name,
): ParamsCodec<RecordOf<Module[Name]>> => {
  const key = json(load, name);
  return {
    read: async (query) => {
      const { parse } = (await load())[name] as Schema<RecordOf<Module[Name]>>;
      return (await key.read(query.get('data'))) ?? parse({});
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
