/*
 * Lets the user sign or upgrade the contract for a shop, with the choices that the server offers.
 * The page first loads the offer; without a certified name in it, the user is sent to the
 * certification instead of the form. Submitting checks the input, asks for confirmation, sends the
 * request and then announces the change, so that the settings page reloads. On success the
 * settings take the place of this page. A reply that is unknown or refused leaves the user here.
 */
import { getShopContractOffer, signShopContract } from '#/api/shops/own_shop';
import { shopSignPage, shopTerm, signTitle } from '#/base/brand_texts';
import { t, tChoice, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { currentBrand } from '#/base/settings';
import { shopChanged } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { open, openInPlaceOf, openWebPage, page, PageLogic } from '#/navigation';
import { Refused } from '#/network/request';
import { helpWithInvitationCode, showCustomerService } from '#/services/customer_service';
import { action, onSuccess, reloadIfUnknown, Resource, state, Validator } from '#/state';
import {
  Amount,
  Card,
  Column,
  Consent,
  ConsentCheckbox,
  escapeHtml,
  FieldRow,
  FormPage,
  FormRow,
  inTone,
  Link,
  Page,
  RadioGroup,
  ResourceView,
  SafeHtml,
  showAlert,
  showAnswer,
  showConfirm,
  Text,
  toast,
} from '#/ui';
import { certificationAdd } from '../certification/routes';
import { shopSetting, shopSign } from './routes';

/**
 * The type of contract for a company. The question before signing calls any other type personal.
 */
const COMPANY = '2';
/** The server's code if it can't read the address on the user's document. The user then has to type the address. */
const NO_ADDRESS = -2;

/** Signs the contract that a shop needs, or upgrades it. */
export class ShopSignLogic extends PageLogic {
  readonly contract = new Resource({
    load: async (options) => {
      const contract = await getShopContractOffer.with(options)();
      // Fills in the suggested code only while the field is empty, so a reload of the contract
      // doesn't overwrite what the user has typed.
      this.yqm ||= contract.skzhxx.kfyqm;
      return contract;
    },
  });
  @state accessor yqm = '';
  /**
   * Stays undefined until the user chooses. Until then `signType` follows the offer, even if a
   * reload changes it.
   */
  @state private accessor chosen: string | undefined = undefined;
  /** "1": the user pays with credit from the registrar. */
  @state accessor signPolicy = '0';
  readonly consent = new Consent(
    () => [
      { text: t('《签约{shop}服务协议》', { shop: shopTerm() }), url: webLink('domainSignServiceProtocol') },
      ...(currentBrand() === 'korvan'
        ? [{ text: t('《灵活就业合作伙伴协议》'), url: webLink('partnerLink') }]
        : []),
    ],
    () => t('请先阅读并同意《签约{shop}服务协议》', { shop: shopTerm() }),
  );

  readonly rules = new Validator({ yqm: () => !this.yqm && t('请输入邀请码') });

  /**
   * Also false while the contract hasn't loaded, so the button then speaks of a first signing.
   */
  get isUpgrade(): boolean {
    return this.contract.value?.dplx === '1';
  }
  get submitText(): string {
    return this.isUpgrade ? t('升级签约') : t('申请签约');
  }
  /** The selected type of contract. By default the first one that the server offers. */
  get signType(): string | undefined {
    // Undefined if the contract hasn't loaded or the server offers no type. `submit` stops with a
    // message in that case.
    return this.chosen ?? this.contract.value?.qylx[0]?.value;
  }
  choose(type: string): void {
    this.chosen = type;
  }

  override onOpen(): void {
    // `contract` has to reload after each signed contract. This also applies if the request was sent by an earlier page
    // of this kind, which is already closed.
    onSuccess([this, signShopContract], () => {
      this.contract.isStale = true;
    });
  }

  @action async submit(): Promise<void> {
    // These values are read once, before the question. What the user confirms is therefore what is
    // sent, even if the state changes in the meantime.
    const { signType: qylx, yqm, isUpgrade, signPolicy } = this;
    // The checks run from consent to type to invitation code, and the first one that fails ends
    // the attempt with its message. No request has been sent up to then.
    if (this.consent.missing) return toast(this.consent.missing);
    if (!qylx) return toast(t('您还没有选择签约类型'));
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    if (!(await this.whileOpen(showConfirm)(this.question(qylx), { align: 'start' }))) return;
    // The choice about credit is sent only if credit is offered. With `jiekuan` at 0 the field is
    // undefined, whatever `signPolicy` says. With 500 it is '0' by default, or '1' if the user has
    // chosen the credit.
    const jiekuan = this.contract.value!.jiekuan > 0 ? signPolicy : undefined;
    // For an unknown outcome. The contract may have been signed after all, so the settings have to
    // reload as well as the offer on this page.
    const reload = () => {
      shopChanged.publish();
      return this.contract.refresh();
    };
    try {
      const signing = this.whileOpen(signShopContract)({ qylx, yqm, isUpgrade, jiekuan });
      showAnswer(await reloadIfUnknown(signing, reload));
    } catch (error) {
      // This refusal gets an additional explanation, because the user can solve it by typing the
      // address. The alert isn't awaited, so the error is passed on without delay.
      if (error instanceof Refused && error.reply.code === NO_ADDRESS)
        void showAlert(t('自动识别证件地址失败，请您按要求手动填写提交'));
      // Passing the error on ends `submit` here. Otherwise the lines below would announce a
      // contract that wasn't signed and leave the page.
      throw error;
    }
    // Published even if the page has been closed during the request, since the contract is signed
    // either way. The draft in `ShopSettingLogic` reloads on this topic.
    shopChanged.publish();
    // If the user has already left, no page is opened. Otherwise one settings page replaces this
    // page and the settings page it may have been opened from.
    if (!this.closeSignal.aborted) this.whileOpen(openInPlaceOf)([shopSetting, shopSign], shopSetting);
  }

  private question(type: string): string {
    // Needs a loaded contract. `submit` asks only after it has found a type, and the types come
    // from the contract.
    const { isbdhl, smxx } = this.contract.value!;
    const action = this.submitText;
    // The parts form HTML, with one line each. The name is escaped because it is data inside that
    // markup. If `isbdhl` isn't '1', the first part is false and `filter` removes it, so two lines
    // remain instead of three.
    return [
      isbdhl === '1' && t('您已绑定[汉罗]账号，{action}后将自动解绑[汉罗]账号，', { action }),
      t('您确定{action}为【{name}】的{type}签约{shop}吗？', {
        action,
        name: escapeHtml(smxx.hm),
        type: type === COMPANY ? t('企业') : t('个人'),
        shop: shopTerm(),
      }),
      inTone(
        'error-text',
        t('请确保您的信息真实有效，否则将影响您的{shop}签约和后续资金结算。', { shop: shopTerm() }),
      ),
    ]
      .filter(Boolean)
      .join('<br>');
  }
}

/** The links in the notice that start an action. The other links open a web page. */
const ACTIONS: Readonly<Record<string, () => unknown>> = {
  zxqy: showCustomerService,
  // The keys are the addresses that such links carry in the notice, so they have to match its text
  // exactly.
  ckqy: () => openWebPage(webLink('shopSignIntroLink')),
};

export default page(ShopSignLogic, function ShopSignPage({ logic }) {
  const { contract } = logic;
  // True while the contract loads, after a failure, and if it has loaded without a certified name.
  // `ResourceView` covers the first two, and its child is meant for the third.
  if (!contract.value?.smxx.hm) {
    // After the certification page is done, the contract is loaded again. If it then contains a
    // name, the form replaces this card.
    return (
      <Page title={signTitle()}>
        <ResourceView of={contract} fields={[7, 8]}>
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
        </ResourceView>
      </Page>
    );
  }
  // `discount` may contain markup, so it is rendered as HTML, and it is left out if empty.
  const { qylx, qian, yhqian_txt: discount, jiekuan } = contract.value;
  // The credit row appears under the same condition that `submit` uses for sending `jiekuan`, and
  // the two have to stay in step. In the notice, a link of the kind 'url' opens its address, while
  // one of the kind 'action' looks its address up in `ACTIONS`: 'ckqy' opens the introduction, and
  // an unknown key does nothing.
  return (
    <FormPage
      title={signTitle()}
      consent={<ConsentCheckbox of={logic.consent} />}
      submit={{ text: logic.submitText, onTap: () => logic.submit() }}
    >
      <Card>
        {jiekuan > 0 && (
          <FormRow
            label={t('签约政策')}
            below={t(
              '您享受0元签约{shop}特权，可申请{credit}元信用额度(365天0利率)用于开通{shop}，您可在成功出售域名后还款。',
              { shop: shopTerm(), credit: amountText(jiekuan) },
            )}
          >
            <RadioGroup
              choices={{ 使用: '1', 不使用: '0' }}
              value={logic.signPolicy}
              onChoose={(policy) => (logic.signPolicy = policy)}
            />
          </FormRow>
        )}
        <FormRow
          label={t('签约类型')}
          below={
            <RadioGroup
              variant="rows"
              choices={qylx.map(tChoice)}
              value={logic.signType}
              onChoose={(type) => logic.choose(type)}
            />
          }
        >
          <Link onTap={() => openWebPage(webLink('shopSignIntroLink'))}>{t('详情')}</Link>
        </FormRow>
        <FormRow
          label={t('所需费用')}
          below={t('签约成功，原开通{shop}保证金会自动退还到您的账号余额', { shop: shopTerm() })}
        >
          <Amount value={qian} />
          {discount && <SafeHtml text={tServer(discount)} size={12} />}
        </FormRow>
        <FieldRow of={logic} field="yqm" kind="code" label={t('邀请码')}>
          <Link onTap={helpWithInvitationCode}>{t('没有邀请码？')}</Link>
        </FieldRow>
      </Card>
      <Card title={t('温馨提示')}>
        <Column>
          <SafeHtml
            text={shopSignPage()}
            size={13}
            onLink={(address, { 'data-lx': kind }) =>
              kind === 'url' ? openWebPage(address) : kind === 'action' && ACTIONS[address]?.()
            }
          />
        </Column>
      </Card>
    </FormPage>
  );
});
