import { t } from '#/base/i18n';
import { page, PageLogic, Tabs } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { watch } from '#/state';
import { Page, SearchBox, TabView } from '#/ui';
import { iconFilter } from '#/ui/pictures';
import { advancedFilter, domainSearch } from '../search/routes';
import { MyBidsTabLogic, MyBidsTabView, TABS } from './my_bids_tab';

export class MyBidsLogic extends PageLogic<number> {
  readonly tabs = new Tabs(this, TABS, MyBidsTabLogic, this.args);

  override onOpen(): void {
    // Reloads the auctions of a tab each time the tab is opened, because they may have changed meanwhile.
    watch(
      () => this.tabs.logic.auctions,
      (auctions) => {
        auctions.isStale = true;
      },
      this.closeSignal,
    );
  }

  /** Opens the search for the auctions of the open tab. */
  search(): Promise<void> {
    return this.open(domainSearch, { type: 'myBid', status: String(this.tabs.chosen) });
  }

  async filter(): Promise<void> {
    trackEvent('filter_my_auction', { label: 'times' });
    const type = this.tabs.logic.args.isEnded ? 'bidEnd' : 'myBid';
    await this.open(advancedFilter, { type, isBackJump: '1', status: String(this.tabs.chosen) });
  }
}

export default page(MyBidsLogic, function MyBidsPage({ logic }) {
  const { title } = logic.tabs.logic.args;
  return (
    <Page
      title={
        <SearchBox text="" placeholder={t('搜索{tab}域名', { tab: t(title) })} onTap={() => logic.search()} />
      }
      action={{ text: t('筛选'), picture: iconFilter, onTap: () => logic.filter() }}
    >
      <TabView of={logic.tabs} title={(tab) => t(tab.title)} all>
        {(tab) => <MyBidsTabView logic={tab} />}
      </TabView>
    </Page>
  );
});
