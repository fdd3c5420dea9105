import { toCompareKey } from '#/base/domain_names';
import { isSource, text } from '#/base/record';
import { ordersDone } from '#/base/topics';

/** A call of the API that pays for something, gives it away or does it for good, `once`. */
export interface Ordering {
  readonly path: string;
  /** Whether this may have been done already, or is about to be. */
  isUnsure(thing: string): Promise<boolean>;
  /**
   * Asks about all of these that may have been done already, and answers those that the user doesn't want done again, or
   * nothing when none of all is to go. The others are not asked about once more `until` they are sent.
   */
  declined<Item>(items: readonly Item[], until: AbortSignal): Promise<readonly Item[] | undefined>;
}

interface OrderForm {
  readonly closed: AbortSignal;
  readonly consent?: { given: boolean };
}

/** A form, and the calls that it leads to in the end. */
export type Orders = readonly [form: OrderForm, ...calls: readonly Ordering[]];

/** By what an order may name a row, or a line that begins with a domain. */
export const namesOf = (item: unknown): readonly string[] =>
  (isSource(item) ? [item.id, item.ym, item.domain] : [item])
    .map((name) => toCompareKey(text(name).split('|')[0]!))
    .filter(Boolean);

/**
 * What is done leaves its form, on whichever page it was sent, and takes the consent with it: nobody sends it again unasked.
 * `leave` gets the ids and domains, by `toCompareKey`.
 */
export function whenDone([form, ...calls]: Orders, leave: (things: ReadonlySet<string>) => void): void {
  ordersDone.follow(({ path, things }) => {
    if (!calls.some((call) => call.path === path)) return;
    if (form.consent) form.consent.given = false;
    leave(things);
  }, form.closed);
}
