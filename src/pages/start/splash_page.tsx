import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { currentBrand } from '#/base/settings';
import { sleep } from '#/base/sleep';
import { page, PageLogic, resetTo } from '#/navigation';
import { decideAppMode } from '#/services/privacy_consent';
import { type AppMode, appState, preferences } from '#/storage';
import { Icon, showAlert } from '#/ui';
import { launchKorvan, launchSorvi } from '#/ui/pictures';
import { home } from '../home/routes';
import { tab } from './routes';

/** The splash picture stays visible for at least this time. */
const SHOWN_MS = 1000;

/**
 * Shows the splash picture while the app asks for consent to the privacy policy, if necessary. Then opens the main
 * page.
 */
class SplashLogic extends PageLogic {
  override onOpen(): void {
    log('APP已启动');
    void this.checkStart();
  }

  private async checkStart(): Promise<void> {
    const shown = sleep(SHOWN_MS);
    // While the splash picture is visible, loads the code of the main page and of its home tab.
    void Promise.all([tab.load(), home.load()]);
    const isFirstLaunch = !preferences.getBool('app_granted') && !preferences.getString('app_mode');
    const mode = await modeOf(isFirstLaunch);
    await shown;
    resetTo(tab);
    if (mode !== 'normal') return;
    // This code is loaded late, because the home page doesn't need it.
    const { startAfterConsent } = await import('#/services/after_consent');
    startAfterConsent({ isFirstLaunch });
  }
}

/**
 * Returns the app mode, which depends on the user's consent to the privacy policy. If an error occurs at the first
 * launch, the app asks the user to try again: it may not start before the user has decided. Later launches use the
 * stored consent.
 */
async function modeOf(isFirstLaunch: boolean): Promise<AppMode> {
  try {
    return await decideAppMode();
  } catch (error) {
    if (!isFirstLaunch) {
      log(`APP启动检查失败，进入兜底首页: ${String(error)}`, 'error');
      const mode = preferences.getBool('app_granted') ? 'normal' : 'visitor';
      await appState.setAppMode(mode);
      return mode;
    }
    log(`APP首次隐私授权检查失败，保持启动页等待重试: ${String(error)}`, 'error');
    await showAlert(t('启动失败，请重试！'), { ok: t('重试') });
    return modeOf(isFirstLaunch);
  }
}

export default page(SplashLogic, function SplashPage() {
  return <Icon of={currentBrand() === 'korvan' ? launchKorvan : launchSorvi} size="full" />;
});
