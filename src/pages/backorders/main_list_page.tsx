/*
 * Shows the market's main list of drops and leads on to the full list and to the user's own
 * orders. The logic holds the paged list and the counts, and the page hands both to `MarketMain`,
 * which draws them. The list reloads on `NotifyDomainOrderListEvent`, so an order placed elsewhere
 * can show up here.
 */
import { getList } from '#/api/backorders/domains';
import { commonSearchHint } from '#/base/brand_texts';
import type { Source } from '#/base/record';
import { t } from '#/base/texts';
import { NotifyDomainOrderListEvent } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { marketCounts, MarketMain } from '#/views/market_main';
import { followStars } from './collecting';
import { DRListItemWidget } from './drop_row';
import { drAllDomains, myOrderDomains } from './routes';

/** The tab of the orders that were won. */
const WON = 2;

export class DRMainListLogic extends PageLogic {
  readonly drops = new PagedList({
    load: getList,
    query: {} as Source,
    key: ({ ym }) => ym,
    size: 15,
    reloadOn: [NotifyDomainOrderListEvent],
  });
  readonly mine = marketCounts('rush');

  override opened(): void {
    followStars(this.drops, this.closed);
  }
}

/** Those that can still be ordered. */
const COMING = { returnParams: { map: { scsj: 'wei' }, list: [] }, isFilter: false };

/**
 * Both counters show 0 while `counts` is undefined. A counter passes a tab number to
 * `myOrderDomains`, here `WON` or 0. `openList` falls back to `COMING` when it gets no search.
 */
export default page(DRMainListLogic, function DRMainListPage({ logic }) {
  return (
    <MarketMain
      title={t('抢注列表')}
      hint={commonSearchHint()}
      list={logic.drops}
      row={(drop) => <DRListItemWidget drop={drop} of={logic.drops} expanded />}
      mine={logic.mine}
      counters={(counts) => [
        { text: t('我得标的'), count: counts?.yddb ?? 0, onTap: () => open(myOrderDomains, WON) },
        { text: t('我预订的'), count: counts?.yd ?? 0, onTap: () => open(myOrderDomains, 0) },
      ]}
      filter="rush"
      queries="rush"
      counts="rush"
      trace="ignore"
      openList={(search) => open(drAllDomains, search ?? COMING)}
    />
  );
});
