import { t } from '#/base/texts';
import { type BiometricFault, host } from '#/platform/host';
import { LoginUserDao } from '#/storage';
import { ask } from '#/ui';

/** Why the device took no finger or face; what a page says otherwise comes first. */
export const biometricFaults: Readonly<Partial<Record<BiometricFault, string>>> = {
  notAvailable: '当前设备暂不支持生物认证',
  notSupported: '当前设备暂不支持生物认证',
  notEnrolled: '当前设备未录入生物信息，请先在系统设置中完成录入',
  lockedOut: '生物认证尝试次数过多，请稍后重试',
  lockedOutPermanent: '生物认证已被系统锁定，请先使用系统密码解锁',
};

/** Ends the biometric sign-in of an account on this device. */
export async function forgetBiometry(userId: string): Promise<void> {
  const alias = (await LoginUserDao.findUser(userId))?.credential_id.trim();
  await LoginUserDao.clearCredentialId(userId);
  if (alias) await host.deleteKey({ alias });
}

/** Leads to the system's settings, where a finger or a face is enrolled. */
export async function detectBiometrics(): Promise<void> {
  const text = t('您还没有录入生物识别信息，去设置？');
  if (await ask(text, { cancel: t('不了'), ok: t('设置') })) await openBiometrySettings();
}

export const openBiometrySettings = (): Promise<boolean> =>
  host.openSettings({ action: 'android.settings.BIOMETRIC_ENROLL' });
