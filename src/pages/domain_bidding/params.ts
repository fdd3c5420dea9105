import { flag, int, list, record, text } from '#/base/record';

/** Auctions in which the user bids at once. */
export interface DBBatchBidPageParams {
  /** Up to a limit, or the very amount. */
  readonly mode: 'proxy' | 'actual_paid';
  readonly list: readonly DBBatchBidPageParamsData[];
}
export interface DBBatchBidPageParamsData {
  readonly id: string;
  readonly ym: string;
  readonly price: string;
  readonly actual_paid_price: string;
  /** 1 takes very amounts too. */
  readonly support_actual_paid: number;
  readonly bid_step: number;
  readonly bid_min_price: number;
}
export const DBBatchBidPageParams = record<DBBatchBidPageParams>({
  mode: (value) => (value === 'actual_paid' ? value : 'proxy'),
  list: list(
    record<DBBatchBidPageParamsData>({
      id: text,
      ym: text,
      price: text,
      actual_paid_price: text,
      support_actual_paid: int,
      bid_step: int,
      bid_min_price: int,
    }),
  ),
});

/** Auctions that the user enters late, each for the price `cr_qian`; so many others can't be entered. */
export interface DBBatchIntrusionPageParams {
  readonly list: readonly DBBatchIntrusionPageParamsData[];
  readonly unuse_count: number;
}
export interface DBBatchIntrusionPageParamsData {
  readonly id: string;
  readonly ym: string;
  readonly cr_qian: string;
  readonly yd: number;
}
export const DBBatchIntrusionPageParams = record<DBBatchIntrusionPageParams>({
  list: list(record<DBBatchIntrusionPageParamsData>({ id: text, ym: text, cr_qian: text, yd: int })),
  unuse_count: int,
});

/** Domains for which the app bids up to `ys` while the user is away, or with `isOpen` false no longer does. */
export const OfflineBidSetPageParams = record({
  lxjjys: list(record({ ym: text, ys: text })),
  isOpen: flag,
});
