import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import type { Source } from '#/base/record';
import { flavor } from '#/base/settings';
import { t } from '#/base/texts';
import { expandedRows } from '#/services/expanded_rows';
import type { PagedList } from '#/state';
import {
  type Batch,
  List,
  ListHead,
  Page,
  saveNearQueryHistory,
  SearchBox,
  searchDomains,
  type SearchedMarket,
  SideTab,
} from '#/ui';
import { iconFilter } from '#/ui/pictures';
import { type DomainListFilter, DomainListFilterView } from './domain_list_filter';

interface MarketListProps<Row, Extra> {
  /** What is counted above the rows, such as "域名一口价". */
  readonly title: string;
  readonly of: PagedList<Row, Source, Extra>;
  readonly filter: DomainListFilter;
  /** Where the words that were searched for are remembered. */
  readonly queries: SearchedMarket;
  /** `expanded` while the rows show all that is known. */
  readonly row: (row: Row, expanded: boolean) => ComponentChildren;
  /** They do so whenever the page is opened; else as the user has chosen, which holds for all other lists. */
  readonly expanded?: boolean;
  readonly batch?: Batch<Row>;
}

/** All that a market offers, searched and narrowed down. */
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
    saveNearQueryHistory(queries, words);
    filter.search(words);
  };
  return (
    <Page
      title={
        <SearchBox
          text={filter.words}
          hint={`${t('查询域名 如: ')}${flavor().toLowerCase()}`}
          onTap={search}
        />
      }
      action={{ text: t('筛选'), picture: iconFilter, onTap: () => filter.edit() }}
    >
      <DomainListFilterView of={filter} />
      <ListHead title={title} of={list} />
      <List
        of={list}
        ahead
        offers={isExpanded ? 'offers' : 'folded'}
        row={(each) => row(each, isExpanded)}
        batch={batch}
      />
      <SideTab open={isExpanded} onTap={fold} />
    </Page>
  );
}
