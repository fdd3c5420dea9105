import { deleteAllDnsRecords, getClearingWays } from '#/api/dns/batch';
import { t, tChoice } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { sendLines } from '#/services/send_lines';
import { action, ChoiceResource, DomainLines, Validator } from '#/state';
import { Card, ChoiceResourceRow, FormPage, showConfirm, toast } from '#/ui';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { operateResult } from '../portfolio/routes';

export class ClearDnsRecordsLogic extends PageLogic<readonly string[]> {
  readonly domains = new DomainLines({ clearOn: 'nothing', domains: this.args, max: 300 });
  readonly operations = new ChoiceResource({
    load: async (options) => (await getClearingWays.with(options)()).map(tChoice),
  });
  readonly rules = new Validator({
    domains: () => this.domains.validate(),
    operation: () => !this.operations.selected && t('请选择操作方式'),
  });

  @action async submit(): Promise<void> {
    await this.operations.getOrLoad();
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { all: domains, group } = this.domains;
    const fs = this.operations.selected!.value;
    if (!(await this.whileOpen(showConfirm)(t('您是否确定操作？')))) return;
    const sent = await sendLines(this, domains, (all, options) =>
      deleteAllDnsRecords.with(options)(all, group?.id ?? '', fs),
    );
    await this.open(operateResult, { type: 'clear', ...sent });
  }
}

export default page(ClearDnsRecordsLogic, function ClearDnsRecordsPage({ logic }) {
  return (
    <FormPage title={t('批量清空')} submit={{ text: t('提交'), onTap: () => logic.submit() }}>
      <GroupDomainsInput
        of={logic.domains}
        placeholder={t('请输入您要操作的域名，每行一个，最多300个')}
        lines={8}
        error={logic.rules.error('domains')}
      />
      <Card>
        <ChoiceResourceRow
          label={t('操作方式')}
          of={logic.operations}
          error={logic.rules.error('operation')}
        />
      </Card>
    </FormPage>
  );
});
