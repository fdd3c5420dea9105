/*
 * Collects a request to buy a domain through a broker, and sends it after validation, consent and
 * a confirmation. `EntrustForm` holds the values and the rules, while `EntrustFields` binds the
 * inputs to them. The form appears both in a tab and on a page of its own, so its creator supplies
 * the scope and the way to leave.
 */
import { entrustPurchase } from '#/api/broker';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { webLink } from '#/base/web_links';
import { type PageScope, whileOpen } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { action, onSuccess, type OrderPage, state, Validator } from '#/state';
import {
  bindField,
  Card,
  Collapse,
  Consent,
  ConsentCheckbox,
  Field,
  FieldRow,
  FormRow,
  FormTab,
  Icon,
  RadioGroup,
  Row,
  showAlert,
  showConfirm,
  Text,
  Tip,
  toast,
} from '#/ui';
import { imageEntrustFlow } from '#/ui/pictures';

/** The fee for the broker's service, in yuan. */
const FEE = 1;

/** Asks a broker of the registrar to buy a domain from its owner. */
export class EntrustForm {
  /**
   * This field and the ones below are sent under their own names, so renaming one also changes the
   * request.
   */
  @state accessor ym: string;
  @state accessor bjqian = '';
  /**
   * Kept as a boolean, while the radio buttons work with 1 and 0. `EntrustFields` converts in both
   * directions.
   */
  @state accessor sfyy = false;
  @state accessor sflx = false;
  @state accessor xm = '';
  /**
   * "1" stands for 男 and "0" for 女, as in the choices of the view. One of them is preselected, so
   * this field needs no rule.
   */
  @state accessor xb = '1';
  @state accessor sj = '';
  @state accessor qq = '';
  @state accessor sm = '';
  readonly consent = new Consent(
    () => [
      { text: t('《域名委托购买服务协议》'), url: webLink('domainEntrustBuyProtocolLink') },
      { text: t('《域名经纪服务协议》'), url: webLink('domainBrokerServiceProtocolLink') },
    ],
    () => t('请先阅读并同意《域名委托购买服务协议》《域名经纪服务协议》'),
  );
  /**
   * These rules test whether a text is empty, not its format. `sm` has no rule, because the
   * message to the broker is optional.
   */
  readonly rules = new Validator({
    ym: () => !this.ym && t('请输入您要购买的域名！'),
    bjqian: () => !this.bjqian && t('请输入您的报价'),
    xm: () => !this.xm && t('请输入您的姓名（称呼）'),
    sj: () => !this.sj && t('请输入您的手机号码'),
    qq: () => !this.qq && t('请输入您的QQ号码'),
  });

  constructor(
    readonly page: PageScope & OrderPage,
    domain: string,
    /** Closes the page of the form. Called after the server has accepted the form. */
    private readonly leave: () => void,
  ) {
    this.ym = toDisplayDomain(domain.trim());
    const { closeSignal, entry } = page;
    // Clears the domain once a purchase request for it has succeeded. If the field holds a
    // different domain by then, the callback returns false and leaves the field alone. The other
    // fields keep their values in both cases.
    onSuccess([{ closeSignal, entry, consent: this.consent }, entrustPurchase], ({ targets }) => {
      if (!targets.has(toCompareKey(this.ym))) return false;
      this.ym = '';
      return true;
    });
  }

  @action async submit(): Promise<void> {
    // The consent is looked at only when the rules have found nothing, so the user first hears
    // about missing fields.
    const wrong = this.rules.validate() ?? this.consent.missing;
    if (wrong) return toast(wrong);
    // Copies the values before the question is shown. Later changes to the fields, including the
    // clearing of `ym` after success, can't alter the request.
    const { ym, bjqian, sfyy, sflx, xm, xb, sj, qq, sm } = this;
    if (
      !(await whileOpen(this.page, showConfirm)(t('一旦提交无法撤消，直至交易结束'), {
        title: t('您是否确定提交？'),
      }))
    )
      return;
    // If the request fails, the method ends here. The event, the success message and the closing
    // of the page all depend on its success.
    await whileOpen(this.page, entrustPurchase)({ ym, bjqian, sfyy, sflx, xm, xb, sj, qq, sm });
    trackEvent('delegation_buy', { label: 'times' });
    const next = t('专员会在1个工作日内进行受理，受理后专员会主动与您联系，请保持联系方式畅通！');
    // Awaited, so that the page doesn't close before the user has finished with the message.
    await showAlert(next, { title: t('恭喜您，提交成功！') });
    this.leave();
  }
}

/**
 * The keys are the labels and the values are what the radio group compares: `Number(true)` is 1
 * and selects 是.
 */
const YES_OR_NO = { 是: 1, 否: 0 };

/**
 * The service fee at the end is for information. It isn't a field of the form, and `submit`
 * doesn't send it.
 */
export const EntrustFields = ({ of: form }: { readonly of: EntrustForm }) => (
  <FormTab
    consent={<ConsentCheckbox of={form.consent} />}
    submit={{ text: t('确认'), onTap: () => form.submit() }}
  >
    <Tip>{t('如果您有想购买的域名，请填写下面的申请表单，您提交成功后我们会尽快与您联系。')}</Tip>
    <Card>
      <FieldRow of={form} field="ym" kind="domains" label={t('您要购买的域名')} />
      <FieldRow
        of={form}
        field="bjqian"
        label={t('您的报价')}
        placeholder={t('100元')}
        kind="yuan"
        maxLength={8}
        before="¥"
        variant="box"
        large
      />
    </Card>
    <Card>
      <FormRow label={t('您是否曾经拥有过此域名？')}>
        <RadioGroup choices={YES_OR_NO} value={Number(form.sfyy)} onChoose={(is) => (form.sfyy = is === 1)} />
      </FormRow>
      <FormRow label={t('您是否联系过域名所有人？')}>
        <RadioGroup choices={YES_OR_NO} value={Number(form.sflx)} onChoose={(is) => (form.sflx = is === 1)} />
      </FormRow>
    </Card>
    <Card>
      <FormRow
        label={t('姓名(称呼)')}
        error={form.rules.error('xm')}
        below={
          <Row gap={12}>
            <Field
              {...bindField(form, 'xm')}
              kind="text"
              placeholder={t('请输入您的姓名')}
              ariaLabel={t('姓名(称呼)')}
            />
            <RadioGroup
              variant="segments"
              width={104}
              choices={{ 男: '1', 女: '0' }}
              value={form.xb}
              onChoose={(xb) => (form.xb = xb)}
            />
          </Row>
        }
      />
    </Card>
    <Card>
      <FieldRow
        of={form}
        field="sj"
        kind="phone"
        label={t('手机号码')}
        placeholder={t('请输入您的手机号码')}
      />
      <FieldRow of={form} field="qq" kind="phone" label={t('QQ号码')} placeholder={t('请输入您的QQ号')} />
      <FieldRow of={form} field="sm" kind="text" lines={4} placeholder={t('请输入您的留言或其他附加信息')} />
    </Card>
    <Collapse title={t('委托流程')}>
      <Icon of={imageEntrustFlow} size={[320, 98]} />
    </Collapse>
    <Card>
      <FormRow label={t('服务费')}>
        <Text tone="error">
          {FEE}
          {t('元')}
        </Text>
      </FormRow>
    </Card>
  </FormTab>
);
