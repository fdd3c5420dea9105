export type SortType = 'defaultSort' | 'priceAsc' | 'priceDesc';

/** How names and endings are sorted by their prices. */
export const SORTS: Readonly<Record<string, SortType>> = {
  默认排序: 'defaultSort',
  价格从低到高: 'priceAsc',
  价格从高到低: 'priceDesc',
};
