import { whenVisible } from '#/platform/device';

// The app asks before it repeats an order whose result the user couldn't see when they tapped. This file remembers the
// taps. `network/order_guard.ts` asks the question.

/** The last order for an item, if the server has done it or may have done it. */
export interface LastOrder {
  /** Whether the server has done the order. Otherwise, the result is unknown. */
  readonly isDone: boolean;
  /** When the order was sent, in milliseconds since 1970. */
  readonly time: number;
  /** When the order has ended, by `performance.now()`. Undefined if the app has started since. */
  readonly endedAt?: number;
  /** The batch that has sent the order. */
  readonly batch?: Batch;
  /** When the user could see the result, by `performance.now()`. Undefined until then. */
  shownAt?: number;
  /** Whether the user has had time to read the result. The next start of the app then no longer needs the order. */
  isRead?: true;
}

/** A tap on a button that sends orders. */
export class Tap {
  /** The orders that the user has agreed to repeat. This consent counts for one tap only. */
  private readonly agreed = new Set<LastOrder>();

  constructor(
    private readonly time = performance.now(),
    /** The batch that sends the orders. */
    readonly batch?: Batch,
    /**
     * Whether another action was running on the page. Then it isn't known which of them sends an order, so a consent
     * counts for one request only.
     *
     * Example: a bid got no reply. Then the user quickly taps "bid 100" and "bid 200", and agrees to repeat the bid. The
     * server refuses the 100. The earlier bid may still have succeeded, so the app must ask again before it sends the 200.
     */
    private readonly isShared = false,
  ) {}

  /** Whether the app can send the next order for the same item without a question. */
  canRepeat(last: LastOrder): boolean {
    const isSeen = last.shownAt !== undefined && last.shownAt < this.time;
    // A batch can contain several orders for the same item, such as two offers for one domain.
    const isOwn = last.isDone && !!last.batch && last.batch === this.batch;
    return isSeen || isOwn || this.agreed.has(last) || !!this.batch?.asked.has(last);
  }

  agree(last: LastOrder): void {
    if (!this.isShared) this.agreed.add(last);
  }

  /**
   * Returns a tap with the same time, but without the user's consents. For requests that follow from this tap, but need
   * their own question.
   */
  withoutConsents(batch?: Batch, isShared?: boolean): Tap {
    return new Tap(this.time, batch, isShared);
  }
}

/** The data that all taps on the same `BatchRun` share. */
export class Batch {
  /**
   * The last orders for items to which the server has replied with a question, such as whether the user accepts a new
   * price. The next tap answers this question. So the app doesn't ask again whether to repeat the order.
   */
  readonly asked = new Set<LastOrder>();
  private readonly waiting: (() => void)[] = [];

  /** Calls `task` when the user can see the result of each item. */
  whenShown(task: () => void): void {
    this.waiting.push(task);
  }

  /** Called when the batch has ended, and no result is unknown. */
  show(): void {
    for (const task of this.waiting.splice(0)) whenVisible(task);
  }
}

/** The last tap on each page, and how many actions are running there. The key is the `closeSignal` of the page. */
const taps = new WeakMap<AbortSignal, { tap: Tap; running: number }>();

/** Returns the last tap on a page. If the page is unknown, returns a tap at the current time. */
export const tapOn = (page: AbortSignal | undefined): Tap => (page && taps.get(page)?.tap) ?? new Tap();

/**
 * Called when an action starts. Returns a function to call when the action has ended. An action can start other actions,
 * and they belong to the same tap. So while an action is running, the next one counts as tapped at the same time.
 */
export function beginAction(page: AbortSignal): () => void {
  const last = taps.get(page);
  const own = last?.running ? last : { tap: new Tap(), running: 0 };
  if (own === last) own.tap = own.tap.withoutConsents(undefined, true);
  taps.set(page, own);
  own.running++;
  return () => own.running--;
}

/** Called when a page opens. If the page sends orders at once, the last tap on the page that has opened it counts. */
export function continueTap(page: AbortSignal, opener: AbortSignal | undefined): void {
  taps.set(page, { tap: tapOn(opener).withoutConsents(), running: 0 });
}
