import { useContext, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { PageContext } from '#/navigation/page_scope';
import { state } from '#/state/state';
import { preferences } from '#/storage';
import { Button } from '../basic/button';
import { Chip, Chips, ChipSection, ExpandChip } from '../basic/chips';
import { Icon } from '../basic/icon';
import { showConfirm } from '../dialog/dialog';
import { iconDelete } from '../pictures';
import { addToHistory, foldedCount } from './search_history_list';

/** The preference key of the search history for each kind of list. */
const KEYS = {
  rush: 'cache_key_domain_rush_near_query',
  bidding: 'cache_key_domain_bid_near_query',
  price: 'cache_key_domain_price_near_query',
  home: 'cache_key_domain_home_near_query',
  myDomain: 'cache_key_domain_my_domain_near_query',
  myOrder: 'cache_key_domain_my_order_near_query',
  myBid: 'cache_key_domain_my_bid_near_query',
  myBidEnd: 'cache_key_domain_my_bidend_near_query',
  shop: 'cache_key_shop_near_query',
} as const;
export type SearchedMarket = keyof typeof KEYS;

/** The search histories of all lists. All views share one instance. So no view shows or saves an outdated history. */
class Histories {
  @state accessor all: Readonly<Partial<Record<SearchedMarket, readonly string[]>>> = {};

  of(type: SearchedMarket): readonly string[] {
    return this.all[type] ?? preferences.getStringList(KEYS[type]);
  }
  set(type: SearchedMarket, history: readonly string[]): void {
    this.all = { ...this.all, [type]: history };
    void (history.length > 0
      ? preferences.setStringList(KEYS[type], history)
      : preferences.remove(KEYS[type]));
  }
}
const histories = new Histories();

/** Adds a query to the history of a list. A query is a text, or several domains with one on each line. */
export function saveSearchHistory(type: SearchedMarket, query: string): void {
  const before = histories.of(type);
  const history = addToHistory(before, query);
  if (history !== before) histories.set(type, history);
}

interface SearchHistoryProps {
  readonly of: SearchedMarket;
  /** Called when the user taps a query. The query contains its original line breaks. */
  readonly onTap: (query: string) => unknown;
}

/**
 * The last searches as chips, which search again when tapped. Collapsed to one line at first. Shows nothing if the
 * history is empty.
 */
export function SearchHistory({ of: type, onTap }: SearchHistoryProps) {
  const history = histories.of(type);
  const { hidden } = useContext(PageContext);
  const chips = useRef<HTMLDivElement>(null);
  const [folded, setFolded] = useState(true);
  /**
   * How many chips fit on one line, and the queries for which this was measured. All chips are rendered once to measure
   * them.
   */
  const [line, setLine] = useState<{ readonly of: string; readonly count: number }>();
  const queries = history.join('\n\n');
  const measured = line?.of === queries;

  useLayoutEffect(() => {
    if (measured || hidden || !chips.current) return;
    const widths = [...chips.current.children].map((chip) => chip.getBoundingClientRect().width);
    setLine({ of: queries, count: foldedCount(widths, chips.current.clientWidth) });
  });
  if (history.length === 0) return null;

  const clear = async () => {
    if (!(await showConfirm(t('是否清空查询记录？')))) return;
    histories.set(type, []);
    setFolded(true);
  };
  const tap = (query: string) => {
    saveSearchHistory(type, query);
    return onTap(query);
  };
  const tooMany = measured && line.count < history.length;
  const shown = tooMany && folded ? history.slice(0, line.count) : history;
  return (
    <ChipSection
      title={t('最近浏览')}
      end={
        <Button variant="bare" onTap={clear}>
          <Icon of={iconDelete} size={16} /> {t('清空记录')}
        </Button>
      }
    >
      <Chips box={chips}>
        {shown.map((query) => (
          <Chip key={query} onTap={() => tap(query)}>
            {query.replaceAll('\n', ',')}
          </Chip>
        ))}
        {tooMany && <ExpandChip folded={folded} onTap={() => setFolded(!folded)} />}
      </Chips>
    </ChipSection>
  );
}
