export type SortType = 'defaultSort' | 'priceAsc' | 'priceDesc';

/** The ways to sort names and suffixes by price. The keys are the labels. */
export const SORTS: Readonly<Record<string, SortType>> = {
  默认排序: 'defaultSort',
  价格从低到高: 'priceAsc',
  价格从高到低: 'priceDesc',
};
