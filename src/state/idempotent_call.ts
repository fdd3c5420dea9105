import { toCompareKey } from '#/base/domain_names';
import { isJsonObject, text } from '#/base/record';
import { operationsDone } from '#/base/topics';

/** A call of the API that pays for something, gives it away or does it for good: it has an `idempotencyKey`. */
export interface IdempotentCall {
  readonly path: string;
  /** Whether this may have been done already, or is about to be. */
  isUnconfirmed(target: string): Promise<boolean>;
  /**
   * Asks about all of these that may have been done already, and answers those that the user doesn't want done again, or
   * nothing when none of all is to go. The others are not asked about again until `signal` ends.
   */
  confirmRepeats<Item>(items: readonly Item[], signal: AbortSignal): Promise<readonly Item[] | undefined>;
}

interface CallingForm {
  readonly closeSignal: AbortSignal;
  readonly consent?: { isGiven: boolean };
}

/** A form, and the calls that it leads to in the end. */
export type FormCalls = readonly [form: CallingForm, ...calls: readonly IdempotentCall[]];

/** By what an order may name a row, or a line that begins with a domain. */
export const targetsOfItem = (item: unknown): readonly string[] =>
  (isJsonObject(item) ? [item.id, item.ym, item.domain] : [item])
    .map((name) => toCompareKey(text(name).split('|')[0]!))
    .filter(Boolean);

/**
 * What is done leaves its form, on whichever page it was sent, and takes the consent with it: nobody sends it again unasked.
 * `leave` gets the ids and domains, by `toCompareKey`.
 */
export function onSuccess([form, ...calls]: FormCalls, leave: (targets: ReadonlySet<string>) => void): void {
  operationsDone.subscribe(({ path, targets }) => {
    if (!calls.some((call) => call.path === path)) return;
    if (form.consent) form.consent.isGiven = false;
    leave(targets);
  }, form.closeSignal);
}
