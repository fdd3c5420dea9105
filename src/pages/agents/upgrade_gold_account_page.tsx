import { getGoldAccountOffer, upgradeGoldAccount } from '#/api/agents/membership';
import { Cancelled } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import { amountText, sumOfKnown } from '#/base/money';
import { currentBrand, settings } from '#/base/settings';
import { webLink } from '#/base/web_links';
import { open, openWebPage, page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action, type LoadOptions, onSuccess, reloadIfUnknown, Resource, state, Validator } from '#/state';
import {
  Amount,
  Card,
  confirmOrToast,
  Consent,
  ConsentCheckbox,
  FieldRow,
  FormPage,
  FormRow,
  RadioGroup,
  requirePrice,
  ResourceView,
  Row,
  showAnswer,
  showConfirm,
  Text,
  Tip,
  toast,
} from '#/ui';
import { couponList } from '../funds/routes';
import { settingText } from '../settings/routes';
import { agentManage } from './routes';

/** Buys a gold account. Sorvi's users need an invitation code. */
export class UpgradeGoldAccountLogic extends PageLogic<string> {
  /** The invitation code. It comes from the link or from the server, or the user types it. */
  @state accessor code = this.args;
  /** The code of the markup package that the user buys together with the gold account. By default none. */
  @state accessor addonCode = '';
  readonly needInviteCode = currentBrand() === 'sorvi' && !this.args;
  readonly offer = new Resource({ load: (options) => this.load(options) });
  readonly consent = new Consent(
    () => [
      { text: t('《金牌账户升级规则》'), onTap: () => this.open(settingText, 'jpzhsjgz') },
      { text: t('《金牌账户协议》'), url: webLink('jpzhxyUrl') },
    ],
    () => t('请阅读并同意《金牌账户升级规则》《金牌账户协议》'),
  );

  readonly rules = new Validator({
    code: () => this.needInviteCode && !this.code.trim() && t('请填写邀请码'),
  });

  private get addon() {
    return this.offer.value?.dllx.find(({ lx }) => lx === this.addonCode && lx !== '');
  }
  /** The total price. Undefined if the server hasn't sent a price for the gold account or for the selected package. */
  get fee(): number | undefined {
    return sumOfKnown([this.offer.value?.qian, ...(this.addon ? [this.addon.qian] : [])]);
  }

  /** Loads the offer for the invitation code. Closes the page if the server refuses the code. */
  private async load(options: LoadOptions) {
    const { code, msg, data } = await getGoldAccountOffer.with(options)(this.args);
    if (code < 1) {
      showAnswer({ msg }, t('邀请码不存在'));
      this.close();
      throw new Cancelled();
    }
    const isTyped = this.needInviteCode && this.code !== '';
    if (data.yqm && !isTyped) this.code = data.yqm;
    return data;
  }

  override onOpen(): void {
    // Called after each purchase of a gold account, even if the page that sent the request is already closed.
    onSuccess([this, upgradeGoldAccount], () => user.refreshOverview({ login: true }));
  }

  @action async buy(): Promise<void> {
    if ((await user.getOverview({ loading: '' })).isdl === 1) {
      toast(t('您已经是金牌账户'));
      return this.replace(agentManage);
    }
    const offer = this.offer.value;
    if (!offer) return this.offer.refresh();
    const wrong = this.rules.validate() ?? this.consent.missing;
    if (wrong) return toast(wrong);
    const yqm = this.code.trim();
    const lx = this.addon?.lx ?? '';
    requirePrice(this.fee);
    if (!(await this.whileOpen(showConfirm)(t('确定操作吗？')))) return;
    const upgrade = this.whileOpen(upgradeGoldAccount)({ yqm, qian: offer.qian }, { ktdl: lx, lx })
      // Reloads the membership even if the request has failed, because the upgrade may still have succeeded. `buy()`
      // and the previous page depend on the membership.
      .finally(() => user.refreshOverview({ login: true }));
    await reloadIfUnknown(upgrade, () => this.offer.refresh());
    const toCoupons = await confirmOrToast(
      this,
      `<p>${t('恭喜您，您已经成功升级为本站金牌账户')}</p><p>${t(
        '您可以前往 财务管理-我的优惠券 查看您的升级金牌账户福利礼包，请在有效期内使用或兑换',
      )}</p>`,
      { title: t('温馨提示'), cancel: t('知道啦'), ok: t('前往查看') },
    );
    this.replace(toCoupons ? couponList : agentManage);
  }
}

export default page(UpgradeGoldAccountLogic, function UpgradeGoldAccountPage({ logic }) {
  return (
    <FormPage
      title={t('申请本站金牌账户')}
      consent={<ConsentCheckbox of={logic.consent} />}
      submit={{ text: t('确认'), onTap: () => logic.buy(), disabled: !logic.offer.value }}
    >
      <Tip onLink={() => open(couponList)}>
        {`${t('您开通成功后，系统将自动赠送给您金牌账户权益相关优惠券，您可以点击')} <a href="coupon">${t(
          '财务管理-优惠券',
        )}</a> ${t('查看，请及时联系客服兑换。')}`}
      </Tip>
      {logic.needInviteCode && (
        <Card>
          <FieldRow
            of={logic}
            field="code"
            kind="code"
            maxLength={24}
            label={t('邀请码')}
            placeholder={t('请填写邀请码')}
            help={`${t('请填写本站客服发给您的邀请码，如您没有邀请码可以填写：')}${settings.INVITATION_CODE}`}
            ownLine
          />
        </Card>
      )}
      <ResourceView of={logic.offer} noPull fields={[3, 6]}>
        {({ yhqian_txt: discount, dllx }) => (
          <>
            <Card>
              <FormRow label={t('升级费用')}>
                <Text tone="error" bold font="figures">
                  {amountText(logic.fee)}
                  {t('元')}
                </Text>
                {discount && (
                  <Text size={12} tone="content">
                    {tServer(discount)}
                  </Text>
                )}
              </FormRow>
              <FormRow label={t('金牌账户期限')}>{t('永久')}</FormRow>
              <FormRow label={t('免费赠送')} onTap={() => openWebPage(webLink('seniorMemberAuthorityLink'))}>
                <span>
                  {t('价值588元的本站')}
                  <Text tone="link">{t('永久高级会员')}</Text>
                </span>
              </FormRow>
            </Card>
            <Card title={t('同时开通金牌推广站一口价加价')}>
              <RadioGroup
                variant="rows"
                choices={[
                  { value: '', text: '不开通' },
                  ...dllx.map(({ lx, time, qian }) => ({
                    value: lx,
                    label: (
                      <Row gap={8}>
                        {tServer(time)}
                        <Amount value={qian} size={14} />
                      </Row>
                    ),
                  })),
                ]}
                value={logic.addonCode}
                onChoose={(lx) => (logic.addonCode = lx)}
              />
              <FormRow
                help={t(
                  '如开通一口价加价，则用户在您的金牌账户平台购买域名时，将在原价基础上按您设置的幅度加价，加价部分在扣除手续费后返还给您以提升收益！',
                )}
              />
            </Card>
          </>
        )}
      </ResourceView>
    </FormPage>
  );
});
