import { getCharacterPicture } from '#/api/captcha';
import {
  answerRemoval,
  getProtection,
  removeByFingerprint,
  requestRemovalAid,
} from '#/api/security/protection';
import {
  type FingerprintDemand,
  ProtectionAnswer,
  type RemovalAid,
  type RemovalField,
  removalForm,
} from '#/api/security/removal';
import { md5Hex } from '#/base/crypto';
import { t, tServer } from '#/base/i18n';
import type { Infer } from '#/base/record';
import { settings } from '#/base/settings';
import { protectionChanged } from '#/base/topics';
import { openAddress, PageLogic } from '#/navigation';
import { apiPathOf } from '#/network/transport';
import { type BiometricFault, host } from '#/platform/host';
import { biometricPrompt } from '#/services/biometry';
import { action, type LoadOptions, Resource, state } from '#/state';
import { knownAccounts } from '#/storage';
import {
  answerText,
  ImgCaptchaLogic,
  showAnswer,
  showConfirm,
  type SmsCodeSendType,
  toast,
  withLoading,
} from '#/ui';
import { ticketAdd } from '../help/routes';

/** Lifts the operation protection. Closes with true when it is lifted. */
export class ProtectionRemoveLogic extends PageLogic<ProtectionAnswer | undefined, boolean> {
  /** The rows of the form, as the server has defined them. */
  readonly form = new Resource({ load: fetchForm });
  /** The texts that the user has typed, by the names of the inputs. */
  @state accessor typed: Readonly<Record<string, string>> = {};
  /**
   * The name of the required input that was empty at the last submit. Empty if there is none, or after the user has
   * typed in it.
   */
  @state accessor missing = '';
  readonly picture = new ImgCaptchaLogic(getCharacterPicture);
  /** The server's data for a fingerprint check. Undefined if the user hasn't set up the fingerprint on this device. */
  @state accessor appyz: Infer<typeof FingerprintDemand> | undefined = undefined;
  @state accessor isBiometric = false;

  override async onOpen(): Promise<void> {
    const { args } = this;
    if (args?.aqfs.includes('appyz') && args.appyz) {
      const user = await knownAccounts.getCurrentAccount();
      if (user?.finger_finger_on === '1') this.appyz = args.appyz;
      this.isBiometric = !!this.appyz;
    }
    const rows = args && removalForm(args);
    if (rows?.length) this.form.value = rows;
    else await this.form.refresh();
  }

  type(input: string, text: string): void {
    this.typed = { ...this.typed, [input]: text };
    if (input === this.missing) this.missing = '';
  }

  /**
   * Sends a verification code to the user. For a code to the phone, `by` selects SMS or Telegram. Returns whether the
   * code was sent.
   */
  async sendCode({ input, url }: RemovalField, by?: SmsCodeSendType): Promise<boolean> {
    const toPhone = by && { fs: by === 'sms' ? '1' : '200', isczbh: '1' };
    if (!isOurs(url!)) return false;
    const answer = await this.whileOpen(requestRemovalAid)(url!.url, toPhone);
    if (answer.code === 1) this.type(input, '');
    showAnswer(answer, t('短信发送成功'));
    return answer.code === 1;
  }

  async follow(aid: RemovalAid): Promise<void> {
    const { type, url } = aid;
    if (type === 'tz')
      void (url === '/mine/account/work/order' ? this.open(ticketAdd) : this.whileOpen(openAddress)(url));
    if (type === 'api' && isOurs(aid)) await this.whileOpen(requestRemovalAid)(url);
  }

  @action async submit(): Promise<void> {
    const rows = this.form.value ?? [];
    // The secret answer was stored without spaces around it. Only passwords can begin or end with a space.
    const valueOf = ({ input, val }: RemovalField) => {
      const typed = this.typed[input] ?? '';
      return input ? (input.includes('pass') ? typed : typed.trim()) : val;
    };
    const missing = rows.find((row) => row.input && !valueOf(row).trim());
    this.missing = missing?.input ?? '';
    if (missing) return toast(tServer(missing.val));
    const form = Object.fromEntries(rows.map((row) => [row.input, valueOf(row)]));
    if (!(await this.whileOpen(showConfirm)(t('确认解除账户安全保护？')))) return;
    try {
      this.lifted((await told(this.whileOpen(answerRemoval)(form))).msg);
    } finally {
      const hasPicture = rows.some(({ url }) => url?.type === 'capther');
      if (hasPicture && !this.closeSignal.aborted) void this.picture.renew();
    }
  }

  private lifted(msg: string): void {
    const done = answerText({ msg }, t('操作保护已解除')).replace(/[。！!.]+$/, '');
    // The page has arguments if the protection has stopped a request. The app doesn't repeat this request
    // automatically, so the message asks the user to do it.
    showAnswer({ msg: this.args ? t('{done}，本次操作未提交，请重新操作！', { done }) : done });
    this.close(true);
  }

  @action async liftByFinger(): Promise<void> {
    if (!this.appyz) return;
    const { kinds } = await host.biometrics();
    if (kinds.length === 0) return this.showForm(t(UNSUPPORTED));
    const { fault } = await host.authenticate(biometricPrompt(t('解除保护设置')));
    if (fault && FAULTS[fault] === UNSUPPORTED) return this.showForm(t(UNSUPPORTED));
    if (fault) return toast(t(FAULTS[fault] ?? '验证异常'));

    const user = await knownAccounts.getCurrentAccount();
    const key = user && (await knownAccounts.getProtectionKey(user.user_id));
    if (!key) return this.showForm(t('本地指纹秘钥为空，请切换手动验证'));
    const { cz, token } = this.appyz;
    const { BIOMETRIC_PREFIX, BIOMETRIC_SUFFIX } = settings;
    const proof = md5Hex(`${BIOMETRIC_PREFIX}${key}_${token}${BIOMETRIC_SUFFIX}`);
    await withLoading('', told(this.whileOpen(removeByFingerprint)(cz, proof)));
    this.lifted('');
  }

  private showForm(why: string): void {
    toast(why);
    this.isBiometric = false;
  }
}

/**
 * Whether the address is on the registrar's own server. The server's reply can contain any address, but no other server
 * may get data about the device.
 */
function isOurs({ url }: RemovalAid): boolean {
  const is = apiPathOf(url) !== undefined;
  if (!is) toast(t('操作失败'));
  return is;
}

const UNSUPPORTED = '该设备不支持生物认证，请使用密码/手机/问题验证';
const FAULTS: Readonly<Partial<Record<BiometricFault, string>>> = {
  userCanceled: '生物认证解除失败或取消',
  systemCanceled: '生物认证解除失败或取消',
  passcodeNotSet: UNSUPPORTED,
  notEnrolled: UNSUPPORTED,
  notSupported: UNSUPPORTED,
  notAvailable: UNSUPPORTED,
};

/**
 * Lets other pages reload the state of the protection when the request has ended, even if it has failed. The protection
 * may be lifted although the reply was lost.
 */
const told = <Answer>(lifting: Promise<Answer>): Promise<Answer> =>
  lifting.finally(() => protectionChanged.publish());

/**
 * Loads the form. While the protection is on, the server refuses `getProtection` and sends the form with the refusal.
 */
async function fetchForm(options: LoadOptions): Promise<readonly RemovalField[]> {
  const answer = await getProtection.with(options)();
  return answer.code < 1 ? removalForm(answer) : [];
}
