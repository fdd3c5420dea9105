import { toCompareKey } from '#/base/domain_names';
import { isJsonObject, text } from '#/base/record';
import { operationsDone } from '#/base/topics';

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
   * Whether the server may already have done this call for `target`, or the call is in flight. `target` is an id or a
   * domain.
   */
  isUnconfirmed(target: string): Promise<boolean>;
  /**
   * Asks the user one question about all items that the server may already have done.
   *
   * Returns the items that the user doesn't want to repeat: the caller must skip them. The list is empty if all items
   * can be sent. Undefined means that the user has cancelled, and nothing may be sent. Items that the user wants to
   * repeat can be sent without another question until `signal` is aborted.
   */
  confirmRepeats<Item>(items: readonly Item[], signal: AbortSignal): Promise<readonly Item[] | undefined>;
}

interface CallingForm {
  readonly closeSignal: AbortSignal;
  readonly consent?: { isGiven: boolean };
}

/**
 * A form, and the calls that finally send its content. Another page may send them, such as the page that checks the
 * domains.
 */
export type FormCalls = readonly [form: CallingForm, ...calls: readonly IdempotentCall[]];

/**
 * Returns the ids and domains that can identify an item in a request, converted with `toCompareKey`. The item is a row,
 * or a line that begins with a domain.
 */
export const targetsOfItem = (item: unknown): readonly string[] =>
  (isJsonObject(item) ? [item.id, item.ym, item.domain] : [item])
    .map((name) => toCompareKey(text(name).split('|')[0]!))
    .filter(Boolean);

/**
 * Calls `leave` whenever the server has done one of the calls, no matter which page sent it. `leave` must remove these
 * targets from the form, so that the user doesn't send them again by mistake. `targets` are ids and domains, converted
 * with `toCompareKey`.
 *
 * The user's consent in the form is reset too: it was only for this call.
 */
export function onSuccess([form, ...calls]: FormCalls, leave: (targets: ReadonlySet<string>) => void): void {
  operationsDone.subscribe(({ path, targets }) => {
    if (!calls.some((call) => call.path === path)) return;
    if (form.consent) form.consent.isGiven = false;
    leave(targets);
  }, form.closeSignal);
}
