import { orderedEntries } from '../json';
import { nonBlankLines } from '../lines';
import {
  flag,
  type Infer,
  isJsonObject,
  type JsonObject,
  list,
  optional,
  orEmpty,
  record,
  text,
  texts,
} from '../record';

/** A search as the server takes it. */
export const FilterMap = (value: unknown): JsonObject | null =>
  isJsonObject(value) ? Object.fromEntries(orderedEntries(value)) : null;

/** One condition as a page shows it: its name and its value. */
const FilterChip = record({
  key: text,
  value: text,
  text1: text,
  text2: text,
  /** All that it has brought into the search, where that is more than its key says. */
  fields: optional(texts),
});
export type FilterChip = Infer<typeof FilterChip>;

/** What the user has set in a filter: the search for the server, and a chip for each condition. */
const ChosenFilter = record({
  map: (value): JsonObject => FilterMap(value) ?? {},
  list: list(FilterChip),
});
export type ChosenFilter = Infer<typeof ChosenFilter>;

/** The search that a list of domains begins with. */
export const MarketListParams = record({
  returnParams: orEmpty(ChosenFilter),
  /** The search comes from a filter and goes out as it is; a saved one is first set in the filter again. */
  isFilter: flag,
});
export type MarketListParams = Infer<typeof MarketListParams>;

/** The chip for the words of a search. */
export const wordsChip = (words: string): FilterChip => ({
  key: 'gjz_cha',
  value: words,
  text1: '域名包含',
  text2: `”${words}“`,
});

/** A search for these words, a domain or a part of one on each line or between commas. Without any it has no condition to show. */
export function fromWords(
  words: string,
  { isFilter = false, map = {} }: { readonly isFilter?: boolean; readonly map?: JsonObject } = {},
): MarketListParams {
  const value = nonBlankLines(words.replace(/[,，]/g, '\n')).join(',');
  const list = value ? [wordsChip(value)] : [];
  return { returnParams: { map: { ...map, gjz_cha: value }, list }, isFilter };
}
