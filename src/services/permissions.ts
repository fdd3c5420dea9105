import { t } from '#/base/i18n';
import { host, type Permission } from '#/platform/host';
import { showAlert, showConfirm } from '#/ui';

// Before the system asks for a permission, the app explains why it is needed. After a refusal, the app offers to open
// the system settings.

export const requestCameraPermission = (): Promise<boolean> =>
  request('camera', whyPhotos(), t('无相机权限，请前往设置'));

export const requestPhotosPermission = (): Promise<boolean> =>
  request('photos', whyPhotos(), t('无相册权限，请前往设置'));

export const requestMicrophonePermission = (): Promise<boolean> =>
  request(
    'microphone',
    t('将获取麦克风权限，用于发送语音消息等功能，是否继续？'),
    t('无麦克风权限，请前往设置'),
  );

/** Explains to the user why the app needs the camera and the photos. */
const whyPhotos = (): string =>
  t(
    '将获取相册权限，用于图片保存(一口价海报)、工单照片上传、实名认证上传身份证图片、MFA保存二维码、微信绑定保存二维码、扫一扫、支付宝签约/域名解析修改添加-实人认证、是否继续？',
  );

async function request(name: Permission, why: string, refused: string): Promise<boolean> {
  if (await isPermissionGranted(name)) return true;
  if (!(await showConfirm(why, { ok: t('继续') }))) return false;
  if (await isPermissionGranted(name, true)) return true;
  void showWayToSettings(refused);
  return false;
}

/**
 * Whether the user has granted the permission. Access to some of the photos is enough. With `asking`, the system can
 * ask the user first.
 */
export async function isPermissionGranted(name: Permission, asking = false): Promise<boolean> {
  const state = await host.permission({ name, ask: asking });
  return state === 'granted' || state === 'limited';
}

async function showWayToSettings(refused: string): Promise<void> {
  if (await showConfirm(refused, { cancel: t('暂不设置'), ok: t('立即前往') })) await openSettings();
}

/** Opens the page of this app in the system settings. */
export async function openSettings(): Promise<boolean> {
  const opened = await host.openSettings({ action: 'android.settings.APPLICATION_DETAILS_SETTINGS' });
  if (!opened) void showAlert(t('无法打开手机系统设置！'), { ok: t('我知道了') });
  return opened;
}
