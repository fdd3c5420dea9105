import type { ServerAnswer } from '#/api/replies';
import type { ListingDraft } from '#/api/selling/publish';
import type { Outcome } from '#/state';

/** The domains to put on sale if `czfs` is "1", or the listings to change if it is "2". */
export interface ListingDraftsParams {
  readonly czfs: '1' | '2';
  readonly data: readonly ListingDraft[];
  /** The other domains, which the server has rejected. */
  readonly leftOut: readonly string[];
}

/** The user's changes to one or several listings. Fields that are undefined stay as they are. */
export interface ListingChange {
  /** The seller's price. Only one of `salePrice` and `buyPrice` is set: the other price is calculated from it. */
  readonly salePrice?: string;
  readonly buyPrice?: string;
  /** Who pays the fee: "1" the seller, "0" the buyer. */
  readonly feeCode?: string;
  readonly cost?: string;
  readonly remark?: string;
  readonly period?: ListingDraft['period'];
  readonly groupIds?: readonly string[];
  readonly isGuaranteed?: boolean;
  readonly autoRenew?: boolean;
  readonly guaranteedUntil?: string;
  /** Whether all buyers can buy the listing from now on, and not only the buyer that the seller has chosen. */
  readonly isForAll?: boolean;
}

export interface ListingResultParams {
  readonly operation: 'publish' | 'update' | 'putAway' | 'soldOut' | 'delete';
  readonly list: readonly ListingDraft[];
  /** Whether changed listings that are off sale go on sale again. */
  readonly isSynPut?: boolean;
}

/**
 * The domains that get today as their publishing date. With `usesPoints`, a domain that was published less than 7 days
 * ago is updated too, for one point.
 */
export interface RefreshDatesParams {
  readonly domains: readonly string[];
  readonly usesPoints: boolean;
}

/** The result of the update for each domain. */
export type UpdateOutcomes = readonly Outcome<string, ServerAnswer>[];
