/** The lists that have an advanced filter. Links contain the index of a list, so the order must not change. */
const FILTER_TYPES = [
  'rush',
  'bid',
  'onePrice',
  'myDomain',
  'myBid',
  'bidEnd',
  'onePriceShop',
  'onePriceSuccessRecord',
  // the user's own listings: on sale, taken off sale, sold
  'csz',
  'yxj',
  'ycs',
] as const;
export type FilterType = (typeof FILTER_TYPES)[number];

export const filterTypeNumber = (type: FilterType): number => FILTER_TYPES.indexOf(type);

/** Returns the list for a number in a link. Any other text gives the first list. */
export const filterTypeOf = (number: string): FilterType => FILTER_TYPES[Number(number)] ?? 'rush';
