/** What the user has chosen to have settled, and what it comes to in whole yuan. */
export interface ChosenOrders {
  readonly orderIds: readonly string[];
  readonly amountText: string;
}
