/*
 * Shows the received and the sent pushes in two tabs, each loading its content from its own module
 * on demand. A search does not filter the tab but opens the result page that belongs to it.
 */
import { t } from '#/base/i18n';
import { page, PageLogic, PageTab, type Route, type TabPage, Tabs } from '#/navigation';
import { askDomains, Page, SearchBox, TabView } from '#/ui';
import { domainPushReceived, domainPushSent } from './routes';

interface PushTab extends TabPage {
  readonly title: string;
  /** The page that shows the search results of this tab. */
  readonly found: Route<{ readonly sou?: string }>;
}

/**
 * The order is fixed by the page's argument, which is used as an index.
 */
const TABS: readonly PushTab[] = [
  { title: '收到的请求', load: () => import('./received_pushes'), found: domainPushReceived },
  { title: '发送的请求', load: () => import('./sent_pushes'), found: domainPushSent },
];

class DomainPushListLogic extends PageLogic<'0' | '1'> {
  /**
   * "0" opens the received pushes, "1" the sent ones.
   */
  readonly tabs = new Tabs(this, TABS, PageTab<PushTab>, Number(this.args));

  async search(): Promise<void> {
    const words = await this.whileOpen(askDomains)();
    // Two lines "a.com" and "b.com" become "a.com,b.com". Without any words, nothing opens.
    if (words) await this.open(this.tabs.logic.args.found, { sou: words.replaceAll('\n', ',') });
  }
}

export default page(DomainPushListLogic, function DomainPushListPage({ logic }) {
  return (
    <Page title={<SearchBox text="" placeholder={t('搜索PUSH域名')} onTap={() => logic.search()} />}>
      <TabView of={logic.tabs} title={({ title }) => t(title)}>
        {({ view: View }) => <View />}
      </TabView>
    </Page>
  );
});
