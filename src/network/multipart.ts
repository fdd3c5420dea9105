import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { orderedEntries } from '#/base/json';
import { type JsonObject, text } from '#/base/record';
import type { PickedFile } from '#/platform/host';

type Part = readonly [name: string, value: string | PickedFile];

const isFile = (value: object): value is PickedFile => 'bytes' in value && value.bytes instanceof Uint8Array;

export const hasFile = (fields: JsonObject): boolean =>
  Object.values(fields).some((value) => typeof value === 'object' && value !== null && isFile(value));

/**
 * Returns the fields as the parts of a form. All items of a list have the same name. Values inside objects have names
 * like `jl[0][zt]`.
 */
export function formParts(fields: JsonObject): readonly Part[] {
  const parts: Part[] = [];
  const add = (name: string, value: unknown): void => {
    if (value === undefined) return;
    if (typeof value !== 'object' || value === null) parts.push([name, text(value)]);
    else if (isFile(value)) parts.push([name, value]);
    else if (Array.isArray(value))
      value.forEach((item: unknown, i) =>
        add(typeof item === 'object' && item ? `${name}[${i}]` : name, item),
      );
    else for (const [key, inner] of orderedEntries(value)) add(`${name}[${key}]`, inner);
  };
  for (const [name, value] of orderedEntries(fields)) add(name, value);
  return parts;
}

/**
 * Used instead of `FormData`, which changes the line breaks in texts. The signature of the request would then be wrong.
 */
export function encodeMultipart(fields: JsonObject, boundary: string): Uint8Array {
  const quoted = (name: string) => `"${name.replace(/["\r\n]/g, encodeURIComponent)}"`;
  const bytes: Uint8Array[] = [];
  let written = '';
  for (const [name, value] of formParts(fields)) {
    written += `--${boundary}\r\ncontent-disposition: form-data; name=${quoted(name)}`;
    if (typeof value === 'string') written += `\r\n\r\n${value}\r\n`;
    else {
      written += `; filename=${quoted(value.name)}\r\ncontent-type: application/octet-stream\r\n\r\n`;
      bytes.push(utf8ToBytes(written), value.bytes);
      written = '\r\n';
    }
  }
  return concatBytes(...bytes, utf8ToBytes(`${written}--${boundary}--\r\n`));
}

/** Returns the fields as a query, sorted by name. Lists, objects and empty values are left out. */
export function encodeQuery(fields: JsonObject): string {
  const single = Object.entries(fields).filter(
    ([, value]) => value !== undefined && value !== null && typeof value !== 'object',
  );
  return single
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .map(([name, value]) => `${encode(name)}=${encode(String(value))}`)
    .join('&');
}

const encode = (text: string): string => encodeURIComponent(text.toWellFormed()).replaceAll('%20', '+');
