import { useEffect } from 'preact/hooks';
import { getAdvancedFilter } from '#/api/search/advanced_filter';
import { chips, recover } from '#/base/advanced_filter';
import { KVDebounce } from '#/base/debounce';
import {
  type DomainAllListPageParams,
  type DomainFilterReturnParams,
  type FilterChip,
  wordsChip,
} from '#/base/filter_params';
import type { FilterType } from '#/base/filter_type';
import { has, removeAll } from '#/base/linked_conditions';
import { type Source, text } from '#/base/record';
import { hkString, t } from '#/base/texts';
import { open, type Place } from '#/navigation';
import { advancedFilter } from '#/pages/search/routes';
import { action, batch, derived, state } from '#/state';
import { ask, Conditions } from '#/ui';

interface FilterSpec {
  /** The list that is filtered: each has a form of its own. */
  readonly type: FilterType;
  /** What the page was opened with. */
  readonly start?: DomainAllListPageParams;
  /** Loads the list anew with these conditions. */
  readonly search: (map: Source) => unknown;
  /** Puts back what the page itself has beside them. */
  readonly onReset?: () => void;
}

/** Several conditions that are taken off soon after each other cost one request. */
const PAUSE_MS = 300;

/**
 * The conditions of a list, for its requests and in words. The list begins with them:
 *
 *     readonly filter = new DomainListFilter(this, {
 *       type: 'onePrice',
 *       start: this.args.data,
 *       search: (map) => this.listings.search(map),
 *     });
 *     readonly listings = new PagedList({ load: getOnePriceList, key, query: this.filter.map });
 */
export class DomainListFilter {
  @state accessor map: Source;
  @state accessor items: readonly FilterChip[];
  private readonly later: KVDebounce;

  constructor(
    page: Pick<Place, 'closed'>,
    private readonly spec: FilterSpec,
  ) {
    const { map, list } = spec.start?.returnParams ?? { map: {}, list: [] };
    this.map = map;
    this.items = spec.start?.isFilter ? list : [];
    this.later = new KVDebounce(PAUSE_MS, page.closed);
  }

  /** For the search box. */
  @derived get words(): string {
    return text(this.map.gjz_cha);
  }

  /** Finds out how a saved search reads: only the form can tell. */
  async putInWords(signal: AbortSignal): Promise<void> {
    if (this.items.length > 0 || Object.keys(this.map).length === 0) return;
    const menu = await getAdvancedFilter(this.spec.type, { signal });
    this.items = chips(recover(menu, this.map));
  }

  /** Lets the user change all of them. */
  @action async edit(): Promise<void> {
    const { type } = this.spec;
    const chosen = await open(advancedFilter, { type, filterParams: this.map });
    if (chosen) this.set(chosen);
  }

  @action async reset(): Promise<void> {
    if (await ask(t('确定要重置筛选条件吗？'))) this.clear();
  }

  remove(key: string): void {
    if (key === '') return;
    if (key === 'groupCondition') return this.clear();
    const before = this.map;
    const map = removeAll(before, key);
    const lifted = (item: FilterChip) => item.key === key || (has(before, item.key) && !has(map, item.key));
    batch(() => {
      this.map = map;
      this.items = this.items.filter((item) => !lifted(item));
    });
    this.later.run(() => this.spec.search(this.map));
  }

  /** Looks for other words under the same conditions. */
  search(words: string): void {
    const others = this.items.filter(({ key }) => key !== 'gjz_cha');
    this.set({
      map: { ...this.map, gjz_cha: words },
      list: words ? [...others, wordsChip(words)] : others,
    });
  }

  private clear(): void {
    this.spec.onReset?.();
    this.set({ map: {}, list: [] });
  }

  private set({ map, list }: DomainFilterReturnParams): void {
    batch(() => {
      this.map = map;
      this.items = list;
    });
    this.later.cancel();
    void this.spec.search(map);
  }
}

/** Shows above a list which conditions are in force, and lets the user take them off. */
export function DomainListFilterView({ of: filter }: { readonly of: DomainListFilter }) {
  useEffect(() => {
    const left = new AbortController();
    void filter.putInWords(left.signal);
    return () => left.abort();
  }, [filter]);
  return (
    <Conditions
      of={filter.items.map(({ key, text1, text2 }) => ({ key, text: `${hkString(text1)}:${text2}` }))}
      onRemove={(key) => filter.remove(key)}
      onReset={() => filter.reset()}
    />
  );
}
