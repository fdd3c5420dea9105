/*
 * Builds a page with two tabs, where each tab hosts a complete page from another module.
 * `SafeCenterVM` hands the entries of `TABS` to `Tabs`, which uses `SafeCenterTabLogic` to create
 * the view of an entry. The page's `type` argument picks the first tab: "login" gives index 0 and
 * "quick" gives index 1.
 */
import { t } from '#/base/texts';
import { Logic, type Opened, type Page as OwnPage, page, PageLogic, Tabs } from '#/navigation';
import { Page, TabView } from '#/ui';
import { quickVerifyTab } from '../operate_protect/operate_protect_quick_remove_page';
import loginVerifyTab from './login_verify_tab';

interface SafeCenterTab {
  /** Its name in links. */
  readonly type: string;
  /**
   * The text before translation. It goes through `t` when the title is drawn, so the list can be a
   * constant.
   */
  readonly name: string;
  readonly page: OwnPage<void, void>;
}

const TABS: readonly SafeCenterTab[] = [
  { type: 'login', name: '安全验证', page: loginVerifyTab },
  { type: 'quick', name: '快捷验证', page: quickVerifyTab },
];

/** Each tab is a page of its own, which loads when it is first seen. */
class SafeCenterTabLogic extends Logic<SafeCenterTab> implements Opened {
  readonly path = '';
  mayLeave = () => true;
  close(): void {}
  /**
   * The page of a tab takes no arguments, hence `undefined`. It gets this object as its `Opened`.
   */
  readonly view = this.args.page(undefined, this);
}

class SafeCenterVM extends PageLogic<{ readonly type: string }> {
  readonly tabs = new Tabs(
    this,
    TABS,
    SafeCenterTabLogic,
    TABS.findIndex(({ type }) => type === this.args.type),
  );
}

export default page(SafeCenterVM, function SafeCenterPage({ logic }) {
  return (
    <Page title={t('安全中心')}>
      <TabView of={logic.tabs} title={({ name }) => t(name)}>
        {({ view: View }) => <View />}
      </TabView>
    </Page>
  );
});
