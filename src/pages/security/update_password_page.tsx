import { changePassword } from '#/api/sign_in/sign_up';
import { isPassword } from '#/base/formats';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { action, reloadIfUnknown, state, Validator } from '#/state';
import { knownAccounts } from '#/storage';
import { bindField, Card, FormPage, FormRow, PasswordField, showAlert, showAnswer, toast } from '#/ui';
import { signIn } from '../sign_in/routes';

export class UpdatePasswordLogic extends PageLogic {
  @state accessor old = '';
  @state accessor password = '';
  @state accessor repeated = '';

  readonly rules = new Validator({
    old: () => !this.old && t('请输入原密码！'),
    password: () =>
      this.password ? !isPassword(this.password) && t('密码格式为8-32位字母数字组合！') : t('请输入新密码！'),
    repeated: () => this.repeated !== this.password && t('两次输入不一致！'),
  });

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const account = await knownAccounts.getCurrentAccount();
    // Deletes the old password from the device. Otherwise the app would keep signing in with it automatically, and the
    // server would lock the account.
    const forget = async () => account && knownAccounts.forgetPassword(account.user_id);
    const answer = await reloadIfUnknown(
      this.whileOpen(changePassword)(this.old, this.password, this.repeated),
      forget,
    );
    trackEvent('pwd_change', { label: 'times' });
    trackEvent('pwd_change', { label: answer.code === 1 ? 'success' : 'fail' });
    if (answer.code !== 1) return showAnswer(answer);
    await forget();
    await showAlert(t('密码修改成功，请重新登录！'));
    this.replace(signIn);
  }
}

export default page(UpdatePasswordLogic, function UpdatePasswordPage({ logic }) {
  const row = (name: 'old' | 'password' | 'repeated', hint: string) => (
    <FormRow error={logic.rules.error(name)}>
      <PasswordField variant="bare" {...bindField(logic, name)} placeholder={hint} />
    </FormRow>
  );
  return (
    <FormPage title={t('密码修改')} submit={{ text: t('确认修改'), onTap: () => logic.submit() }}>
      <Card>
        {row('old', t('请输入原密码'))}
        {row('password', t('请输入新密码'))}
        {row('repeated', t('请再次输入新密码'))}
      </Card>
    </FormPage>
  );
});
