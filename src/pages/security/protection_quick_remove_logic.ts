import { getFingerprintRemoval, setFingerprintRemoval } from '#/api/security/protection';
import { t } from '#/base/i18n';
import { PageLogic } from '#/navigation';
import { quickUnlockTip } from '#/network/protection';
import { type BiometricFault, host } from '#/platform/host';
import { trackEvent } from '#/services/analytics';
import {
  biometricPrompt,
  biometryErrorText,
  offerBiometrySettings,
  openBiometrySettings,
} from '#/services/biometry';
import { action, type LoadOptions, reloadIfUnknown, Resource } from '#/state';
import { knownAccounts } from '#/storage';
import { showAnswer, showConfirm, toast } from '#/ui';

const ON = 1;

/** Loads whether a fingerprint on this device can lift the protection. `cz` is the server's name for this operation. */
async function loadRemoval(options: LoadOptions) {
  const { code, cz } = await getFingerprintRemoval.with({ ...options, returnRefusal: true })();
  const user = await knownAccounts.getCurrentAccount();
  // The user may have allowed fingerprints with another device. This device then has no key, so the switch is off.
  const hasKey = !!user && (await knownAccounts.getProtectionKey(user.user_id)) !== '';
  return { cz, isOn: code === ON && hasKey };
}

/** Lets the user allow or forbid that a fingerprint on this device lifts the operation protection. */
export class ProtectionQuickRemoveLogic extends PageLogic {
  readonly removal = new Resource({ load: loadRemoval });

  get isOn(): boolean {
    return this.removal.value?.isOn ?? false;
  }

  @action async toggle(): Promise<void> {
    // While the current state isn't known, a tap only loads it.
    if (!this.removal.value) return this.removal.refreshIfIdle();
    const { screenLock, available, kinds, reason } = await host.biometrics();
    if (reason === 'notSupported') return toast(biometryErrorText(reason));
    if (!screenLock && !available) return toast(t('操作系统不受支持'));
    if (kinds.length === 0) return offerBiometrySettings();
    const { fault } = await host.authenticate(biometricPrompt(t('快速解除保护设置')));
    if (fault) return this.whileOpen(explain)(fault);
    await this.send();
  }

  private async send(): Promise<void> {
    const user = await knownAccounts.getCurrentAccount();
    if (!user) return;
    quickUnlockTip.shown = true; // the user already knows this setting, so no tip has to suggest it
    const { cz, isOn } = this.removal.value!;
    const answer = await reloadIfUnknown(this.whileOpen(setFingerprintRemoval)(cz, !isOn), () =>
      this.removal.refresh(),
    );
    trackEvent('operate_protect_remove', { label: 'times', attributes: { remove_way: '1' } });
    showAnswer(answer);
    await knownAccounts.setFirstFingerOn(user.user_id);
    const isKept = await knownAccounts.saveProtectionKey(user.user_id, answer.kvkey);
    this.removal.patch({ isOn: answer.data === String(ON) && answer.kvkey !== '' && isKept });
    if (answer.kvkey && !isKept) toast(t('本地指纹秘钥为空，请切换手动验证'));
  }
}

const FAULTS: Readonly<Partial<Record<BiometricFault, string>>> = {
  userCanceled: '用户已取消',
  systemCanceled: '用户已取消',
  passcodeNotSet: '请先设置密码',
  notSupported: '操作系统不受支持',
  notAvailable: '操作系统不受支持',
  lockedOut: '尝试次数过多请稍后再试！',
};

async function explain(fault: BiometricFault): Promise<void> {
  if (fault === 'notEnrolled') return offerBiometrySettings();
  if (fault !== 'lockedOutPermanent') return toast(t(FAULTS[fault] ?? '生物认证解除失败，请稍后再试！'));
  const text = t('需要跳转到「面容ID与密码」再次解除密码');
  if (await showConfirm(text, { title: t('温馨提示'), align: 'start' })) await openBiometrySettings();
}
