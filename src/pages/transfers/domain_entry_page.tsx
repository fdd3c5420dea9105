import { checkNotProtected } from '#/api/security/protection';
import {
  type EntryRegistrar,
  getEntryAccount,
  getEntryRegistrars,
  submitDomainEntry,
} from '#/api/transfers/entry';
import { t, tServer } from '#/base/i18n';
import { digits } from '#/base/record';
import { webLink } from '#/base/web_links';
import { open, page, PageLogic } from '#/navigation';
import { action, DomainLines, Resource, state, Validator } from '#/state';
import {
  Card,
  ChoiceRow,
  Collapse,
  Consent,
  ConsentCheckbox,
  Field,
  FieldRow,
  FlowPicture,
  FormPage,
  FormRow,
  ReservedSpace,
  Tip,
  toast,
} from '#/ui';
import { bgDomainEntryFlow } from '#/ui/pictures';
import { domainEntryList, domainEntryVerify } from './routes';

export class DomainEntryLogic extends PageLogic<readonly string[]> {
  /** The number of the user's coupons. They are used when domains of other registrars are accepted for trading here. */
  @state accessor coupons = 0;
  readonly registrars = new Resource({
    load: async (options) => {
      const { data, yhq } = await getEntryRegistrars.with(options)();
      this.coupons = yhq;
      return data.map(([, registrar]) => ({ value: registrar, label: tServer(registrar.name) }));
    },
  });
  @state accessor registrar: EntryRegistrar | undefined = undefined;
  /** The user's account at the selected registrar. */
  @state accessor account = '';
  readonly domains = new DomainLines({ clearOn: [this, submitDomainEntry], domains: this.args });
  readonly consent = new Consent(
    () => [{ text: t('《外部域名入库服务协议》'), url: webLink('outDomainEntryProtocolLink') }],
    () => t('请阅读并同意《外部域名入库服务协议》，否则无法提供服务！'),
  );
  readonly rules = new Validator({
    registrar: () => !this.registrar && `${t('请选择您域名所在的注册商')}！`,
    account: () => !this.account.trim() && t('请输入您在该注册商的账号！'),
    domains: () => this.domains.validate(),
  });

  /** The registrar's word for "account". */
  get accountName(): string {
    return tServer(this.registrar?.zhlx ?? '') || t('账号');
  }
  get most(): number {
    return digits(this.registrar?.sl) || 1000;
  }

  async choose(registrar: EntryRegistrar): Promise<void> {
    if (registrar !== this.registrar) [this.registrar, this.account] = [registrar, ''];
    await this.fillAccount(registrar);
  }

  /**
   * Fills in the account that the server knows. It changes nothing if the user has already typed an account or selected
   * another registrar.
   */
  @action async fillAccount(registrar: EntryRegistrar): Promise<void> {
    const { msg } = await this.whileOpen(getEntryAccount)(registrar.zcs);
    if (this.registrar === registrar && !this.account) this.account = msg;
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate() ?? this.consent.missing;
    if (wrong) return toast(wrong);
    const [domains, zcs, zid] = [this.domains.all, this.registrar!.zcs, this.account.trim()];
    await this.whileOpen(checkNotProtected)();
    await this.open(domainEntryVerify, { domains, zcs, zid });
  }
}

export default page(DomainEntryLogic, function DomainEntryPage({ logic }) {
  const { registrar, registrars, coupons, domains, rules, accountName: name } = logic;
  const reminder = t('提交申请后,请尽快进行PUSH操作,系统会自动关闭48小时未完成的入库申请。');
  const gift = t('入库成功将优先使用入库券,您当前共有入库券({count})张.', { count: coupons });
  return (
    <FormPage
      title={t('外部域名入库')}
      action={{ text: t('查看'), onTap: () => open(domainEntryList) }}
      submit={{ text: t('确定'), onTap: () => logic.submit() }}
      consent={<ConsentCheckbox of={logic.consent} />}
    >
      <ReservedSpace of={registrars} name="entry coupons" defaultHeight={82}>
        <Tip>{coupons > 0 ? reminder + gift : reminder}</Tip>
      </ReservedSpace>
      <Card>
        <ChoiceRow
          label={t('注册商')}
          choices={registrars}
          value={registrar}
          onChoose={(chosen) => logic.choose(chosen)}
          placeholder={t('请选择您域名所在的注册商')}
          error={rules.error('registrar')}
        />
        {registrar && <FormRow label={t('支持的后缀')}>{registrar.hz}</FormRow>}
        <FieldRow
          of={logic}
          field="account"
          kind="email"
          label={t('您的{name}', { name })}
          placeholder={t('请填写您在该注册商的{name}', { name })}
        />
      </Card>
      <Card>
        <FormRow
          label={t('域名')}
          error={rules.error('domains')}
          below={
            <Field
              monospace
              kind="domains"
              value={domains.text}
              onInput={(text) => (domains.text = text)}
              lineLimit={logic.most}
              placeholder={t('请输入域名，每行一个，最多{most}个', { most: logic.most })}
              lines={8}
            />
          }
        />
      </Card>
      <Collapse title={t('入库流程')}>
        <FlowPicture of={bgDomainEntryFlow} label={t('流程')} />
      </Collapse>
    </FormPage>
  );
});
