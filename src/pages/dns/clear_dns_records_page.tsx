import { deleteAllDnsRecords, getClearingWays } from '#/api/dns/batch';
import { hkChoice, t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { sendLines } from '#/services/send_lines';
import { action, DomainLines, Options, Rules } from '#/state';
import { ask, Card, FormPage, OptionRow, toast } from '#/ui';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { operateResult } from '../portfolio/routes';

export class ClearDnsRecordsLogic extends PageLogic<readonly string[]> {
  readonly domains = new DomainLines({ orders: 'nothing', domains: this.args, max: 300 });
  readonly operations = new Options({
    load: async (manner) => (await getClearingWays.with(manner)()).map(hkChoice),
  });
  readonly rules = new Rules({
    domains: () => this.domains.wrong(),
    operation: () => !this.operations.chosen && t('请选择操作方式'),
  });

  @action async submit(): Promise<void> {
    await this.operations.needed();
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    const { all: domains, group } = this.domains;
    const fs = this.operations.chosen!.value;
    if (!(await this.own(ask)(t('您是否确定操作？')))) return;
    const sent = await sendLines(this, domains, (all) => deleteAllDnsRecords(all, group?.id ?? '', fs));
    await this.own(open)(operateResult, { type: 'clear', ...sent });
  }
}

/** Removes the records of many domains. */
export default page(ClearDnsRecordsLogic, function ClearDnsRecordsPage({ logic }) {
  return (
    <FormPage title={t('批量清空')} submit={{ text: t('提交'), onTap: () => logic.submit() }}>
      <GroupDomainsInput
        of={logic.domains}
        hint={t('请输入您要操作的域名，每行一个，最多300个')}
        lines={8}
        wrong={logic.rules.wrong('domains')}
      />
      <Card>
        <OptionRow name={t('操作方式')} of={logic.operations} wrong={logic.rules.wrong('operation')} />
      </Card>
    </FormPage>
  );
});
