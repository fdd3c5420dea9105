import { LOG } from '#/base/log';
import { batchLeft } from '#/base/topics';
import { useGuard } from '#/navigation';
import { halfAutoLogin } from '#/network/half_auto_login';
import { openRoad } from '#/network/road';
import { appState, preferences, setDefaultLanguage } from '#/storage';
import { type ConsentScreen, showAppGrantDialog, useConsentScreen } from './privacy_consent';
import { roadScreen } from './server_demands';
import { user } from './user';

batchLeft.follow(async (progress) => (await import('#/ui/list/batch_progress')).tellProgress(progress));

/** Makes ready what every page stands on: what the device remembers, and the way to the server. */
export async function prepareStart(screen: ConsentScreen): Promise<void> {
  useConsentScreen(screen);
  useGuard({
    isAppGranted: () => appState.isAppGranted,
    isLogin: () => user.isLogin,
    showAppGrantDialog,
    returning: () => user.returned(),
  });
  openRoad(roadScreen);
  try {
    await preferences.open();
    await setDefaultLanguage();
  } catch (error) {
    LOG(`APP预初始化失败，继续进入兜底启动: ${String(error)}`, 'error');
  }
  user.restore();
  if (preferences.getBool('is_manual_logout')) halfAutoLogin.updateState('manualLogout');
}
