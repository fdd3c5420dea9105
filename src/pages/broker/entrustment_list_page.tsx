import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { ListSearch, Page } from '#/ui';
import { EntrustmentRows, Entrustments } from './entrustments';
import { entrustBuy } from './routes';

class EntrustmentListLogic extends PageLogic<number> {
  readonly entrustments = new Entrustments(this, this.args === 1);

  /** Opens the form for a new purchase. Reloads the list when the user comes back. */
  async entrust(): Promise<void> {
    await this.open(entrustBuy, '');
    await this.entrustments.deals.refresh();
  }
}

export default page(EntrustmentListLogic, function EntrustmentListPage({ logic }) {
  const question = { title: t('搜索委托购买的域名'), placeholder: t('请输入要搜索的委托购买的域名') };
  return (
    <Page
      title={
        <ListSearch
          of={logic.entrustments.deals}
          field="sou"
          placeholder={question.title}
          question={question}
        />
      }
      action={{ text: t('委托'), onTap: () => logic.entrust() }}
    >
      <EntrustmentRows of={logic.entrustments} />
    </Page>
  );
});
