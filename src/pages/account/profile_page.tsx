import { getAccountSettings } from '#/api/account/account';
import { getMessageProfile } from '#/api/messages/account';
import { unbindWechat } from '#/api/security/factors';
import { whenConnected } from '#/api/socket_call';
import { t } from '#/base/i18n';
import { maskedEmail, maskedName } from '#/base/plain_text';
import { open, page, PageLogic } from '#/navigation';
import { action, Resource } from '#/state';
import {
  Card,
  FormRow,
  Icon,
  Image,
  Link,
  Page,
  ResourceView,
  showActionSheet,
  showConfirm,
  Tag,
  Text,
  useAutoLoad,
} from '#/ui';
import { avatar, mineIconRealYes } from '#/ui/pictures';
import { certificationAdd, certificationList } from '../certification/routes';
import { TICKETS } from '../help/params';
import { ticketAdd } from '../help/routes';
import { protectionQuestion } from '../security/routes';
import { accountCancellation, upgradeMembership, wechatBind } from './routes';

export class ProfileLogic extends PageLogic {
  readonly info = new Resource({ load: getAccountSettings });
  readonly avatar = new Resource({
    load: async () => (await whenConnected(getMessageProfile)).data?.tx ?? '',
  });

  async openRealName(): Promise<void> {
    if (this.info.value?.rz === 1) return this.open(certificationList);
    await this.open(certificationAdd, {});
    await this.info.refresh();
  }

  async openMembership(): Promise<void> {
    await this.open(upgradeMembership);
    await this.info.refresh();
  }

  async changeWechat(): Promise<void> {
    if (this.info.value?.wxrz !== 1) return this.bindWechat();
    const choice = await this.whileOpen(showActionSheet)({ 修改: 'change', 解除认证: 'unbind' });
    if (choice === 'change') await this.bindWechat({ isModify: true });
    else if (choice === 'unbind') await this.unbindWechat();
  }

  private async bindWechat({ isModify = false } = {}): Promise<void> {
    await this.open(wechatBind, { type: isModify ? '1' : '0' });
    await this.info.refresh(); // even if no reply came, the server may have bound the account
  }

  @action private async unbindWechat(): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('您确定要解除吗？')))) return;
    await this.whileOpen(unbindWechat)().finally(() => this.info.refresh());
  }
}

export default page(ProfileLogic, function ProfilePage({ logic }) {
  useAutoLoad(logic.avatar);
  const picture = logic.avatar.value;
  const own = <Icon of={avatar} size={40} />;
  return (
    <Page title={t('我的账户')}>
      <ResourceView of={logic.info} fields={[3, 2, 2, 1]}>
        {({ uid, zh, rz, rzxm, isdl, ishy, wxrz }) => (
          <>
            <Card>
              <FormRow label={t('头像')}>
                {picture ? (
                  <Image src={picture} size={40} radius={4} placeholder={own} fallback={own} />
                ) : (
                  own
                )}
              </FormRow>
              <FormRow label="ID">
                <Text font="figures">{uid}</Text>
              </FormRow>
              <FormRow label={t('账户邮箱')}>
                {maskedEmail(zh)}
                {zh && <Link onTap={() => open(ticketAdd, { title: t(TICKETS.email) })}>{t('修改')}</Link>}
              </FormRow>
            </Card>
            <Card>
              <FormRow label={t('实名认证')} onTap={() => logic.openRealName()}>
                {rz === 1 ? (
                  <>
                    {maskedName(rzxm)}
                    <Icon of={mineIconRealYes} size={16} />
                  </>
                ) : (
                  <Text tone="link">{t('未认证')}</Text>
                )}
              </FormRow>
              <FormRow label={t('会员等级')} onTap={isdl === 1 ? undefined : () => logic.openMembership()}>
                {isdl === 1 ? t('高级会员（金牌）') : ishy === 1 ? t('高级会员') : t('普通会员')}
              </FormRow>
            </Card>
            <Card>
              <FormRow label={t('密保答案')} onTap={() => open(protectionQuestion)}>
                {t('修改答案')}
              </FormRow>
              <FormRow label={t('微信认证')} onTap={() => logic.changeWechat()}>
                {wxrz === 1 ? (
                  <Tag tone="success">{t('已绑定')}</Tag>
                ) : (
                  <Text tone="link">{t('去绑定')}</Text>
                )}
              </FormRow>
            </Card>
            <Card>
              <FormRow label={t('账户注销')} onTap={() => open(accountCancellation)} />
            </Card>
          </>
        )}
      </ResourceView>
    </Page>
  );
});
