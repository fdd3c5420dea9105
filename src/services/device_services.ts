import { log } from '#/base/log';
import * as face from '#/platform/aliyun_face_plugin';
import { host } from '#/platform/host';
import { initOaid } from './advertising_id';
import { startAnalytics } from './analytics';

/**
 * Starts notifications and external SDKs. Call it only after the user has accepted the privacy policy. Each service
 * starts independently: if one fails, the others still start. `oaidReady` is called once the device has an advertising
 * id.
 */
export function startDeviceServices(oaidReady: () => unknown): void {
  const services: Readonly<Record<string, () => Promise<unknown>>> = {
    通知: () => host.permission({ name: 'notifications', ask: true }),
    广告标识: async () => (await initOaid()) && oaidReady(),
    统计: startAnalytics,
    人脸验证: face.init,
  };
  for (const [name, start] of Object.entries(services))
    start().catch((error: unknown) => log(`APP后置SDK初始化失败: ${name}: ${String(error)}`, 'error'));
}
