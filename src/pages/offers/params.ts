import type { Offer } from '#/api/offers';
import { parseAmount, parseDecimal } from '#/base/money';
import { int } from '#/base/record';

export interface BatchOfferParams {
  readonly list: readonly DraftOffer[];
}
export interface DraftOffer {
  readonly id: string;
  readonly domain: string;
  readonly price: string;
  readonly remark: string;
}

/** The listing for which the user makes an offer. */
export interface OfferParams {
  readonly id: string;
  readonly domain: string;
  readonly price: string;
  /** The user's last offer for this listing, if there is one. */
  readonly last_kj_qian?: string;
  /** The lowest possible offer, in percent of the price. */
  readonly kjbl: string;
  /** The fraction of the offer that is frozen as a deposit, such as "0.1". */
  readonly kjdjbl: string;
  /** The amount that the form suggests. By default none. */
  readonly kjqian?: string;
}

/**
 * Returns the lowest offer that the form accepts, in whole yuan. It is at least 20, the lowest price of a listing.
 * The percentage is calculated in floating-point numbers, as on the server: 29 % of 100 gives 28.99…, so the lowest
 * offer is 28. An unknown price counts as 0.
 */
export const leastOffer = ({ price, kjbl }: Pick<OfferParams, 'price' | 'kjbl'>): number =>
  Math.max(20, Math.floor(Math.floor(parseAmount(price) ?? 0) * (int(kjbl) / 100)));
/** The fraction of the offer that is frozen as a deposit. It is 0 if the server sends no rate. */
export const depositRate = ({ kjdjbl }: Pick<OfferParams, 'kjdjbl'>): number => parseDecimal(kjdjbl) ?? 0;

/** The received offers that the seller accepts or refuses together. */
export interface ReceivedOffersParams {
  readonly list: readonly Offer[];
}
/** An offer, and the price that the seller expects instead. */
export type RefusedOffer = Offer & { readonly expectedPrice?: string };
export interface AnswerOffersResultParams {
  /** Whether the seller accepts all offers. Otherwise all are refused. */
  readonly isAgree: boolean;
  readonly list: readonly RefusedOffer[];
}

/** The user's offers that sellers have accepted, and that can be paid now. */
export interface PayOffersParams {
  readonly list: readonly Offer[];
}
