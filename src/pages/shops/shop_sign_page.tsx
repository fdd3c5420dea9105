import { getShopContractOffer, signShopContract } from '#/api/shops/own_shop';
import { shop, shopSignPage, signTitle } from '#/base/brand_texts';
import { flavor } from '#/base/settings';
import { hkChoice, hkString, t } from '#/base/texts';
import { shopChanged } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { open, openInPlaceOf, page, PageLogic, toWeb } from '#/navigation';
import { Refused } from '#/network/request';
import { helpWithInvitationCode, showCustomerService } from '#/services/customer_service';
import { whenDone, action, Loaded, orReload, Rules, state } from '#/state';
import {
  Agree,
  Amount,
  ask,
  Card,
  Choose,
  Column,
  Consent,
  FieldRow,
  Formatted,
  FormPage,
  FormRow,
  inTone,
  Link,
  LoadedView,
  Page,
  plain,
  say,
  tell,
  Text,
  toast,
  needPrice,
} from '#/ui';
import { certificationAdd } from '../certification/routes';
import { shopSetting, shopSign } from './routes';

const COMPANY = '2';
/** The address on a document couldn't be read: it has to be typed. */
const NO_ADDRESS = -2;

/** Signs the contract that selling needs, or a better one. */
export class ShopSignLogic extends PageLogic {
  readonly contract = new Loaded({
    load: async (manner) => {
      const contract = await getShopContractOffer.with(manner)();
      this.yqm ||= contract.skzhxx.kfyqm;
      return contract;
    },
  });
  @state accessor yqm = '';
  @state private accessor chosen: string | undefined = undefined;
  /** "1": credit pays for it. */
  @state accessor signPolicy = '0';
  readonly consent = new Consent(
    () => [
      { text: t('《签约{shop}服务协议》', { shop: shop() }), url: webLink('domainSignServiceProtocol') },
      ...(flavor() === 'koRvan'
        ? [{ text: t('《灵活就业合作伙伴协议》'), url: webLink('partnerLink') }]
        : []),
    ],
    () => t('请先阅读并同意《签约{shop}服务协议》', { shop: shop() }),
  );

  readonly rules = new Rules({ yqm: () => !this.yqm && t('请输入邀请码') });

  get isUpgrade(): boolean {
    return this.contract.value?.dplx === '1';
  }
  get submitText(): string {
    return this.isUpgrade ? t('升级签约') : t('申请签约');
  }
  /** Of those that the server offers, the first one until another is chosen. */
  get signType(): string | undefined {
    return this.chosen ?? this.contract.value?.qylx[0]?.value;
  }
  choose(type: string): void {
    this.chosen = type;
  }

  override opened(): void {
    // A page that was left may have signed it meanwhile.
    whenDone([this, signShopContract], () => {
      this.contract.stale = true;
    });
  }

  @action async submit(): Promise<void> {
    const { signType: qylx, yqm, isUpgrade, signPolicy } = this;
    if (this.consent.missing) return toast(this.consent.missing);
    if (!qylx) return toast(t('您还没有选择签约类型'));
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    needPrice(this.contract.value!.qian);
    if (!(await this.own(ask)(this.question(qylx), { align: 'start' }))) return;
    const jiekuan = this.contract.value!.jiekuan > 0 ? signPolicy : undefined;
    const reload = () => {
      shopChanged.send();
      return this.contract.refresh();
    };
    try {
      const signing = this.own(signShopContract)({ qylx, yqm, isUpgrade, jiekuan });
      say(await orReload(signing, reload));
    } catch (error) {
      if (error instanceof Refused && error.reply.code === NO_ADDRESS)
        void tell(t('自动识别证件地址失败，请您按要求手动填写提交'));
      throw error;
    }
    shopChanged.send();
    if (!this.closed.aborted) this.own(openInPlaceOf)([shopSetting, shopSign], shopSetting);
  }

  private question(type: string): string {
    const { isbdhl, smxx } = this.contract.value!;
    const action = this.submitText;
    return [
      isbdhl === '1' && t('您已绑定[汉罗]账号，{action}后将自动解绑[汉罗]账号，', { action }),
      t('您确定{action}为【{name}】的{type}签约{shop}吗？', {
        action,
        name: plain(smxx.hm),
        type: type === COMPANY ? t('企业') : t('个人'),
        shop: shop(),
      }),
      inTone(
        'error-text',
        t('请确保您的信息真实有效，否则将影响您的{shop}签约和后续资金结算。', { shop: shop() }),
      ),
    ]
      .filter(Boolean)
      .join('<br>');
  }
}

/** What the links of the notice do; others lead to the web. */
const ACTIONS: Readonly<Record<string, () => unknown>> = {
  zxqy: showCustomerService,
  ckqy: () => toWeb(webLink('shopSignIntroLink')),
};

export default page(ShopSignLogic, function ShopSignPage({ logic }) {
  const { contract } = logic;
  if (!contract.value?.smxx.hm) {
    return (
      <Page title={signTitle()}>
        <LoadedView of={contract} fields={[7, 8]}>
          {() => (
            <Card>
              <Text>
                {t('当前账户未提交实名认证，或证件已过期，请先完成账户实名认证！')}
                <Link onTap={() => open(certificationAdd, {}).then(() => contract.refresh())}>
                  [{t('提交认证')}]
                </Link>
              </Text>
            </Card>
          )}
        </LoadedView>
      </Page>
    );
  }
  const { qylx, qian, yhqian_txt: discount, jiekuan } = contract.value;
  return (
    <FormPage
      title={signTitle()}
      consent={<Agree of={logic.consent} />}
      submit={{ text: logic.submitText, onTap: () => logic.submit() }}
    >
      <Card>
        {jiekuan > 0 && (
          <FormRow
            name={t('签约政策')}
            below={t(
              '您享受0元签约{shop}特权，可申请{credit}元信用额度(365天0利率)用于开通{shop}，您可在成功出售域名后还款。',
              { shop: shop(), credit: jiekuan },
            )}
          >
            <Choose
              choices={{ 使用: '1', 不使用: '0' }}
              value={logic.signPolicy}
              onChoose={(policy) => (logic.signPolicy = policy)}
            />
          </FormRow>
        )}
        <FormRow
          name={t('签约类型')}
          below={
            <Choose
              look="rows"
              choices={qylx.map(hkChoice)}
              value={logic.signType}
              onChoose={(type) => logic.choose(type)}
            />
          }
        >
          <Link onTap={() => toWeb(webLink('shopSignIntroLink'))}>{t('详情')}</Link>
        </FormRow>
        <FormRow
          name={t('所需费用')}
          below={t('签约成功，原开通{shop}保证金会自动退还到您的账号余额', { shop: shop() })}
        >
          <Amount value={qian} />
          {discount && <Formatted text={hkString(discount)} size={12} />}
        </FormRow>
        <FieldRow of={logic} by="yqm" name={t('邀请码')} hint={t('请输入邀请码')}>
          <Link onTap={helpWithInvitationCode}>{t('没有邀请码？')}</Link>
        </FieldRow>
      </Card>
      <Card title={t('温馨提示')}>
        <Column>
          <Formatted
            text={shopSignPage()}
            size={13}
            onLink={(address, { 'data-lx': kind }) =>
              kind === 'url' ? toWeb(address) : kind === 'action' && ACTIONS[address]?.()
            }
          />
        </Column>
      </Card>
    </FormPage>
  );
});
