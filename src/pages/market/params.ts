import type { ListingToBuy } from '#/api/market/buying';
import { type Infer, int, list, oneOf, optional, record, text, texts } from '#/base/record';

/** The results of purchases: a `code` of 1 means success. */
export const PurchaseOutcomeParams = record({ list: list(record({ code: int, ym: text, msg: text })) });
export type PurchaseOutcomeParams = Infer<typeof PurchaseOutcomeParams>;

/** The listings to buy: `list` contains their ids if `key` is "id", and their domains if it is "ym". */
export const PurchaseParams = record({
  list: texts,
  key: oneOf('', 'id', 'ym'),
  /** "bargain": the user makes offers instead of paying the asking price. */
  mode: optional(text),
});
export type PurchaseParams = Infer<typeof PurchaseParams>;

export interface BuyResultParams {
  /** The listings to buy, with the prices that the user has confirmed. */
  readonly list: readonly ListingToBuy[];
}
