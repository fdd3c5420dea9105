import { getAccountSummary } from '#/api/account/account';
import { chooseManager, getManagerChoices } from '#/api/contents';
import { LOG } from '#/base/log';
import { t } from '#/base/texts';
import { own, stack } from '#/navigation';
import { isInstallQQ } from '#/platform/app_utils';
import { openUrlString } from '#/platform/launcher';
import { appState } from '#/storage';
import { askOne, askWheel, covered, say, toast } from '#/ui';
import { showAppGrantDialog } from './privacy_consent';
import { openQqChat } from './qq_chat';

/** Stands for no manager at all. */
const nobody = () => ({ uid: '1', xm: t('谁都不选，放弃'), qq: '' });

/** Leads to the account's manager at the registrar, or lets the user choose one. */
export async function showManager(): Promise<void> {
  if (!appState.isAppGranted) return showAppGrantDialog();
  const { page } = stack;
  const { data } = await covered(t('加载中...'), own(page, getAccountSummary)());
  const { qq = '', sj = '' } = data?.kf?.data ?? {};
  if (qq) return own(page, contact)(qq, sj);
  const { data: managers } = await covered(t('加载中...'), own(page, getManagerChoices)());
  if (managers.length === 0) return;
  const title = t('请选择客服经理');
  const chosen = await own(page, askWheel)([...managers, nobody()], { title, text: ({ xm }) => xm });
  if (chosen) say(await own(page, chooseManager)(chosen.uid), t('设置成功'));
}

async function contact(qq: string, phone: string): Promise<void> {
  const ways = [
    { value: 'qq', label: `${t('在线咨询：')}${qq}` },
    ...(phone ? [{ value: 'phone', label: `${t('专属客服：')}${phone}` }] : []),
  ];
  const title = `${t('请选择QQ在线聊天方式')}（周一至周日 09:00-22:30）`;
  const way = await askOne(ways, { title });
  if (way === 'phone') return void openUrlString(`tel:${phone}`);
  if (way === 'qq') await chat(qq);
}

export async function chat(qq: string): Promise<void> {
  const isInstalled = await isInstallQQ();
  LOG(`isInstallQQ = ${isInstalled}`);
  if (!isInstalled || !(await openQqChat(qq))) toast(t('您还没有安装QQ'));
}
