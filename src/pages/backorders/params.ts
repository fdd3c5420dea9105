/**
 * The orders whose offline budgets `ys` the user wants to set or cancel. The server bids for the domain up to this
 * budget while the user is away.
 */
export interface BackorderBudgetParams {
  readonly mode: 'set' | 'cancel';
  readonly list: readonly { readonly id: string; readonly ym: string; readonly ys: string }[];
}

/** An order that hasn't been placed yet. */
export interface DraftBackorder {
  readonly domain: string;
  readonly channel: string;
  readonly channelId: string;
  readonly channelName: string;
  readonly remark: string;
  readonly group: string;
  readonly groupId: string;
  readonly budget: string;
}
export interface BatchBackorderParams {
  readonly list: readonly DraftBackorder[];
}
