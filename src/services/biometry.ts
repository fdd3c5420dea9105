import { type BiometricFault, host } from '#/platform/host';
import { LoginUserDao } from '#/storage';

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
