import { getCharacterPicture } from '#/api/captcha';
import { saveProfile, sendProfileEmailCode } from '#/api/sign_in/sign_up';
import { t } from '#/base/texts';
import { protectionChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action, Rules, state } from '#/state';
import {
  bound,
  Card,
  CountDownButton,
  FieldRow,
  FormPage,
  FormRow,
  ImgCaptcha,
  ImgCaptchaLogic,
  PasswordField,
  say,
  toast,
} from '#/ui';

export class CompleteProfileLogic extends PageLogic {
  @state accessor email = '';
  @state accessor code = '';
  @state accessor password = '';
  @state accessor repeated = '';
  @state accessor captcha = '';
  readonly picture = new ImgCaptchaLogic(getCharacterPicture);

  readonly rules = new Rules({
    email: () => !this.email.trim() && t('请输入您的邮箱'),
    code: () => !this.code.trim() && t('请输入验证码'),
    password: () => !this.password.trim() && t('请输入密码'),
    repeated: () => {
      if (!this.repeated.trim()) return t('请再次输入密码');
      return this.repeated.trim() !== this.password.trim() && t('两次密码不一致');
    },
    captcha: () => !this.captcha.trim() && t('请输入图片验证码'),
  });

  /** Answers whether a code is on its way. */
  async sendEmailCode(): Promise<boolean> {
    const email = this.email.trim();
    if (email) say(await this.own(sendProfileEmailCode)(email), t('发送成功'));
    else toast(t('请输入您的邮箱'));
    return email !== '';
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    const answer = await this.own(saveProfile)({
      email: this.email.trim(),
      code: this.code.trim(),
      pass: this.password.trim(),
      repass: this.repeated.trim(),
      re_yzm: this.captcha.trim(),
    }).finally(() => this.renewPicture());
    say(answer, t('完善信息成功'));
    protectionChanged.send();
    void user.refreshOverview({ login: true });
  }

  /** A picture counts once. */
  private renewPicture(): void {
    if (this.closed.aborted) return;
    this.captcha = '';
    void this.picture.renew();
  }
}

/** Gives an account that was opened by phone an address and a password. */
export default page(CompleteProfileLogic, function CompleteProfilePage({ logic }) {
  const password = (by: 'password' | 'repeated', name: string, hint: string) => (
    <FormRow name={name} wrong={logic.rules.wrong(by)}>
      <PasswordField look="bare" align="end" {...bound(logic, by)} hint={hint} />
    </FormRow>
  );
  return (
    <FormPage title={t('完善信息')} submit={{ text: t('提交'), onTap: () => logic.submit() }}>
      <Card>
        <FieldRow
          of={logic}
          by="email"
          kind="email"
          name={t('邮箱')}
          hint={t('请务必填写您的真实邮箱')}
          after={<CountDownButton text={t('邮箱验证码')} onTap={() => logic.sendEmailCode()} />}
        />
        <FieldRow of={logic} by="code" name={t('邮箱验证码')} hint={t('请输入您的邮箱验证码')} />
        {password('password', t('密码'), t('请输入您的登录密码'))}
        {password('repeated', t('确认密码'), t('请再次输入您的登录密码'))}
        <FieldRow
          of={logic}
          by="captcha"
          kind="address"
          name={t('验证码')}
          hint={t('请输入图形验证码')}
          after={<ImgCaptcha of={logic.picture} />}
        />
      </Card>
    </FormPage>
  );
});
