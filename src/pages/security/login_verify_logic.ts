import { getAccountSettings } from '#/api/account/account';
import { setPhoneSignIn } from '#/api/certification/certification';
import {
  fingerprintBinding,
  getSecurityFactors,
  setAuthenticatorSignIn,
  setSignInCheck,
} from '#/api/security/factors';
import { bindKey, prepareKey, unbindKey } from '#/api/sign_in/fingerprint';
import { deviceId } from '#/base/device_id';
import { t } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { PageLogic } from '#/navigation';
import { type BiometricAnswer, type BiometricFault, host } from '#/platform/host';
import {
  biometryErrorText,
  forgetBiometry,
  isBiometryCancelled,
  offerBiometrySettings,
  openBiometrySettings,
} from '#/services/biometry';
import { user } from '#/services/user';
import { action, type LoadOptions, reloadIfUnknown, Resource } from '#/state';
import { knownAccounts } from '#/storage';
import { showAnswer, showConfirm, toast } from '#/ui';
import { certificationPhone } from '../certification/routes';
import { authenticatorChange } from './routes';

/** Loads what the account requires at a sign-in, and whether the user can sign in by fingerprint on this device. */
async function loadChecks(options: LoadOptions) {
  const info = await getAccountSettings.with(options)();
  const { data } = await getSecurityFactors.with(options)();
  const known = await knownAccounts.getCurrentAccount();
  const bindingId = (data && fingerprintBinding(data)?.id) ?? '';
  return {
    phone: info.sj,
    isSmsOn: info.sjdl === 1,
    /** Whether an authenticator is bound. Only then can its code be required at each sign-in (`isMfaOn`). */
    isMfaBound: info.mfabd === 1,
    isMfaOn: data?.mfayz === 1,
    isVerifyOn: (data ?? info).dlyz === 1,
    bindingId,
    // The user may have turned on the fingerprint sign-in with another device. It works on this device only if this
    // device has a key too.
    isBiometryOn: bindingId !== '' && !!known?.credential_id.trim(),
  };
}
type Checks = Awaited<ReturnType<typeof loadChecks>>;

export class LoginVerifyLogic extends PageLogic {
  readonly checks = new Resource({ load: loadChecks });

  /**
   * The loaded settings. Only use this getter after the settings have loaded. The switches on the page can rely on
   * this, because they are hidden until then.
   */
  private get known(): Checks {
    return this.checks.value!;
  }
  private change(change: Partial<Checks>): void {
    this.checks.value = { ...this.known, ...change };
  }

  @action async switchSms(): Promise<void> {
    const isSmsOn = !this.known.isSmsOn;
    showAnswer(await reloadIfUnknown(this.whileOpen(setPhoneSignIn)(isSmsOn), () => this.checks.refresh()));
    this.change({ isSmsOn });
  }

  @action async switchMfa(): Promise<void> {
    const isMfaOn = !this.known.isMfaOn;
    const setting = this.whileOpen(setAuthenticatorSignIn)(isMfaOn);
    const { code } = await reloadIfUnknown(setting, () => this.checks.refresh());
    if (code === 1) this.change({ isMfaOn });
  }

  @action async switchVerify(): Promise<void> {
    const isVerifyOn = !this.known.isVerifyOn;
    const reply = await reloadIfUnknown(this.whileOpen(setSignInCheck)(isVerifyOn), () =>
      this.checks.refresh(),
    );
    showAnswer(reply);
    if (reply.code === 1) this.change({ isVerifyOn });
  }

  @action async bindMfa(): Promise<void> {
    const needsPhone = currentBrand() === 'korvan' && !(await user.getOverview({ loading: '' })).sj;
    const text = t('当前账户未完成手机认证，请您完成手机认证后进行操作！');
    if (needsPhone && !(await this.whileOpen(showConfirm)(text, { ok: t('确认') }))) return;
    await (needsPhone ? this.open(certificationPhone) : this.open(authenticatorChange));
    await this.checks.refresh(); // always reloads: the change may have been made although the reply was lost
  }

  @action async switchBiometry(): Promise<void> {
    await (this.known.isBiometryOn ? this.unbind() : this.check());
  }

