/*
 * Shows the market list of domains that can be ordered, 15 to a page, together with counts of the
 * user's own orders. The logic object holds the list and the counts, and the page hands both to
 * the shared `MarketMain` view. When the user's orders change, `backordersChanged` reloads the
 * list, whereas a change of the collection only rewrites the stars of the loaded rows through
 * `followStars`.
 */
import { getDrops } from '#/api/backorders/domains';
import { commonSearchHint } from '#/base/brand_texts';
import { t } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import { backordersChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { marketCounts, MarketMain } from '#/views/market_main';
import { followStars } from './collecting';
import { DropRow } from './drop_row';
import { allDrops, myBackorders } from './routes';

/** The index of the tab with the orders that were won. */
const WON = 2;

export class BackorderMarketLogic extends PageLogic {
  readonly drops = new PagedList({
    load: getDrops,
    query: {} as JsonObject,
    key: ({ ym }) => ym,
    pageSize: 15,
    reloadOn: [backordersChanged],
  });
  readonly mine = marketCounts('rush');

  override onOpen(): void {
    // `closeSignal` ties the subscription to this page, so that the topic doesn't go on updating
    // the list of a closed page.
    followStars(this.drops, this.closeSignal);
  }
}

/** The default search: domains that can still be ordered. */
const COMING = { returnParams: { map: { scsj: 'wei' }, list: [] }, isFilter: false };

export default page(BackorderMarketLogic, function BackorderMarketPage({ logic }) {
  return (
    <MarketMain
      title={t('抢注列表')}
      hint={commonSearchHint()}
      list={logic.drops}
      row={(drop) => <DropRow drop={drop} of={logic.drops} expanded />}
      mine={logic.mine}
      counters={(counts) => [
        { text: t('我得标的'), count: counts?.yddb, onTap: () => open(myBackorders, WON) },
        { text: t('我预订的'), count: counts?.yd, onTap: () => open(myBackorders, 0) },
      ]}
      filter="rush"
      queries="rush"
      counts="rush"
      trace="ignore"
      openList={(search) => open(allDrops, search ?? COMING)}
    />
  );
});
