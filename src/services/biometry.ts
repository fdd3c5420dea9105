import { t } from '#/base/i18n';
import { type BiometricAnswer, type BiometricFault, type BiometricPrompt, host } from '#/platform/host';
import { knownAccounts } from '#/storage';
import { showConfirm } from '#/ui';

/**
 * The texts of the system dialog that asks for a fingerprint or a face. `text` explains to the user why the app asks.
 */
export const biometricPrompt = (text: string): BiometricPrompt => ({
  title: t('请验证您的身份'),
  text,
  cancel: t('取消'),
});

const FAULTS: Readonly<Partial<Record<BiometricFault, string>>> = {
  userCanceled: '用户已取消本次生物认证',
  systemCanceled: '用户已取消本次生物认证',
  notAvailable: '当前设备暂不支持生物认证',
  notSupported: '当前设备暂不支持生物认证',
  notEnrolled: '当前设备未录入生物信息，请先在系统设置中完成录入',
  lockedOut: '生物认证尝试次数过多，请稍后重试',
  lockedOutPermanent: '生物认证已被系统锁定，请先使用系统密码解锁',
  keyNotFound: '生物认证密钥不存在或已失效，请重新绑定',
  keyInvalidated: '生物认证密钥不存在或已失效，请重新绑定',
  passcodeNotSet: '当前设备未设置锁屏密码，无法使用生物认证',
};

/** Returns the reason why the fingerprint or face was not accepted. Empty if the app has no text for this fault. */
export const biometryErrorText = (fault: BiometricFault = 'unknown'): string => t(FAULTS[fault] ?? '');

/**
 * Some devices report a cancelled dialog as an unknown fault. Then only the text of the message shows that the user has
 * cancelled.
 */
export const isBiometryCancelled = ({ fault, message = '' }: BiometricAnswer): boolean =>
  fault === 'userCanceled' ||
  fault === 'systemCanceled' ||
  (fault === 'unknown' && /取消|cancel/i.test(message));

/** Removes the biometric sign-in of an account from this device. */
export async function forgetBiometry(userId: string): Promise<void> {
  const alias = (await knownAccounts.findAccount(userId))?.credential_id.trim();
  await knownAccounts.clearCredentialId(userId);
  if (alias) await host.deleteKey({ alias });
}

/** Offers to open the system settings, where the user can enrol a fingerprint or a face. */
export async function offerBiometrySettings(): Promise<void> {
  const text = t('您还没有录入生物识别信息，去设置？');
  if (await showConfirm(text, { cancel: t('不了'), ok: t('设置') })) await openBiometrySettings();
}

export const openBiometrySettings = (): Promise<boolean> =>
  host.openSettings({ action: 'android.settings.BIOMETRIC_ENROLL' });
