import { getBackorderChoices } from '#/api/backorders/orders';
import { text } from '#/base/record';
import { t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { Loaded } from '#/state';
import { Page, useLoading } from '#/ui';
import type { DomainSearchParams } from '../search/params';
import { MyBackordersTabLogic, MyBackordersTabView } from './my_backorders_tab';

/** What a search has found among the orders of one kind. */
class MyBackordersSearchLogic extends PageLogic<DomainSearchParams | undefined> {
  readonly kinds = new Loaded({ load: getBackorderChoices });
  readonly tab = new MyBackordersTabLogic(
    {
      status: this.args?.status ?? '',
      title: '',
      words: text(this.args?.params?.returnParams.map.gjz_cha),
      hasBudgets: () => this.kinds.value?.isdl,
    },
    this,
  );
}

export default page(MyBackordersSearchLogic, function MyBackordersSearchPage({ logic }) {
  useLoading(logic.kinds);
  return (
    <Page title={t('我预订的域名搜索结果')}>
      <MyBackordersTabView logic={logic.tab} />
    </Page>
  );
});
