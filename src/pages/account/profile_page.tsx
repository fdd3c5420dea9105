import { getAccountSettings } from '#/api/account/account';
import { getMessageProfile } from '#/api/messages/account';
import { unbindWechat } from '#/api/security/factors';
import { onceConnected } from '#/api/socket_call';
import { maskedEmail, maskedName } from '#/base/plain_text';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { action, Loaded } from '#/state';
import {
  ask,
  askOne,
  Card,
  FormRow,
  Image,
  Link,
  LoadedView,
  Page,
  Picture,
  Tag,
  Text,
  useLoading,
} from '#/ui';
import { avatar, mineIconRealYes } from '#/ui/pictures';
import { certificationAdd, certificationList } from '../certification/routes';
import { TICKETS } from '../help/params';
import { ticketAdd } from '../help/routes';
import { protectionQuestion } from '../security/routes';
import { accountCancellation, upgradeMembership, wechatBind } from './routes';

export class ProfileLogic extends PageLogic {
  readonly info = new Loaded({ load: getAccountSettings });
  readonly avatar = new Loaded({ load: async () => (await onceConnected(getMessageProfile)).data?.tx ?? '' });

  async openRealName(): Promise<void> {
    if (this.info.value?.rz === 1) return this.own(open)(certificationList);
    await this.own(open)(certificationAdd, {});
    await this.info.refresh();
  }

  async openMembership(): Promise<void> {
    await this.own(open)(upgradeMembership);
    await this.info.refresh();
  }

  async changeWechat(): Promise<void> {
    if (this.info.value?.wxrz !== 1) return this.bindWechat();
    const wish = await this.own(askOne)({ 修改: 'change', 解除认证: 'unbind' });
    if (wish === 'change') await this.bindWechat({ isModify: true });
    else if (wish === 'unbind') await this.unbindWechat();
  }

  private async bindWechat({ isModify = false } = {}): Promise<void> {
    await this.own(open)(wechatBind, { type: isModify ? '1' : '0' });
    await this.info.refresh(); // also when the answer was lost
  }

  @action private async unbindWechat(): Promise<void> {
    if (!(await this.own(ask)(t('您确定要解除吗？')))) return;
    await this.own(unbindWechat)().finally(() => this.info.refresh());
  }
}

export default page(ProfileLogic, function ProfilePage({ logic }) {
  useLoading(logic.avatar);
  const picture = logic.avatar.value;
  const own = <Picture of={avatar} size={40} />;
  return (
    <Page title={t('我的账户')}>
      <LoadedView of={logic.info} fields={[3, 2, 2, 1]}>
        {({ uid, zh, rz, rzxm, isdl, ishy, wxrz }) => (
          <>
            <Card>
              <FormRow name={t('头像')}>
                {picture ? <Image src={picture} size={40} radius={4} before={own} failed={own} /> : own}
              </FormRow>
              <FormRow name="ID">
                <Text face="figures">{uid}</Text>
              </FormRow>
              <FormRow name={t('账户邮箱')}>
                {maskedEmail(zh)}
                {zh && <Link onTap={() => open(ticketAdd, { title: t(TICKETS.email) })}>{t('修改')}</Link>}
              </FormRow>
            </Card>
            <Card>
              <FormRow name={t('实名认证')} onTap={() => logic.openRealName()}>
                {rz === 1 ? (
                  <>
                    {maskedName(rzxm)}
                    <Picture of={mineIconRealYes} size={16} />
                  </>
                ) : (
                  <Text tone="link">{t('未认证')}</Text>
                )}
              </FormRow>
              <FormRow name={t('会员等级')} onTap={isdl === 1 ? undefined : () => logic.openMembership()}>
                {isdl === 1 ? t('高级会员（金牌）') : ishy === 1 ? t('高级会员') : t('普通会员')}
              </FormRow>
            </Card>
            <Card>
              <FormRow name={t('密保答案')} onTap={() => open(protectionQuestion)}>
                {t('修改答案')}
              </FormRow>
              <FormRow name={t('微信认证')} onTap={() => logic.changeWechat()}>
                {wxrz === 1 ? (
                  <Tag tone="success">{t('已绑定')}</Tag>
                ) : (
                  <Text tone="link">{t('去绑定')}</Text>
                )}
              </FormRow>
            </Card>
            <Card>
              <FormRow name={t('账户注销')} onTap={() => open(accountCancellation)} />
            </Card>
          </>
        )}
      </LoadedView>
    </Page>
  );
});
