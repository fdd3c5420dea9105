import { signal } from '@preact/signals-core';

// The user's consent to an order covers only what they could see when they tapped. A result counts as seen if it came
// before the tap. This file remembers the last tap on each page. If the last order for an item has a newer result, the
// app asks the user before it sends the next order for this item.

/** The last order for an item. `storage/order_journal.ts` remembers it. */
export interface LastOrder {
  /** Whether the server has done the order. Otherwise, the result is unknown. */
  readonly isDone: boolean;
  /** When the order was sent, in milliseconds. */
  readonly time: number;
  /**
   * The number of the result: see `newestResult`. Undefined if the result is unknown, and while the batch of this order is
   * still running: until it ends, the user can't see the result of each item.
   */
  number?: number;
}

/**
 * The number of the newest result that the user can see. Results from before the start of the app have the numbers 0, -1,
 * and so on.
 */
export const newestResult = signal(0);
/**
 * How many results there were before the start of the app. With this, the number of a result stays valid after a restart.
 * Undefined until the `OrderJournal` is loaded.
 */
export const earlierResults = signal<number | undefined>(undefined);

/** The results that a page doesn't show, because it was opened by an old address: those that came in between. */
interface MissedResults {
  /** The number of the newest result when the address was current. */
  readonly after: number;
  /** The number of the newest result when the address was opened again. */
  readonly upTo: number;
}

/** The results that the user could see at a tap. */
export class SeenResults {
  constructor(
    readonly missed?: MissedResults,
    /** The number of the newest result that the user could see. */
    readonly newest = newestResult.peek(),
    /** For the orders of a batch. Aborted when the batch has ended. */
    readonly batch?: AbortSignal,
    /**
     * The orders that can be repeated without a question, although their results are newer or unknown: the user has
     * agreed to repeat them, or the same batch has sent them.
     */
    private readonly repeatable = new Set<LastOrder>(),
  ) {}

  has(order: LastOrder): boolean {
    const { number = Infinity } = order;
    const isMissed = this.missed && number > this.missed.after && number <= this.missed.upTo;
    return this.repeatable.has(order) || (number <= this.newest && !isMissed);
  }
  allowRepeat(order: LastOrder): void {
    this.repeatable.add(order);
  }
  forbidRepeat(order: LastOrder): void {
    this.repeatable.delete(order);
  }

  /**
   * Returns the same results for a batch that starts after this tap. For a retry, `newest` is the newest result that the
   * user could see when the items got their last outcomes.
   */
  forBatch(batch: AbortSignal, newest?: number): SeenResults {
    const missed = newest === undefined ? this.missed : undefined;
    return new SeenResults(missed, newest ?? this.newest, batch, new Set(this.repeatable));
  }
}

interface LastTap {
  readonly seen: SeenResults;
  /** The number of running actions that have begun with this tap, or while such an action was running. */
  running: number;
}

/** The last tap on each page. The key is the `closeSignal` of the page. */
const lastTaps = new WeakMap<AbortSignal, LastTap>();

/** Returns what the user could see at the last tap on a page. Without a page, returns what they can see now. */
export const seenOn = (page: AbortSignal | undefined): SeenResults =>
  (page && lastTaps.get(page)?.seen) ?? new SeenResults();

/**
 * Called when the user taps a button that starts an action. Returns a function to call when the action has ended. As
 * long as an action is running on a page, a second tap doesn't change what the user has seen: the running action may
 * still send its order.
 */
export function beginAction(page: AbortSignal): () => void {
  let tap = lastTaps.get(page);
  if (!tap?.running) tap = { seen: new SeenResults(tap?.seen.missed), running: 0 };
  lastTaps.set(page, tap);
  tap.running++;
  return () => tap.running--;
}

/**
 * Called when a page opens. If it sends orders at once, the tap on the previous page counts.
 *
 * `count` is set if the page is opened by an address from an earlier time. It is the value of `countResultsOn` at that
 * time.
 */
export function rememberSeenResults(page: AbortSignal, previous?: AbortSignal, count = Infinity): void {
  const tap = previous && lastTaps.get(previous);
  const upTo = newestResult.peek();
  const after = count - (earlierResults.peek() ?? 0);
  const missed = after < upTo ? { after, upTo } : tap?.seen.missed;
  lastTaps.set(page, { seen: new SeenResults(missed, tap?.running ? tap.seen.newest : upTo), running: 0 });
}

/** Returns how many results an open page shows, also from before the start. Undefined until this is known. */
export function countResultsOn(page: AbortSignal): number | undefined {
  const newest = lastTaps.get(page)?.seen.missed?.after ?? newestResult.value;
  return earlierResults.value === undefined ? undefined : earlierResults.value + newest;
}
