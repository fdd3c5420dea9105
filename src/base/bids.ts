import { parseAmount } from './money';

/**
 * The kind of a bid. `proxy`: the user enters a price, and the server bids for the user up to this price.
 * `actual_paid`: the user enters a budget, and the server bids the lowest price that leads.
 */
export type BidMode = 'proxy' | 'actual_paid';

/**
 * Returns the amount in a text, rounded up to whole yuan: 150.50 becomes 151. Bids have no decimals. Undefined if the
 * text contains no number.
 */
export const roundUpToYuan = (text: string): number | undefined => {
  const amount = parseAmount(text);
  return amount === undefined ? undefined : Math.ceil(amount);
};

/** The number of the tab with the ended auctions, on the page with the account's bids. */
export const ENDED_TAB = 4;

interface StepRule {
  /** How much one tap changes the amount. */
  readonly step: number;
  /** The lowest amount that "−" can reach. */
  readonly least: number;
  /** If the amount is lower than `first`, a tap on "+" sets it to `first`. By default 0. */
  readonly first?: number;
}

/** Returns the amount after a tap on "+" (`more`) or "−". An empty `typed` counts as 0. */
export function nextAmount(typed: string, more: boolean, { step, least, first = 0 }: StepRule): string {
  const now = roundUpToYuan(typed) ?? 0;
  if (!more) return String(Math.max(least, now - step));
  return String(now < first ? first : now + step);
}
