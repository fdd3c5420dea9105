import { t } from '#/base/i18n';
import { page, PageLogic, PageTab, type TabPage, Tabs } from '#/navigation';
import { Page, TabView } from '#/ui';
import { certificationCenter } from '../certification/routes';

interface SafeCenterTab extends TabPage {
  /** The name of the tab in links. */
  readonly type: string;
  readonly name: string;
}

const TABS: readonly SafeCenterTab[] = [
  { type: 'identify', name: '认证中心', load: certificationCenter.load },
  { type: 'operate', name: '操作保护', load: () => import('./protection_tab') },
  { type: 'login', name: '安全验证', load: () => import('./login_verify_tab') },
  { type: 'quick', name: '快捷验证', load: () => import('./quick_verify_tab') },
];

class SecurityCenterLogic extends PageLogic<{ readonly type: string }> {
  readonly tabs = new Tabs(
    this,
    TABS,
    PageTab<SafeCenterTab>,
    TABS.findIndex(({ type }) => type === this.args.type),
  );
}

export default page(SecurityCenterLogic, function SecurityCenterPage({ logic }) {
  return (
    <Page title={t('安全中心')}>
      <TabView of={logic.tabs} title={({ name }) => t(name)}>
        {({ view: View }) => <View />}
      </TabView>
    </Page>
  );
});
