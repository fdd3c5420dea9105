/*
 * Signs the user in with a phone number and a code sent to it. The user first requests a code, by
 * SMS or Telegram, and then submits it with the same phone field. Both steps stop with a toast if
 * the phone number has an error. The agreement comes last before the sign-in, once the input is
 * known to be usable.
 */
import { sendSmsCode } from '#/api/sign_in/sign_up';
import { byLanguage, t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { signIn, signInMethods } from '#/services/sign_in';
import { action, derived, state } from '#/state';
import { Column, Field, Page, showAnswer, SmsCodeButton, type SmsCodeSendType, Text, toast } from '#/ui';
import { Phone, PhoneNumber } from '#/views/phone';
import { Agreement, SignButton } from './agreement';

/** The server's value for each way to send a code. Undefined stands for SMS, the server's default. */
const SEND_TYPES = { sms: undefined, telegram: '200' } as const;

class SmsSignInLogic extends PageLogic {
  readonly phone = new Phone();
  @state accessor code = '';
  readonly agreement = new Agreement(this);

  /**
   * Checks only that both fields have text. A malformed number still enables the button, and
   * submit then explains the error.
   */
  @derived get isSignInEnabled(): boolean {
    return this.phone.number !== '' && this.code.trim() !== '';
  }

  /**
   * Resolves to false if the phone number has an error and no request was made, and to true once
   * the request has been answered. A failed request rejects instead.
   */
  async sendCode(by: SmsCodeSendType): Promise<boolean> {
    const { error, formatted } = this.phone;
    if (error) {
      toast(error);
      return false;
    }
    // The choice 'telegram' sends '200', and 'sms' sends undefined.
    showAnswer(await this.whileOpen(sendSmsCode)(formatted, SEND_TYPES[by]));
    return true;
  }

  @action async submit(): Promise<void> {
    const { error, formatted } = this.phone;
    const code = this.code.trim();
    // A phone error takes precedence. Without one, the code decides: blanks trim to '', so !code
    // is true and the toast asks for the code.
    if (error ?? !code) return toast(error ?? t('请输入短信验证码！'));
    // Must finish before the sign-in starts. If it rejects, nothing is sent.
    await this.agreement.ask();
    await signIn(signInMethods.smsCode, { phone: formatted, code }, this.closeSignal);
  }
}

export default page(SmsSignInLogic, function SmsSignInPage({ logic }) {
  return (
    <Page title="" white>
      <Column gap={14} padding={[20, 20]}>
        <Text size={30} bold>
          {byLanguage({ 'zh-CN': '短信登录', 'en-US': 'SMS Sign In' })}
        </Text>
        <PhoneNumber of={logic.phone} />
        <Field
          tall
          kind="digits"
          maxLength={8}
          value={logic.code}
          onInput={(text) => (logic.code = text)}
          placeholder={t('短信验证码')}
          after={<SmsCodeButton onTap={(by) => logic.sendCode(by)} />}
        />
        <Text tone="warning" align="center">
          {byLanguage({
            'zh-CN': '温馨提示：无需注册账户，手机可直接登录！',
            'en-US': 'Tip: no registration required. Sign in directly with your phone.',
          })}
        </Text>
        <SignButton
          text={t('登录')}
          enabled={logic.isSignInEnabled}
          onTap={() => logic.submit()}
          agreement={logic.agreement}
        />
      </Column>
    </Page>
  );
});
