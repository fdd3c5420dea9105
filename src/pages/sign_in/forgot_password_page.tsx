import { getCharacterPicture } from '#/api/captcha';
import { resetPassword } from '#/api/sign_in/sign_up';
import { isEmail, isPassword } from '#/base/formats';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, derived, state } from '#/state';
import { knownAccounts } from '#/storage';
import {
  Button,
  Column,
  Field,
  ImgCaptcha,
  ImgCaptchaLogic,
  Page,
  PasswordField,
  showAnswer,
  Steps,
  Text,
  toast,
} from '#/ui';
import { iconSelectOnCircleFill, signIconEmailFill, signIconLockFill } from '#/ui/pictures';

const EMPTY = { email: '', captcha: '', password: '', repeated: '', code: '' };
type ForgotField = keyof typeof EMPTY;
/** The required fields of each step. */
const STEPS = { email: ['email', 'captcha'], password: ['password', 'repeated', 'code', 'captcha'] } as const;

export class ForgotPasswordLogic extends PageLogic<{ readonly email: string }> {
  /**
   * In the first step, the server sends a code to the e-mail address of the account. In the second step, the user sets
   * a new password with this code.
   */
  @state accessor step: keyof typeof STEPS = 'email';
  @state accessor form = EMPTY;
  readonly picture = new ImgCaptchaLogic(getCharacterPicture);

  override async onOpen(): Promise<void> {
    const last = isEmail(this.args.email.trim()) ? undefined : await knownAccounts.getLastAccount();
    const email = [this.args.email, last?.email ?? ''].map((text) => text.trim()).find(isEmail);
    if (email && !this.form.email) this.form = { ...this.form, email };
  }

  @derived get isNextEnabled(): boolean {
    return STEPS[this.step].every((name) => this.form[name].trim());
  }

  private get wrong(): string | undefined {
    const { email, captcha, password, repeated, code } = this.trimmed;
    if (this.step === 'email') {
      if (!isEmail(email)) return t('请输入正确格式的邮箱！');
    } else {
      if (!isPassword(password)) return t('密码格式为8-32位字母数字组合！');
      if (repeated !== password) return t('两次密码输入不一致！');
      if (!code) return t('请输入邮箱验证码！');
    }
    return captcha ? undefined : t('请输入图形验证码！');
  }

  /** The form without spaces around the typed texts. The passwords stay as typed. */
  private get trimmed(): typeof EMPTY {
    const { email, captcha, code } = this.form;
    return { ...this.form, email: email.trim(), captcha: captcha.trim(), code: code.trim() };
  }

  @action async submit(): Promise<void> {
    if (this.wrong) return toast(this.wrong);
    const { email, captcha, password, repeated, code } = this.trimmed;
    const proof = { re_yx: email, re_yzm: captcha };
    try {
      if (this.step === 'email') {
        showAnswer(await this.whileOpen(resetPassword)({ ...proof, step: '1' }));
        this.form = { ...EMPTY, email };
        this.step = 'password';
      } else {
        const asked = { re_zhyzm: code, re_mm: password, re_mm2: repeated };
        showAnswer(await this.whileOpen(resetPassword)({ ...proof, ...asked, step: '2' }));
        this.close();
      }
    } finally {
      // The server accepts each captcha picture only once.
      if (!this.closeSignal.aborted) void this.picture.renew();
    }
  }
}

const TITLES = {
  email: { title: '邮箱验证', about: '为保障您的账号安全，请输入账号邮箱' },
  password: { title: '修改密码', about: '请在下方设置不少于8位的新密码' },
} as const;

export default page(ForgotPasswordLogic, function ForgotPasswordPage({ logic }) {
  const { step } = logic;
  const { title, about } = TITLES[step];
  const field = (name: ForgotField) => ({
    tall: true,
    value: logic.form[name],
    onInput: (text: string) => (logic.form = { ...logic.form, [name]: text }),
  });
  return (
    <Page title="忘记密码" white>
      <Column gap={10} padding={[20, 20]}>
        <Steps
          of={[
            { text: t('邮箱验证'), picture: signIconEmailFill },
            { text: t('修改密码'), picture: signIconLockFill },
            { text: t('找回成功'), picture: iconSelectOnCircleFill },
          ]}
          at={step === 'email' ? 0 : 1}
        />
        <Column gap={8} padding={[20, 0]}>
          <Text size={30} bold>
            {t(title)}
          </Text>
          <Text tone="subtitle">{t(about)}</Text>
        </Column>
        {step === 'email' ? (
          <Field {...field('email')} kind="email" placeholder={t('请输入邮箱')} />
        ) : (
          <>
            <PasswordField {...field('password')} placeholder={t('设置密码（8-32位数字、字母组合）')} />
            <PasswordField {...field('repeated')} placeholder={t('请再次输入密码')} />
            <Field {...field('code')} kind="numericEmailCode" placeholder={t('请输入邮箱收到的验证码')} />
          </>
        )}
        <Field
          {...field('captcha')}
          kind="code"
          placeholder={t('请输入图形验证码')}
          after={<ImgCaptcha of={logic.picture} />}
        />
        <Column padding={[20, 0]}>
          <Button size="tall" disabled={!logic.isNextEnabled} onTap={() => logic.submit()}>
            {t('下一步')}
          </Button>
        </Column>
      </Column>
    </Page>
  );
});
