import { getCharacterPicture } from '#/api/captcha';
import { saveProfile, sendProfileEmailCode } from '#/api/sign_in/sign_up';
import { canRetype } from '#/base/formats';
import { t } from '#/base/i18n';
import { protectionChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action, state, Validator } from '#/state';
import {
  bindField,
  Card,
  CountDownButton,
  FieldRow,
  FormPage,
  FormRow,
  ImgCaptcha,
  ImgCaptchaLogic,
  PasswordField,
  showAnswer,
  toast,
} from '#/ui';

export class CompleteProfileLogic extends PageLogic {
  @state accessor email = '';
  @state accessor code = '';
  @state accessor password = '';
  @state accessor repeated = '';
  @state accessor captcha = '';
  readonly picture = new ImgCaptchaLogic(getCharacterPicture);

  readonly rules = new Validator({
    email: () => !this.email.trim() && t('请输入您的邮箱'),
    code: () => !this.code.trim() && t('请输入验证码'),
    password: () => {
      if (!this.password.trim()) return t('请输入密码');
      return !canRetype(this.password) && t('密码格式为8-32位字母数字组合！');
    },
    repeated: () => {
      if (!this.repeated.trim()) return t('请再次输入密码');
      return this.repeated !== this.password && t('两次密码不一致');
    },
    captcha: () => !this.captcha.trim() && t('请输入图片验证码'),
  });

  /** Sends a code to the typed email address. Returns false if the address is missing. */
  async sendEmailCode(): Promise<boolean> {
    const email = this.email.trim();
    if (email) showAnswer(await this.whileOpen(sendProfileEmailCode)(email), t('发送成功'));
    else toast(t('请输入您的邮箱'));
    return email !== '';
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const answer = await this.whileOpen(saveProfile)({
      email: this.email.trim(),
      code: this.code.trim(),
      pass: this.password,
      repass: this.repeated,
      re_yzm: this.captcha.trim(),
    }).finally(() => this.renewPicture());
    showAnswer(answer, t('完善信息成功'));
    protectionChanged.publish();
    void user.refreshOverview({ login: true });
  }

  /** Loads a new captcha picture, because each picture is valid for a single request. */
  private renewPicture(): void {
    if (this.closeSignal.aborted) return;
    this.captcha = '';
    void this.picture.renew();
  }
}

/** Adds an email address and a password to an account that was created with a phone number. */
export default page(CompleteProfileLogic, function CompleteProfilePage({ logic }) {
  const password = (by: 'password' | 'repeated', name: string, hint: string) => (
    <FormRow label={name} error={logic.rules.error(by)}>
      <PasswordField variant="bare" align="end" {...bindField(logic, by)} placeholder={hint} />
    </FormRow>
  );
  return (
    <FormPage title={t('完善信息')} submit={{ text: t('提交'), onTap: () => logic.submit() }}>
      <Card>
        <FieldRow
          of={logic}
          field="email"
          kind="email"
          label={t('邮箱')}
          placeholder={t('请务必填写您的真实邮箱')}
          after={<CountDownButton text={t('邮箱验证码')} onTap={() => logic.sendEmailCode()} />}
        />
        <FieldRow
          of={logic}
          field="code"
          kind="emailCode"
          label={t('邮箱验证码')}
          placeholder={t('请输入您的邮箱验证码')}
        />
        {password('password', t('密码'), t('请输入您的登录密码'))}
        {password('repeated', t('确认密码'), t('请再次输入您的登录密码'))}
        <FieldRow
          of={logic}
          field="captcha"
          kind="code"
          label={t('验证码')}
          placeholder={t('请输入图形验证码')}
          after={<ImgCaptcha of={logic.picture} />}
        />
      </Card>
    </FormPage>
  );
});
