/** The budgets `ys` of ordered domains for auctions that run without the user. */
export interface BackorderBudgetParams {
  readonly mode: 'set' | 'cancel';
  readonly list: readonly { readonly id: string; readonly ym: string; readonly ys: string }[];
}

/** A domain that the user puts onto the list of orders. */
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
