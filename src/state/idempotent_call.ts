import { Cancelled } from '#/base/failure';
import { type OperationsDone, operationsDone } from '#/base/topics';
import type { Tap } from './tap';

/**
 * A call of the API that sends orders. An order is a request that must not be sent twice by mistake, such as a payment.
 *
 * The call has an `idempotencyKey`: the names of the request fields that contain its targets. A target is an ordered
 * item, for example the domain that is renewed. If a second order has the same path, `operation` and target, it repeats
 * the first one. `network/order_guard.ts` decides whether it is sent.
 */
export interface IdempotentCall {
  readonly path: string;
  /**
   * Returns the lines for which the user has already sent an order with this call, if they may not know its result. The
   * values say whether the order has succeeded. Otherwise, its result is unknown. A line begins with an id or a domain.
   */
  findUnconfirmed(lines: readonly string[]): Promise<ReadonlyMap<string, boolean>>;
  /**
   * Asks the user one question about all items whose last order may be repeated by mistake. The question closes when
   * `signal` aborts. If `signal` is already aborted, the app asks nothing, and these items can't be sent.
   */
  confirmRepeats<Item>(
    items: readonly Item[],
    options?: { readonly tap: Tap; readonly signal: AbortSignal | undefined },
  ): Promise<ConfirmedItems<Item>>;
}

export interface ConfirmedItems<Item> {
  /** The items that can be sent. Empty if the user has cancelled. */
  readonly wanted: readonly Item[];
  /**
   * The items that the question was about, and whether their last order has succeeded. Otherwise, its result is unknown.
   * If the user has agreed to send them again, `wanted` contains all of them. Otherwise, it contains none of them.
   */
  readonly repeats: ReadonlyMap<Item, boolean>;
}

/**
 * A request of a batch isn't sent, because some of its items were ordered elsewhere while they were waiting. The batch
 * must leave them out.
 */
export class OrderedElsewhere extends Cancelled {
  /** `targets` contains the items, and whether their order has succeeded. Otherwise, its result is unknown. */
  constructor(readonly targets: ReadonlyMap<string, boolean>) {
    super();
  }
}

/**
 * For an order that contains all items in one request. Asks the user about the items that the server may already have
 * done, and calls `send` with the items that the user wants to order. Throws `Cancelled` if there are none. `call` must
 * be bound to the page:
 *
 *     await sendWanted(this.whileOpen(offerExchange), domains, (wanted) => …);
 */
export async function sendWanted<Item, Result>(
  call: IdempotentCall,
  items: readonly Item[],
  send: (wanted: readonly Item[]) => Promise<Result>,
): Promise<Result> {
  const { wanted } = await call.confirmRepeats(items);
  if (wanted.length === 0) throw new Cancelled();
  return send(wanted);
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
 * Calls `clear` whenever the server has done an order with one of these calls. It doesn't matter which page has sent the
 * order. `clear` must remove the ordered items from the form, so that the user doesn't order them again by mistake. It
 * returns false if the form didn't contain the ordered items.
 *
 * The items are also removed from the address of the page, because a reload fills the form from the address. The user's
 * consent is reset, because it was only for this order.
 */
export function onSuccess(
  [form, ...calls]: FormCalls,
  clear: (done: OperationsDone) => boolean | void | Promise<unknown>,
): void {
  operationsDone.subscribe((done) => {
    if (!calls.some((call) => call.path === done.path)) return;
    form.entry?.removeFromAddress(done.targets);
    if (clear(done) !== false && form.consent) form.consent.isGiven = false;
  }, form.closeSignal);
}
