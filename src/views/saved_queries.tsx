import { useMemo, useState } from 'preact/hooks';
import { getSavedAuctionSearches as searchesOfAuctions } from '#/api/auctions/auctions';
import { getSavedDropSearches as searchesOfDrops } from '#/api/backorders/domains';
import { getMarketChoices, type MarketForm } from '#/api/contents';
import { getSavedListingSearches as searchesOfListings } from '#/api/market/listings';
import { type SavedSearch, shortName } from '#/api/search/saved_searches';
import type { MarketListParams } from '#/base/filter/filter_params';
import { type FilterType, filterTypeNumber } from '#/base/filter/filter_type';
import { listingTypeOf, parseConditionMap, parsePreset } from '#/base/filter/saved_conditions';
import { t, tServer } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import { accountChanged, savedSearchesChanged } from '#/base/topics';
import { open } from '#/navigation';
import { allAuctions } from '#/pages/auctions/routes';
import { allDrops } from '#/pages/backorders/routes';
import { allListings } from '#/pages/market/routes';
import { savedSearchManage } from '#/pages/search/routes';
import { user } from '#/services/user';
import { Resource } from '#/state';
import { Button, Chip, Chips, ChipSection, ExpandChip, Icon, ReservedSpace, Text, useAutoLoad } from '#/ui';
import { iconDropRoundDown, iconDropRoundUp } from '#/ui/pictures';

/**
 * Returns the parameters to open a list with these conditions. `isFilter` is false because the conditions don't come
 * from the filter page, so they have no labels yet.
 */
const searchFor = (map: JsonObject): MarketListParams => ({
  returnParams: { map, list: [] },
  isFilter: false,
});

/** The height of a title with one line of chips below it, in pixels. */
const ONE_LINE = 75;

// --- Searches that the server suggests ---

/**
 * For each market, the server's name for its suggested searches, and the function that opens the list with the results.
 */
const MARKETS = {
  rush: { type: 'KSCX_QZ', openList: (data) => open(allDrops, data) },
  bidding: { type: 'KSCX_JJ', openList: (data) => open(allAuctions, data) },
  price: { type: 'KSCX_YKJ', openList: (data) => open(allListings, { data }) },
  /** No list opens, because the search page of the shops shows the results itself. */
  shop: { type: 'KSCX_YKJ', openList: () => undefined },
} satisfies Record<string, { type: MarketForm; openList: (search: MarketListParams) => unknown }>;
export type QueryMarket = keyof typeof MARKETS;

interface ProposedQueriesProps {
  readonly of: QueryMarket;
  /** Called when the user taps a search. If the function returns true, the list of the market doesn't open. */
  readonly onTap: (search: MarketListParams) => boolean;
}

/** Searches that the server suggests for a market. */
export function ProposedQueries({ of: market, onTap }: ProposedQueriesProps) {
  const { type, openList } = MARKETS[market];
  const proposed = useMemo(
    () => new Resource({ load: (options) => getMarketChoices(type, options) }),
    [type],
  );
  useAutoLoad(proposed, 'silent');
  const [folded, setFolded] = useState(false);
  const { value: presets = [] } = proposed;
  const tap = (preset: string) => {
    const search = searchFor(parsePreset(preset));
    return onTap(search) || openList(search);
  };
  return (
    <ReservedSpace of={proposed} name={type} defaultHeight={ONE_LINE}>
      {presets.length > 0 && (
        <ChipSection
          title={t('快速查询')}
          end={
            <Button variant="bare" onTap={() => setFolded(!folded)}>
              {folded ? t('展开') : t('收起')}{' '}
              <Icon of={folded ? iconDropRoundDown : iconDropRoundUp} size={12} />
            </Button>
          }
        >
          {!folded && (
            <Chips gap={8}>
              {presets.map(({ value, label }) => (
                <Chip key={label} onTap={() => tap(value)}>
                  {tServer(label)}
                </Chip>
              ))}
            </Chips>
          )}
        </ChipSection>
      )}
    </ReservedSpace>
  );
}

// --- Searches that the user has saved ---

/** The function that loads the saved searches, for each kind of list that has them. */
const SAVED: Readonly<Partial<Record<FilterType, typeof searchesOfDrops>>> = {
  rush: searchesOfDrops,
  bid: searchesOfAuctions,
  myDomain: searchesOfAuctions,
  myBid: searchesOfAuctions,
  onePrice: searchesOfListings,
  onePriceShop: searchesOfListings,
  onePriceSuccessRecord: searchesOfListings,
};

const FOLDED = 4;

interface SavedQueriesProps {
  readonly of: FilterType;
  /** Called when the user taps a search. By default, the list with the results opens. */
  readonly onTap?: (search: MarketListParams) => unknown;
}

/** Searches that the user has saved for a list. */
export function SavedQueries({ of: type, onTap }: SavedQueriesProps) {
  const { isSignedIn } = user;
  const saved = useMemo(
    () =>
      new Resource<readonly SavedSearch[]>({
        load: async (options) => (isSignedIn && (await SAVED[type]?.with(options)())) || [],
        reloadOn: [savedSearchesChanged, accountChanged],
      }),
    [type, isSignedIn],
  );
  useAutoLoad(saved, 'silent');
  const [folded, setFolded] = useState(true);
  const { value: searches = [] } = saved;
  const tap = ({ nr }: SavedSearch) => {
    const map = parseConditionMap(nr);
    return onTap ? onTap(searchFor(map)) : openSavedSearch(type, map);
  };
  return (
    <ReservedSpace of={saved} name={`${type} saved`} defaultHeight={ONE_LINE}>
      {searches.length > 0 && (
        <ChipSection
          title={t('我保存的查询')}
          end={
            <Button variant="bare" onTap={() => open(savedSearchManage)}>
              <Text tone="link" size={12}>
                {t('管理我的设置')}
              </Text>
            </Button>
          }
        >
          <Chips>
            {searches.slice(0, folded ? FOLDED : undefined).map((search) => (
              <Chip key={search.id} onTap={() => tap(search)}>
                {shortName(search)}
              </Chip>
            ))}
            {searches.length > FOLDED && <ExpandChip folded={folded} onTap={() => setFolded(!folded)} />}
          </Chips>
        </ChipSection>
      )}
    </ReservedSpace>
  );
}

/** Opens the market list of a saved search, with the conditions of the search. */
export function openSavedSearch(saved: FilterType, map: Readonly<Record<string, string>>): unknown {
  const type = listingTypeOf(saved, map);
  const data = searchFor(map);
  if (type === 'bid') return open(allAuctions, data);
  if (type === 'rush') return open(allDrops, data);
  if (type.startsWith('onePrice')) return open(allListings, { type: String(filterTypeNumber(type)), data });
  return undefined;
}
