import { digits } from '#/base/record';
import { t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { Page } from '#/ui';
import type { DomainSearchParams } from '../search/params';
import { MyBiddingTabLogic, MyBiddingTabsContent, TABS } from './my_bidding_tab';

/** What a search or a filter has found in one tab of the user's auctions. */
class MyBiddingSearchLogic extends PageLogic<DomainSearchParams | undefined> {
  private readonly at = Math.min(digits(this.args?.status), TABS.length - 1);
  readonly tab = new MyBiddingTabLogic({ ...TABS[this.at]!, start: this.args?.params }, this);

  override opened(): void {
    this.tab.opened();
  }
}

export default page(MyBiddingSearchLogic, function MyBiddingSearchPage({ logic }) {
  return (
    <Page title={t('我的竞价搜索结果')}>
      <MyBiddingTabsContent logic={logic.tab} />
    </Page>
  );
});
