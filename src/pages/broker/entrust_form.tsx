import { entrustPurchase } from '#/api/broker';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/texts';
import { webLink } from '#/base/web_links';
import { own, type Place } from '#/navigation';
import { traceEvent } from '#/services/usage_events';
import { action, Rules, state } from '#/state';
import {
  Agree,
  ask,
  bound,
  Card,
  Choose,
  Consent,
  Field,
  FieldRow,
  Fold,
  FormRow,
  FormTab,
  Picture,
  Row,
  tell,
  Text,
  Tip,
  toast,
} from '#/ui';
import { imageEntrustFlow } from '#/ui/pictures';

/** What the brokers take for their service, in yuan. */
const FEE = 1;

/** Asks the registrar's brokers to buy a domain that somebody else holds. */
export class EntrustForm {
  @state accessor ym: string;
  @state accessor bjqian = '';
  @state accessor sfyy = false;
  @state accessor sflx = false;
  @state accessor xm = '';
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
  readonly rules = new Rules({
    ym: () => !this.ym && t('请输入您要购买的域名！'),
    bjqian: () => !this.bjqian && t('请输入您的报价'),
    xm: () => !this.xm && t('请输入您的姓名（称呼）'),
    sj: () => !this.sj && t('请输入您的手机号码'),
    qq: () => !this.qq && t('请输入您的QQ号码'),
  });

  constructor(
    private readonly page: Place,
    domain: string,
    /** Leaves the page of the form, once a broker has the request. */
    private readonly leave: () => void,
  ) {
    this.ym = toDisplayDomain(domain.trim());
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.check() ?? this.consent.missing;
    if (wrong) return toast(wrong);
    if (!(await own(this.page, ask)(t('一旦提交无法撤消，直至交易结束'), { title: t('您是否确定提交？') })))
      return;
    await own(this.page, entrustPurchase)(this);
    traceEvent('delegation_buy', { label: 'times' });
    const next = t('专员会在1个工作日内进行受理，受理后专员会主动与您联系，请保持联系方式畅通！');
    await tell(next, { title: t('恭喜您，提交成功！') });
    this.leave();
  }
}

const YES_OR_NO = { 是: 1, 否: 0 };

export const EntrustFields = ({ of: form }: { readonly of: EntrustForm }) => (
  <FormTab consent={<Agree of={form.consent} />} submit={{ text: t('确认'), onTap: () => form.submit() }}>
    <Tip>{t('如果您有想购买的域名，请填写下面的申请表单，您提交成功后我们会尽快与您联系。')}</Tip>
    <Card>
      <FieldRow
        of={form}
        by="ym"
        kind="domains"
        name={t('您要购买的域名')}
        hint={t('请输入您要购买的域名')}
      />
      <FieldRow
        of={form}
        by="bjqian"
        name={t('您的报价')}
        hint={t('100元')}
        kind="yuan"
        max={8}
        before="¥"
        look="box"
        large
      />
    </Card>
    <Card>
      <FormRow name={t('您是否曾经拥有过此域名？')}>
        <Choose choices={YES_OR_NO} value={Number(form.sfyy)} onChoose={(is) => (form.sfyy = is === 1)} />
      </FormRow>
      <FormRow name={t('您是否联系过域名所有人？')}>
        <Choose choices={YES_OR_NO} value={Number(form.sflx)} onChoose={(is) => (form.sflx = is === 1)} />
      </FormRow>
    </Card>
    <Card>
      <FormRow
        name={t('姓名(称呼)')}
        wrong={form.rules.wrong('xm')}
        below={
          <Row gap={12}>
            <Field {...bound(form, 'xm')} hint={t('请输入您的姓名')} label={t('姓名(称呼)')} />
            <Choose
              look="segments"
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
      <FieldRow of={form} by="sj" kind="phone" name={t('手机号码')} hint={t('请输入您的手机号码')} />
      <FieldRow of={form} by="qq" kind="phone" name={t('QQ号码')} hint={t('请输入您的QQ号')} />
      <FieldRow of={form} by="sm" lines={4} hint={t('请输入您的留言或其他附加信息')} />
    </Card>
    <Fold title={t('委托流程')}>
      <Picture of={imageEntrustFlow} size={[320, 98]} />
    </Fold>
    <Card>
      <FormRow name={t('服务费')}>
        <Text tone="error">
          {FEE}
          {t('元')}
        </Text>
      </FormRow>
    </Card>
  </FormTab>
);
