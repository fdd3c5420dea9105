/*
 * Saves remarks for up to 300 domains at once. Each input line is a domain alone, which gets the
 * common remark, or a domain with its own remark after "|". After validation and confirmation the
 * lines are sent as they were entered, together with the common remark. The replies then decide
 * what other pages are told, and the result page opens last.
 */
import { setRemarks } from '#/api/portfolio/remarks';
import { domainKeyOf, toCompareKey } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { myDomainsChanged, remarksChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { sendLines } from '#/services/send_lines';
import { action, DomainLines, state, Validator } from '#/state';
import {
  Card,
  DomainLinesInput,
  Field,
  FormPage,
  FormRow,
  inTone,
  SafeHtml,
  showConfirm,
  Tip,
  toast,
} from '#/ui';
import { operateResult, remarkManage } from './routes';

export class BatchSetRemarkLogic extends PageLogic<readonly string[]> {
  /**
   * The names passed to the page are handed to the input, so a selection from another page doesn't
   * have to be typed again.
   */
  readonly domains = new DomainLines({ clearOn: 'nothing', domains: this.args, max: 300 });
  /** The remark for domains whose line contains no remark. */
  @state accessor remark = '';
  readonly rules = new Validator({ domains: () => this.domains.validate() });

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { all: lines, parts } = this.domains;
    // Mirrors what the server will store. With the common remark "x", the lines "a.com" and
    // "b.com|test" give a.com → x and b.com → test. The keys are normalized so that the names in
    // the replies can find their entries.
    const remarks = new Map(parts.map(([ym = '', own = this.remark]) => [toCompareKey(ym), own]));
    if (!(await this.whileOpen(showConfirm)(t('您是否确定操作？')))) return;
    const sent = await sendLines(this, lines, (all, options) => setRemarks.with(options)(all, this.remark));
    // A code below 1 means that the domain was refused. Its entry is dropped, because subscribers
    // would otherwise show a remark that wasn't saved.
    for (const { code, ym } of sent.list) if (code < 1) remarks.delete(domainKeyOf(ym));
    // For domains with an unknown result, the map can't be relied on, so the general change is
    // published instead of exact remarks.
    if (sent.unknown?.length) myDomainsChanged.publish();
    else remarksChanged.publish(remarks);
    await this.open(operateResult, { type: 'note', ...sent });
  }
}

export default page(BatchSetRemarkLogic, function BatchSetRemarkPage({ logic }) {
  return (
    <FormPage
      title={t('批量设置备注')}
      action={{ text: t('管理'), onTap: () => open(remarkManage) }}
      submit={{ text: t('设置'), onTap: () => logic.submit() }}
    >
      <Tip>
        {t('域名备注设置后自动同步到预订域名，竞价域名，我的域名列表中，全站统一，一次设置自动同步！')}
      </Tip>
      <DomainLinesInput
        of={logic.domains}
        error={logic.rules.error('domains')}
        title={`${t('域名')}|${t('备注')}`}
        placeholder={hint()}
        lines={8}
      />
      <Card>
        <FormRow
          label={t('统一备注')}
          below={
            <Field
              kind="text"
              value={logic.remark}
              onInput={(text) => (logic.remark = text)}
              placeholder={t('请输入域名备注')}
            />
          }
        />
        <SafeHtml size={12} text={inTone('error', '* ') + t('如果按照格式1，那么域名将统一设置成该备注。')} />
      </Card>
    </FormPage>
  );
});

const hint = () =>
  [
    t('请输入域名，每行一个，最多300个'),
    t('格式1：域名'),
    `${t('例如：')}example.com ${t('每个域名占一行')}`,
    t('格式2：域名|备注'),
    `${t('例如：')}example.com|test ${t('每个域名占一行')}`,
  ].join('\n');
