import { orderedEntries } from '../json';
import { nonBlankLines } from '../plain_text';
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

/** Reads the search fields for the server, in their original order. Null if the value is not an object. */
export const FilterMap = (value: unknown): JsonObject | null =>
  isJsonObject(value) ? Object.fromEntries(orderedEntries(value)) : null;

/** The chip of one condition. It shows the name (`text1`) and the value (`text2`). */
const FilterChip = record({
  key: text,
  value: text,
  text1: text,
  text2: text,
  /** All search fields that the condition sets. By default only the field `key`. */
  fields: optional(texts),
});
export type FilterChip = Infer<typeof FilterChip>;

/**
 * The conditions that the user has set in a filter: `map` has the search fields for the server, `list` has a chip for
 * each condition.
 */
const ChosenFilter = record({
  map: (value): JsonObject => FilterMap(value) ?? {},
  list: list(FilterChip),
});
export type ChosenFilter = Infer<typeof ChosenFilter>;

/** The search that a list of domains shows when it opens. */
export const MarketListParams = record({
  returnParams: orEmpty(ChosenFilter),
  /**
   * Whether the search comes from a filter. Then `returnParams` already contains a chip for each condition. For other
   * searches, such as saved ones, the page loads the filter form to create the chips.
   */
  isFilter: flag,
});
export type MarketListParams = Infer<typeof MarketListParams>;

/** Returns the chip for the words of a search. */
export const wordsChip = (words: string): FilterChip => ({
  key: 'gjz_cha',
  value: words,
  text1: '域名包含',
  text2: `”${words}“`,
});

/**
 * Returns a search for these words, which are separated by line breaks or commas. Each word is a domain or a part of a
 * domain. Without words, the search has no chip.
 */
export function fromWords(
  words: string,
  { isFilter = false, map = {} }: { readonly isFilter?: boolean; readonly map?: JsonObject } = {},
): MarketListParams {
  const value = nonBlankLines(words.replace(/[,，]/g, '\n')).join(',');
  const list = value ? [wordsChip(value)] : [];
  return { returnParams: { map: { ...map, gjz_cha: value }, list }, isFilter };
}
