import { Availability, type FoundDomain, getAvailability, registrationPrice } from '#/api/registration';
import { toCompareKey } from '#/base/domain_names';
import { sum } from '#/base/money';
import type { Infer } from '#/base/record';
import { registrationsEnded } from '#/base/topics';
import { uniqueByDomain } from '#/base/unique_by_domain';
import { BatchRun, derived, isPending, type Outcome, PagedList, perItem, state, watch } from '#/state';
import type { SortType } from './orders';
import { notePrice } from './premium_prices';

type Item = Infer<typeof FoundDomain>;

/** A name that fits a query, and what the registrar says of it. */
export type FoundName = Outcome<Item, Availability>;

/** What the registrar says can become of a name, by `zt`; 0 stands for all else. */
export const KINDS = ['其他', '未注册', '已注册', '出售中', '竞价中', '预订中'] as const;
export const FREE = 1;
const TAKEN = 2;

/** So often they are drawn anew while answers come: not for each of hundreds. */
const PACE_MS = 100;

interface Shown {
  readonly names: readonly FoundName[];
  readonly kindOf: ReadonlyMap<string, number>;
}

/**
 * The names that fit a query. How each stands is asked for one by one, many at once; whatever shows them has it from here:
 * every tab, the filter, and what is chosen.
 */
export class FoundNames {
  private readonly run: BatchRun<Item, Availability>;
  readonly all: PagedList<FoundName>;
  /** To which kind each name went with its first answer. It stays there, so that nothing moves under a finger. */
  private readonly kindOf = new Map<string, number>();
  @state private accessor shown: Shown = { names: [], kindOf: new Map() };
  private drawing: ReturnType<typeof setTimeout> | undefined;
  /** What the user has registered since. */
  @state private accessor registered: ReadonlySet<string> = new Set();
  @state accessor order: SortType = 'defaultSort';
  private readonly parts = new Map<number, PagedList<FoundName>>();

  constructor(items: readonly Item[], signal: AbortSignal) {
    const ask = async ({ key, ym }: Item): Promise<Availability> => {
      const answer = await getAvailability.with({ signal, canRetry: true })(key, ym);
      const kind = answer.zt in KINDS ? answer.zt : 0;
      if (!this.kindOf.has(ym)) this.kindOf.set(ym, kind);
      if (answer.code === 1) notePrice({ ...answer, ym });
      return { ...answer, ym };
    };
    this.run = new BatchRun({
      // Similar names, and those that are recommended, may be among those that were asked for.
      items: uniqueByDomain(items, ({ ym }) => ym),
      send: perItem(ask),
      isSuccess: ({ code }) => code === 1,
      concurrency: 20,
      signal,
      isReadOnly: true,
    });
    this.all = new PagedList<FoundName>({
      rows: () => this.shown.names,
      key: ({ id }) => String(id),
      canSelect: (name) => this.statusOf(name)?.zt === FREE,
    });
    const drawSoon = () => {
      this.drawing ??= setTimeout(() => this.draw(), PACE_MS);
    };
    watch(() => this.run.outcomes, drawSoon, signal);
    registrationsEnded.subscribe((results) => {
      const done = results.filter(({ code }) => code >= 1).map(({ ym }) => toCompareKey(ym));
      this.registered = new Set([...this.registered, ...done]);
    }, signal);
  }

  /** Asks about all that have no answer. */
  ask(): Promise<void> {
    const asked = this.run.send();
    this.draw();
    return asked;
  }
  askAgain(name: FoundName): Promise<void> {
    const asked = this.run.retry(name);
    this.draw();
    return asked;
  }
  @derived get asking(): boolean {
    return this.shown.names.some(isPending);
  }

  private draw(): void {
    clearTimeout(this.drawing);
    this.drawing = undefined;
    this.shown = { names: this.run.outcomes, kindOf: new Map(this.kindOf) };
  }

  statusOf({ item: { ym }, result }: FoundName): Availability | undefined {
    if (!this.registered.has(toCompareKey(ym))) return result;
    return Availability.parse({ ...result, ym, code: 1, msg: KINDS[TAKEN], zt: TAKEN });
  }

  /** In the order in which the first name of each has come. */
  @derived get kinds(): readonly number[] {
    return [...new Set(this.shown.kindOf.values())];
  }
  /** The names of one kind. Their selection is that of the whole list. */
  partOf(kind: number): PagedList<FoundName> {
    const { all, parts } = this;
    const rows = () => all.rows.filter(({ item }) => this.shown.kindOf.get(item.ym) === kind);
    const part = parts.get(kind) ?? new PagedList({ rows, key: all.key, selection: all.selection });
    parts.set(kind, part);
    return part;
  }

  /** What the chosen ones cost together. */
  @derived get total(): number {
    return sum(this.all.selection.selected.map(({ result }) => registrationPrice(result!)));
  }

  sort(order: SortType): void {
    this.order = order;
    const priceOf = ({ result }: FoundName) => (result ? registrationPrice(result) : 0);
    const sign = { defaultSort: 0, priceAsc: 1, priceDesc: -1 }[order];
    this.all.transformRows = (names) => names.toSorted((a, b) => sign * (priceOf(a) - priceOf(b)));
  }
}
