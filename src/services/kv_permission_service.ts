import { t } from '#/base/texts';
import { host, type Permission } from '#/platform/host';
import { ask, tell } from '#/ui';

// Before the system asks, the app says what for; after a refusal it shows the way to the settings.

export const requestCameraPermission = (): Promise<boolean> =>
  request('camera', permissionPhoto(), t('无相机权限，请前往设置'));

export async function requestPhotosPermission(): Promise<boolean> {
  const { sdk } = await host.device();
  return request(sdk > 32 ? 'photos' : 'storage', permissionPhoto(), t('无相册权限，请前往设置'));
}

/** Speaks for the camera as well. */
export const permissionPhoto = (): string =>
  t(
    '将获取相册权限，用于图片保存(一口价海报)、工单照片上传、实名认证上传身份证图片、MFA保存二维码、微信绑定保存二维码、扫一扫、支付宝签约/域名解析修改添加-实人认证、是否继续？',
  );

async function request(name: Permission, why: string, refused: string): Promise<boolean> {
  if (await isGranted(name)) return true;
  if (!(await ask(why, { ok: t('继续') }))) return false;
  if (await isGranted(name, true)) return true;
  void showWayToSettings(refused);
  return false;
}

async function isGranted(name: Permission, asking = false): Promise<boolean> {
  const state = await host.permission({ name, ask: asking });
  return state === 'granted' || state === 'limited';
}

async function showWayToSettings(refused: string): Promise<void> {
  if (await ask(refused, { cancel: t('暂不设置'), ok: t('立即前往') })) await openSettings();
}

/** Opens the app's own page in the settings of the system. */
export async function openSettings(): Promise<boolean> {
  const opened = await host.openSettings({ action: 'android.settings.APPLICATION_DETAILS_SETTINGS' });
  if (!opened) void tell(t('无法打开手机系统设置！'), { ok: t('我知道了') });
  return opened;
}
