import { parseJson } from '#/base/json';
import { decodeUrlText, nonBlankLines } from '#/base/plain_text';
import type { Schema, WithOptionalKeys } from '#/base/record';

// Converts the arguments of a page to the query of its address, and back. The server, messages and old links also
// contain such addresses. So the keys must not change, and a missing key must keep its meaning. Reading never fails:
// any query gives valid arguments.

export interface ParamsCodec<Args> {
  read(query: URLSearchParams): Args | Promise<Args>;
  write(args: Args): Readonly<Record<string, string>>;
}

/** Converts one argument to and from its text in the address. The text is null if the key is missing. */
export interface ParamCodec<T> {
  read(text: string | null): T | Promise<T>;
  write(value: T): string | null;
}

/** For pages without arguments. The query of their address is always empty. */
export const noParams: ParamsCodec<void> = { read: () => undefined, write: () => ({}) };

/** Converts the argument of a page that has only one argument. Its key in the address is "data". */
export const dataParam = <T>(key: ParamCodec<T>): ParamsCodec<T> => ({
  read: (query) => key.read(query.get('data')),
  write: (value) => written('data', key.write(value)),
});

/** Converts the arguments of a page with several arguments, or with one argument whose key isn't "data". */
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

/**
 * For arguments that must not be in the address. If the page is opened by its address, it gets the default arguments
 * `usual`.
 */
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

/** A text, or undefined if the key is missing. An empty text stays an empty text. */
export const optionalText: ParamCodec<string | undefined> = {
  read: (found) => found ?? undefined,
  write: (value) => value ?? null,
};

/**
 * Reads one of the given values. If the key is missing or its value is unknown, returns the first of the given values.
 */
export const oneOf = <T extends string>(first: T, ...others: readonly T[]): ParamCodec<T> => ({
  read: (found) => others.find((each) => each === found) ?? first,
  write: (value) => (value === first ? null : value),
});

/** An integer, such as the index of the first tab. 0 if the key is missing or its value isn't an integer. */
export const wholeNumber: ParamCodec<number> = {
  read: (found) => (/^[+-]?\d{1,9}$/.test(found ?? '') ? Number(found) : 0),
  write: (value) => (value === 0 ? null : String(value)),
};

/** Domain names, separated by commas or line breaks. */
export const domains: ParamCodec<readonly string[]> = {
  read: (found) => (found ?? '').split(/[,\r\n]/).flatMap((name) => name.trim() || []),
  write: (value) => value.join(',') || null,
};
/** Lines that may contain commas, so only a line break separates them. */
export const lines: ParamCodec<readonly string[]> = {
  read: (found) => nonBlankLines(found ?? ''),
  write: (value) => value.join('\n') || null,
};

/**
 * A record as JSON. Undefined if the key is missing. `plain` converts a text that isn't JSON.
 *
 * All route tables are loaded at the start of the app. To keep them small, `load` imports the reader of the record only
 * when an address contains the record.
 */
export const json = <Module, Name extends keyof Module>(
  load: () => Promise<Module>,
  name: Name,
  plain?: (found: string) => object,
): ParamCodec<RecordOf<Module[Name]> | undefined> => ({
  read: async (found) => {
    if (!found) return undefined;
    const read = (await load())[name] as (value: unknown) => RecordOf<Module[Name]> | null;
    return read(parseJsonArgument(found) ?? plain?.(decodeUrlText(found))) ?? undefined;
  },
  write: (value) => (value === undefined ? null : JSON.stringify(value)),
});

/**
 * For pages that the app always opens with a record. The address contains the record as JSON, under the key "data". If a
 * link leaves out the record, all its fields have their empty values.
 *
 * `part` removes the fields that must not be in the address, such as transfer codes. Older addresses contain the whole
 * record, and can still be read.
 */
export const recordParam = <Module, Name extends keyof Module>(
  load: () => Promise<Module>,
  name: Name,
  part = (whole: RecordOf<Module[Name]>) => whole,
): ParamsCodec<RecordOf<Module[Name]>> => {
  const key = json(load, name);
  return {
    read: async (query) => {
      const { parse } = (await load())[name] as Schema<RecordOf<Module[Name]>>;
      return (await key.read(query.get('data'))) ?? parse({});
    },
    write: (value) => written('data', key.write(part(value))),
  };
};
type RecordOf<Read> = Read extends (value: unknown) => infer T ? NonNullable<T> : never;

/** Reads the record or list in an argument. Returns undefined if the argument isn't JSON. */
export const parseJsonArgument = (found: string): object | undefined =>
  parsed(found) ?? parsed(decodeUrlText(found)); // some addresses were encoded twice

function parsed(found: string): object | undefined {
  if (!/^\s*[[{]/.test(found)) return undefined; // a quick test, because parsing a long list of domains would take time
  try {
    const value = parseJson(found);
    return typeof value === 'object' && value !== null ? value : undefined;
  } catch {
    return undefined;
  }
}
