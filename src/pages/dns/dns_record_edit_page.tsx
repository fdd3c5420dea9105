import { addDnsRecord, editDnsRecord, type NewRecord } from '#/api/dns/records';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action } from '#/state';
import { FormPage, toast } from '#/ui';
import type { DnsRecordEditParams } from './params';
import { RecordForm, RecordRows } from './record_form';

export class DnsRecordEditLogic extends PageLogic<DnsRecordEditParams | undefined> {
  readonly ym = this.args?.ym ?? '';
  readonly record = new RecordForm(this, {
    types: ['A', 'CNAME', 'MX', 'TXT', 'URL', 'AAAA', 'SRV', 'MF'],
    ym: this.ym,
    lines: ['默认', '电信', '网通'],
    priority: { usual: 10, takes: [1, 50], wrong: 'MX记录优先级必须为1-50的整数' },
    missing: '请输入记录值！',
    begin: this.args && { ...this.args, value: this.args.record },
  });

  @action async submit(): Promise<void> {
    if (!this.ym) return toast(t('域名不能为空！'));
    const wrong = this.record.rules.validate();
    if (wrong) return toast(wrong);
    const { hosts, type, trimmed, line, priority } = this.record;
    const record: NewRecord = {
      zjt: hosts || '@',
      lx: type,
      ip: trimmed,
      xl: line,
      mx: type === 'MX' ? String(Number(priority)) : undefined,
    };
    if (this.args?.isEdit) {
      const { id = '', host: zjt = '', type: lx = '', record: jxz = '', line: xl = '' } = this.args;
      if (!id) return toast(t('解析记录不存在'));
      await this.whileOpen(editDnsRecord)(this.ym, { id, zjt, lx, jxz, xl }, record);
    } else await this.whileOpen(addDnsRecord)(this.ym, record);
    toast(t('操作成功'));
    this.close();
  }
}

export default page(DnsRecordEditLogic, function DnsRecordEditPage({ logic }) {
  return (
    <FormPage
      title={logic.args?.isEdit ? t('修改记录') : t('添加记录')}
      action={{ text: t('解析管理'), onTap: () => logic.close() }}
      submit={{ text: t('确定'), onTap: () => logic.submit() }}
    >
      <RecordRows
        of={logic.record}
        hostHint={t('多个可用逗号“,”分割 例www,@,')}
        valueHint={t('请填写记录值（必填）')}
        domain={toDisplayDomain(logic.ym)}
      />
    </FormPage>
  );
});
