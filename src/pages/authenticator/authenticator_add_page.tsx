import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, state, Validator } from '#/state';
import type { AuthenticatorAccount } from '#/storage/authenticator/account';
import { accountWithSecret } from '#/storage/authenticator/accounts';
import { addFromForm, changeAccount } from '#/storage/authenticator/changes';
import { bindField, Card, FieldRow, FormPage, FormRow, PasswordField, Text, toast } from '#/ui';
import { tellOutcome } from './outcome';

/** Edits the account that the page gets as its argument. Without an argument, adds a new account. */
class AuthenticatorAddLogic extends PageLogic<AuthenticatorAccount | undefined> {
  @state accessor name = this.args?.name ?? '';
  @state accessor secret = this.args?.secret ?? '';
  readonly rules = new Validator({
    name: () => !this.name.trim() && t('请填写账号'),
    secret: () => !this.secret.trim() && t('请填写您的密钥'),
  });

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const [name, secret] = [this.name.trim(), this.secret.trim()];
    if (this.args)
      return tellOutcome(await changeAccount(this.args.id!, name, secret), this, t('修改账号失败'));
    // Ignores the error if the stored accounts can't be read, because `addFromForm()` then fails too and reports the
    // error.
    if (await accountWithSecret(secret).catch(() => undefined)) return toast(t('不可重复添加密钥'));
    return tellOutcome(await addFromForm(name, secret), this, t('添加账号失败'));
  }
}

export default page(AuthenticatorAddLogic, function AuthenticatorAddPage({ logic }) {
  const { rules } = logic;
  return (
    <FormPage
      title={logic.args ? t('修改账号') : t('添加账号')}
      submit={{ text: t('提交'), onTap: () => logic.submit() }}
    >
      <Card>
        <FieldRow
          of={logic}
          field="name"
          kind="code"
          label={<Needed>{t('账号')}</Needed>}
          placeholder={t('请填写账号')}
          clearable
          ownLine
        />
        <FormRow
          label={<Needed>{t('密钥')}</Needed>}
          error={rules.error('secret')}
          below={
            <PasswordField {...bindField(logic, 'secret')} kind="code" placeholder={t('请填写您的密钥')} />
          }
        />
      </Card>
    </FormPage>
  );
});

const Needed = ({ children }: { readonly children: string }) => (
  <>
    <Text tone="error">*</Text>
    {children}
  </>
);
