import { flag, type Infer, list, record, text } from '#/base/record';

/** Auctions in which the user bids at once. */
export interface BatchBidParams {
  /** Up to a limit, or the very amount. */
  readonly mode: 'proxy' | 'actual_paid';
  readonly list: readonly {
    readonly id: string;
    readonly ym: string;
    readonly price: string;
    readonly actual_paid_price: string;
    /** 1 takes very amounts too. */
    readonly support_actual_paid: number;
    readonly bid_step: number;
    readonly bid_min_price: number;
  }[];
}

/** Auctions that the user enters late, each for the price `cr_qian`; so many others can't be entered. */
export interface BatchLateBidParams {
  readonly list: readonly {
    readonly id: string;
    readonly ym: string;
    readonly cr_qian: string;
    readonly yd: number;
  }[];
  readonly unuse_count: number;
}

/** Domains for which the app bids up to `ys` while the user is away, or with `isOpen` false no longer does. */
export const OfflineBidsParams = record({
  lxjjys: list(record({ ym: text, ys: text })),
  isOpen: flag,
});
export type OfflineBidsParams = Infer<typeof OfflineBidsParams>;
