import { toCompareKey } from '#/base/domain_names';
import { Cancelled } from '#/base/failure';
import { isJsonObject, text } from '#/base/record';
import { type OperationsDone, operationsDone } from '#/base/topics';

/**
 * A call of the API that must not be done twice by mistake, such as a payment.
 *
 * The call has an `idempotencyKey`: the names of the request fields that identify its targets. A target is what the
 * call changes, for example the domain that is renewed. Requests with the same path and the same target count as the
 * same operation.
 *
 * If no reply comes, the operation is unconfirmed: the server may have done it or not. The user is then asked before it
 * is sent again. `network/idempotency.ts` implements this.
 */
export interface IdempotentCall {
  readonly path: string;
  /**
   * Returns those lines for which the server may already have done this call, or the call is in flight. A line begins
   * with an id or a domain.
   */
  findUnconfirmed(lines: readonly string[]): Promise<ReadonlySet<string>>;
  /**
   * Asks the user one question about all items that the server may already have done. Items that the user wants to
   * repeat can be sent without another question until `signal` is aborted.
   */
  confirmRepeats<Item>(items: readonly Item[], signal: AbortSignal): Promise<ConfirmedItems<Item>>;
}

export interface ConfirmedItems<Item> {
  /** The items that can be sent. Empty if the user has cancelled. */
  readonly wanted: readonly Item[];
  /** The items whose last order got no reply. The user wants to repeat either all of them or none. */
  readonly unknown: readonly Item[];
}

/**
 * For a request that contains all items. Asks the user about the items that the server may already have done, and calls
 * `send` with the items that the user wants to send. Throws `Cancelled` if there are none.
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

/** A page with items that are about to be ordered: a form, or a page that checks them first. */
export interface OrderPage {
  readonly closeSignal: AbortSignal;
  readonly consent?: { isGiven: boolean };
  /** The address of the page. Undefined if the logic is only a part of a page. */
  readonly entry?: {
    /** Notes that this page must not open again by its old address after an order has succeeded. */
    expireOnOrders(): void;
    /** Removes these ids and domains from the address. By default, removes all arguments. */
    removeFromAddress(targets?: ReadonlySet<string>): void;
  };
}

/**
 * A form, and the calls that finally send its content. Another page may send them, such as the page that checks the
 * domains.
 */
export type FormCalls = readonly [form: OrderPage, ...calls: readonly IdempotentCall[]];

/**
 * Returns the ids and domains that can identify an item in a request, converted with `toCompareKey`. The item is a row,
 * or a line that begins with a domain.
 */
export const targetsOfItem = (item: unknown): readonly string[] =>
  (isJsonObject(item) ? [item.id, item.ym, item.domain] : [item])
    .map((name) => toCompareKey(text(name).split('|')[0]!))
    .filter(Boolean);

interface BatchPage {
  /** The ids and domains of the items that the batch sends. */
  readonly names: ReadonlySet<string>;
  /** Aborted when the user leaves the page. Undefined if the batch continues after that. */
  readonly page: AbortSignal | undefined;
}

/**
 * The running batches. Their requests have no `signal`, because the batch reports what has happened to each item. So the
 * HTTP client finds here whether the user has left the page of a request that isn't sent yet.
 */
export const batchPages = new Set<BatchPage>();

/**
 * Calls `leave` whenever the server has done one of the calls, no matter which page or browser tab sent it. `leave` must
 * remove the ordered items from the form, so that the user doesn't send them again by mistake. If the order didn't
 * concern the content of this form, `leave` returns false.
 *
 * The items also leave the address of the page, because a reload fills the form from it. The user's consent is reset: it
 * was only for this order.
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
