import type { OnePriceInfo } from '#/api/market/buying';
import type { RespBase } from '#/api/replies';
import { oneOf, optional, record, text, texts } from '#/base/record';

export interface DomainBuyResPageParams {
  readonly list: readonly Pick<RespBase, 'code' | 'ym' | 'msg' | 'id' | 'qian' | 'ty'>[];
}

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
