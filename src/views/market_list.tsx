import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import { currentBrand } from '#/base/settings';
import { expandedRows } from '#/services/expanded_rows';
import type { PagedList } from '#/state';
import {
  type BatchAction,
  ExpandRowsToggle,
  List,
  ListHeader,
  Page,
  saveSearchHistory,
  SearchBox,
  searchDomains,
  type SearchedMarket,
} from '#/ui';
import { iconFilter } from '#/ui/pictures';
import { type DomainListFilter, DomainListFilterView } from './domain_list_filter';

interface MarketListProps<Row, Extra> {
  /** The name of the list's content, such as "域名一口价". Shown above the rows with their number. */
  readonly title: string;
  readonly of: PagedList<Row, JsonObject, Extra>;
  readonly filter: DomainListFilter;
  /** The search history to which new searches are added. */
  readonly queries: SearchedMarket;
  /** Renders a row. `expanded` is true while the rows show all details. */
  readonly row: (row: Row, expanded: boolean) => ComponentChildren;
  /**
   * Whether the rows are always expanded when the page opens. By default, the user's last choice in any list is used.
   */
  readonly expanded?: boolean;
  readonly batch?: BatchAction<Row>;
}

/** A page with all offers of a market, which the user can search and filter. */
export function MarketList<Row, Extra>(props: MarketListProps<Row, Extra>) {
  const { title, of: list, filter, queries, row, batch } = props;
  const [own, setOwn] = useState(props.expanded);
  const isExpanded = own ?? expandedRows.isOn;
  const fold = () => {
    if (own === undefined) expandedRows.isOn = !isExpanded;
    else setOwn(!own);
  };
  const search = async () => {
    const words = await searchDomains({ words: filter.words });
    if (words === undefined) return;
    saveSearchHistory(queries, words);
    filter.search(words);
  };
  return (
    <Page
      title={
        <SearchBox
          text={filter.words}
          placeholder={`${t('查询域名 如: ')}${currentBrand().toLowerCase()}`}
          onTap={search}
        />
      }
      action={{ text: t('筛选'), picture: iconFilter, onTap: () => filter.edit() }}
    >
      <DomainListFilterView of={filter} />
      <ListHeader title={title} of={list} />
      <List
        of={list}
        infiniteScroll
        kind={isExpanded ? 'offers' : 'folded'}
        row={(each) => row(each, isExpanded)}
        batch={batch}
      />
      <ExpandRowsToggle open={isExpanded} onTap={fold} />
    </Page>
  );
}
