/*
 * Shows the settings as groups of rows, followed by the account buttons for a signed-in user. Each
 * group is a list of `Entry` objects, which `toRow` turns into rows. A tap on a row goes through
 * `withConsent`, so nothing opens from a row before the privacy policy is accepted. `SettingLogic`
 * loads the installed version and handles signing out.
 */
import { t } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { webLink } from '#/base/web_links';
import { open, openWebPage, page, PageLogic } from '#/navigation';
import { host } from '#/platform/host';
import { appUpdate } from '#/services/app_update';
import { showPrivacyDialog } from '#/services/privacy_consent';
import { signOut } from '#/services/session';
import { user } from '#/services/user';
import { action, Resource } from '#/state';
import { appState, preferences } from '#/storage';
import { Button, Card, Column, FormRow, Page, showConfirm, useAutoLoad } from '#/ui';
import { profile } from '../account/routes';
import { fundsHistory } from '../funds/routes';
import { feedback } from '../help/routes';
import { applyInvoice } from '../invoices/routes';
import { securityCenter, updatePassword } from '../security/routes';
import { accountManage } from '../sign_in/routes';
import { aboutUs, languageChange } from './routes';

interface Entry {
  readonly text: string;
  /**
   * Runs after the check of the consent, so an entry doesn't need to check it again.
   */
  readonly onTap: () => unknown;
}

const ACCOUNT: readonly Entry[] = [
  { text: '我的账户', onTap: () => open(profile) },
  { text: '安全中心', onTap: () => open(securityCenter, { type: 'identify' }) },
  { text: '密码修改', onTap: () => open(updatePassword) },
];
const INFORMATION: readonly Entry[] = [
  { text: '求助反馈', onTap: () => open(feedback) },
  { text: '已收集个人信息清单', onTap: () => openWebPage(webLink('personInfoList')) },
  { text: '第三方共享清单', onTap: () => openWebPage(webLink('thirdSDKIntroLink')) },
  { text: '应用权限清单', onTap: () => openWebPage(webLink('permissionList')) },
];
/**
 * A function, unlike the two lists above, because one text depends on the brand. The same holds
 * for `app` below.
 */
const money = (): readonly Entry[] => [
  { text: '资金明细', onTap: () => open(fundsHistory, { index: 0 }) },
  {
    text: currentBrand() === 'korvan' ? '申请发票' : '申请INVOICE',
    onTap: () => open(applyInvoice, ''),
  },
];
/**
 * The row for the language exists for one brand only. `isManual` tells the update check that the
 * user asked for it.
 */
const app = (): readonly Entry[] => [
  { text: '检查更新', onTap: () => appUpdate.checkUpdate({ isManual: true }) },
  ...(currentBrand() === 'sorvi' ? [{ text: '多语言', onTap: () => open(languageChange) }] : []),
];

class SettingLogic extends PageLogic {
  readonly version = new Resource({ load: async () => (await host.app()).versionName });

  @action async signOut(): Promise<void> {
    // Nothing has changed up to this point, so the user can still cancel without any effect.
    if (!(await this.whileOpen(showConfirm)(t('是否退出当前账户？')))) return;
    // Deletes the consent to the terms of service, because the next user has to accept the terms too.
    void preferences.remove('sign_in_protocol_status_key');
    // This is the imported function, not the method of the same name, which would need `this`. The
    // removal above isn't awaited, so signing out doesn't wait for the storage.
    await signOut({ isManual: true });
  }
}

export default page(SettingLogic, function SettingPage({ logic }) {
  useAutoLoad(logic.version);
  // Undefined until the version is loaded. Until then the last row shows no version, but it can
  // already be tapped.
  const version = logic.version.value;
  return (
    <Page title={t('设置')}>
      <Entries of={ACCOUNT} />
      <Entries of={money()} />
      <Entries of={INFORMATION} />
      <Card>
        {app().map(toRow)}
        <FormRow label={t('关于')} onTap={() => withConsent(() => open(aboutUs))}>
          {version && `${t('版本号')} v${version}`}
        </FormRow>
      </Card>
      {user.isSignedIn && (
        <Column gap={10} padding={[20, 12]}>
          <Button variant="outline" onTap={() => open(accountManage)}>
            {t('账号管理')}
          </Button>
          <Button variant="outline" onTap={() => logic.signOut()}>
            {t('退出登录')}
          </Button>
        </Column>
      )}
    </Page>
  );
});

/** Runs the action of a tapped row. If the user hasn't accepted the privacy policy yet, asks for this instead. */
const withConsent = (action: () => unknown) => (appState.hasConsent ? action() : showPrivacyDialog());

/**
 * The text is also the key, so the texts within one card must differ. `toRow` and `Entries` are
 * constants declared below the page, which works because they are first used when the page is
 * drawn.
 */
const toRow = ({ text, onTap }: Entry) => (
  <FormRow key={text} label={t(text)} onTap={() => withConsent(onTap)} />
);

const Entries = ({ of: entries }: { readonly of: readonly Entry[] }) => <Card>{entries.map(toRow)}</Card>;
