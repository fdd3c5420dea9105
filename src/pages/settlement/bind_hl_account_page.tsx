/*
 * Lets a certified user bind a Hanlo account by its KEY. The loaded `holder` record decides what
 * is shown: a prompt to certify if it has no name, the bound id if there is one, or else the form
 * with KEY and consent. `certify` and the check inside `submit` both refresh that record, and the
 * page redraws from it. A completed binding closes the page with true.
 */
import { bindHLAccountInfo, bindHLAccountSubmit, bindHlId } from '#/api/account/bindings';
import { settings } from '#/base/settings';
import { t } from '#/base/texts';
import { webLink } from '#/base/web_links';
import { open, page, PageLogic, toNamed, toWeb } from '#/navigation';
import { svSettlementRoute } from '#/services/settlement_address';
import { derived, action, Loaded, orReload, Rules, state } from '#/state';
import {
  Agree,
  Card,
  Consent,
  FieldRow,
  Formatted,
  FormPage,
  FormRow,
  Link,
  LoadedView,
  Page,
  say,
  showNotes,
  Text,
  Tip,
  toast,
} from '#/ui';
import { certificationAdd } from '../certification/routes';

/** Names the account at Hanlo to which sales are paid out. It hands back true once that is done. */
export class BindHLAccountLogic extends PageLogic<void, boolean> {
  /**
   * The loader unwraps `data`, so `holder.value` is the owner's record itself. Loading is tied to
   * the life of the page through `closed`.
   */
  readonly holder = new Loaded({
    load: async (manner) => (await bindHLAccountInfo.with(manner)()).data,
    until: this.closed,
  });
  /**
   * Kept exactly as typed. Both the rule and `submit` trim it, so a KEY of spaces counts as
   * missing.
   */
  @state accessor key = '';
  readonly consent = new Consent(
    () => [{ text: t('《签约店铺服务协议》'), url: webLink('domainSignServiceProtocol') }],
    () => t('请阅读并同意《签约店铺服务协议》'),
  );
  readonly rules = new Rules({
    key: () => !this.key.trim() && t('请输入[汉罗]账号KEY'),
    consent: () => this.consent.missing,
  });

  /** The bound account, if any. */
  @derived get bound(): string {
    const { value } = this.holder;
    // Empty while the record is still loading as well as when nothing is bound, so '' alone
    // doesn't prove that there is no binding.
    return value ? bindHlId(value) : '';
  }

  async certify(): Promise<void> {
    await open(certificationAdd, {});
    // The refresh runs whatever the certification page hands back, since only the reloaded record
    // can turn the prompt into the form.
    await this.holder.refresh();
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    // Asks the server instead of assuming an outcome: the page closes with true only if the
    // refreshed record shows a bound account.
    const seeWhetherBound = async () => {
      await this.holder.refresh();
      if (this.bound) this.close(true);
    };
    const binding = bindHLAccountSubmit(this.key.trim(), this.consent.given);
    say(await orReload(binding, seeWhetherBound));
    // Reached only if `orReload` resolves. If it rejects, neither the message nor this close
    // happens.
    this.close(true);
  }
}

export default page(BindHLAccountLogic, function BindHLAccountPage({ logic }) {
  // Also false while `holder` has no value, so the page has no submit button during loading.
  const isCertified = !!logic.holder.value?.xm.trim();
  const head = {
    title: t('绑定汉罗账号'),
    action: { text: t('说明'), onTap: () => showNotes({ bt: t('说明'), sm: notes() }) },
  };
  const view = (
    <LoadedView of={logic.holder} still>
      {() => (isCertified ? <Binding of={logic} /> : <NotCertified of={logic} />)}
    </LoadedView>
  );
  // Without a certified owner, or with an account already bound, there is nothing to submit, so
  // the same view gets a plain page.
  if (!isCertified || logic.bound) return <Page {...head}>{view}</Page>;
  return (
    <FormPage
      {...head}
      consent={<Agree of={logic.consent} />}
      submit={{ text: t('提交'), onTap: () => logic.submit() }}
    >
      {view}
    </FormPage>
  );
});

interface Of {
  readonly of: BindHLAccountLogic;
}

const NotCertified = ({ of: logic }: Of) => (
  <Tip stays onLink={() => logic.certify()}>
    {`${t('当前账号未提交实名认证，或证件已过期，请先完成账户实名认证！')} <a>${t('[提交认证]')}</a>`}
  </Tip>
);

function Binding({ of: logic }: Of) {
  // The `!` holds because this is drawn only if `isCertified` found a name in the record.
  const { xm, sfzhm, uid } = logic.holder.value!;
  return (
    <>
      <Tip stays>{t('请您填写与账户所有者实名一致的[汉罗]账号，并确保该账号您可以正常登录使用！')}</Tip>
      <Card>
        <FormRow name={t('名称')}>{xm}</FormRow>
        <FormRow name={t('证件号码')}>{sfzhm}</FormRow>
      </Card>
      <Card title={t('汉罗账号KEY')}>
        {logic.bound ? (
          <Text>
            {t('您的账户{uid}已绑定汉罗，无须再次绑定，汉罗ID：{id}', { uid, id: logic.bound })}{' '}
            <Link onTap={() => toNamed(svSettlementRoute())}>{t('[查看结算记录]')}</Link>
          </Text>
        ) : (
          <>
            <FieldRow of={logic} by="key" hint={t('请输入[汉罗]账号KEY')} />
            <Text size={12}>
              <Text size={12} tone="error">
                *{' '}
              </Text>
              {t('还没有[汉罗]账号？')}
              <Link onTap={() => toWeb(settings.HANLO_URL)}>{t('【立即注册】')}</Link>
            </Text>
          </>
        )}
      </Card>
      <Card title={t('注意事项')}>
        <Formatted
          size={12}
          text={[
            t('1. 请您填写与账户所有者实名一致的[汉罗]账号KEY；'),
            t('2. 请确保您填写的[汉罗]账号可正常登录，账号无任何异常。'),
          ].join('<br>')}
        />
      </Card>
    </>
  );
}

/**
 * A function, so the texts are translated each time the notes open and not once when the module
 * loads.
 */
const notes = () =>
  [
    t('1、在当前页面填写与账户所有者实名一致的[汉罗]账号KEY；'),
    t('2、请确保您填写的[汉罗]账号可正常登录，账号无任何风险异常；'),
    t('3、目前仅支持绑定一个[汉罗]账号KEY；'),
    t('4、如您没有[汉罗]账号，请您先注册[汉罗]账号；'),
    t('5、绑定[汉罗]账号，可用于资金结算使用。'),
  ].join('\n');
