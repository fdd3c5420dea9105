/*
 * Opens one tab of the seller's listings with a search already set, and draws it with the same
 * content view and tab logic as `my_sale_tab`. The arguments pick the tab and its starting filter,
 * and the title is taken from the tab that was picked.
 */
import { type DomainAllListPageParams, fromWords } from '#/base/filter_params';
import { t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { Page } from '#/ui';
import { DPMySaleSoldOutContent, MySaleTabLogic, SALE_TABS } from './my_sale_tab';

interface MySaleSearchArgs {
  readonly data: number;
  readonly date?: string;
  readonly keywords?: string;
  readonly params?: DomainAllListPageParams;
}

/** What a search or a filter has found in one tab of the listings. */
export class DpMySaleSearchLogic extends PageLogic<MySaleSearchArgs> {
  /**
   * An index without an entry in `SALE_TABS` falls back to entry 0. `params` wins over `keywords`;
   * keywords of only spaces leave `start` undefined.
   */
  readonly tab = new MySaleTabLogic(
    {
      ...(SALE_TABS[this.args.data] ?? SALE_TABS[0]!),
      start:
        this.args.params ??
        (this.args.keywords?.trim() ? fromWords(this.args.keywords, { isFilter: true }) : undefined),
      date: this.args.date,
    },
    this,
  );
}

export default page(DpMySaleSearchLogic, function DpMySaleSearchPage({ logic: { tab } }) {
  return (
    <Page title={t('{tab}域名搜索结果', { tab: t(tab.args.title) })}>
      <DPMySaleSoldOutContent logic={tab} />
    </Page>
  );
});
