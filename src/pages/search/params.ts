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
  /** The list to search. */
  type: oneOf('', ...SEARCHED),
  /** The tab or state that was selected in the list when the user opened the search. */
  status: text,
  params: optional(MarketListParams),
});
export type DomainSearchParams = Infer<typeof DomainSearchParams>;

export interface AdvancedFilterParams {
  /** The list to filter. */
  readonly type: FilterType;
  /** The current conditions. By default none. */
  readonly filterParams?: JsonObject | null;
  /**
   * "1": the filter stays open, and the results open on top of it. By default, the filter closes and returns the
   * conditions.
   */
  readonly isBackJump?: string;
  /** The tab of the list in which the results are shown. */
  readonly status?: string;
}
