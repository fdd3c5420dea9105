/*
 * Collects the data of a new account, checks it and registers it. Input replaces the form object
 * in SignUpLogic, and the button becomes available once the required texts are filled in. The
 * stricter checks run only on submit, which then spends the captcha proof on one request. After
 * that request the captcha starts over, whether it succeeded or failed, and only a success leaves
 * the page.
 */
import { registerAccount } from '#/api/sign_in/sign_up';
import { isEmail, isPassword } from '#/base/formats';
import { t } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { page, PageLogic } from '#/navigation';
import { action, derived, state } from '#/state';
import {
  Column,
  Field,
  Icon,
  Link,
  Page,
  PasswordField,
  Row,
  showAnswer,
  SlideCaptcha,
  Text,
  toast,
} from '#/ui';
import {
  signIconEmail,
  signIconLock,
  signIconPhone,
  signIconQq,
  signIconTelegram,
  signIconWhatsapp,
} from '#/ui/pictures';
import { Agreement, SignButton } from './agreement';
import { signIn } from './routes';
import { Slider } from './slider';

/**
 * The starting form, whose keys also define SignUpField. Input replaces the form with a copy, so
 * this shared object stays empty. Fields that the current brand doesn't show keep their '' and are
 * still sent.
 */
const EMPTY = { email: '', password: '', repeated: '', qq: '', phone: '', telegram: '', whatsapp: '' };
type SignUpField = keyof typeof EMPTY;

export class SignUpLogic extends PageLogic<{ readonly source: string }> {
  @state accessor form = EMPTY;
  readonly slider = new Slider();
  readonly agreement = new Agreement(this);

  /**
   * Asks only for some text in the three required fields; a password of blanks counts as missing.
   * Formats, captcha and agreement are left to the getter below, so that the user can tap the
   * button and read what is wrong.
   */
  @derived get enabled(): boolean {
    const { email, password, repeated } = this.form;
    return [email, password, repeated].every((text) => text.trim());
  }

  /**
   * The message for the first failed check, or undefined if the form can be sent. The order
   * follows the page from top to bottom, so the user fixes one thing at a time. For example, a bad
   * email together with an unsolved captcha reports just the email.
   */
  private get wrong(): string | undefined {
    const { email, password, repeated } = this.form;
    if (!isEmail(email)) return t('请输入正确格式的邮箱！');
    if (!isPassword(password)) return t('密码格式为8-32位字母数字组合！');
    if (repeated !== password) return t('两次密码输入不一致！');
    if (!this.slider.isDone) return t('请滑动验证！');
    return this.agreement.isGiven ? undefined : t('请先同意相关协议！');
  }

  /**
   * If the request fails, the error leaves this method after the finally block. The lines below it
   * don't run then, so the page stays open with the typed data.
   */
  @action async submit(): Promise<void> {
    if (this.wrong) return toast(this.wrong);
    const { email, password, repeated, qq, phone, telegram, whatsapp } = this.form;
    try {
      // Calling take() removes the proof from the slider, so the same proof can't go into a second
      // request. The checks above guarantee that the captcha was solved in the current attempt.
      const { msg } = await this.whileOpen(registerAccount)({
        token: JSON.stringify(this.slider.take()),
        zctongyi: 'on',
        re_yx: email,
        re_mm: password,
        re_mm2: repeated,
        re_qq: qq,
        re_sj: phone,
        tghm: telegram,
        whatsapp,
      });
      showAnswer({ msg });
    } finally {
      // Raises the attempt number, for example from 0 to 1, and clears isDone, so another submit
      // needs a new solution.
      this.slider.reset();
    }
    // If the biometric sign-in page has opened this page, the user continues on the normal sign-in page. The biometric
    // page doesn't know the new account.
    const isFromBiometry = this.args.source === 'biometry';
    if (isFromBiometry) this.replace(signIn, { account: '' });
    else this.close();
  }
}

export default page(SignUpLogic, function SignUpPage({ logic }) {
  const isKorvan = currentBrand() === 'korvan';
  const optional = `(${t('非必填')})`;
  // Builds the props that the inputs share and binds them to one key of the form. The inputs
  // spread the result first, so a prop written after it wins.
  const field = (name: SignUpField, icon: string) => ({
    tall: true,
    value: logic.form[name],
    onInput: (text: string) => (logic.form = { ...logic.form, [name]: text }),
    before: <Icon of={icon} size={18} color="var(--subtitle)" />,
  });
  return (
    <Page
      title=""
      white
      bottom={
        <Row justify="center" grow>
          <Text>{t('已有账号？')}</Text>
          <Link tone="primary" onTap={() => logic.close()}>
            {t('去登录')}
          </Link>
        </Row>
      }
    >
      <Column gap={10} padding={[20, 20]}>
        <Text size={30} bold>
          {t('注册账号')}
        </Text>
        <Field
          {...field('email', signIconEmail)}
          kind="email"
          placeholder={t('输入您的真实邮箱（注册后无法更换）')}
        />
        <PasswordField
          {...field('password', signIconLock)}
          placeholder={t('设置密码（8-32位数字、字母组合）')}
        />
        <PasswordField {...field('repeated', signIconLock)} placeholder={t('请再次输入密码')} />
        {isKorvan && <Field {...field('qq', signIconQq)} kind="digits" placeholder={t('请输入QQ号')} />}
        <Field
          {...field('phone', signIconPhone)}
          kind="phone"
          placeholder={t('请输入手机号') + (isKorvan ? '' : optional)}
        />
        {!isKorvan && (
          <>
            <Field
              {...field('telegram', signIconTelegram)}
              kind="email"
              placeholder={`${t('请输入')}Telegram${optional}`}
            />
            <Field
              {...field('whatsapp', signIconWhatsapp)}
              kind="email"
              placeholder={`${t('请输入')}WhatsApp${optional}`}
            />
          </>
        )}
        <SlideCaptcha
          attempt={logic.slider.attempt}
          onSolved={(captchaProof) => logic.slider.done(captchaProof)}
        />
        <SignButton
          text={t('注册')}
          enabled={logic.enabled}
          onTap={() => logic.submit()}
          agreement={logic.agreement}
        />
      </Column>
    </Page>
  );
});
