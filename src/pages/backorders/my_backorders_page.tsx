/*
 * Shows the user's orders in tabs whose kinds come from the server. The logic loads the choices
 * once as a resource and builds a `Tabs` object from them, with one `MyBackordersTabLogic` for
 * each tab. The search box in the title doesn't search by itself: a tap opens the search page with
 * the status of the open tab.
 */
import { getBackorderChoices } from '#/api/backorders/orders';
import { t, tServer } from '#/base/i18n';
import { open, page, PageLogic, Tabs } from '#/navigation';
import { type LoadOptions, Resource, withAllChoice } from '#/state';
import { Page, ResourceView, SearchBox, TabView } from '#/ui';
import { iconCollectAlready } from '#/ui/pictures';
import { collectedDomains } from '../portfolio/routes';
import { domainSearch } from '../search/routes';
import { type MyBackordersTab, MyBackordersTabLogic, MyBackordersTabView } from './my_backorders_tab';

export class MyBackordersLogic extends PageLogic<number> {
  readonly tabs = new Resource({ load: (options) => this.loadTabs(options) });

  /** The server defines the tabs: one for each state of an order. */
  private async loadTabs(options: LoadOptions) {
    const { zt, isdl } = await getBackorderChoices.with(options)();
    // `isdl` arrives together with the kinds, so here `hasBudgets` knows its answer from the
    // start, unlike on the search result page.
    const kinds = withAllChoice('全部', zt).map(({ value: status, label: title }): MyBackordersTab => {
      return { status, title, hasBudgets: () => isdl };
    });
    return new Tabs(this, kinds, MyBackordersTabLogic, this.args);
  }

  /** Opens the search for the orders of the open tab. */
  async search(): Promise<void> {
    // Waits for the tabs if they are still loading, because the status isn't known before.
    const { logic } = await this.tabs.getOrLoad();
    await this.open(domainSearch, { type: 'myOrder', status: logic.args.status });
  }
}

export default page(MyBackordersLogic, function MyBackordersPage({ logic }) {
  // Undefined until the tabs have loaded, which selects the general placeholder. Later, a trailing
  // 的 is cut from the title because the placeholder adds its own: 竞价中的 becomes 搜索竞价中的域名.
  const tab = logic.tabs.value?.logic.args.title;
  return (
    <Page
      title={
        <SearchBox
          text=""
          placeholder={
            tab === undefined
              ? t('搜索预订的域名')
              : t('搜索{tab}的域名', { tab: tServer(tab).replace(/的$/, '') })
          }
          onTap={() => logic.search()}
        />
      }
      action={{ text: t('我的收藏'), picture: iconCollectAlready, onTap: () => open(collectedDomains) }}
    >
      <ResourceView of={logic.tabs} noPull>
        {(tabs) => (
          <TabView of={tabs} title={({ title }) => tServer(title)} all>
            {(each) => <MyBackordersTabView logic={each} />}
          </TabView>
        )}
      </ResourceView>
    </Page>
  );
});
