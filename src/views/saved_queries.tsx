import { useMemo, useState } from 'preact/hooks';
import { getSaveSearchParams as searchesOfAuctions } from '#/api/auctions/auctions';
import { getSaveSearchParams as searchesOfDrops } from '#/api/backorders/domains';
import { getFromJson, type FromJsonType } from '#/api/contents';
import { getOnSaveSearchParams as searchesOfListings } from '#/api/market/listings';
import { type SaveSearchData, shortMc } from '#/api/search/saved_searches';
import type { DomainAllListPageParams } from '#/base/filter_params';
import { type FilterType, filterTypeNumber } from '#/base/filter_type';
import type { Source } from '#/base/record';
import { parseConditionMap, parsePreset, resolveOnePriceListType } from '#/base/saved_conditions';
import { hkString, t } from '#/base/texts';
import { accountLeft, MyFilterSettingChangeEvent } from '#/base/topics';
import { open } from '#/navigation';
import { dbAllDomains } from '#/pages/auctions/routes';
import { drAllDomains } from '#/pages/backorders/routes';
import { dpAllDomains } from '#/pages/market/routes';
import { domainQueryManage } from '#/pages/search/routes';
import { user } from '#/services/user';
import { Loaded } from '#/state';
import { Button, Chip, Chips, ChipSection, FoldChip, Picture, Text, useLoading } from '#/ui';
import { iconDropRoundDown, iconDropRoundUp } from '#/ui/pictures';

/** Begins a list with these conditions, which no filter has seen yet. */
const searchFor = (map: Source): DomainAllListPageParams => ({
  returnParams: { map, list: [] },
  isFilter: false,
});

// --- Proposed by the server ---

/** What the server calls the proposals for each market, and the list that they open. */
const MARKETS = {
  rush: { type: 'KSCX_QZ', openList: (data) => open(drAllDomains, data) },
  bidding: { type: 'KSCX_JJ', openList: (data) => open(dbAllDomains, data) },
  price: { type: 'KSCX_YKJ', openList: (data) => open(dpAllDomains, { data }) },
  /** Its page shows what it finds itself. */
  shop: { type: 'KSCX_YKJ', openList: () => undefined },
} satisfies Record<string, { type: FromJsonType; openList: (search: DomainAllListPageParams) => unknown }>;
export type DomainFastQueryType = keyof typeof MARKETS;

interface ProposedQueriesProps {
  readonly of: DomainFastQueryType;
  /** Takes note of a search; after true, nothing else opens. */
  readonly onTap: (search: DomainAllListPageParams) => boolean;
}

/** Searches that the server proposes for a market. */
export function ProposedQueries({ of: market, onTap }: ProposedQueriesProps) {
  const { type, openList } = MARKETS[market];
  const proposed = useMemo(() => new Loaded({ load: () => getFromJson(type) }), [type]);
  useLoading(proposed);
  const [folded, setFolded] = useState(false);
  const { value: presets = [] } = proposed;
  if (presets.length === 0) return null;

  const tap = (preset: string) => {
    const search = searchFor(parsePreset(preset));
    return onTap(search) || openList(search);
  };
  return (
    <ChipSection
      title={t('快速查询')}
      end={
        <Button look="bare" onTap={() => setFolded(!folded)}>
          {folded ? t('展开') : t('收起')}{' '}
          <Picture of={folded ? iconDropRoundDown : iconDropRoundUp} size={12} />
        </Button>
      }
    >
      {!folded && (
        <Chips gap={8}>
          {presets.map(({ value, label }) => (
            <Chip key={label} onTap={() => tap(value)}>
              {hkString(label)}
            </Chip>
          ))}
        </Chips>
      )}
    </ChipSection>
  );
}

// --- Saved by the user ---

/** The lists for which searches can be saved. */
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
  /** Shows what is found itself; without it, the list opens. */
  readonly onTap?: (search: DomainAllListPageParams) => unknown;
}

/** Searches that the user has saved for a list. */
export function SavedQueries({ of: type, onTap }: SavedQueriesProps) {
  const { isLogin } = user;
  const saved = useMemo(
    () =>
      new Loaded<readonly SaveSearchData[]>({
        load: async ({ signal }) => (isLogin && (await SAVED[type]?.with({ signal, quiet: true })())) || [],
        reloadOn: [MyFilterSettingChangeEvent, accountLeft],
      }),
    [type, isLogin],
  );
  useLoading(saved);
  const [folded, setFolded] = useState(true);
  const { value: searches = [] } = saved;
  if (searches.length === 0) return null;

  const tap = ({ nr }: SaveSearchData) => {
    const map = parseConditionMap(nr);
    return onTap ? onTap(searchFor(map)) : openSaved(type, map);
  };
  return (
    <ChipSection
      title={t('我保存的查询')}
      end={
        <Button look="bare" onTap={() => open(domainQueryManage)}>
          <Text tone="link" size={12}>
            {t('管理我的设置')}
          </Text>
        </Button>
      }
    >
      <Chips>
        {searches.slice(0, folded ? FOLDED : undefined).map((search) => (
          <Chip key={search.id} onTap={() => tap(search)}>
            {shortMc(search)}
          </Chip>
        ))}
        {searches.length > FOLDED && <FoldChip folded={folded} onTap={() => setFolded(!folded)} />}
      </Chips>
    </ChipSection>
  );
}

/** Opens the list of a market with the conditions of a search that was saved for it. */
export function openSaved(saved: FilterType, map: Readonly<Record<string, string>>): unknown {
  const type = resolveOnePriceListType(saved, map);
  const data = searchFor(map);
  if (type === 'bid') return open(dbAllDomains, data);
  if (type === 'rush') return open(drAllDomains, data);
  if (type.startsWith('onePrice')) return open(dpAllDomains, { type: String(filterTypeNumber(type)), data });
  return undefined;
}
