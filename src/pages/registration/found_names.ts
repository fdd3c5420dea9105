import {
  Availability,
  type FoundDomain,
  getAvailability,
  registerDomain,
  registrationPrice,
} from '#/api/registration';
import { toCompareKey } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { sum } from '#/base/money';
import type { Infer } from '#/base/record';
import { operationsDone } from '#/base/topics';
import { uniqueByDomain } from '#/base/unique_by_domain';
import { HostError } from '#/platform/host';
import { BatchRun, derived, isPending, type Outcome, PagedList, perItem, state, watch } from '#/state';
import type { SortType } from './orders';
import { notePrice } from './premium_prices';

type Item = Infer<typeof FoundDomain>;

/** A name that was found, with its availability. */
export type FoundName = Outcome<Item, Availability>;

/** The kinds of names. The index is the server's `zt`. Unknown values of `zt` count as 0. */
export const KINDS = ['其他', '未注册', '已注册', '出售中', '竞价中', '预订中'] as const;
export const FREE = 1;
const TAKEN = 2;

interface Shown {
  readonly names: readonly FoundName[];
  readonly kindOf: ReadonlyMap<string, number>;
}

/**
 * The names that a search has found, and their availability. Each name needs its own request. Up to 20 requests run at
 * once.
 * All tabs, the filter and the selection use this data.
 */
export class FoundNames {
  private readonly run: BatchRun<Item, Availability>;
  readonly all: PagedList<FoundName>;
  /**
   * The kind of each name, from its first reply. Later replies don't change it: otherwise a row could move to another
   * tab just when the user taps it.
   */
  private readonly kindOf = new Map<string, number>();
  @state private accessor shown: Shown = { names: [], kindOf: new Map() };
  /** The names that the user has registered since the search. */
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
      // The server also suggests similar and recommended names. They can include names that the user has searched for,
      // so duplicates are removed.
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
    const draw = (names: readonly FoundName[]) => {
      this.shown = { names, kindOf: new Map(this.kindOf) };
    };
    watch(() => this.run.outcomes, draw, signal);
    operationsDone.subscribe(({ path, targets }) => {
      if (path === registerDomain.path) this.registered = new Set([...this.registered, ...targets]);
    }, signal);
  }

  /** Requests the availability of all names whose availability isn't known yet. */
  ask(): Promise<void> {
    return this.run.send();
  }
  askAgain(name: FoundName): Promise<void> {
    return this.run.retry(name);
  }
  @derived get isAsking(): boolean {
    return this.shown.names.some(isPending);
  }

  statusOf({ item: { ym }, result }: FoundName): Availability | undefined {
    if (!this.registered.has(toCompareKey(ym))) return result;
    return Availability.parse({ ...result, ym, code: 1, msg: KINDS[TAKEN], zt: TAKEN });
  }

  /** Returns why the availability of the name is unknown. For a name whose request got no valid reply. */
  reasonOf({ failure }: FoundName): string {
    if (!failure?.message) return t('查询失败');
    if (!(failure.cause instanceof HostError)) return t('网络异常');
    return failure.cause.fault.endsWith('timeout') ? t('请求超时') : t('网络连接失败');
  }

  /** The kinds of the found names, in the order in which they first occur. */
  @derived get kinds(): readonly number[] {
    return [...new Set(this.shown.kindOf.values())];
  }
  /** Returns the list with the names of one kind. This list and `all` have the same selection. */
  partOf(kind: number): PagedList<FoundName> {
    const { all, parts } = this;
    const rows = () => all.rows.filter(({ item }) => this.shown.kindOf.get(item.ym) === kind);
    const part = parts.get(kind) ?? new PagedList({ rows, key: all.key, selection: all.selection });
    parts.set(kind, part);
    return part;
  }

  /** The total price of the selected names. An unknown price counts as 0. */
  @derived get total(): number {
    return sum(this.all.selection.selected.map(({ result }) => registrationPrice(result!) ?? 0));
  }

  sort(order: SortType): void {
    this.order = order;
    const priceOf = ({ result }: FoundName) => (result && registrationPrice(result)) ?? 0;
    const sign = { defaultSort: 0, priceAsc: 1, priceDesc: -1 }[order];
    this.all.transformRows = (names) => names.toSorted((a, b) => sign * (priceOf(a) - priceOf(b)));
  }
}
