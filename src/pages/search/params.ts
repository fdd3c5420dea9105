import { MarketListParams } from '#/base/filter/filter_params';
import type { FilterType } from '#/base/filter/filter_type';
import { type Infer, type JsonObject, oneOf, optional, record, text } from '#/base/record';

const SEARCHED = [
  'rush',
  'bidding',
  'price',
  'home',
  'myDomain',
  'myOrder',
  'myBid',
  'myBidEnd',
  'shop',
] as const;
export type SearchedList = (typeof SEARCHED)[number];
export const DomainSearchParams = record({
  /** The list that is searched. */
  type: oneOf('', ...SEARCHED),
  /** The tab or the state of that list from which the search began. */
  status: text,
  params: optional(MarketListParams),
});
export type DomainSearchParams = Infer<typeof DomainSearchParams>;

export interface AdvancedFilterParams {
  /** The list that is filtered. */
  readonly type: FilterType;
  /** What it is filtered by now. */
  readonly filterParams?: JsonObject | null;
  /** "1": shows what is found above this page, instead of handing back the conditions. */
  readonly isBackJump?: string;
  /** The tab of the list, for what is found. */
  readonly status?: string;
}
