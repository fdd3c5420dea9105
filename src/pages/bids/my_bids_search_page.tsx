/*
 * Turns the page's parameters into one tab logic and passes the page's opening on to it. The list,
 * the filter and the row updates are all the work of that tab.
 */
import { t } from '#/base/i18n';
import { digits } from '#/base/record';
import { page, PageLogic } from '#/navigation';
import { Page } from '#/ui';
import type { DomainSearchParams } from '../search/params';
import { MyBidsTabLogic, MyBidsTabView, TABS } from './my_bids_tab';

/** Shows the results of a search or filter in one tab of the user's auctions. */
class MyBidsSearchLogic extends PageLogic<DomainSearchParams> {
  /**
   * A status beyond the last tab selects the last one: with five tabs, 7 becomes 4.
   */
  private readonly at = Math.min(digits(this.args.status), TABS.length - 1);
  readonly tab = new MyBidsTabLogic({ ...TABS[this.at]!, start: this.args.params }, this);

  override onOpen(): void {
    this.tab.onOpen();
  }
}

export default page(MyBidsSearchLogic, function MyBidsSearchPage({ logic }) {
  return (
    <Page title={t('我的竞价搜索结果')}>
      <MyBidsTabView logic={logic.tab} />
    </Page>
  );
});
