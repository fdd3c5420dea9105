import type { ReleaseDraft } from '#/api/auction_releases/releases';
import type { Choice } from '#/base/record';

/** Domains to be put up for auction, or with "2" to be changed there, and the times at which auctions can end. */
export interface ReleaseDraftsParams {
  readonly list: readonly ReleaseDraft[];
  readonly czfs: '1' | '2';
  readonly sfsjd: readonly Choice[];
  /** So many others the server hasn't taken. */
  readonly leftOut: number;
}

export interface ReleaseCancelParams {
  readonly list: readonly { readonly id: string; readonly ym: string }[];
}
