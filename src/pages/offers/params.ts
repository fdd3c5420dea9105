import { decimalOf, percentOf } from '#/base/money';
import { int, list, type Of, optional, record, text } from '#/base/record';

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
export const DomainKanjiaParams = record({
  id: text,
  domain: text,
  price: text,
  /** The last offer. */
  last_kj_qian: optional(text),
  /** The least offer, in percent of the price. */
  kjbl: text,
  /** What part of an offer is paid at once. */
  kjdjbl: text,
  /** The offer to begin with. */
  kjqian: optional(text),
});
export type DomainKanjiaParams = Of<typeof DomainKanjiaParams>;

/** In whole yuan. */
export const minPriceInt = ({ price, kjbl }: Pick<DomainKanjiaParams, 'price' | 'kjbl'>): number =>
  percentOf(int(price), int(kjbl), Math.floor);
/** What the user is told of it: nothing costs less than 20. */
export const minPrice = (params: Pick<DomainKanjiaParams, 'price' | 'kjbl'>): string =>
  String(Math.max(20, minPriceInt(params)));
export const ykjkjdjbl = ({ kjdjbl }: Pick<DomainKanjiaParams, 'kjdjbl'>): number => decimalOf(kjdjbl);

/** An offer that the user has got, of `buyerPrice`. */
export const KanjiaRecvBatchSubmitItem = record({
  id: text,
  domain: text,
  buyerPrice: text,
  originalPrice: text,
  submitTime: text,
  restConfirmTime: text,
  statusText: text,
  updateTime: text,
});
export type KanjiaRecvBatchSubmitItem = Of<typeof KanjiaRecvBatchSubmitItem>;
export const KanjiaRecvBatchPageParams = record({ list: list(KanjiaRecvBatchSubmitItem) });
export interface KanjiaRecvBatchResultPageParams {
  readonly isAgree: boolean;
  /** With what the user expects in place of an offer. */
  readonly list: readonly { readonly item: KanjiaRecvBatchSubmitItem; readonly expectedPrice: string }[];
}

/** An offer of the user's that was taken, and now costs `payPrice`. */
export const KanjiaSendBatchPaySubmitItem = record({
  id: text,
  domain: text,
  payPrice: text,
  originalPrice: text,
  submitTime: text,
  restConfirmTime: text,
  statusText: text,
  updateTime: text,
  /** Agrees to what an earlier answer has asked. */
  ty: text,
});
export type KanjiaSendBatchPaySubmitItem = Of<typeof KanjiaSendBatchPaySubmitItem>;
export const KanjiaSendBatchPayPageParams = record({ list: list(KanjiaSendBatchPaySubmitItem) });
export type KanjiaSendBatchPayPageParams = Of<typeof KanjiaSendBatchPayPageParams>;
