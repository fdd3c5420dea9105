import { deleteDnsTemplate, type DnsTemplate, getDnsTemplates, renameDnsTemplate } from '#/api/dns/templates';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { action, BatchRun, each, orReload, PagedList } from '#/state';
import { ask, askText, Button, covered, List, Page, Picture, RecordCard, say, Tip, toast } from '#/ui';
import { iconEdit } from '#/ui/pictures';
import { dnsTemplateEdit } from './routes';

export class DnsTemplateManageLogic extends PageLogic {
  readonly templates = new PagedList({
    load: (paging, _: void, manner) => getDnsTemplates.with(manner)(paging),
    key: ({ id }) => id,
    unit: '模板',
    selectable: ({ id }) => id !== '',
    keepTicks: true,
  });

  /** Shows a template, or makes a new one. */
  @action async edit(template?: DnsTemplate): Promise<void> {
    await (template
      ? this.own(open)(dnsTemplateEdit, { id: template.id, name: template.name })
      : this.own(open)(dnsTemplateEdit));
    await this.templates.refresh();
  }

  @action async rename({ id, name }: DnsTemplate): Promise<void> {
    const typed = await this.own(askText)({
      kind: 'dialog',
      title: t('修改模板名称'),
      hint: t('请输入模板名称'),
      value: name,
      check: (text) => (text.trim() ? undefined : t('请输入模板名称')),
    });
    if (typed === undefined) return;
    say(await orReload(this.own(renameDnsTemplate)(id, typed.trim()), () => this.templates.refresh()));
    await this.templates.refresh();
  }

  @action async removeChosen(chosen: readonly DnsTemplate[]): Promise<void> {
    if (!(await this.own(ask)(t('确定删除已选中的模板吗？'), { title: t('温馨提示') }))) return;
    const run = new BatchRun({
      items: chosen,
      send: each(({ id }) => deleteDnsTemplate(id)),
      until: this.closed,
    });
    await covered(t('操作中...'), run.send());
    if (run.untouched) return;
    const { succeeded, unsettled, unknown } = run;
    toast(
      t('删除完成，成功{good}条，失败{bad}条', { good: succeeded.length, bad: unsettled.length }) +
        (unknown.length > 0 ? t('，结果未知{count}条', { count: unknown.length }) : ''),
    );
    await this.templates.refresh();
  }
}

/** Records under a name, to be made for many domains at once. */
export default page(DnsTemplateManageLogic, function DnsTemplateManagePage({ logic }) {
  return (
    <Page title={t('管理解析模板')} action={{ text: t('添加模板'), onTap: () => logic.edit() }}>
      <Tip>{t('解析模板适用于多域名快速添加、修改相同的域名解析，可减少操作时间和步骤，极大提高效率。')}</Tip>
      <List
        cards
        of={logic.templates}
        row={(template) => <TemplateCard template={template} logic={logic} />}
        batch={{
          text: t('删除'),
          none: t('请选择要删除的模板'),
          onTap: (chosen) => logic.removeChosen(chosen),
        }}
      />
    </Page>
  );
});

interface TemplateCardProps {
  readonly template: DnsTemplate;
  readonly logic: DnsTemplateManageLogic;
}

const TemplateCard = ({ template, logic }: TemplateCardProps) => (
  <RecordCard
    of={logic.templates}
    row={template}
    title={template.name}
    state={
      <Button look="bare" label={t('修改模板名称')} onTap={() => logic.rename(template)}>
        <Picture of={iconEdit} size={18} />
      </Button>
    }
    facts={[
      { name: t('解析数量'), value: template.recordCount },
      { name: t('添加时间'), value: template.createdAt, wide: true },
    ]}
    onTap={() => logic.edit(template)}
  />
);
