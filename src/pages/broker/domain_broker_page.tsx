/*
 * Combines the form for a new request and two lists of entrustments as tabs of one page. Each tab
 * definition has a factory that creates its content, and the view chooses the component by the
 * class of that content.
 */
import { t } from '#/base/i18n';
import { Logic, page, PageLogic, type PageScope, Tabs } from '#/navigation';
import { Page, TabView } from '#/ui';
import { EntrustFields, EntrustForm } from './entrust_form';
import { EntrustmentRows, Entrustments } from './entrustments';

interface DomainBrokerTab {
  readonly title: string;
  readonly holds: (tab: PageScope) => EntrustForm | Entrustments;
}

class DomainBrokerTabLogic extends Logic<DomainBrokerTab> {
  /**
   * Passes the tab itself as the scope, so the content depends on the tab's lifetime.
   */
  readonly content = this.args.holds(this);
}

export class DomainBrokerLogic extends PageLogic {
  /**
   * The callback closes the whole page, not just the tab with the form.
   */
  readonly tabs = new Tabs<DomainBrokerTab, DomainBrokerTabLogic>(
    this,
    [
      { title: '委托购买', holds: (tab) => new EntrustForm(tab, '', () => this.close()) },
      { title: '我的委托', holds: (tab) => new Entrustments(tab, false) },
      { title: '收到的交易', holds: (tab) => new Entrustments(tab, true) },
    ],
    DomainBrokerTabLogic,
  );
}

export default page(DomainBrokerLogic, function DomainBrokerPage({ logic }) {
  return (
    <Page title={t('域名经纪')}>
      <TabView of={logic.tabs} title={({ title }) => t(title)}>
        {({ content }) =>
          content instanceof EntrustForm ? <EntrustFields of={content} /> : <EntrustmentRows of={content} />
        }
      </TabView>
    </Page>
  );
});
