import { type JsonObject, text } from '../record';

/** For each condition, the other fields that are removed together with it. */
const BOUND: ReadonlyMap<string, readonly string[]> = new Map([
  ['jzls', ['jznl', 'jzjl', 'nrjc', 'jznl_1', 'jznl_2', 'jzjl_1', 'jzjl_2']],
  ['sfba_1', ['baxz']],
  ['myjj', ['sfcj', 'gz']],
  ['gjz_cha', ['gjz_wz1', 'gjz_wz2', 'gjz_wz3']],
  ['gjz_cha2', ['gjz_pc1', 'gjz_pc2']],
  ['jgpx', ['jgpx2']],
  ['ymlx', ['ymly', 'ymly_1', 'ymly_2']],
]);

/** Each side of a range has its own field: "jznl_1" and "jznl_2" belong to "jznl". */
const isOf = (name: string, key: string): boolean =>
  name === key || (/^\w+_\d+$/.test(name) && name.slice(0, name.lastIndexOf('_')) === key);

const concerns = (name: string, key: string): boolean => isOf(name, key) || !!BOUND.get(key)?.includes(name);

/** Whether the search contains this condition or a field that belongs to it. */
export const hasCondition = (search: JsonObject, key: string): boolean =>
  Object.keys(search).some((name) => concerns(name, key));

/** Returns the search without the condition and the fields that belong to it. */
export function removeCondition(search: JsonObject, key: string): JsonObject {
  const rest = Object.fromEntries(Object.entries(search).filter(([name]) => !concerns(name, key)));
  // With a reversed sort order, the server expects the code of the sort order plus 1. So when the reversal is removed,
  // 1 is subtracted from the code.
  if (key === 'jgpx2' && 'jgpx' in rest) rest.jgpx = String((Number(text(rest.jgpx)) || 1) - 1);
  return rest;
}
