/*
 * Shows the user's listings in tabs by sale state, with a search box and a filter. The tabs do the
 * loading and the operations on listings, while this page decides when a tab is outdated and opens
 * the search page for the selected tab.
 */
import { t } from '#/base/i18n';
import { page, PageLogic, Tabs } from '#/navigation';
import { watch } from '#/state/state';
import { Page, SearchBox, searchDomains, TabView } from '#/ui';
import { iconFilter } from '#/ui/pictures';
import { advancedFilter } from '../search/routes';
import { MyListingsTabLogic, MyListingsTabView, SALE_TABS } from './my_listings_tab';
import { myListingsSearch } from './routes';

/**
 * `data` is the index of the first selected tab in `SALE_TABS`. If `domains` has text, a search
 * for it opens at once.
 */
interface MySaleArgs {
  readonly data: number;
  readonly domains?: string;
}

export class MyListingsLogic extends PageLogic<MySaleArgs> {
  readonly tabs = new Tabs(this, SALE_TABS, MyListingsTabLogic, this.args.data);

  override async onOpen(): Promise<void> {
    // A listing can move to another tab at any time, for example when it is sold. So each tab reloads when it is
    // selected.
    const outdate = (chosen: number) => {
      // The chosen index may have no logic, and then there is nothing to mark.
      const tab = this.tabs.logics[chosen];
      if (tab) tab.sales.isStale = true;
    };
    // The signal ends the watching when the page closes.
    watch(() => this.tabs.chosen, outdate, this.closeSignal);
    if (this.args.domains) await this.show(this.args.domains);
  }

  /** Searches the listings of the selected tab. */
  async search(): Promise<void> {
    const words = await this.whileOpen(searchDomains)();
    if (words) await this.show(words);
  }

  private show(keywords: string): Promise<void> {
    // The index tells the search page which tab's state to search in.
    return this.open(myListingsSearch, { data: this.tabs.chosen, keywords });
  }

  filter(): Promise<unknown> {
    return this.open(advancedFilter, { type: this.tabs.logic.args.filter, isBackJump: '1' });
  }
}

export default page(MyListingsLogic, function MyListingsPage({ logic }) {
  const { title } = logic.tabs.logic.args;
  return (
    <Page
      title={
        <SearchBox text="" placeholder={t('搜索{tab}域名', { tab: t(title) })} onTap={() => logic.search()} />
      }
      action={{ text: t('筛选'), picture: iconFilter, onTap: () => logic.filter() }}
    >
      <TabView of={logic.tabs} title={(tab) => t(tab.title)}>
        {(tab) => <MyListingsTabView logic={tab} />}
      </TabView>
    </Page>
  );
});
