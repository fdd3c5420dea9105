/*
 * Holds the state of the page that binds or changes an authenticator. `mfa` loads the setup data
 * with the secret, the QR code address and the token, and both sending a code and submitting need
 * that token. `submit` checks the entries, binds, and then tells the rest of the app before it
 * closes the page.
 */
import { bindAuthenticator, getAuthenticatorSetup, sendAuthenticatorCode } from '#/api/security/factors';
import { t, tLines } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { protectionChanged } from '#/base/topics';
import { PageLogic } from '#/navigation';
import { saveQrCode } from '#/services/photos';
import { user } from '#/services/user';
import { action, derived, reloadIfUnknown, Resource, state, Validator } from '#/state';
import { copyToClipboard, showAlert, showAnswer, toast } from '#/ui';

const EXPLANATION = [
  '1、绑定或修改MFA验证需先认证手机，如未认证手机，请先进行手机认证后才能绑定。',
  '2、使用阿里云或者其他身份认证器扫描以下二维码，获取6位验证码。',
  '3、绑定后请勿随意删除当前绑定的验证器，如不甚删除当前绑定的验证器，请及时进行修改绑定。',
  '4、绑定MFA验证后后期可用于设置操作保护使用。',
] as const;

export class AuthenticatorChangeLogic extends PageLogic {
  readonly mfa = new Resource({ load: getAuthenticatorSetup });
  /** The code that the authenticator shows. */
  @state accessor code = '';
  /** The code that the user has received by SMS or e-mail. */
  @state accessor sentCode = '';

  /**
   * Each rule returns a message if the entry is wrong and false if it is fine. The code sent by
   * the server is required in one brand only.
   */
  readonly rules = new Validator({
    code: () => !this.code.trim() && t('请填写动态码！'),
    sentCode: () => currentBrand() === 'korvan' && !this.sentCode.trim() && t('请填写手机验证码！'),
  });

  /**
   * Where the server sends the code for `sentCode`. Undefined while loading, and always in Sorvi, which doesn't need
   * this code.
   */
  @derived get receiver(): 'phone' | 'email' | undefined {
    const data = this.mfa.value?.data;
    if (currentBrand() !== 'korvan' || !data) return undefined;
    // The phone takes precedence: if both flags are "1", the code goes there. With neither flag
    // set, there is no receiver.
    if (data.sjhmif === '1') return 'phone';
    return data.emailif === '1' ? 'email' : undefined;
  }

  private get token(): string {
    return this.mfa.value?.data?.token ?? '';
  }

  showExplanation(): Promise<void> {
    return showAlert(tLines(EXPLANATION), { title: t('说明') });
  }

  async copySecret(): Promise<void> {
    await copyToClipboard(this.mfa.value?.data?.secret ?? '', t('复制成功，请至身份验证器输入密钥添加！'));
  }

  saveQrCode(): Promise<boolean> {
    return saveQrCode(this.mfa.value?.data?.url ?? '');
  }

  async refresh(): Promise<void> {
    await this.mfa.refresh();
    // A failed load is read from `failed`. There is no message either if the page was closed while
    // loading.
    if (!this.mfa.failed && !this.closeSignal.aborted) toast(t('刷新成功！'));
  }

  async sendCode(): Promise<boolean> {
    showAnswer(await this.whileOpen(sendAuthenticatorCode)(this.token), t('发送成功'));
    // Reached only if neither the request nor `showAnswer` throws.
    return true;
  }

  @action async submit(): Promise<void> {
    const info = this.mfa.value;
    if (!info) return this.mfa.refreshIfIdle(); // the token for the request hasn't loaded yet
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // Not awaited here, because `reloadIfUnknown` takes the running request together with the way
    // to reload the setup data. The codes are trimmed as in the rules, so " 123456 " is sent as
    // "123456".
    const binding = this.whileOpen(bindAuthenticator)(info.isbd, this.token, {
      sms: this.sentCode.trim(),
      authenticator: this.code.trim(),
    });
    showAnswer(await reloadIfUnknown(binding, () => this.mfa.refresh()));
    // If the binding throws, this line isn't reached: nothing is published and the page stays open
    // with the entries.
    protectionChanged.publish();
    // Not awaited, so the page closes without waiting for the new overview.
    void user.refreshOverview({ login: true });
    this.close();
  }
}
