/*
 * Shows one tab of the user's listings, narrowed by a filter, by keywords or by the day of sale.
 * The page only builds the tab's start conditions, and the shared tab logic does the rest.
 */
import { fromWords, type MarketListParams } from '#/base/filter/filter_params';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { Page } from '#/ui';
import { MyListingsTabLogic, MyListingsTabView, SALE_TABS } from './my_listings_tab';

interface MySaleSearchArgs {
  readonly data: number;
  readonly date?: string;
  readonly keywords?: string;
  readonly params?: MarketListParams;
}

/** Shows the results of a search or a filter in one tab of the user's listings. */
export class MyListingsSearchLogic extends PageLogic<MySaleSearchArgs> {
  /**
   * An index outside `SALE_TABS`, such as 5, falls back to the first tab. Given `params` win over
   * `keywords`, and blank keywords set no condition.
   */
  readonly tab = new MyListingsTabLogic(
    {
      ...(SALE_TABS[this.args.data] ?? SALE_TABS[0]!),
      start:
        this.args.params ??
        (this.args.keywords?.trim() ? fromWords(this.args.keywords, { isFilter: true }) : undefined),
      date: this.args.date,
    },
    this,
  );
}

export default page(MyListingsSearchLogic, function MyListingsSearchPage({ logic: { tab } }) {
  return (
    <Page title={t('{tab}域名搜索结果', { tab: t(tab.args.title) })}>
      <MyListingsTabView logic={tab} />
    </Page>
  );
});
