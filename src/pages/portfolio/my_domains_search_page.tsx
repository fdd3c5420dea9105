import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { Page } from '#/ui';
import type { DomainSearchParams } from '../search/params';
import { MyDomainsList, MyDomainsTabLogic, TABS } from './my_domains_tab';

/** The results of a search or a filter in one tab of the domain list. */
export class MyDomainsSearchLogic extends PageLogic<DomainSearchParams> {
  readonly tab = new MyDomainsTabLogic(
    { ...(TABS[Number(this.args.status)] ?? TABS[0]!), start: this.args.params },
    this,
  );

  override onOpen(): void {
    this.tab.onOpen();
  }
}

export default page(MyDomainsSearchLogic, function MyDomainsSearchPage({ logic }) {
  return (
    <Page title={t('我的域名搜索结果')}>
      <MyDomainsList logic={logic.tab} />
    </Page>
  );
});
