import { toCompareKey } from '#/base/domain_names';
import { sum } from '#/base/money';
import { BatchRun, isPending, type Outcome, perItem } from './batch_run';
import type { IdempotentCall } from './idempotent_call';
import type { LoadOptions } from './loadable';
import { PagedList } from './paged_list';
import { derived, state } from './state';

/** What the server thinks of one item: 1 is yes. */
export interface CheckResult {
  readonly code: number;
  readonly msg: string;
}

/** A line that is checked, and what came of it. */
export type CheckedLine<Answer> = Outcome<string, Answer>;

interface ChecksSpec<Answer> {
  /** Domains, or lines that begin with one. */
  readonly lines: readonly string[];
  readonly check: (line: string, options: LoadOptions) => Promise<Answer>;
  /** The call that does it in the end: what that may have done already is marked, and selected only by itself. */
  readonly idempotentCall: IdempotentCall;
  /** What the answer wants for it; nothing when it names no price. */
  readonly fee?: (answer: NoInfer<Answer>) => number | undefined;
  readonly signal: AbortSignal;
}

/** Equal for each spelling of a domain; of what stands behind it, such as a code, every letter counts. */
function keyOf(line: string): string {
  const [domain, ...more] = line.split('|');
  return [toCompareKey(domain!), ...more].join('|');
}

/**
 * What the server thinks of each line before it is sent: whether it takes it, and for how much. One is asked about after
 * another, and only those that the server takes can be selected. `CheckPage` shows them.
 */
export class Checks<Answer extends CheckResult> {
  private readonly run: BatchRun<string, Answer>;
  readonly list: PagedList<CheckedLine<Answer>>;
  @state private accessor unconfirmed: ReadonlySet<string> = new Set();

  constructor(private readonly spec: ChecksSpec<Answer>) {
    const { lines, check, idempotentCall, signal } = spec;
    const send = async (line: string): Promise<Answer> => {
      if (await idempotentCall.isUnconfirmed(line)) this.unconfirmed = new Set([...this.unconfirmed, line]);
      return check(line, { signal, quiet: true, canRetry: true });
    };
    this.run = new BatchRun<string, Answer>({ items: lines, send: perItem(send), signal, isReadOnly: true });
    this.list = new PagedList<CheckedLine<Answer>>({
      rows: () => this.run.outcomes,
      key: ({ id }) => String(id),
      selectionKey: ({ item }) => keyOf(item),
      canSelect: ({ result }) => result?.code === 1,
      manualOnly: (check) => this.isUnconfirmed(check),
    });
  }

  /** Asks about all that have no answer: at first, and again after a failure or a captcha that was closed. */
  start(): Promise<void> {
    return this.run.retry(...this.run.outcomes.filter(({ state }) => state !== 'answered'));
  }

  @derived get selected(): readonly CheckedLine<Answer>[] {
    return this.list.selection.selected;
  }
  /** So many have no answer yet: whoever wants all has to wait for them. */
  @derived get pendingCount(): number {
    return this.run.outcomes.filter(isPending).length;
  }
  /** What the chosen ones cost together, as far as that is known. */
  @derived get total(): number {
    return sum(this.selected.map((check) => this.feeOf(check) ?? 0));
  }

  /** Nobody knows whether it was done already. */
  isUnconfirmed({ item }: CheckedLine<Answer>): boolean {
    return this.unconfirmed.has(item);
  }

  feeOf({ result }: CheckedLine<Answer>): number | undefined {
    return result && this.spec.fee?.(result);
  }

  remove(check: CheckedLine<Answer>): void {
    this.run.remove(check);
  }
}
