import { Cancelled } from '#/base/failure';
import { domainKeyOf } from '#/base/lines';
import { isJsonObject, text } from '#/base/record';
import { type OperationsDone, operationsDone } from '#/base/topics';

/**
 * A call of the API that sends orders. An order is a request that must not be sent twice by mistake, such as a payment.
 *
 * The call has an `idempotencyKey`: the names of the request fields that contain its targets. A target is an ordered
 * item, for example the domain that is renewed. Two requests with the same path and the same target are orders for the
 * same item.
 *
 * If no reply comes, the order is unconfirmed: the server may have done it or not. The app then asks the user before it
 * sends the order again. `network/idempotency.ts` implements this.
 */
export interface IdempotentCall {
  readonly path: string;
  /**
   * Returns the lines for which the user has already sent an order with this call. The order is still running, or it
   * may have succeeded. A line begins with an id or a domain.
   */
  findUnconfirmed(lines: readonly string[]): Promise<ReadonlySet<string>>;
  /**
   * Asks the user one question about all items that the server may already have done. If the user wants to repeat them,
   * they can be sent without another question until `signal` is aborted.
   */
  confirmRepeats<Item>(items: readonly Item[], signal: AbortSignal): Promise<ConfirmedItems<Item>>;
}

export interface ConfirmedItems<Item> {
  /** The items that can be sent. Empty if the user has cancelled. */
  readonly wanted: readonly Item[];
  /**
   * The items whose last order got no reply. If the user has agreed to send them again, `wanted` contains all of them.
   * Otherwise, it contains none of them.
   */
  readonly unknown: readonly Item[];
}

/**
 * For an order that contains all items in one request. Asks the user about the items that the server may already have
 * done, and calls `send` with the items that the user wants to order. Throws `Cancelled` if there are none.
 */
export async function sendWanted<Item, Result>(
  call: IdempotentCall,
  items: readonly Item[],
  send: (wanted: readonly Item[]) => Promise<Result>,
): Promise<Result> {
  const end = new AbortController();
  try {
    const { wanted } = await call.confirmRepeats(items, end.signal);
    if (wanted.length === 0) throw new Cancelled();
    return await send(wanted);
  } finally {
    end.abort();
  }
}

/**
 * A page with items that the user is about to order. This is a form, or a page that checks the items of a form first.
 */
export interface OrderPage {
  readonly closeSignal: AbortSignal;
  readonly consent?: { isGiven: boolean };
  /** The place of the page in the stack, with its address. Undefined if the logic is only a part of a page. */
  readonly entry?: {
    /**
     * Call this when the page opens. If an order then succeeds, the browser's forward key doesn't open the page again,
     * because its old address still contains the ordered items.
     */
    expireOnOrders(): void;
    /**
     * Removes these ids and domains from the query of the page's address. For example, removing "a.com" changes
     * "?data=a.com,b.com" to "?data=b.com". By default, removes the whole query.
     */
    removeFromAddress(targets?: ReadonlySet<string>): void;
  };
}

/**
 * A form, and the calls that order its items. Another page may send these calls, such as the page that checks the
 * domains.
 */
export type FormCalls = readonly [form: OrderPage, ...calls: readonly IdempotentCall[]];

/**
 * Returns the ids and domains that can identify an item in a request, converted with `toCompareKey`. The item is a row,
 * or a line that begins with a domain.
 */
export const targetsOfItem = (item: unknown): readonly string[] =>
  (isJsonObject(item) ? [item.id, item.ym, item.domain] : [item])
    .map((name) => domainKeyOf(text(name)))
    .filter(Boolean);

interface BatchPage {
  /** The ids and domains of the items that the batch sends. */
  readonly names: ReadonlySet<string>;
  /** Aborted when the user leaves the page. Undefined if the batch continues after its page was closed. */
  readonly page: AbortSignal | undefined;
}

/**
 * The running batches with their pages. The requests of a batch have no `signal`, because they continue when the page
 * is closed. But before the HTTP client sends a request, it looks here whether the page is still open.
 */
export const batchPages = new Set<BatchPage>();

/**
 * Calls `leave` whenever the server has done an order with one of these calls. It doesn't matter which page or browser
 * tab has sent the order. `leave` must remove the ordered items from the form, so that the user doesn't order them
 * again by mistake. It returns false if the form didn't contain the ordered items.
 *
 * The items are also removed from the address of the page, because a reload fills the form from the address. The user's
 * consent is reset, because it was only for this order.
 */
export function onSuccess(
  [form, ...calls]: FormCalls,
  leave: (done: OperationsDone) => boolean | void | Promise<unknown>,
): void {
  form.entry?.expireOnOrders();
  operationsDone.subscribe((done) => {
    if (!calls.some((call) => call.path === done.path)) return;
    form.entry?.removeFromAddress(done.targets);
    if (leave(done) !== false && form.consent) form.consent.isGiven = false;
  }, form.closeSignal);
}
