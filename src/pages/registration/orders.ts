export type SortType = 'defaultSort' | 'priceAsc' | 'priceDesc';

/** How names and endings are sorted by their prices. */
export const SORTS: readonly { readonly value: SortType; readonly label: string }[] = [
  { value: 'defaultSort', label: '默认排序' },
  { value: 'priceAsc', label: '价格从低到高' },
  { value: 'priceDesc', label: '价格从高到低' },
];
