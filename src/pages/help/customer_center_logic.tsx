import { accountInfo } from '#/api/account/account';
import { getPrivateCustomer, getQuestionList, setPrivateCustomer } from '#/api/contents';
import { LOG } from '#/base/log';
import { flavor, settings } from '#/base/settings';
import { t } from '#/base/texts';
import { PageLogic } from '#/navigation';
import { isInstallQQ } from '#/platform/app_utils';
import { openUrlString } from '#/platform/launcher';
import { goContact } from '#/services/customer_service';
import { showAppGrantDialog } from '#/services/privacy_consent';
import { openQqChat } from '#/services/qq_chat';
import { action, Loaded } from '#/state';
import { AppData } from '#/storage';
import { ask, askOne, askWheel, Column, covered, say, Text, toast } from '#/ui';

/** Stands for no manager at all. */
const nobody = () => ({ uid: '1', xm: t('谁都不选，放弃'), qq: '' });

export class CustomerCenterLogic extends PageLogic {
  /** The first ones. */
  readonly questions = new Loaded({
    load: async (manner) => (await getQuestionList.with(manner)({ page: 1, limit: 10 })).rows,
  });

  async showPhoneDialog(): Promise<void> {
    const { HOTLINE, HOTLINE_DIALLED } = settings;
    const hotline = (
      <Column gap={6} align="center">
        <Text>
          {t('呼叫服务热线')} {HOTLINE}
        </Text>
        <Text size={13} tone="subtitle">
          {t('工作时间：')}
          {t('周一至周五：09:00 - 18:00')}
        </Text>
      </Column>
    );
    if (await ask(hotline)) await openUrlString(`tel:${HOTLINE_DIALLED}`);
  }

  /** Opens the customer service: a chat in Sorvi, and in Korvan the contact of the account, which may be chosen first. */
  @action async showCustomer(): Promise<void> {
    if (!AppData.isAppGranted) return showAppGrantDialog();
    if (flavor() === 'soRvi') return goContact();
    const { data } = await covered(t('加载中...'), accountInfo());
    const { qq = '', sj = '' } = data?.kf?.data ?? {};
    if (qq) await contact(qq, sj);
    else await this.chooseManager();
  }

  private async chooseManager(): Promise<void> {
    const { data: managers } = await covered(t('加载中...'), getPrivateCustomer());
    if (managers.length === 0) return;
    const title = t('请选择客服经理');
    const chosen = await askWheel([...managers, nobody()], { title, text: ({ xm }) => xm });
    if (chosen) say(await setPrivateCustomer(chosen.uid), t('设置成功'));
  }
}

async function contact(qq: string, phone: string): Promise<void> {
  const ways = [
    { value: 'qq', label: `${t('在线咨询：')}${qq}` },
    ...(phone ? [{ value: 'phone', label: `${t('专属客服：')}${phone}` }] : []),
  ];
  const way = await askOne(ways, { title: t('请选择QQ在线聊天方式') });
  if (way === 'phone') return void openUrlString(`tel:${phone}`);
  if (way !== 'qq') return;
  const isInstalled = await isInstallQQ();
  LOG(`isInstallQQ = ${isInstalled}`);
  if (!isInstalled || !(await openQqChat(qq))) toast(t('您还没有安装QQ'));
}
