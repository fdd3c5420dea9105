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

/**
 * A link contains the index of a list in `FILTER_TYPES`. Returns this list, or the first list if the index is invalid.
 */
export const filterTypeOf = (number: string): FilterType => FILTER_TYPES[Number(number)] ?? 'rush';
