import { getNewestVersion, type NewestVersion, versionCode } from '#/api/start';
import { t } from '#/base/i18n';
import { digits } from '#/base/record';
import { settings } from '#/base/settings';
import { app, whileOpen } from '#/navigation';
import { getChannelName } from '#/platform/app_utils';
import { host } from '#/platform/host';
import { openUrl } from '#/platform/launcher';
import { action } from '#/state';
import { showConfirm, toast } from '#/ui';

/** Checks for a newer version of the app, and offers it to the user. */
class AppUpdate {
  readonly page = app;

  /** `isManual` says whether the user has started the check. If so, a toast tells them when there is no new version. */
  @action async checkUpdate({ isManual = false } = {}): Promise<void> {
    const { data } = await getNewestVersion();
    const { buildNumber } = await host.app();
    const hasUpdate = data !== null && digits(buildNumber) < versionCode(data);
    if (data && hasUpdate) await offer(data);
    else if (isManual) toast(t('暂无新版本'));
  }
}

export const appUpdate = new AppUpdate();

async function offer({ ver_name, ver_info, up_type, down_url }: NewestVersion): Promise<void> {
  // App stores have their own rules for forced updates. So only the official build forces them.
  const forced = up_type === '3' && (await getChannelName()) === 'official';
  // The installer must come over HTTPS, so that it can't be replaced on the way.
  const url = /^https:/i.test(down_url) ? down_url : settings.INSTALLER_URL;
  do {
    const title = `${t('发现新版本')} ${ver_name}`;
    const cancel = forced ? '' : t('暂不更新');
    if (await whileOpen(app, showConfirm)(ver_info, { title, cancel, ok: t('立即更新'), align: 'start' }))
      await openUrl(url, 'externalApplication');
  } while (forced); // a forced update is offered again until the user installs it
}
