/*
 * Reuses the logic and view of an order tab for a search, with the status and words taken from the
 * page's arguments.
 */
import { getBackorderChoices } from '#/api/backorders/orders';
import { t } from '#/base/i18n';
import { text } from '#/base/record';
import { page, PageLogic } from '#/navigation';
import { Resource } from '#/state';
import { Page, useAutoLoad } from '#/ui';
import type { DomainSearchParams } from '../search/params';
import { MyBackordersTabLogic, MyBackordersTabView } from './my_backorders_tab';

/** Shows the user's orders that match a search. */
class MyBackordersSearchLogic extends PageLogic<DomainSearchParams> {
  readonly kinds = new Resource({ load: getBackorderChoices });
  readonly tab = new MyBackordersTabLogic(
    {
      status: this.args.status,
      title: '',
      words: text(this.args.params?.returnParams.map.gjz_cha),
      // A function, because the tab is created before `kinds` has loaded. Until then it returns
      // undefined, and budget controls appear only for agents.
      hasBudgets: () => this.kinds.value?.isdl,
    },
    this,
  );
}

export default page(MyBackordersSearchLogic, function MyBackordersSearchPage({ logic }) {
  // Starts the loading of `kinds`, which no `ResourceView` does on this page.
  useAutoLoad(logic.kinds);
  return (
    <Page title={t('我预订的域名搜索结果')}>
      <MyBackordersTabView logic={logic.tab} />
    </Page>
  );
});
