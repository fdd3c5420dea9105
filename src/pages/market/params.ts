import type { ListingToBuy } from '#/api/market/buying';
import { type Infer, int, list, oneOf, optional, record, text, texts } from '#/base/record';

/** What has become of purchases. */
export const PurchaseOutcomeParams = record({ list: list(record({ code: int, ym: text, msg: text })) });
export type PurchaseOutcomeParams = Infer<typeof PurchaseOutcomeParams>;

/** Listings to be bought, by "id", or domains, by "ym". */
export const PurchaseParams = record({
  list: texts,
  key: oneOf('', 'id', 'ym'),
  /** "bargain" begins with an offer. */
  mode: optional(text),
});
export type PurchaseParams = Infer<typeof PurchaseParams>;

export interface BuyResultParams {
  /** At the prices that the user has seen. */
  readonly list: readonly ListingToBuy[];
}