  /** Binds a key of this device, if its owner has set up a screen lock and a fingerprint or face. */
  private async check(): Promise<void> {
    const { screenLock, available, kinds, reason } = await host.biometrics();
    if (reason === 'notSupported') return toast(biometryErrorText(reason));
    if (!screenLock) return toast(biometryErrorText('passcodeNotSet'));
    if (kinds.length === 0) return offerBiometrySettings();
    if (reason === 'lockedOut' || reason === 'lockedOutPermanent')
      return this.whileOpen(askForSettings)(biometryErrorText('lockedOutPermanent'));
    if (!available) return toast(t('操作系统不受支持'));
    await this.bind();
  }

  private async bind(): Promise<void> {
    const known = await knownAccounts.getCurrentAccount();
    if (!known) return toast(t('绑定失败'));
    const [{ model: name }, { buildNumber: appVersion }, id] = await Promise.all([
      host.device(),
      host.app(),
      deviceId(),
    ]);
    const { data } = await this.whileOpen(prepareKey)({ name, appVersion });
    if (!data?.credential_id) return toast(t('认证ID不能为空'));
    const { credential_id: alias, bind_challenge_id, payload_to_sign: payload } = data;
    if (!bind_challenge_id || !payload) return toast(t('生物认证参数异常，请稍后重试'));

    const prompt = { title: t('请验证身份以绑定生物认证'), cancel: t('取消') };
    let isBound = false;
    try {
      await host.deleteKey({ alias });
      const key = await host.createKey({ alias, prompt });
      if (!key.value) return await this.whileOpen(explain)(key, t('绑定失败'));
      const signed = await host.signWithKey({ alias, payload, prompt });
      if (!signed.value) return await this.whileOpen(explain)(signed, t('绑定失败'));
      const { msg } = await this.whileOpen(bindKey)(
        data,
        { publicKey: key.value, signature: signed.value },
        { name, appVersion, id },
      );
      isBound = (await knownAccounts.saveCredentialId(known.user_id, alias)) > 0;
      if (isBound) showAnswer({ msg }, t('绑定成功'));
      else toast(t('绑定失败'));
    } finally {
      if (!isBound) await host.deleteKey({ alias });
    }
    await this.checks.refresh();
  }

  private async unbind(): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('您确定要关闭生物认证登录功能吗？')))) return;
    const known = await knownAccounts.getCurrentAccount();
    const { kinds } = await host.biometrics();
    if (known?.credential_id.trim() && kinds.length > 0) {
      const answer = await host.authenticate({ title: t('请验证身份以关闭生物认证'), cancel: t('取消') });
      if (isBiometryCancelled(answer)) return toast(t('用户已取消'));
      if (answer.fault && answer.fault !== 'notEnrolled')
        return this.whileOpen(explain)(answer, t('关闭生物认证失败'));
    }
    const answer = await reloadIfUnknown(this.whileOpen(unbindKey)(this.known.bindingId), () =>
      this.checks.refresh(),
    );
    if (known) await forgetBiometry(known.user_id);
    this.change({ isBiometryOn: false });
    showAnswer(answer, t('关闭成功'));
  }
}

/**
 * Tells the user why the device has created no key or signature. Offers to open the device's settings if they can help.
 */
async function explain(answer: BiometricAnswer, failure: string): Promise<void> {
  const { fault, message } = answer;
  if (fault === 'notEnrolled') return offerBiometrySettings();
  if (isBiometryCancelled(answer)) return toast(biometryErrorText('userCanceled'));
  const text = biometryErrorText(fault) || [failure, message].filter(Boolean).join('：');
  if (SETTINGS_HELP.has(fault)) await askForSettings(text);
  else toast(text);
}

const SETTINGS_HELP = new Set<BiometricFault | undefined>([
  'lockedOut',
  'lockedOutPermanent',
  'passcodeNotSet',
]);

async function askForSettings(text: string): Promise<void> {
  if (await showConfirm(text, { title: t('温馨提示'), align: 'start', ok: t('开启') }))
    await openBiometrySettings();
}
