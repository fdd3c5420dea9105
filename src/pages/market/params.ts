import type { OnePriceInfo } from '#/api/market/buying';
import { int, list, type Of, oneOf, optional, record, text, texts } from '#/base/record';

/** What has become of purchases. */
export const DomainBuyResPageParams = record({ list: list(record({ code: int, ym: text, msg: text })) });
export type DomainBuyResPageParams = Of<typeof DomainBuyResPageParams>;

/** Listings to be bought, by "id", or domains, by "ym". */
export const YkjBuyPageParams = record({
  list: texts,
  key: oneOf('', 'id', 'ym'),
  /** "bargain" begins with an offer. */
  mode: optional(text),
});
export type YkjBuyPageParams = Of<typeof YkjBuyPageParams>;

export interface YkjBuyResultPageParams {
  /** At the prices that the user has seen. */
  readonly list: readonly OnePriceInfo[];
}
