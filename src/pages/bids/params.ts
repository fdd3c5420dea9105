import { flag, int, list, type Of, oneOf, record, text } from '#/base/record';

/** Auctions in which the user bids at once. */
export const DBBatchBidPageParams = record({
  /** Up to a limit, or the very amount. */
  mode: oneOf('proxy', 'actual_paid'),
  list: list(
    record({
      id: text,
      ym: text,
      price: text,
      actual_paid_price: text,
      /** 1 takes very amounts too. */
      support_actual_paid: int,
      bid_step: int,
      bid_min_price: int,
    }),
  ),
});
export type DBBatchBidPageParams = Of<typeof DBBatchBidPageParams>;

/** Auctions that the user enters late, each for the price `cr_qian`; so many others can't be entered. */
export const DBBatchIntrusionPageParams = record({
  list: list(record({ id: text, ym: text, cr_qian: text, yd: int })),
  unuse_count: int,
});
export type DBBatchIntrusionPageParams = Of<typeof DBBatchIntrusionPageParams>;

/** Domains for which the app bids up to `ys` while the user is away, or with `isOpen` false no longer does. */
export const OfflineBidSetPageParams = record({
  lxjjys: list(record({ ym: text, ys: text })),
  isOpen: flag,
});
export type OfflineBidSetPageParams = Of<typeof OfflineBidSetPageParams>;
