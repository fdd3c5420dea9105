import { type Agreements, getAgreements } from '#/api/start';
import { Failure } from '#/base/failure';
import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { int } from '#/base/record';
import { app, open, whileOpen } from '#/navigation';
import { certificationList } from '#/pages/certification/routes';
import { restartApp } from '#/platform/app_utils';
import { host } from '#/platform/host';
import { type AppMode, appState, preferences } from '#/storage';
import { showConfirm } from '#/ui';
import { user } from './user';

/** The dialogs with questions to the user. They resolve to undefined if the user closes them. */
export interface PrivacyUi {
  /**
   * Asks the user to accept the privacy policy. `isUpdate` is true if the app already runs for a visitor, who hasn't
   * accepted the policy before. The dialog then says that the app will restart.
   */
  askForConsent(isUpdate: boolean): Promise<boolean | undefined>;
  /** Asks the user to accept a new version of the agreements. */
  askForUpdate(agreement: Agreements): Promise<boolean | undefined>;
}

let screen: PrivacyUi;
/** Called once at the start of the app. */
export function setPrivacyUi(own: PrivacyUi): void {
  screen = own;
}

/**
 * Decides at the start what the app may do. The user is asked for consent only once. If they refuse, they stay a
 * visitor.
 */
export async function decideAppMode(): Promise<AppMode> {
  log('检查是否同意隐私政策');
  if (preferences.getBool('app_granted')) await showNewAgreements();
  else if (!preferences.getString('app_mode')) await consent(false);
  const mode = preferences.getBool('app_granted') ? 'normal' : 'visitor';
  await appState.setAppMode(mode);
  return mode;
}

let asking: Promise<void> | undefined;

/** Asks a visitor for consent when they want to do something that visitors can't. If they accept, the app restarts. */
export function showPrivacyDialog(): Promise<void> {
  asking ??= consent(true).finally(() => (asking = undefined));
  return asking;
}

async function consent(isUpdate: boolean): Promise<void> {
  if (!(await screen.askForConsent(isUpdate))) return;
  await Promise.all([
    preferences.setBool('app_granted', true),
    preferences.setBool('is_page_update_read', true),
    appState.setAppMode('normal'),
  ]);
  if (isUpdate) await restartApp();
}

const PATIENCE_MS = 3000;

/**
 * Shows the agreements if they are newer than the version that the user has accepted. If the server doesn't reply in
 * time, the app starts without showing them.
 */
async function showNewAgreements(): Promise<void> {
  const agreement = await newest();
  if (!agreement?.content || !agreement.btn_text) return;
  const { buildNumber } = await host.app();
  const version = int(agreement.version_android);
  const known = Math.max(int(buildNumber), int(preferences.getString('agreed_version')));
  if (version <= known && preferences.getBool('is_page_update_read')) return;
  if (!(await screen.askForUpdate(agreement))) return;
  await Promise.all([
    preferences.setBool('is_page_update_read', true),
    preferences.setString('agreed_version', String(version)),
  ]);
}

async function newest(): Promise<Agreements | null> {
  try {
    return (await getAgreements.with({ signal: AbortSignal.timeout(PATIENCE_MS) })()).data;
  } catch (error) {
    if (!(error instanceof Failure)) throw error;
    log(`启动协议更新检查失败，已授权用户继续启动: ${error.message}`, 'error');
    return null;
  }
}

/** Reminds the user if the server needs a new picture of their identity document. */
export async function checkCertificationUpdate(): Promise<void> {
  if (user.overview?.isgxsfz !== 1) return;
  const lines = [
    t('尊敬的用户，您好：'),
    t(
      ' 根据国家互联网相关法律法规，互联网账户实名信息需完整且有效；检测到您的账号实名认证信息存在以下情况之一：',
    ),
    t('1.身份证已过期或即将过期；'),
    t('2.未上传身份证背面照片（国徽面）。'),
    t(
      '为给您提供更完善、优质、齐全的平台体验与服务，请您尽快更新上传真实、完整、有效的身份证照片，感谢您的理解、支持与配合！',
    ),
  ];
  const answers = { cancel: t('稍后更新'), ok: t('立即更新') };
  if (await whileOpen(app, showConfirm)(lines.join('\n'), { align: 'start', ...answers }))
    void open(certificationList);
}
