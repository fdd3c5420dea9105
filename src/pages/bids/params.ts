import { flag, type Infer, list, record, text } from '#/base/record';

/** The bids that the user wants to send together. */
export interface BatchBidParams {
  /**
   * The kind of the bids: see `BidMode`. It decides which field contains the amounts: `price` for `proxy`, and
   * `actual_paid_price` for `actual_paid`.
   */
  readonly mode: 'proxy' | 'actual_paid';
  readonly list: readonly {
    readonly id: string;
    readonly ym: string;
    readonly price: string;
    readonly actual_paid_price: string;
    /** 1 if the auction accepts `actual_paid` bids. All auctions accept `proxy` bids. */
    readonly support_actual_paid: number;
    readonly bid_step: number;
    readonly bid_min_price: number;
  }[];
}

/**
 * The auctions in which the user wants to buy the right to bid, each for the fee `cr_qian`. `unuse_count` is the number
 * of selected auctions that were left out, because the user can already bid there.
 */
export interface BatchLateBidParams {
  readonly list: readonly {
    readonly id: string;
    readonly ym: string;
    readonly cr_qian: string;
  }[];
  readonly unuse_count: number;
}

/**
 * The domains for which the server should bid while the user is away, up to the budget `ys`. `isOpen` says whether the
 * user wants to start or to stop these bids. The page ignores `isOpen`, because it always offers both.
 */
export const OfflineBidsParams = record({
  lxjjys: list(record({ ym: text, ys: text })),
  isOpen: flag,
});
export type OfflineBidsParams = Infer<typeof OfflineBidsParams>;
