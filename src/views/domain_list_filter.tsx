import { getAdvancedFilter } from '#/api/search/advanced_filter';
import { Debounce } from '#/base/debounce';
import { chips, fromSearch } from '#/base/filter/advanced_filter';
import {
  type ChosenFilter,
  type FilterChip,
  type MarketListParams,
  wordsChip,
} from '#/base/filter/filter_params';
import type { FilterType } from '#/base/filter/filter_type';
import { hasCondition, removeCondition } from '#/base/filter/linked_conditions';
import { t, tServer } from '#/base/i18n';
import { type JsonObject, text } from '#/base/record';
import { open, type PageScope, whileOpen } from '#/navigation';
import { advancedFilter } from '#/pages/search/routes';
import { action, batch, derived, type LoadOptions, Resource, state } from '#/state';
import { ActiveFilters, showConfirm, useAutoLoad } from '#/ui';

interface FilterSpec {
  /** The kind of list. Each kind has its own filter form. */
  readonly type: FilterType;
  /** The conditions with which the page was opened. */
  readonly start?: MarketListParams;
  /** Reloads the list with these conditions. */
  readonly search: (map: JsonObject) => unknown;
}

/** Removing several conditions within this time, in milliseconds, sends only one request. */
const PAUSE_MS = 300;

/**
 * The conditions of a list. `map` is for requests, and `items` are the texts for the user. Use `map` as the first query
 * of the list:
 *
 *     readonly filter = new DomainListFilter(this, {
 *       type: 'onePrice',
 *       start: this.args.data,
 *       search: (map) => this.listings.search(map),
 *     });
 *     readonly listings = new PagedList({ load: getListings, key, query: this.filter.map });
 */
export class DomainListFilter {
  @state accessor map: JsonObject;
  @state accessor items: readonly FilterChip[];
  /**
   * Loads the filter form to get the texts of the conditions, which saved searches don't contain. Undefined if the
   * texts are known already, or if there are no conditions.
   */
  readonly form: Resource<void> | undefined;
  private readonly later: Debounce;

  constructor(
    readonly page: Pick<PageScope, 'closeSignal'>,
    private readonly spec: FilterSpec,
  ) {
    const { map, list } = spec.start?.returnParams ?? { map: {}, list: [] };
    this.map = map;
    this.items = list;
    if (!spec.start?.isFilter && Object.keys(map).length > 0)
      this.form = new Resource({ load: (options) => this.putInWords(options) });
    this.later = new Debounce(PAUSE_MS, page.closeSignal);
  }

  /** The text in the search box. */
  @derived get words(): string {
    return text(this.map.gjz_cha);
  }

  /**
   * The conditions that the user can remove. If the filter form failed to load, there is only one item, which removes
   * all conditions.
   */
  @derived get conditions(): readonly FilterChip[] {
    const isUnread = this.form?.failed && this.items.length === 0 && Object.values(this.map).some(Boolean);
    return isUnread ? [ALL] : this.items;
  }

  private async putInWords(options: LoadOptions): Promise<void> {
    const menu = await getAdvancedFilter(this.spec.type, options);
    this.items = chips(fromSearch(menu, this.map));
  }

  /** Opens the filter page, on which the user can change all conditions. */
  @action async edit(): Promise<void> {
    const { type } = this.spec;
    const selected = await whileOpen(this.page, open)(advancedFilter, { type, filterParams: this.map });
    if (selected) this.set(selected);
  }

  @action async reset(): Promise<void> {
    if (await whileOpen(this.page, showConfirm)(t('确定要重置筛选条件吗？'))) this.clear();
  }

  remove(key: string): void {
    if (key === '') return;
    if (key === ALL.key) return this.clear();
    const before = this.map;
    const gone = new Set([key, ...this.items.filter((item) => item.key === key).flatMap(fieldsOf)]);
    const map = [...gone].reduce((rest, field) => removeCondition(rest, field), before);
    const isIn = (search: JsonObject, item: FilterChip) =>
      fieldsOf(item).some((field) => hasCondition(search, field));
    const lifted = (item: FilterChip) => item.key === key || (isIn(before, item) && !isIn(map, item));
    batch(() => {
      this.map = map;
      this.items = this.items.filter((item) => !lifted(item));
    });
    this.later.run(() => this.spec.search(this.map));
  }

  /** Searches for another text and keeps the other conditions. */
  search(words: string): void {
    const others = this.items.filter(({ key }) => key !== 'gjz_cha');
    this.set({
      map: { ...this.map, gjz_cha: words },
      list: words ? [...others, wordsChip(words)] : others,
    });
  }

  private clear(): void {
    // `tao` limits the list to one shop. Without it, the list would show the whole market.
    const { tao } = this.map;
    this.set({ map: this.spec.type === 'onePriceShop' && tao ? { tao } : {}, list: [] });
  }

  private set({ map, list }: ChosenFilter): void {
    batch(() => {
      this.map = map;
      this.items = list;
    });
    this.later.cancel();
    void this.spec.search(map);
  }
}

const ALL: FilterChip = { key: 'groupCondition', value: '', text1: '筛选条件', text2: '自定义' };

const fieldsOf = ({ key, fields = [] }: FilterChip): readonly string[] => [key, ...fields];

/** Shows the active conditions above a list. The user can remove them. */
export function DomainListFilterView({ of: filter }: { readonly of: DomainListFilter }) {
  const { form, conditions } = filter;
  useAutoLoad(form);
  return (
    <ActiveFilters
      of={conditions.map(({ key, text1, text2 }) => ({ key, text: `${tServer(text1)}:${text2}` }))}
      onOpen={() => form?.failed && form.refreshIfIdle()}
      onRemove={(key) => filter.remove(key)}
      onReset={() => filter.reset()}
    />
  );
}
