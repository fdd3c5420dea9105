/*
 * Sets the passwords of many domains at once, from lines that hold either a domain alone or a
 * domain and its own password. A shared password in the logic serves the lines without one.
 * Submitting validates both inputs, asks for confirmation, sends the lines together with the
 * shared password, and removes the passwords from the answers before the result page gets them.
 */
import { setDomainPassword } from '#/api/domain/settings';
import { canRetype } from '#/base/formats';
import { t } from '#/base/i18n';
import { settings } from '#/base/settings';
import { page, PageLogic } from '#/navigation';
import { sendLines } from '#/services/send_lines';
import { action, DomainLines, state, Validator } from '#/state';
import { Card, FieldRow, FormPage, inTone, SafeHtml, showConfirm, Tip, toast } from '#/ui';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { operateResult } from '../portfolio/routes';

export class UpdateDomainPasswordLogic extends PageLogic<readonly string[]> {
  readonly domains = new DomainLines({
    clearOn: 'nothing',
    domains: this.args,
    max: 300,
    columns: ['password'],
    // In "a.com|abc123" the bar is at index 5, so the slice from 6 checks "abc123". In "a.com"
    // `indexOf` gives -1, so the slice starts at 0.
    rule: (line) => !canRetype(passwordIn(line)) && t('密码格式不正确'),
  });
  /** The password for domains whose line contains no password. */
  @state accessor password = '';
  /**
   * Checks the lines and the shared password separately; a message from either one stops the
   * submission.
   */
  readonly rules = new Validator({
    domains: () => this.domains.validate(),
    password: () => !canRetype(this.password) && t('密码格式不正确'),
  });

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // Both are read before the question is shown, so the values passed on are those from the
    // moment of submitting.
    const [lines, password] = [this.domains.all, this.password];
    // Without a yes the method ends here, and nothing has been sent.
    if (!(await this.whileOpen(showConfirm)(t('您是否确定操作？')))) return;
    const { list, unknown } = await sendLines(this, lines, (all, options) =>
      setDomainPassword.with(options)(all, password),
    );
    // In the reply, `ym` is the whole line, which can contain the password. The result page must not show the password.
    const named = (answers: typeof list = []) =>
      answers.map((one) => ({ ...one, ym: one.ym.split('|')[0]! }));
    // Both groups go through `named`, since either can hold whole lines. An undefined group
    // becomes an empty array through the default parameter.
    await this.open(operateResult, { type: 'change', list: named(list), unknown: named(unknown) });
  }
}

/**
 * Returns the password in a line such as "a.com|password". If the line has no password, returns the domain, which
 * always passes the validation of passwords.
 */
const passwordIn = (line: string): string => line.slice(line.indexOf('|') + 1);

export default page(UpdateDomainPasswordLogic, function UpdateDomainPasswordPage({ logic }) {
  return (
    <FormPage title={t('批量修改域名密码')} submit={{ text: t('提交'), onTap: () => logic.submit() }}>
      <Tip>
        {t('请注意：管理密码是域名单独登录到 《域名独立管理面版：{address}》的密码，并非域名转移密码！', {
          address: settings.DOMAIN_PANEL_URL,
        })}
      </Tip>
      <GroupDomainsInput
        of={logic.domains}
        placeholder={hint()}
        lines={8}
        error={logic.rules.error('domains')}
      />
      <Card>
        <FieldRow
          of={logic}
          field="password"
          kind="password"
          label={t('统一密码')}
          placeholder={t('请输入域名密码')}
        />
        <SafeHtml size={12} text={inTone('error', '* ') + t('如果按照格式1,那么域名将统一设置成该密码。')} />
      </Card>
    </FormPage>
  );
});

/**
 * The limit in the first line repeats the `max` of 300 in the logic, so change both together.
 * Being a function, it is translated at render time.
 */
const hint = () =>
  [
    t('请输入域名，每行一个，最多300个'),
    t('格式1：域名'),
    `${t('例如：')}example.com ${t('每个域名占一行')}`,
    t('格式2：域名|密码'),
    `${t('例如：')}example.com|abc123 ${t('每个域名占一行')}`,
  ].join('\n');
