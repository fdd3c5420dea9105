/*
 * Shows the saved DNS templates and lets the user open, add, rename or delete them. Taps on the
 * page or on a card go to the logic, which waits for the page, dialog or requests it started and
 * then refreshes `templates`. The cards read their rows from that same list, so a change appears
 * through the reload and no row is edited in place.
 */
import { deleteDnsTemplate, type DnsTemplate, getDnsTemplates, renameDnsTemplate } from '#/api/dns/templates';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, PagedList } from '#/state';
import { askText, Button, confirmAndRun, Icon, List, Page, RecordCard, sendAndReload, Tip } from '#/ui';
import { iconEdit } from '#/ui/pictures';
import { dnsTemplateEdit } from './routes';

export class DnsTemplateManageLogic extends PageLogic {
  readonly templates = new PagedList({
    load: (paging, _: void, options) => getDnsTemplates.with(options)(paging),
    key: ({ id }) => id,
    itemName: '模板',
    // A template with an empty id stays out of the selection, because `removeSelected` deletes by
    // id.
    canSelect: ({ id }) => id !== '',
    keepSelection: true,
  });

  /** Opens a template. Without an argument, opens the page for a new one. */
  @action async edit(template?: DnsTemplate): Promise<void> {
    await (template
      ? this.open(dnsTemplateEdit, { id: template.id, name: template.name })
      : this.open(dnsTemplateEdit));
    // The refresh has to wait for `open`. Started earlier, it could read the list before the
    // template is saved.
    await this.templates.refresh();
  }

  @action async rename({ id, name }: DnsTemplate): Promise<void> {
    const typed = await this.whileOpen(askText)({
      kind: 'text',
      shape: 'dialog',
      title: t('修改模板名称'),
      placeholder: t('请输入模板名称'),
      value: name,
      // Checks the trimmed text, since that is what is sent: three spaces are refused, while " web
      // " passes and is sent as "web".
      validate: (text) => (text.trim() ? undefined : t('请输入模板名称')),
    });
    // Without a typed name there is nothing to send, so the list isn't reloaded either.
    if (typed === undefined) return;
    const renaming = this.whileOpen(renameDnsTemplate)(id, typed.trim());
    await sendAndReload(renaming, () => this.templates.refresh());
  }

  @action async removeSelected(selected: readonly DnsTemplate[]): Promise<void> {
    await confirmAndRun(this, selected, ({ id }, options) => deleteDnsTemplate.with(options)(id), {
      question: t('确定删除已选中的模板吗？'),
      title: t('温馨提示'),
      summary: (counts) => t('删除完成，成功{good}条，失败{bad}条', counts),
      signal: this.closeSignal,
    });
    // Runs whatever the counts were. If one of three deletions failed, the reload shows which
    // template is still there.
    await this.templates.refresh();
  }
}

/** The saved templates. A template is a list of DNS records that can be added to many domains at once. */
export default page(DnsTemplateManageLogic, function DnsTemplateManagePage({ logic }) {
  return (
    <Page title={t('管理解析模板')} action={{ text: t('添加模板'), onTap: () => logic.edit() }}>
      <Tip>{t('解析模板适用于多域名快速添加、修改相同的域名解析，可减少操作时间和步骤，极大提高效率。')}</Tip>
      <List
        of={logic.templates}
        row={(template) => <TemplateCard template={template} logic={logic} />}
        batch={{
          text: t('删除'),
          emptyText: t('请选择要删除的模板'),
          onTap: (selected) => logic.removeSelected(selected),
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
      <Button variant="bare" label={t('修改模板名称')} onTap={() => logic.rename(template)}>
        <Icon of={iconEdit} size={18} />
      </Button>
    }
    facts={[
      { name: t('解析数量'), value: template.recordCount },
      { name: t('添加时间'), value: template.createdAt, wide: true },
    ]}
    onTap={() => logic.edit(template)}
  />
);
