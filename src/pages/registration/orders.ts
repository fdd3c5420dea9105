export type SortType = 'defaultSort' | 'priceAsc' | 'priceDesc';

/** The sort orders for the prices of names and suffixes, by their labels. */
export const SORTS: Readonly<Record<string, SortType>> = {
  默认排序: 'defaultSort',
  价格从低到高: 'priceAsc',
  价格从高到低: 'priceDesc',
};
