import { DomainAuctionPublishCheckData } from '#/api/auction_releases/releases';
import { choices, list, type Of, oneOf, record } from '#/base/record';

/** Domains to be put up for auction, or with "2" to be changed there, and the times at which auctions can end. */
export const PublishReleaseAuctionParams = record({
  list: list(DomainAuctionPublishCheckData),
  czfs: oneOf('1', '2'),
  sfsjd: choices,
});
/** The same as the user has set them up and accepted the agreement. */
export type PublishFinalAuctionReleaseParams = Pick<Of<typeof PublishReleaseAuctionParams>, 'list' | 'czfs'>;

export interface DomainReleaseIngCancelParams {
  readonly list: readonly { readonly id: string; readonly ym: string }[];
}

/** Releases and their new least prices. */
export interface DomainLowerSavePriceParams {
  readonly list: readonly { readonly id: string; readonly qian: string; readonly ym: string }[];
}
