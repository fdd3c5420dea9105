/** The lists that an advanced filter is made for, in the order of the numbers that stand for them in links. */
const FILTER_TYPES = [
  'rush',
  'bid',
  'onePrice',
  'myDomain',
  'myBid',
  'bidEnd',
  'onePriceShop',
  'onePriceSuccessRecord',
  // the user's own sales: on sale, taken off, sold
  'csz',
  'yxj',
  'ycs',
] as const;
export type FilterType = (typeof FILTER_TYPES)[number];

export const filterTypeNumber = (type: FilterType): number => FILTER_TYPES.indexOf(type);

/** The list of a number in a link; the first one for anything else. */
export const filterTypeOf = (number: string): FilterType => FILTER_TYPES[Number(number)] ?? 'rush';
