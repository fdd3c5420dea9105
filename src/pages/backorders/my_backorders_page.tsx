import { getBackorderChoices } from '#/api/backorders/orders';
import { hkString, t } from '#/base/texts';
import { open, page, PageLogic, Tabs } from '#/navigation';
import { Loaded, type LoadManner, withAll } from '#/state';
import { LoadedView, Page, SearchBox, TabView } from '#/ui';
import { iconCollectAlready } from '#/ui/pictures';
import { collectedDomains } from '../portfolio/routes';
import { domainSearch } from '../search/routes';
import { type MyBackordersTab, MyBackordersTabLogic, MyBackordersTabView } from './my_backorders_tab';

export class MyBackordersLogic extends PageLogic<number> {
  readonly tabs = new Loaded({ load: (manner) => this.loadTabs(manner) });

  /** The server says once which kinds of orders there are. */
  private async loadTabs(manner: LoadManner) {
    const { zt, isdl } = await getBackorderChoices.with(manner)();
    const kinds = withAll('全部', zt).map(({ value: status, label: title }): MyBackordersTab => {
      return { status, title, hasBudgets: () => isdl };
    });
    return new Tabs(this, kinds, MyBackordersTabLogic, this.args);
  }

  /** Looks among the orders of the chosen tab. */
  search(): unknown {
    const { value: tabs } = this.tabs;
    return tabs && this.own(open)(domainSearch, { type: 'myOrder', status: tabs.logic.args.status });
  }
}

export default page(MyBackordersLogic, function MyBackordersPage({ logic }) {
  const tab = logic.tabs.value?.logic.args.title;
  return (
    <Page
      title={
        <SearchBox
          text=""
          hint={tab === undefined ? t('搜索预订的域名') : t('搜索{tab}的域名', { tab: hkString(tab) })}
          onTap={() => logic.search()}
        />
      }
      action={{ text: t('我的收藏'), picture: iconCollectAlready, onTap: () => open(collectedDomains) }}
    >
      <LoadedView of={logic.tabs} still>
        {(tabs) => (
          <TabView of={tabs} title={({ title }) => hkString(title)} all>
            {(each) => <MyBackordersTabView logic={each} />}
          </TabView>
        )}
      </LoadedView>
    </Page>
  );
});
