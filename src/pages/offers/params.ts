import { decimalOf, percentOf } from '#/base/money';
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
  /** What part of an offer is paid at once. */
  readonly kjdjbl: string;
  /** The offer to begin with. */
  readonly kjqian?: string;
}

/** In whole yuan. */
export const minPriceInt = ({ price, kjbl }: Pick<DomainKanjiaParams, 'price' | 'kjbl'>): number =>
  percentOf(int(price), int(kjbl), Math.floor);
/** What the user is told of it: nothing costs less than 20. */
export const minPrice = (params: Pick<DomainKanjiaParams, 'price' | 'kjbl'>): string =>
  String(Math.max(20, minPriceInt(params)));
export const ykjkjdjbl = ({ kjdjbl }: Pick<DomainKanjiaParams, 'kjdjbl'>): number => decimalOf(kjdjbl);

/** An offer that the user has got, of `buyerPrice`. */
export interface KanjiaRecvBatchSubmitItem {
  readonly id: string;
  readonly domain: string;
  readonly buyerPrice: string;
  readonly originalPrice: string;
  readonly submitTime: string;
  readonly restConfirmTime: string;
  readonly statusText: string;
  readonly updateTime: string;
}
export interface KanjiaRecvBatchPageParams {
  readonly list: readonly KanjiaRecvBatchSubmitItem[];
}
export interface KanjiaRecvBatchResultPageParams {
  readonly isAgree: boolean;
  /** With what the user expects in place of an offer. */
  readonly list: readonly { readonly item: KanjiaRecvBatchSubmitItem; readonly expectedPrice: string }[];
}

/** An offer of the user's that was taken, and now costs `payPrice`. */
export interface KanjiaSendBatchPaySubmitItem {
  readonly id: string;
  readonly domain: string;
  readonly payPrice: string;
  readonly originalPrice: string;
  readonly submitTime: string;
  readonly restConfirmTime: string;
  readonly statusText: string;
  readonly updateTime: string;
  /** Agrees to what an earlier answer has asked. */
  readonly ty: string;
}
export interface KanjiaSendBatchPayPageParams {
  readonly list: readonly KanjiaSendBatchPaySubmitItem[];
}
