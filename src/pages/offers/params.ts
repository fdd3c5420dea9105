import type { MyKanjiaListData } from '#/api/offers';
import { amountOf, decimalOf } from '#/base/money';
import { int } from '#/base/record';

export interface DomainBuyBargainSubmitParams {
  readonly list: readonly DomainBuyBargainSubmitItem[];
}
/** An offer. */
export interface DomainBuyBargainSubmitItem {
  readonly id: string;
  readonly domain: string;
  readonly price: string;
  readonly remark: string;
}

/** A listing for which the user makes an offer. */
export interface DomainKanjiaParams {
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
export const minPriceInt = ({ price, kjbl }: Pick<DomainKanjiaParams, 'price' | 'kjbl'>): number =>
  Math.floor(Math.floor(amountOf(price)) * (int(kjbl) / 100));
/** What the user is told of it: nothing costs less than 20. */
export const minPrice = (params: Pick<DomainKanjiaParams, 'price' | 'kjbl'>): string =>
  String(Math.max(20, minPriceInt(params)));
export const ykjkjdjbl = ({ kjdjbl }: Pick<DomainKanjiaParams, 'kjdjbl'>): number => decimalOf(kjdjbl);

/** Offers that the user has got, to be answered together. */
export interface KanjiaRecvBatchPageParams {
  readonly list: readonly MyKanjiaListData[];
}
/** An offer, and what the user would take in its place. */
export type RefusedOffer = MyKanjiaListData & { readonly expectedPrice?: string };
export interface KanjiaRecvBatchResultPageParams {
  /** Else all are refused. */
  readonly isAgree: boolean;
  readonly list: readonly RefusedOffer[];
}

/** Offers of the user's that were agreed to, and are now to be paid. */
export interface KanjiaSendBatchPayPageParams {
  readonly list: readonly MyKanjiaListData[];
}
