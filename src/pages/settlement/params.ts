/** The orders that the user has selected for a payout, and their total in whole yuan. */
export interface ChosenOrders {
  readonly orderIds: readonly string[];
  readonly amountText: string;
}
