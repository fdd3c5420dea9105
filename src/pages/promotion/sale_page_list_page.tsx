/*
 * Lists the user's sale page templates and leads to the editor and the preview. The search field
 * in the title works on `sou` in the list's query, which goes to `getSalePages` with the paging,
 * so the list needs no filter of its own.
 */
import { getSalePages, type SalePage } from '#/api/promotion/sale_pages';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { List, ListHeader, ListSearch, Page, RecordCard } from '#/ui';
import { salePageEdit } from './routes';
import { showTemplate } from './template_preview';

export class SalePageListLogic extends PageLogic {
  readonly templates = new PagedList({
    load: getSalePages,
    key: ({ id }) => id,
    itemName: '模板',
    query: { sou: '' },
  });

  /**
   * Opens the editor for the template `id`, or for a new one if there is no id. The refresh waits
   * for `open`: started together with it, it would fetch the list before anything was edited.
   */
  async edit(id?: string): Promise<void> {
    await this.open(salePageEdit, { id });
    await this.templates.refresh();
  }
}

/** The templates for the sale page that visitors of the user's domains see. */
export default page(SalePageListLogic, function SalePageListPage({ logic }) {
  const { templates } = logic;
  return (
    <Page
      title={
        <ListSearch
          of={templates}
          field="sou"
          placeholder={t('搜索模板名称')}
          question={{ kind: 'text', title: t('搜索模板名称'), placeholder: t('请输入模板名称') }}
        />
      }
      action={{ text: t('添加'), onTap: () => logic.edit() }}
    >
      <ListHeader of={templates} />
      <List of={templates} row={(template) => <SalePageCard template={template} logic={logic} />} />
    </Page>
  );
});

interface ItemProps {
  readonly template: SalePage;
  readonly logic: SalePageListLogic;
}

const SalePageCard = ({ template, logic }: ItemProps) => {
  // The tone follows the code `zt`, where only 1 counts as success, and not the label `zt_txt`,
  // which is translated for display.
  const { id, mc, sm, gxsj, lx_txt, zt, zt_txt } = template;
  return (
    <RecordCard
      title={mc}
      state={{ text: tServer(zt_txt), tone: zt === 1 ? 'success' : 'error' }}
      facts={[
        { name: t('模板介绍'), value: sm, wide: true },
        { name: t('更新时间'), value: gxsj, wide: true },
        { name: t('模板类型'), value: tServer(lx_txt), wide: true },
      ]}
      actions={[
        { text: t('编辑'), onTap: () => logic.edit(id) },
        { text: t('预览'), onTap: () => showTemplate(template), primary: true },
      ]}
    />
  );
};
