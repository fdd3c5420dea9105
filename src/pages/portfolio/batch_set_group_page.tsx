import { getGroupChoicesOrNew } from '#/api/options';
import { moveToGroup } from '#/api/portfolio/groups';
import { t } from '#/base/i18n';
import { domainsRegrouped, groupsChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { sendLines } from '#/services/send_lines';
import { action, ChoiceResource, DomainLines, state, Validator } from '#/state';
import { Card, ChoiceResourceRow, ChoiceRow, FieldRow, FormPage, showConfirm, toast } from '#/ui';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { groupManage, operateResult } from './routes';

interface BatchSetGroupArgs {
  readonly data: readonly string[];
  readonly fs?: string;
}

/** The value of the choice "new group". */
const NEW = '0';

/** The lists that can contain the domains. The request contains the index of the selected list. */
const BELONGS = ['我的域名', '一口价域名', '竞价域名', '预订域名'];

export class BatchSetGroupLogic extends PageLogic<BatchSetGroupArgs> {
  readonly domains = new DomainLines({ clearOn: 'nothing', domains: this.args.data, max: 300 });
  @state accessor belongs = Math.max(0, Object.keys(BELONGS).indexOf(this.args.fs?.trim() ?? ''));
  /** The name of the new group. Only used if the user selects "new group". */
  @state accessor name = '';
  /** The groups that the domains can be moved to. */
  readonly groups = new ChoiceResource({
    load: getGroupChoicesOrNew,
    reloadOn: [groupsChanged],
  });

  readonly rules = new Validator({
    domains: () => this.domains.validate(),
    group: () => !this.groups.selected && t('请选择分组'),
    name: () => this.isNew && !this.name.trim() && t('请输入新的分组名！'),
  });

  get isNew(): boolean {
    return this.groups.selected?.value === NEW;
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { belongs, name: fenzu } = this;
    const { value: choGroupId } = this.groups.selected!;
    const { all: lines, group: from } = this.domains;
    if (!(await this.whileOpen(showConfirm)(t('您是否确定操作？')))) return;
    const sent = await sendLines(
      this,
      lines,
      (domains, options) =>
        moveToGroup.with(options)({ domains, groupId: from?.id, choGroupId, fs: String(belongs), fenzu }),
      { changes: choGroupId === NEW ? [groupsChanged, domainsRegrouped] : [domainsRegrouped] },
    );
    await this.open(operateResult, { type: 'group', ...sent });
  }
}

export default page(BatchSetGroupLogic, function BatchSetGroupPage({ logic }) {
  return (
    <FormPage
      title={t('批量设置分组')}
      action={{ text: t('管理分组'), onTap: () => open(groupManage) }}
      submit={{ text: t('提交'), onTap: () => logic.submit() }}
    >
      <GroupDomainsInput
        of={logic.domains}
        placeholder={t('请输入域名，每行一个，最多300个，输入的域名需带后缀')}
        error={logic.rules.error('domains')}
      />
      <Card>
        <ChoiceRow
          label={t('设置分组')}
          choices={BELONGS.map((text, value) => ({ value, text }))}
          value={logic.belongs}
          onChoose={(belongs) => (logic.belongs = belongs)}
        />
        <ChoiceResourceRow label={t('选择分组')} of={logic.groups} error={logic.rules.error('group')} />
      </Card>
      {logic.isNew && (
        <Card>
          <FieldRow
            of={logic}
            field="name"
            kind="text"
            label={t('新的分组名')}
            help={t('请不要超过10个字符')}
            placeholder={t('请输入新的分组名称')}
          />
        </Card>
      )}
    </FormPage>
  );
});
