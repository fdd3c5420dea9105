import { getAgreements, reportInstallation } from '#/api/start';
import { log } from '#/base/log';
import { currentBrand, settings } from '#/base/settings';
import { session } from '#/network/client';
import { socketClient } from '#/network/socket';
import { getAndroidAppMsgToken, getCookieStringForHost } from '#/platform/app_utils';
import { knownAccounts, migrateOldAccounts, preferences, storedPurchaseList } from '#/storage';
import { startDeviceServices } from './device_services';
import { socketUi } from './network_ui';
import { user } from './user';

/**
 * Starts everything that may run only after the user has accepted the privacy policy. Called once at the start of the
 * app.
 */
export function startAfterConsent({ isFirstLaunch }: { readonly isFirstLaunch: boolean }): void {
  log('APP启动初始化中...');
  startDeviceServices(async () => {
    // These requests wait for the advertising id, because their headers contain it.
    await Promise.all([
      getAgreements(),
      isFirstLaunch && currentBrand() === 'korvan' && reportInstallation(),
    ]);
  });
  socketClient.initialize(socketUi);
  void migrateOldData()
    // The app may have been killed during a sign-in that the server has accepted. So it asks the server whether the
    // user is signed in.
    .then(() => user.isSignedIn || user.checkSignedIn());
}

/**
 * Takes over data that earlier versions of the app have stored. If one kind of data can't be read, the others are still
 * taken over.
 */
async function migrateOldData(): Promise<void> {
  for (const step of [migrateOldUsers, migrateOldPurchaseList])
    await step().catch((error: unknown) => log(`APP延迟初始化失败: ${String(error)}`, 'error'));
}

async function migrateOldUsers(): Promise<void> {
  if (currentBrand() === 'korvan' && (await migrateOldAccounts((await getAndroidAppMsgToken()) ?? '')))
    await migrateOldSession();
}

async function migrateOldPurchaseList(): Promise<void> {
  const accounts = await knownAccounts.getAllAccounts();
  await storedPurchaseList.migrateOldList(accounts.map(({ user_id }) => user_id));
}

const TEN_DAYS = 864_000;

/** Keeps the user of the earlier version signed in, if the server still knows the session. */
async function migrateOldSession(): Promise<void> {
  const cookies = (await getCookieStringForHost(new URL(settings.API_URL).hostname)) ?? '';
  log(`Android cookie = ${cookies.length}`);
  const pairs = cookies.split(';').flatMap((part) => (part.includes('=') ? part.trim() : []));
  if (pairs.length === 0 || user.isSignedIn) return;
  await session.add(
    settings.API_URL,
    pairs.map((pair) => `${pair}; Path=/; Max-Age=${TEN_DAYS}`),
  );
  await preferences.setBool('is_sync_old_cookie', true);
  await user.refreshOverview();
}
