import type { OnePriceInfo } from '#/api/one_price/buying';
import type { RespBase } from '#/api/replies';
import { DomainSellCheckData } from '#/api/user/publish';
import { decimalOf, percentOf } from '#/base/money';
import { flag, int, list, type Of, oneOf, optional, record, text, texts } from '#/base/record';
import type { PriceMySalePublishRefreshSource } from '#/base/topics';

// What the pages of this module take. The records stand in addresses too; the rest never leaves the app.

// --- Buying ---

/** Listings to be bought, by "id", or domains, by "ym". */
export const YkjBuyPageParams = record({
  list: texts,
  key: oneOf('', 'id', 'ym'),
  /** "bargain" begins with an offer. */
  mode: optional(text),
});
export interface YkjBuyResultPageParams {
  readonly list: readonly OnePriceInfo[];
}

// --- Offers ---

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

// --- Selling ---

/** Domains to be put on sale, or with "2" listings to be changed. */
export const FixedPricePublishPageParams = record({
  czfs: oneOf('1', '2'),
  data: list(DomainSellCheckData),
});

export interface DPPublishResultPageParams {
  readonly operation: 'publish' | 'update' | 'putAway' | 'soldOut' | 'delete';
  readonly list: readonly DomainSellCheckData[];
  /** Changed listings go on sale as well. */
  readonly isSynPut?: boolean;
  /** Which of the user's lists has asked for it. */
  readonly refreshSource?: PriceMySalePublishRefreshSource;
}

/** What the user has set for many listings at once; the rest stays as it is. */
export interface PublishBatchEditResult {
  readonly salePrice?: string;
  readonly buyPrice?: string;
  /** Who pays the fee: "1" the seller, "0" the buyer. */
  readonly feeCode?: string;
  readonly cost?: string;
  readonly remark?: string;
  readonly period?: DomainSellCheckData['period'];
  readonly groupIds?: readonly string[];
  readonly baojia?: boolean;
  readonly autoRenew?: boolean;
  readonly baojiaDate?: string;
}

/** Listings that are to look new again; the user may pay with points, or has `freeCoin` free turns. */
export const YkjUpdatePublishDateNextPageParams = record({
  domains: texts,
  isUseCoin: flag,
  isShowFreeCoin: flag,
  freeCoin: text,
});
/** Listings of which the server is to look up anew what it knows. */
export const BatchUpdatePubFieldNextPageParams = record({
  domains: texts,
  isShowFreeCoin: flag,
  freeCoinCount: text,
});
/** With the points `jf` that each has cost. */
export interface UpdatePubDateResultPageParams {
  readonly list: readonly Pick<RespBase, 'code' | 'msg' | 'ym' | 'jf'>[];
}
