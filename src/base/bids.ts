import { parseAmount } from './money';

/** How a bid is made: as far as a proxy may go, or at the amount that is really paid. */
export type BidMode = 'proxy' | 'actual_paid';

/** Bids are whole yuan: where the server asks for 150.50, the least bid is 151. */
export const roundUpToYuan = (text: string): number => Math.ceil(parseAmount(text));

/** The number of the tab among the account's bids that has the auctions which are over. */
export const ENDED_TAB = 4;

interface StepRule {
  /** How much a tap changes. */
  readonly step: number;
  /** Less is not taken. */
  readonly least: number;
  /** A tap for more starts here from whatever is below. */
  readonly first?: number;
}

/** The next amount for a tap on "+" or "−"; what is typed may be empty. */
export function nextAmount(typed: string, more: boolean, { step, least, first = 0 }: StepRule): string {
  const now = roundUpToYuan(typed);
  if (!more) return String(Math.max(least, now - step));
  return String(now < first ? first : now + step);
}
