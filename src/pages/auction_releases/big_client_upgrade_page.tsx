import { getBigClientFee, upgradeToBigClient } from '#/api/auction_releases/big_client';
import { t, tLines } from '#/base/i18n';
import { bigClientUpgraded } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { openWebPage, page, PageLogic } from '#/navigation';
import { isForeground } from '#/platform/device';
import { helpWithInvitationCode } from '#/services/customer_service';
import { action, onSuccess, reloadIfUnknown, Resource, state, Validator } from '#/state';
import {
  Amount,
  Card,
  Checkbox,
  Column,
  Consent,
  ConsentCheckbox,
  FieldRow,
  FormPage,
  FormRow,
  Link,
  requirePrice,
  ResourcePart,
  SafeHtml,
  showAnswer,
  showConfirm,
  toast,
} from '#/ui';

export class BigClientUpgradeLogic extends PageLogic {
  @state accessor yqm = '';
  /**
   * Whether to take over the level and the coupons from an account on the Tessly web site. `user` and `pass` are the
   * name and the password of that account.
   */
  @state accessor isSync = false;
  @state accessor user = '';
  @state accessor pass = '';
  readonly offer = new Resource({
    load: async (options) => {
      const offer = await getBigClientFee.with(options)();
      this.yqm ||= offer.yqm;
      return offer;
    },
  });
  readonly consent = new Consent(
    () => [{ text: t('《释放拍卖大客户服务协议》'), url: webLink('sfpmDkhXy') }],
    () => t('请阅读并同意《释放拍卖大客户服务协议》'),
  );

  readonly rules = new Validator({ yqm: () => !this.yqm.trim() && t('请输入邀请码') });

  override onOpen(): void {
    // Called after each purchase of the upgrade, even if the page that sent the request is already closed. The offer is
    // out of date after the purchase, so it must reload.
    onSuccess([this, upgradeToBigClient], () => {
      this.offer.isStale = true;
    });
  }

  @action async submit(): Promise<void> {
    const wrong = this.consent.missing || this.rules.validate();
    if (wrong) return toast(wrong);
    const yqm = this.yqm.trim();
    const offer = this.offer.value;
    if (!offer) return this.offer.refreshIfIdle(); // loads the fee first: the user must see it before they pay
    requirePrice(offer.data);
    if (!(await this.whileOpen(showConfirm)(t('确定要开通大客户权益吗？')))) return;
    const account = this.isSync ? { user: this.user.trim(), pass: this.pass.trim() } : undefined;
    const upgrade = this.whileOpen(upgradeToBigClient)({
      qian1: offer.data,
      yqm,
      tsuid: offer.tsuid,
      account,
    });
    const told = upgrade.finally(() => bigClientUpgraded.publish());
    const answer = await reloadIfUnknown(told, () => this.offer.refresh());
    // Usually, the closing page shows that the upgrade is done. If the user doesn't see the page, a toast says it.
    if (this.hidden || !isForeground.value) showAnswer(answer);
    this.close();
  }
}

const NOTES = [
  '1. 升级大客户时，如果您还未签约，请先签约！<a href="sign">点击查看详情</a>',
  '2. 开通后，您可以享受释放拍卖手续费优惠及竞价中免费降低保留价权限。',
  '3. 大客户权限仅适用于本站发布的释放拍卖，我们将不再支持Tessly平台的大客户升级，请知悉！',
  '4. 如您在Tessly已有账号，您可输入您在Tessly的账户及密码，系统将在验证通过后同步您的账户等级、流拍券等数据。如您已是大客户将享受免费升级，如有疑问，请联系本站客服。',
];

/** Sells the permanent upgrade that makes release auctions cheaper. */
export default page(BigClientUpgradeLogic, function BigClientUpgradePage({ logic }) {
  return (
    <FormPage
      title={t('释放拍卖大客户升级')}
      consent={<ConsentCheckbox of={logic.consent} />}
      submit={{ text: t('确认'), onTap: () => logic.submit() }}
    >
      <Card>
        <FormRow label={t('升级费用')}>
          <ResourcePart of={logic.offer}>{({ data }) => <Amount value={data} />}</ResourcePart>
        </FormRow>
        <FieldRow of={logic} field="yqm" kind="code" label={t('邀请码')}>
          <Link onTap={helpWithInvitationCode}>{t('没有邀请码？')}</Link>
        </FieldRow>
        <FormRow label={t('大客户期限')}>{t('永久')}</FormRow>
      </Card>
      <Card>
        <Column padding={[12, 0]}>
          <Checkbox checked={logic.isSync} onTap={() => (logic.isSync = !logic.isSync)}>
            {t('我有Tessly原站账户,需同步账号数据至本站释放拍卖')}
          </Checkbox>
        </Column>
        {logic.isSync && (
          <>
            <FieldRow
              of={logic}
              field="user"
              kind="email"
              label={t('Tessly账户')}
              placeholder={t('请输入您在Tessly平台的账户名/ID')}
            />
            <FieldRow
              of={logic}
              field="pass"
              kind="password"
              label={t('Tessly密码')}
              placeholder={t('请输入您在Tessly平台的账户密码')}
              secret
            />
          </>
        )}
      </Card>
      <Card title={t('温馨提示')}>
        <SafeHtml
          text={tLines(NOTES)}
          tone="content"
          onLink={() => openWebPage(webLink('shopSignIntroLink'))}
        />
      </Card>
    </FormPage>
  );
});
