import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { accountChanged, batchEndedInBackground, dataAwaited, linesLeftOut } from '#/base/topics';
import { setGuard } from '#/navigation';
import { startClient } from '#/network/client';
import { silentSignIn } from '#/network/silent_sign_in';
import { host } from '#/platform/host';
import { appState, preferences, setDefaultLanguage } from '#/storage';
import { toast, withLoading } from '#/ui/basic/screen';
import { requestUi } from './network_ui';
import { type PrivacyUi, setPrivacyUi, showPrivacyDialog } from './privacy_consent';
import { user } from './user';

batchEndedInBackground.subscribe(async (progress) =>
  (await import('#/ui/list/batch_progress')).reportProgress(progress),
);

// A tap on an old notification would open its conversation in the new account.
accountChanged.subscribe(() => host.clearNotifications().catch((error: unknown) => log(error, 'error')));
linesLeftOut.subscribe((max) => toast(t('只保留前{max}行', { max })));
dataAwaited.subscribe((loading) => void withLoading(t('加载中...'), loading, { canLeave: true }));

/** Prepares what all pages need: the data that is stored on the device, and the HTTP client. */
export async function prepareStart(screen: PrivacyUi): Promise<void> {
  setPrivacyUi(screen);
  setGuard({
    hasConsent: () => appState.hasConsent,
    isSignedIn: () => user.isSignedIn,
    showPrivacyDialog,
    pendingSignIn: () => user.waitForSignIn(),
  });
  startClient(requestUi);
  try {
    await preferences.open();
    await setDefaultLanguage();
  } catch (error) {
    log(`APP预初始化失败，继续进入兜底启动: ${String(error)}`, 'error');
  }
  user.restore();
  if (preferences.getBool('is_manual_logout')) silentSignIn.updateState('manualLogout');
}
