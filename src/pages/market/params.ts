import type { ListingToBuy } from '#/api/market/buying';
import { type Infer, int, list, oneOf, optional, record, text, texts } from '#/base/record';

/** The results of purchases: a `code` of 1 means success. */
export const PurchaseOutcomeParams = record({ list: list(record({ code: int, ym: text, msg: text })) });
export type PurchaseOutcomeParams = Infer<typeof PurchaseOutcomeParams>;

/**
 * The listings to buy: `list` contains their ids if `key` is "id", and their domains if it is "ym". For offers, each
 * domain can be followed by an amount and a message to the seller: "a.com|888|remark".
 */
export const PurchaseParams = record({
  list: texts,
  key: oneOf('', 'id', 'ym'),
  /** The domains of the listings, if `list` contains their ids. Links can leave them out. */
  names: optional(texts),
  /** "bargain": the user makes offers instead of paying the asking price. */
  mode: optional(text),
});
export type PurchaseParams = Infer<typeof PurchaseParams>;

/** Returns the arguments of the page that buys these listings. */
export const purchaseOf = (
  listings: readonly { readonly id: number | string; readonly ym: string }[],
): PurchaseParams => ({
  list: listings.map(({ id }) => String(id)),
  key: 'id',
  names: listings.map(({ ym }) => ym),
});

export interface BuyResultParams {
  /** The listings to buy, with the prices that the user has confirmed. */
  readonly list: readonly ListingToBuy[];
}
