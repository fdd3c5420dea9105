/*
 * Shows the user's own domains in tabs, each with its own list logic. The search box and the
 * filter button don't work on the list here: they open other pages and pass on the arguments of
 * the selected tab.
 */
import { t } from '#/base/i18n';
import { page, PageLogic, Tabs } from '#/navigation';
import { Page, SearchBox, TabView } from '#/ui';
import { iconFilter } from '#/ui/pictures';
import { advancedFilter, domainSearch } from '../search/routes';
import { MyDomainsList, MyDomainsTabLogic, TABS } from './my_domains_tab';

export class MyDomainsLogic extends PageLogic<number> {
  readonly tabs = new Tabs(this, TABS, MyDomainsTabLogic, this.args);

  /** Opens the search in the domains of the selected tab. */
  search(): Promise<void> {
    // Read at the moment of the tap, so the search covers the tab that is selected then.
    const { params: map } = this.tabs.logic.args;
    const params = { returnParams: { map, list: [] }, isFilter: true };
    return this.open(domainSearch, { type: 'myDomain', status: String(this.tabs.chosen), params });
  }

  /**
   * Passes the same tab parameters as `search`, but directly as `filterParams` and not wrapped in
   * `returnParams`.
   */
  filter(): Promise<unknown> {
    const { params: filterParams } = this.tabs.logic.args;
    const status = String(this.tabs.chosen);
    return this.open(advancedFilter, { type: 'myDomain', filterParams, isBackJump: '1', status });
  }
}

export default page(MyDomainsLogic, function MyDomainsPage({ logic }) {
  // Both values belong to the selected tab. The placeholder names that tab, and the filter is
  // hidden if the tab shows deleted domains.
  const { title, isDeleted } = logic.tabs.logic.args;
  return (
    <Page
      title={
        <SearchBox
          text=""
          placeholder={t('搜索{tab}的域名', { tab: t(title) })}
          onTap={() => logic.search()}
        />
      }
      action={{ text: t('筛选'), picture: iconFilter, onTap: () => logic.filter(), hidden: isDeleted }}
    >
      <TabView of={logic.tabs} title={(tab) => t(tab.title)} all>
        {(tab) => <MyDomainsList logic={tab} />}
      </TabView>
    </Page>
  );
});
