import { toCompareKey } from '#/base/domain_names';
import { sum } from '#/base/money';
import { BatchRun, each, isUnderWay, type Outcome } from './batch_run';
import type { LoadManner } from './loading';
import type { Ordering } from './orders';
import { PagedList } from './paged_list';
import { derived, state } from './state';

/** What the server thinks of one item: 1 is yes. */
export interface Verdict {
  readonly code: number;
  readonly msg: string;
}

/** A line that is checked, and what came of it. */
export type Checked<Answer> = Outcome<string, Answer>;

interface ChecksSpec<Answer> {
  /** Domains, or lines that begin with one. */
  readonly lines: readonly string[];
  readonly ask: (line: string, manner: LoadManner) => Promise<Answer>;
  /** The call that does it in the end: what that may have done already is marked, and ticked only by itself. */
  readonly order: Ordering;
  /** What the answer wants for it; nothing when it names no price. */
  readonly fee?: (answer: NoInfer<Answer>) => number | undefined;
  readonly until: AbortSignal;
}

/** Equal for each spelling of a domain; of what stands behind it, such as a code, every letter counts. */
function keyOf(line: string): string {
  const [domain, ...more] = line.split('|');
  return [toCompareKey(domain!), ...more].join('|');
}

/**
 * What the server thinks of each line before it is sent: whether it takes it, and for how much. One is asked about after
 * another, and only those that the server takes can be ticked. `CheckPage` shows them.
 */
export class Checks<Answer extends Verdict> {
  private readonly run: BatchRun<string, Answer>;
  readonly list: PagedList<Checked<Answer>>;
  @state private accessor unsure: ReadonlySet<string> = new Set();

  constructor(private readonly spec: ChecksSpec<Answer>) {
    const { lines, ask, order, until } = spec;
    const send = async (line: string): Promise<Answer> => {
      if (await order.isUnsure(line)) this.unsure = new Set([...this.unsure, line]);
      return ask(line, { signal: until, quiet: true, mayRepeat: true });
    };
    this.run = new BatchRun<string, Answer>({ items: lines, send: each(send), until, onlyAsks: true });
    this.list = new PagedList<Checked<Answer>>({
      rows: () => this.run.outcomes,
      key: ({ id }) => String(id),
      alike: ({ item }) => keyOf(item),
      selectable: ({ result }) => result?.code === 1,
      alone: (check) => this.isUnsure(check),
    });
  }

  /** Asks about all that have no answer: at first, and again after a failure or a captcha that was closed. */
  start(): Promise<void> {
    return this.run.sendAgain(...this.run.outcomes.filter(({ state }) => state !== 'answered'));
  }

  @derived get chosen(): readonly Checked<Answer>[] {
    return this.list.ticks.chosen;
  }
  /** So many have no answer yet: whoever wants all has to wait for them. */
  @derived get coming(): number {
    return this.run.outcomes.filter(isUnderWay).length;
  }
  /** What the chosen ones cost together, as far as that is known. */
  @derived get total(): number {
    return sum(this.chosen.map((check) => this.feeOf(check) ?? 0));
  }

  /** Nobody knows whether it was done already. */
  isUnsure({ item }: Checked<Answer>): boolean {
    return this.unsure.has(item);
  }

  feeOf({ result }: Checked<Answer>): number | undefined {
    return result && this.spec.fee?.(result);
  }

  drop(check: Checked<Answer>): void {
    this.run.drop(check);
  }
}
