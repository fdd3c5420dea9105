import type { Offer } from '#/api/offers';
import { parseAmount, parseDecimal } from '#/base/money';
import { int } from '#/base/record';

export interface BatchOfferParams {
  readonly list: readonly DraftOffer[];
}
/** An offer. */
export interface DraftOffer {
  readonly id: string;
  readonly domain: string;
  readonly price: string;
  readonly remark: string;
}

/** A listing for which the user makes an offer. */
export interface OfferParams {
  readonly id: string;
  readonly domain: string;
  readonly price: string;
  /** The last offer. */
  readonly last_kj_qian?: string;
  /** The least offer, in percent of the price. */
  readonly kjbl: string;
  /** What part of an offer is kept as a deposit. */
  readonly kjdjbl: string;
  /** The offer to begin with. */
  readonly kjqian?: string;
}

/**
 * The least offer in whole yuan, as the server reckons it: 28 for 29 % of 100, which is a little less in binary fractions.
 */
export const leastOffer = ({ price, kjbl }: Pick<OfferParams, 'price' | 'kjbl'>): number =>
  Math.floor(Math.floor(parseAmount(price)) * (int(kjbl) / 100));
/** What the user is told of it: nothing costs less than 20. */
export const leastOfferText = (params: Pick<OfferParams, 'price' | 'kjbl'>): string =>
  String(Math.max(20, leastOffer(params)));
export const depositRate = ({ kjdjbl }: Pick<OfferParams, 'kjdjbl'>): number => parseDecimal(kjdjbl);

/** Offers that the user has got, to be answered together. */
export interface ReceivedOffersParams {
  readonly list: readonly Offer[];
}
/** An offer, and what the user would take in its place. */
export type RefusedOffer = Offer & { readonly expectedPrice?: string };
export interface AnswerOffersResultParams {
  /** Else all are refused. */
  readonly isAgree: boolean;
  readonly list: readonly RefusedOffer[];
}

/** Offers of the user's that were agreed to, and are now to be paid. */
export interface PayOffersParams {
  readonly list: readonly Offer[];
}
