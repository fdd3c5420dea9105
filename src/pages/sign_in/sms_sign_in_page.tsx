import { sendSmsCode } from '#/api/sign_in/sign_up';
import { t, textIn } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { signIn, signInBy } from '#/services/sign_in';
import { action, derived, state } from '#/state';
import { say, Column, Field, Page, SmsCodeButton, type SmsCodeSendType, Text, toast } from '#/ui';
import { Phone, PhoneNumber } from '#/views/phone';
import { Agreement, SignButton } from './agreement';

/** The server's values for the ways to send a code. */
const SEND_TYPES = { sms: undefined, telegram: '200' } as const;

class SmsSignInLogic extends PageLogic {
  readonly phone = new Phone();
  @state accessor code = '';
  readonly agreement = new Agreement(this);

  @derived get isSignInEnabled(): boolean {
    return this.phone.number !== '' && this.code.trim() !== '';
  }

  async sendCode(by: SmsCodeSendType): Promise<boolean> {
    const { wrong, formatted } = this.phone;
    if (wrong) {
      toast(wrong);
      return false;
    }
    await this.agreement.ask();
    say(await this.own(sendSmsCode)(formatted, SEND_TYPES[by]));
    return true;
  }

  @action async submit(): Promise<void> {
    const { wrong, formatted } = this.phone;
    const code = this.code.trim();
    if (wrong ?? !code) return toast(wrong ?? t('请输入短信验证码！'));
    await this.agreement.ask();
    await signIn(signInBy.smsCode, { phone: formatted, code }, this.closed);
  }
}

export default page(SmsSignInLogic, function SmsSignInPage({ logic }) {
  return (
    <Page title="" white>
      <Column gap={14} pad={[16, 24]}>
        <Text size={30} bold>
          {textIn({ 'zh-CN': '短信登录', 'en-US': 'SMS Sign In' })}
        </Text>
        <PhoneNumber of={logic.phone} />
        <Field
          tall
          kind="digits"
          max={8}
          value={logic.code}
          onInput={(text) => (logic.code = text)}
          hint={t('短信验证码')}
          after={<SmsCodeButton onTap={(by) => logic.sendCode(by)} />}
        />
        <Text tone="warning" align="center">
          {textIn({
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
