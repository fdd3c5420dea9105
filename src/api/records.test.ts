import { expect, test } from 'vitest';
import { parseJson } from '#/base/json';
import type { JsonObject, Schema } from '#/base/record';

const modules = import.meta.glob<object>(['./**/*.ts', '!./**/*.test.ts'], { eager: true });

const isRecord = (value: unknown): value is Schema<unknown> =>
  typeof value === 'function' && 'parse' in value && 'fields' in value;

const records = Object.entries(modules).flatMap(([file, module]) =>
  Object.entries(module).flatMap(([name, value]) => (isRecord(value) ? [{ name, file, record: value }] : [])),
);

/** Values that the server might send in any field, whatever type is expected. */
const ODD = `
  null  true  7  -1.5  12345678901234567890  ""  "x"  "null"  "12.50"  "[1,2]"  "{broken"
  []  [null]  ["a","b"]  [["1","2","3","4","5","6"]]  [{"a":"b"}]  {}  {"2024":"x","a":{"b":1}}
`;

test('every data type of the API can parse any value from the server, and parsing the result again changes nothing', () => {
  expect(records.length).toBeGreaterThan(100);
  const changed = records.flatMap(({ name, record }) => {
    const inEachField = (odd: string) =>
      `{${Object.keys(record.fields)
        .map((key) => `${JSON.stringify(key)}:${odd}`)
        .join()}}`;
    return ['{}', ...ODD.trim().split(/\s+/).map(inEachField)].flatMap((json) => {
      const read = JSON.stringify(record.parse(parseJson(json) as JsonObject));
      const again = JSON.stringify(record.parse(parseJson(read) as JsonObject));
      return again === read ? [] : [`${name} from ${json}: ${read}, then ${again}`];
    });
  });
  expect(changed).toEqual([]);
});

test('no two data types of the API have the same name', () => {
  const twice = records.filter(({ name, record }) =>
    records.some((other) => other.name === name && other.record !== record),
  );
  expect(twice.map(({ name, file }) => `${name} in ${file}`)).toEqual([]);
});
