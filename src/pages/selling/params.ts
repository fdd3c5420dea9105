import type { RespBase } from '#/api/replies';
import type { DomainSellCheckData } from '#/api/selling/publish';
import type { PriceMySalePublishRefreshSource } from '#/base/topics';

/** Domains to be put on sale, or with "2" listings to be changed. */
export interface FixedPricePublishPageParams {
  readonly czfs: '1' | '2';
  readonly data: readonly DomainSellCheckData[];
}

/** A listing to be changed; with `batch` "1" none, for what is set in many at once. */
export interface PublishYkjEditArgs {
  readonly data?: DomainSellCheckData;
  readonly batch?: string;
}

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
export interface YkjUpdatePublishDateNextPageParams {
  readonly domains: readonly string[];
  readonly isUseCoin: boolean;
  readonly isShowFreeCoin: boolean;
  readonly freeCoin: string;
}
/** Listings of which the server is to look up anew what it knows. */
export interface BatchUpdatePubFieldNextPageParams {
  readonly domains: readonly string[];
  readonly isShowFreeCoin: boolean;
  readonly freeCoinCount: string;
}
/** With the points `jf` that each has cost. */
export interface UpdatePubDateResultPageParams {
  readonly list: readonly Pick<RespBase, 'code' | 'msg' | 'ym' | 'jf'>[];
}
