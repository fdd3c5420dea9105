/*
 * Edits one record of a DNS template and hands the result to the page that opened it. `RecordForm`
 * holds the typed fields and their rules, and `submit` turns them into a record once the rules
 * pass.
 */
import type { DnsTemplateRecord } from '#/api/dns/templates';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { FormPage, toast } from '#/ui';
import type { DnsTemplateRecordEditParams } from './params';
import { RecordForm, RecordRows } from './record_form';
import { recordType } from './record_types';

/** Returns the record. The template page saves it with the template. */
export class DnsTemplateRecordEditLogic extends PageLogic<
  DnsTemplateRecordEditParams | undefined,
  DnsTemplateRecord
> {
  readonly record = new RecordForm(this, {
    types: ['A', 'CNAME', 'MX', 'TXT', 'URL', 'SRV', 'MF'],
    ym: '',
    lines: LINES,
    priority: { usual: 5, takes: [0, 50], wrong: '优先级范围0-50' },
    missing: '请输入记录值',
    cutsDots: true,
    begin: this.args,
  });

  submit(): void {
    const wrong = this.record.rules.validate();
    if (wrong) return toast(wrong);
    // The rules have passed, so an MX priority consists of digits and lies within 0-50, and
    // `Number` below can't give NaN. An empty host becomes "@", or "*@" for an MF record.
    const { hosts, type, trimmed, line, priority } = this.record;
    this.close({
      id: this.args?.id ?? '',
      zjt: hosts || (type === 'MF' ? '*@' : '@'),
      lx: type,
      jlz: trimmed,
      xl: line,
      mx: type === 'MX' ? Number(priority) : 0,
    });
  }
}

/**
 * The order matters: the form starts with the first entry if a record brings no line or its type
 * has none.
 */
const LINES = '默认 中国大陆 非中国大陆 欧洲 亚洲 美国 新加坡 搜索引擎 谷歌 百度 必应 神马 搜狗'.split(' ');

export default page(DnsTemplateRecordEditLogic, function DnsTemplateRecordEditPage({ logic }) {
  return (
    <FormPage
      title={logic.args?.id ? t('修改记录') : t('添加记录')}
      submit={{ text: t('确定'), onTap: () => logic.submit() }}
    >
      <RecordRows
        of={logic.record}
        hostHint={t('请输入主机记录')}
        valueHint={t(recordType(logic.record.type).hint)}
        domain="example.com"
      />
    </FormPage>
  );
});
