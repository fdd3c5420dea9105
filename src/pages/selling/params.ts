import type { ServerAnswer } from '#/api/replies';
import type { ListingDraft } from '#/api/selling/publish';
import type { Outcome } from '#/state';

/** Domains to be put on sale, or with "2" listings to be changed. */
export interface ListingDraftsParams {
  readonly czfs: '1' | '2';
  readonly data: readonly ListingDraft[];
  /** So many others the server hasn't taken. */
  readonly leftOut: number;
}

/** What the user has set for one listing or for many; the rest stays as it is. */
export interface ListingChange {
  /** One of the two prices: the other follows from it. */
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
  /** No longer for one buyer alone. */
  readonly isForAll?: boolean;
}

export interface ListingResultParams {
  readonly operation: 'publish' | 'update' | 'putAway' | 'soldOut' | 'delete';
  readonly list: readonly ListingDraft[];
  /** Changed listings go on sale as well. */
  readonly isSynPut?: boolean;
}

/** Listings that are to look new again; those that are young may cost points. */
export interface RefreshDatesParams {
  readonly domains: readonly string[];
  readonly usesPoints: boolean;
}

/** What has become of each domain that was to be updated. */
export type UpdateOutcomes = readonly Outcome<string, ServerAnswer>[];
