import type { ComponentChildren } from 'preact';
import { getMarketCounts, MarketCounts } from '#/api/contents';
import { fromWords, type MarketListParams } from '#/base/filter/filter_params';
import type { FilterType } from '#/base/filter/filter_type';
import { t } from '#/base/i18n';
import { text } from '#/base/record';
import { currentBrand } from '#/base/settings';
import { open } from '#/navigation';
import { advancedFilter } from '#/pages/search/routes';
import { type TraceEventKey, trackEvent } from '#/services/analytics';
import { user } from '#/services/user';
import { type PagedList, Resource } from '#/state';
import {
  Column,
  Counters,
  List,
  MarketButtons,
  Page,
  Row,
  saveSearchHistory,
  SearchBox,
  searchDomains,
  type SearchedMarket,
  SearchHistory,
  Text,
  useAutoLoad,
} from '#/ui';
import { ProposedQueries, type QueryMarket, SavedQueries } from './saved_queries';

interface Market {
  readonly filter: FilterType;
  readonly queries: QueryMarket & SearchedMarket;
  readonly counts: Parameters<typeof getMarketCounts>[0];
  readonly trace: TraceEventKey;
  readonly openList: (search?: MarketListParams) => unknown;
}

/**
 * Loads how many items the user has on a market. For a visitor, the numbers are 0. They reload each time the page
 * becomes visible, because other pages can change them.
 */
export const marketCounts = (market: Market['counts']): Resource<MarketCounts | null> =>
  new Resource({
    load: async (options) =>
      user.isSignedIn ? (await getMarketCounts.with(options)(market)).data : MarketCounts.parse({}),
    reloadOnShow: true,
  });

interface MarketMainProps<Row, Query> extends Market {
  readonly title: string;
  /** The placeholder of the search box. There is a default. */
  readonly hint?: string;
  readonly list: PagedList<Row, Query>;
  readonly row: (row: Row) => ComponentChildren;
  readonly mine: Resource<MarketCounts | null>;
  readonly counters: (counts?: MarketCounts | null) => Parameters<typeof Counters>[0]['of'];
}

/** The start page of a market: the user's own counters, earlier searches and the first offers. */
export function MarketMain<Row, Query>(props: MarketMainProps<Row, Query>) {
  const { title, list, row, mine, counters, filter: type, queries, trace, openList } = props;
  const { hint = currentBrand() === 'korvan' ? t('查域名') : t('搜索域名') } = props;
  useAutoLoad(mine, 'silent');
  const look = (words: string) => {
    saveSearchHistory(queries, words);
    return openList(fromWords(words));
  };
  const search = async () => {
    const words = await searchDomains();
    if (words !== undefined) await look(words);
  };
  const filter = async () => {
    await open(advancedFilter, { type, isBackJump: '1' });
    trackEvent(trace, { label: 'times' });
  };
  return (
    <Page title={<SearchBox text="" placeholder={hint} onTap={search} />}>
      <Counters of={counters(mine.value)} />
      <List
        of={list}
        preview
        header={
          <>
            <SearchHistory of={queries} onTap={look} />
            <SavedQueries of={type} />
            <ProposedQueries
              of={queries}
              onTap={({ returnParams }) => {
                const words = text(returnParams.map.gjz_cha);
                if (words) saveSearchHistory(queries, words);
                return false;
              }}
            />
            <Column padding={[4, 0]}>{null}</Column>
          </>
        }
        sticky={
          <Row padding={[8, 16]}>
            <Text size={15} bold>
              {title}
            </Text>
          </Row>
        }

        row={row}
      />
      <MarketButtons onAll={() => openList()} onFilter={filter} />
    </Page>
  );
}
