import { toCompareKey } from './domain_names';

/** Each domain once, however it is written: where and as it stands first. */
export function uniqueByDomain<Item>(
  items: readonly Item[],
  domainOf: (item: Item) => string,
): readonly Item[] {
  const seen = new Set<string>();
  return items.filter((item) => seen.size < seen.add(toCompareKey(domainOf(item))).size);
}
