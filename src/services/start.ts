import { doNameLogin } from '#/api/user/sign_in';
import { getRePwd } from '#/base/crypto';
import { open, toNamed, useGuard } from '#/navigation';
import { halfAutoLogin } from '#/network/half_auto_login';
import { openRoad, type RoadScreen } from '#/network/road';
import { tab } from '#/pages/tab/routes';
import { AppData, KVStorage, setDefaultLanguage } from '#/storage';
import { roadScreen } from './api_handler_callback';
import { handleAppInit } from './app_init';
import { signIn } from './app_service';
import {
  checkAppGranted,
  type ConsentScreen,
  showAppGrantDialog,
  useConsentScreen,
} from './kv_protocol_service';
import { user } from './user_info_service';

/** What higher parts of the app do for the services. */
export type StartScreen = ConsentScreen & Pick<RoadScreen, 'unlocksQuickly' | 'unlock'>;

/** Makes ready what every page stands on: what the device remembers, and the way to the server. */
export async function preInit(screen: StartScreen): Promise<void> {
  await KVStorage.preInit();
  setDefaultLanguage();
  user.restore();
  if (KVStorage.getBool('is_manual_logout')) halfAutoLogin.markManualLogout();
  useConsentScreen(screen);
  useGuard({ isAppGranted: () => AppData.isAppGranted, isLogin: () => user.isLogin, showAppGrantDialog });
  openRoad({ ...roadScreen, ...screen });
}

/** Opens the app, at an address if there is one, as soon as the user has decided what it may do. */
export async function checkStart(address: string): Promise<void> {
  const isFirstLaunch = !KVStorage.getString('app_mode');
  const mode = await checkAppGranted();
  if (mode === 'normal') await signInAsTrader();
  void open(tab);
  void toNamed(address);
  if (mode === 'normal') handleAppInit({ isFirstLaunch });
}

/** PROVISIONAL, for the sandbox: goes as soon as there is a page to sign in. */
async function signInAsTrader(): Promise<void> {
  const rePwd = getRePwd('sandbox');
  if (!user.isLogin)
    await signIn(() => doNameLogin('trader', rePwd), { account: 'trader', rePwd, remember: true });
}
