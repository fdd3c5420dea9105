import { t } from '#/base/i18n';
import {
  page,
  type Page as PageView,
  type PageEntry,
  PageLogic,
  PageTab,
  type TabPage,
  Tabs,
} from '#/navigation';
import { DomainName, Page, TabView } from '#/ui';
import type { DomainDnsParams } from './params';
import { dnsRecordLog, nameServerLog } from './routes';

interface DnsTab extends TabPage {
  readonly title: string;
}

/** Returns a tab that shows a page with the domain as its argument. */
const tabOf = (
  title: string,
  ym: string,
  load: () => Promise<{ readonly default: PageView<string, void> }>,
): DnsTab => ({
  title,
  load: async () => {
    const { default: make } = await load();
    return { default: (_: void, entry: PageEntry<void>) => make(ym, entry) };
  },
});

export class DomainDnsLogic extends PageLogic<DomainDnsParams> {
  readonly ym = this.args.ym;
  readonly tabs = new Tabs(
    this,
    [
      tabOf('解析管理', this.ym, () => import('./domain_records_tab')),
      tabOf('DNS管理', this.ym, () => import('./domain_servers_tab')),
    ],
    PageTab<DnsTab>,
    this.args.index,
  );

  /** Opens the change log for the selected tab: for the DNS records or for the name servers. */
  openLog(): Promise<void> {
    return this.open(this.tabs.chosen === 1 ? nameServerLog : dnsRecordLog, this.ym);
  }
}

/** The DNS records and the name servers of one domain. */
export default page(DomainDnsLogic, function DomainDnsPage({ logic }) {
  return (
    <Page
      title={<DomainName ellipsis name={logic.ym} size={17} />}
      action={{ text: t('日志'), onTap: () => logic.openLog() }}
    >
      <TabView of={logic.tabs} title={({ title }) => t(title)}>
        {({ view: View }) => <View />}
      </TabView>
    </Page>
  );
});
