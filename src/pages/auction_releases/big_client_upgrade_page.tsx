import { getBigClientFee, upgradeToBigClient } from '#/api/auction_releases/big_client';
import { t } from '#/base/texts';
import { bigClientUpgraded } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { page, PageLogic, toWeb } from '#/navigation';
import { helpWithInvitationCode } from '#/services/customer_service';
import { whenDone, action, Loaded, orReload, Rules, state } from '#/state';
import {
  Column,
  Agree,
  Amount,
  ask,
  Card,
  Check,
  Consent,
  FieldRow,
  Formatted,
  FormPage,
  FormRow,
  Link,
  toast,
  useLoading,
  needPrice,
} from '#/ui';

export class BigClientUpgradeLogic extends PageLogic {
  @state accessor yqm = '';
  /** An account at the auctioneer, whose level is taken over. */
  @state accessor isSync = false;
  @state accessor user = '';
  @state accessor pass = '';
  readonly offer = new Loaded({
    load: async (manner) => {
      const offer = await getBigClientFee.with(manner)();
      this.yqm ||= offer.yqm;
      return offer;
    },
  });
  readonly consent = new Consent(
    () => [{ text: t('《释放拍卖大客户服务协议》'), url: webLink('sfpmDkhXy') }],
    () => t('请阅读并同意《释放拍卖大客户服务协议》'),
  );

  readonly rules = new Rules({ yqm: () => !this.yqm.trim() && t('请输入邀请码') });

  override opened(): void {
    // A page that was left may have paid for it meanwhile.
    whenDone([this, upgradeToBigClient], () => {
      this.offer.stale = true;
    });
  }

  @action async submit(): Promise<void> {
    const wrong = this.consent.missing || this.rules.check();
    if (wrong) return toast(wrong);
    const yqm = this.yqm.trim();
    const offer = this.offer.value;
    if (!offer) return this.offer.pull(); // nobody pays what they haven't seen
    needPrice(offer.data);
    if (!(await this.own(ask)(t('确定要开通大客户权益吗？')))) return;
    const account = this.isSync ? { user: this.user.trim(), pass: this.pass.trim() } : undefined;
    const upgrade = this.own(upgradeToBigClient)({ qian1: offer.data, yqm, tsuid: offer.tsuid, account });
    const told = upgrade.finally(() => bigClientUpgraded.send());
    await orReload(told, () => this.offer.refresh());
    this.close();
  }
}

const NOTES = [
  '1. 升级大客户时，如果您还未签约，请先签约！<a href="sign">点击查看详情</a>',
  '2. 开通后，您可以享受释放拍卖手续费优惠及竞价中免费降低保留价权限。',
  '3. 大客户权限仅适用于本站发布的释放拍卖，我们将不再支持Tessly平台的大客户升级，请知悉！',
  '4. 如您在Tessly已有账号，您可输入您在Tessly的账户及密码，系统将在验证通过后同步您的账户等级、流拍券等数据。如您已是大客户将享受免费升级，如有疑问，请联系本站客服。',
];

/** Sells what makes release auctions cheaper for good. */
export default page(BigClientUpgradeLogic, function BigClientUpgradePage({ logic }) {
  useLoading(logic.offer);
  return (
    <FormPage
      title={t('释放拍卖大客户升级')}
      consent={<Agree of={logic.consent} />}
      submit={{ text: t('确认'), onTap: () => logic.submit() }}
    >
      <Card>
        <FormRow name={t('升级费用')}>
          <Amount value={logic.offer.value?.data ?? ''} />
        </FormRow>
        <FieldRow of={logic} by="yqm" name={t('邀请码')} hint={t('请输入邀请码')}>
          <Link onTap={helpWithInvitationCode}>{t('没有邀请码？')}</Link>
        </FieldRow>
        <FormRow name={t('大客户期限')}>{t('永久')}</FormRow>
      </Card>
      <Card>
        <Column pad={[12, 0]}>
          <Check on={logic.isSync} onTap={() => (logic.isSync = !logic.isSync)}>
            {t('我有Tessly原站账户,需同步账号数据至本站释放拍卖')}
          </Check>
        </Column>
        {logic.isSync && (
          <>
            <FieldRow
              of={logic}
              by="user"
              name={t('Tessly账户')}
              hint={t('请输入您在Tessly平台的账户名/ID')}
            />
            <FieldRow
              of={logic}
              by="pass"
              name={t('Tessly密码')}
              hint={t('请输入您在Tessly平台的账户密码')}
              secret
            />
          </>
        )}
      </Card>
      <Card title={t('温馨提示')}>
        <Formatted
          text={NOTES.map((note) => t(note)).join('<br>')}
          tone="content"
          onLink={() => toWeb(webLink('shopSignIntroLink'))}
        />
      </Card>
    </FormPage>
  );
});
