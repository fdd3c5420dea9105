import { getAccountSummary } from '#/api/account/account';
import { chooseManager, getManagerChoices } from '#/api/contents';
import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { stack, whileOpen } from '#/navigation';
import { isInstallQQ } from '#/platform/app_utils';
import { openUrl } from '#/platform/launcher';
import { appState } from '#/storage';
import { showActionSheet, showAnswer, showPicker, toast, withLoading } from '#/ui';
import { showPrivacyDialog } from './privacy_consent';
import { openQqChat } from './qq_chat';

/** The last choice in the list of managers, for users who don't want one. */
const nobody = () => ({ uid: '1', xm: t('谁都不选，放弃'), qq: '' });

/**
 * Lets the user contact the account's manager at the registrar. If the account has no manager, the user can choose one.
 */
export async function showAccountManager(): Promise<void> {
  if (!appState.hasConsent) return showPrivacyDialog();
  const { page } = stack;
  const { data } = await withLoading(t('加载中...'), whileOpen(page, getAccountSummary)());
  const { qq = '', sj = '' } = data?.kf?.data ?? {};
  if (qq) return whileOpen(page, contact)(qq, sj);
  const { data: managers } = await withLoading(t('加载中...'), whileOpen(page, getManagerChoices)());
  if (managers.length === 0) return;
  const title = t('请选择客服经理');
  const chosen = await whileOpen(page, showPicker)([...managers, nobody()], { title, text: ({ xm }) => xm });
  if (chosen) showAnswer(await whileOpen(page, chooseManager)(chosen.uid), t('设置成功'));
}

async function contact(qq: string, phone: string): Promise<void> {
  const ways = [
    { value: 'qq', label: `${t('在线咨询：')}${qq}` },
    ...(phone ? [{ value: 'phone', label: `${t('专属客服：')}${phone}` }] : []),
  ];
  const title = `${t('请选择QQ在线聊天方式')}（周一至周日 09:00-22:30）`;
  const way = await showActionSheet(ways, { title });
  if (way === 'phone') return void openUrl(`tel:${phone}`);
  if (way === 'qq') await chatWithManager(qq);
}

export async function chatWithManager(qq: string): Promise<void> {
  const isInstalled = await isInstallQQ();
  log(`isInstallQQ = ${isInstalled}`);
  if (!isInstalled || !(await openQqChat(qq))) toast(t('您还没有安装QQ'));
}
