import { getAgreements, reportInstallation } from '#/api/start';
import { LOG } from '#/base/log';
import { flavor, settings } from '#/base/settings';
import { session } from '#/network/road';
import { socketClient } from '#/network/socket';
import { getAndroidAppMsgToken, getCookieStringForHost } from '#/platform/app_utils';
import { importOldAccounts, knownAccounts, preferences, storedPurchaseList } from '#/storage';
import { startDeviceServices } from './device_services';
import { socketScreen } from './server_demands';
import { user } from './user';

/** Starts what only runs once the user has agreed to the privacy policy; the start does this once. */
export function startAfterConsent({ isFirstLaunch }: { readonly isFirstLaunch: boolean }): void {
  LOG('APP启动初始化中...');
  startDeviceServices(async () => {
    // The server learns the advertising id with the headers.
    await Promise.all([getAgreements(), isFirstLaunch && flavor() === 'koRvan' && reportInstallation()]);
  });
  socketClient.initialize(socketScreen);
  // A sign-in that failed in the last run may work now.
  void takeOverOldData().then(() => user.isLogin || user.askIfSignedIn());
}

/** Takes over what earlier generations of the app have left on the device. What can't be read holds up nothing else. */
async function takeOverOldData(): Promise<void> {
  for (const step of [importOldUsers, importOldBuyList])
    await step().catch((error: unknown) => LOG(`APP延迟初始化失败: ${String(error)}`, 'error'));
}

async function importOldUsers(): Promise<void> {
  if (flavor() === 'koRvan' && (await importOldAccounts((await getAndroidAppMsgToken()) ?? '')))
    await importOldSession();
}

async function importOldBuyList(): Promise<void> {
  const accounts = await knownAccounts.getAllAccounts();
  await storedPurchaseList.importOldList(accounts.map(({ user_id }) => user_id));
}

const TEN_DAYS = 864_000;

/** Keeps the user of the earlier generation signed in, if the server still knows the session. */
async function importOldSession(): Promise<void> {
  const cookies = (await getCookieStringForHost(new URL(settings.API_URL).hostname)) ?? '';
  LOG(`Android cookie = ${cookies.length}`);
  const pairs = cookies.split(';').flatMap((part) => (part.includes('=') ? part.trim() : []));
  if (pairs.length === 0 || user.isLogin) return;
  await session.add(
    settings.API_URL,
    pairs.map((pair) => `${pair}; Path=/; Max-Age=${TEN_DAYS}`),
  );
  await preferences.setBool('is_sync_old_cookie', true);
  await user.refreshOverview();
}
