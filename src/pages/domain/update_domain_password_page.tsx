import { setDomainPassword } from '#/api/domain/settings';
import { settings } from '#/base/settings';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { sendLines } from '#/services/send_lines';
import { action, DomainLines, Rules, state } from '#/state';
import { ask, Card, FieldRow, Formatted, FormPage, inTone, Tip, toast } from '#/ui';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { operateResult } from '../portfolio/routes';

export class UpdateDomainPasswordLogic extends PageLogic<readonly string[]> {
  readonly domains = new DomainLines({ orders: 'nothing', domains: this.args, max: 300 });
  /** For the domains whose line has none of its own. */
  @state accessor password = '';
  readonly rules = new Rules({ domains: () => this.domains.wrong() });

  @action async submit(): Promise<void> {
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    const [lines, password] = [this.domains.all, this.password.trim()];
    if (!(await this.own(ask)(t('您是否确定操作？')))) return;
    const { list, unknown } = await sendLines(this, lines, (all) => setDomainPassword(all, password));
    // The server names each by its line, which ends with the password.
    const named = (answers: typeof list = []) =>
      answers.map((one) => ({ ...one, ym: one.ym.split('|')[0]! }));
    await this.own(open)(operateResult, { type: 'change', list: named(list), unknown: named(unknown) });
  }
}

export default page(UpdateDomainPasswordLogic, function UpdateDomainPasswordPage({ logic }) {
  return (
    <FormPage title={t('批量修改域名密码')} submit={{ text: t('提交'), onTap: () => logic.submit() }}>
      <Tip>
        {t('请注意：管理密码是域名单独登录到 《域名独立管理面版：{address}》的密码，并非域名转移密码！', {
          address: settings.DOMAIN_PANEL_URL,
        })}
      </Tip>
      <GroupDomainsInput of={logic.domains} hint={hint()} lines={8} wrong={logic.rules.wrong('domains')} />
      <Card>
        <FieldRow of={logic} by="password" name={t('统一密码')} hint={t('请输入域名密码')} />
        <Formatted size={12} text={inTone('error', '* ') + t('如果按照格式1,那么域名将统一设置成该密码。')} />
      </Card>
    </FormPage>
  );
});

const hint = () =>
  [
    t('请输入域名，每行一个，最多300个'),
    t('格式1：域名'),
    `${t('例如：')}example.com ${t('每个域名占一行')}`,
    t('格式2：域名|密码'),
    `${t('例如：')}example.com|abc123 ${t('每个域名占一行')}`,
  ].join('\n');
