import { useGuard } from '#/navigation';
import { halfAutoLogin } from '#/network/half_auto_login';
import { openRoad } from '#/network/road';
import { AppData, KVStorage, setDefaultLanguage } from '#/storage';
import { roadScreen } from './api_handler_callback';
import { type ConsentScreen, showAppGrantDialog, useConsentScreen } from './kv_protocol_service';
import { user } from './user_info_service';

/** Makes ready what every page stands on: what the device remembers, and the way to the server. */
export async function preInit(screen: ConsentScreen): Promise<void> {
  await KVStorage.preInit();
  await setDefaultLanguage();
  user.restore();
  if (KVStorage.getBool('is_manual_logout')) halfAutoLogin.markManualLogout();
  useConsentScreen(screen);
  useGuard({ isAppGranted: () => AppData.isAppGranted, isLogin: () => user.isLogin, showAppGrantDialog });
  openRoad(roadScreen);
}
