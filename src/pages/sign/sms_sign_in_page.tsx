import { sendSms } from '#/api/client/sign_up';
import { t, textIn } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { signIn, signInBy } from '#/services/sign_in';
import { action, derived, state } from '#/state';
import { Button, Column, CountDownButton, Divider, Field, Page, Picture, Text, toast } from '#/ui';
import { icCodeSwitch } from '#/ui/pictures';
import { Agreement, SignButton } from './agreement';
import { Phone, PhoneNumber } from './phone';

type SmsCodeSendType = 'sms' | 'telegram';
/** By what the server knows the ways to send a code. */
const SEND_TYPES = { sms: undefined, telegram: '200' } as const;

export class SmsSignInLogic extends PageLogic {
  readonly phone = new Phone();
  @state accessor code = '';
  readonly agreement = new Agreement();
  @state accessor sendType: SmsCodeSendType = 'sms';
  /** Not until another code may be sent. */
  @state accessor canSwitchSendType = true;

  @derived get isSignInEnabled(): boolean {
    return this.phone.number !== '' && this.code.trim() !== '';
  }

  onSendTypeSwitchTap(): void {
    if (this.canSwitchSendType) this.sendType = this.sendType === 'sms' ? 'telegram' : 'sms';
  }

  async onSendSms(): Promise<boolean> {
    const { wrong, formatted } = this.phone;
    if (wrong) {
      toast(wrong);
      return false;
    }
    await this.agreement.goLogin();
    toast((await sendSms(formatted, SEND_TYPES[this.sendType])).msg);
    this.canSwitchSendType = false;
    return true;
  }

  @action async doLogin(): Promise<void> {
    const { wrong, formatted } = this.phone;
    const code = this.code.trim();
    if (wrong ?? !code) return toast(wrong ?? t('请输入短信验证码！'));
    await this.agreement.goLogin();
    await signIn(signInBy.smsCode, { phone: formatted, code }, this.closed);
  }
}

export default page(SmsSignInLogic, function SmsSignInPage({ logic }) {
  const { sendType } = logic;
  const send =
    sendType === 'sms'
      ? textIn({ 'zh-CN': '短信获取', 'en-US': 'SMS' })
      : textIn({ 'zh-CN': 'Telegram获取', 'en-US': 'Telegram' });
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
          after={
            <>
              <Button
                look="bare"
                label={t('切换')}
                disabled={!logic.canSwitchSendType}
                onTap={() => logic.onSendTypeSwitchTap()}
              >
                <Picture of={icCodeSwitch} color="var(--primary)" />
              </Button>
              <Divider />
              <CountDownButton
                key={sendType}
                text={send}
                onTap={() => logic.onSendSms()}
                onCountDown={(seconds) => (logic.canSwitchSendType = seconds <= 0)}
              />
            </>
          }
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
          onTap={() => logic.doLogin()}
          agreement={logic.agreement}
        />
      </Column>
    </Page>
  );
});
