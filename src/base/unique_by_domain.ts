import { toCompareKey } from './domain_names';

/** Keeps only the first item of each domain. Different spellings count as the same domain. */
export function uniqueByDomain<Item>(
  items: readonly Item[],
  domainOf: (item: Item) => string,
): readonly Item[] {
  const seen = new Set<string>();
  return items.filter((item) => seen.size < seen.add(toCompareKey(domainOf(item))).size);
}
