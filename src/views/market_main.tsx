import type { ComponentChildren } from 'preact';
import { getMarketCounts, MarketCounts } from '#/api/contents';
import { fromWords, type MarketListParams } from '#/base/filter_params';
import type { FilterType } from '#/base/filter_type';
import { text } from '#/base/record';
import { flavor } from '#/base/settings';
import { t } from '#/base/texts';
import { open } from '#/navigation';
import { advancedFilter } from '#/pages/search/routes';
import { traceEvent, type TraceEventKey } from '#/services/usage_events';
import { user } from '#/services/user';
import { Loaded, type PagedList } from '#/state';
import {
  Column,
  Counters,
  List,
  MarketButtons,
  NearQueries,
  Page,
  saveNearQueryHistory,
  SearchBox,
  Row,
  searchDomains,
  type SearchedMarket,
  Text,
  useLoading,
} from '#/ui';
import { ProposedQueries, type QueryMarket, SavedQueries } from './saved_queries';

interface Market {
  readonly filter: FilterType;
  readonly queries: QueryMarket & SearchedMarket;
  readonly counts: Parameters<typeof getMarketCounts>[0];
  readonly trace: TraceEventKey;
  readonly openList: (search?: MarketListParams) => unknown;
}

/** The user's counts on a market; a visitor has nothing there. What is done on other pages changes them. */
export const marketCounts = (market: Market['counts']): Loaded<MarketCounts | null> =>
  new Loaded({
    load: async (manner) =>
      user.isLogin ? (await getMarketCounts.with(manner)(market)).data : MarketCounts.of({}),
    freshFor: 0,
  });

interface MarketMainProps<Row, Query> extends Market {
  readonly title: string;
  /** In the search box, in place of the usual words. */
  readonly hint?: string;
  readonly list: PagedList<Row, Query>;
  readonly row: (row: Row) => ComponentChildren;
  readonly mine: Loaded<MarketCounts | null>;
  readonly counters: (counts?: MarketCounts | null) => Parameters<typeof Counters>[0]['of'];
}

/** The entry of a market: what the user has there, earlier searches, and its first offers. */
export function MarketMain<Row, Query>(props: MarketMainProps<Row, Query>) {
  const { title, list, row, mine, counters, filter: type, queries, trace, openList } = props;
  const { hint = flavor() === 'koRvan' ? t('查域名') : t('搜索域名') } = props;
  useLoading(mine, 'beside');
  const look = (words: string) => {
    saveNearQueryHistory(queries, words);
    return openList(fromWords(words));
  };
  const search = async () => {
    const words = await searchDomains();
    if (words !== undefined) await look(words);
  };
  const filter = async () => {
    await open(advancedFilter, { type, isBackJump: '1' });
    traceEvent(trace, { label: 'times' });
  };
  return (
    <Page title={<SearchBox text="" hint={hint} onTap={search} />}>
      <Counters of={counters(mine.value)} />
      <List
        of={list}
        brief
        head={
          <>
            <NearQueries of={queries} onTap={look} />
            <SavedQueries of={type} />
            <ProposedQueries
              of={queries}
              onTap={({ returnParams }) => {
                const words = text(returnParams.map.gjz_cha);
                if (words) saveNearQueryHistory(queries, words);
                return false;
              }}
            />
            <Column pad={[4, 0]}>{null}</Column>
          </>
        }
        pinned={
          <Row pad={[8, 16]}>
            <Text size={15} bold>
              {title}
            </Text>
          </Row>
        }
        cards
        row={row}
      />
      <MarketButtons onAll={() => openList()} onFilter={filter} />
    </Page>
  );
}
