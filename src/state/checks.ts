import { domainKeyOf, toCompareKey } from '#/base/domain_names';
import { sum } from '#/base/money';
import { BatchRun, perItem } from './batch_run';
import { type IdempotentCall, onSuccess, type OrderPage } from './idempotent_call';
import type { LoadOptions } from './loadable';
import { isPending, type Outcome } from './outcomes';
import { PagedList } from './paged_list';
import { derived, state } from './state';

// Checks domains before the user orders something for them, such as a renewal.

/** The server's answer for one item. Code 1 means that it accepts the item. */
export interface CheckResult {
  readonly code: number;
  readonly msg: string;
}

/** A line and the result of its check. */
export type CheckedLine<Answer> = Outcome<string, Answer>;

interface ChecksSpec<Answer> {
  /** Domains, or lines that begin with a domain. */
  readonly lines: readonly string[];
  readonly check: (line: string, options: LoadOptions) => Promise<Answer>;
  /**
   * The call with which the user later orders the selected lines. If the server may already have done this order for a
   * line, the line is marked, and "select all" skips it. But if all lines are marked, "select all" selects all of them.
   */
  readonly idempotentCall: IdempotentCall;
  /** Returns the price in an answer, or undefined if there is none. */
  readonly fee?: (answer: NoInfer<Answer>) => number | undefined;
  /** Whether a line can be selected only if its fee is known, because the user has to pay the fee. By default false. */
  readonly needsFee?: boolean;
  readonly page: OrderPage;
}

/**
 * Returns the same key for all spellings of a domain. The text after the domain, such as a transfer code, is
 * case-sensitive.
 */
function keyOf(line: string): string {
  const [domain, ...more] = line.split('|');
  return [toCompareKey(domain!), ...more].join('|');
}

/**
 * Asks the server about each line before the user submits it: whether the server accepts the line, and for which price.
 * The lines are checked one after another, and only accepted lines can be selected. `CheckPage` shows them.
 */
export class Checks<Answer extends CheckResult> {
  private readonly run: BatchRun<string, Answer>;
  readonly list: PagedList<CheckedLine<Answer>>;
  @state private accessor unconfirmed: ReadonlyMap<string, boolean> = new Map();
  /** The domains for which the order has succeeded since the page was opened. */
  @state private accessor done: ReadonlySet<string> = new Set();

  constructor(private readonly spec: ChecksSpec<Answer>) {
    const { lines, check, idempotentCall, page } = spec;
    const signal = page.closeSignal;
    const keys = new Map(lines.map((line) => [line, keyOf(line)])); // cached: the list reads all keys after each reply
    const send = (line: string) => check(line, { signal, quiet: true, canRetry: true });
    this.run = new BatchRun<string, Answer>({
      items: lines,
      send: perItem(send),
      isSuccess: (result) => result.code >= 1 && !this.lacksFee({ result }),
      signal,
      isReadOnly: true,
    });
    this.list = new PagedList<CheckedLine<Answer>>({
      rows: () => this.run.outcomes,
      key: ({ id }) => String(id),
      selectionKey: ({ item }) => keys.get(item)!,
      canSelect: (check) => check.result?.code === 1 && !this.isDone(check) && !this.lacksFee(check),
      manualOnly: (check) => this.isUnconfirmed(check),
    });
    onSuccess([page, idempotentCall], ({ targets }) => {
      this.done = new Set([...this.done, ...targets]);
    });
  }

  /**
   * Checks the lines that have no answer yet, and the lines whose answer lacks the fee. Called when the page opens.
   * Called again after a failure, or after the user has closed a captcha.
   */
  async start(): Promise<void> {
    const { idempotentCall, lines } = this.spec;
    const mark = async () => {
      this.unconfirmed = await idempotentCall.findUnconfirmed(lines);
    };
    await Promise.all([
      mark(),
      this.run.retry(...this.run.outcomes.filter((each) => each.state !== 'answered' || this.lacksFee(each))),
    ]);
  }

  @derived get selected(): readonly CheckedLine<Answer>[] {
    return this.list.selection.selected;
  }
  /** The number of lines that are still being checked. "Select all" isn't available until it is 0. */
  @derived get pendingCount(): number {
    return this.run.outcomes.filter(isPending).length;
  }
  /** The total price of the selected lines. Lines without a known price count as 0. */
  @derived get total(): number {
    return sum(this.selected.map((check) => this.feeOf(check) ?? 0));
  }

  /** Whether the server may already have done the order for this line, although the user doesn't know its result. */
  isUnconfirmed(check: CheckedLine<Answer>): boolean {
    return this.unconfirmed.has(check.item) && !this.isDone(check);
  }
  /** Whether the order for an unconfirmed line is known to have succeeded. */
  hasSucceeded({ item }: CheckedLine<Answer>): boolean {
    return this.unconfirmed.get(item) === true;
  }

  /**
   * Whether the order for this line has succeeded since the page was opened. It may have been sent from another page.
   */
  isDone({ item }: CheckedLine<Answer>): boolean {
    return this.done.has(domainKeyOf(item));
  }

  feeOf({ result }: Pick<CheckedLine<Answer>, 'result'>): number | undefined {
    return result && this.spec.fee?.(result);
  }

  /** Whether the server accepts the line, but hasn't sent the fee that the user would pay. */
  lacksFee(check: Pick<CheckedLine<Answer>, 'result'>): boolean {
    return !!this.spec.needsFee && check.result?.code === 1 && this.feeOf(check) === undefined;
  }

  remove(check: CheckedLine<Answer>): void {
    this.run.remove(check);
  }
}
