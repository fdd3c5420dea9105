/*
 * Binds a Hanlo account to a certified user by its KEY. Everything shown derives from the `info`
 * resource: `holder` is its record if that has a name, and `boundId` comes from `holder`. These
 * two choose between the prompt to certify, the note about the existing binding and the form.
 * `certify` refreshes `info` so that the choice is made anew, while `submit` sends the KEY and
 * closes the page with true.
 */
import { bindHanlo, boundHanloId, getHanloBinding } from '#/api/account/bindings';
import { t, tLines } from '#/base/i18n';
import { settings } from '#/base/settings';
import { webLink } from '#/base/web_links';
import { openAddress, openWebPage, page, PageLogic } from '#/navigation';
import { settlementAddress } from '#/services/settlement_address';
import { action, derived, Resource, state, Validator } from '#/state';
import {
  Card,
  closeIfUnknown,
  Consent,
  ConsentCheckbox,
  FieldRow,
  FormPage,
  FormRow,
  Link,
  Page,
  ResourceView,
  SafeHtml,
  showAnswer,
  Text,
  Tip,
  toast,
} from '#/ui';
import { showNotes } from '#/views/notes';
import { certificationAdd } from '../certification/routes';

export class HanloAccountBindLogic extends PageLogic<void, boolean> {
  readonly info = new Resource({ load: getHanloBinding });
  /** The KEY of the user's Hanlo account, with which it can be bound. */
  @state accessor key = '';
  readonly consent = new Consent(
    () => [{ text: t('《签约店铺服务协议》'), url: webLink('domainSignServiceProtocol') }],
    () => t('请阅读并同意') + t('《签约店铺服务协议》'),
  );
  /**
   * Consent isn't among the rules here; `submit` checks it separately, so a change to the rules
   * alone doesn't cover it.
   */
  readonly rules = new Validator({ key: () => !this.key.trim() && t('请输入[汉罗]账号KEY') });

  /** The certified owner of the account. Undefined if nobody is certified. */
  @derived get holder() {
    const { data } = this.info.value ?? {};
    // A name of spaces only counts as no name. Before `info` has loaded, `data` is undefined and
    // so is the holder.
    return data?.xm.trim() ? data : undefined;
  }
  @derived get boundId(): string {
    // Without a holder this is '', so an uncertified user gets the prompt to certify and not a
    // bound id.
    return this.holder ? boundHanloId(this.holder) : '';
  }

  @action async certify(): Promise<void> {
    await this.open(certificationAdd, {});
    // Runs even if the user returns without certifying, because the page learns of a change only
    // from the reloaded `info`.
    await this.info.refresh();
  }

  @action async submit(): Promise<void> {
    // The KEY comes first: with both an empty KEY and no consent, the toast is about the KEY.
    // `consent.missing` is read only if `validate` returns null or undefined, which `??` depends
    // on.
    const wrong = this.rules.validate() ?? this.consent.missing;
    if (wrong) return toast(wrong);
    // The KEY is sent trimmed, just as the rule judged it, so ' ab ' goes out as 'ab'.
    const binding = this.whileOpen(bindHanlo)(this.key.trim(), true);
    showAnswer(await closeIfUnknown(binding, this));
    this.close(true);
  }
}

interface LogicProps {
  readonly logic: HanloAccountBindLogic;
}

/** Binds the user's Hanlo account for payouts. */
export default page(HanloAccountBindLogic, function HanloAccountBindPage({ logic }) {
  const { holder, boundId, consent, info } = logic;
  // Shared by both frames below, so title and notes stay the same when the page changes from one
  // to the other.
  const bar = {
    title: t('绑定汉罗账号'),
    action: { text: t('说明'), onTap: () => showNotes({ bt: t('说明'), sm: tLines(NOTES) }) },
  };
  const view = (
    <ResourceView of={info} noPull fields={[2, 3, 2]}>
      {() => (holder ? <Account logic={logic} /> : <Uncertified logic={logic} />)}
    </ResourceView>
  );
  // A plain page has no submit button. It serves while `info` loads, for an uncertified user and
  // for an account that is already bound.
  if (!holder || boundId) return <Page {...bar}>{view}</Page>;
  return (
    <FormPage
      {...bar}
      submit={{ text: t('提交'), onTap: () => logic.submit() }}
      consent={<ConsentCheckbox of={consent} />}
    >
      {view}
    </FormPage>
  );
});

/**
 * The `<a>` in the translated text is the part to tap, and `onLink` answers it by opening the
 * certification. Its `href` is empty because no address is needed.
 */
const Uncertified = ({ logic }: LogicProps) => (
  <Tip persistent onLink={() => logic.certify()}>
    {`${t('当前账号未提交实名认证，或证件已过期，请先完成账户实名认证！')} <a href="">[${t('提交认证')}]</a>`}
  </Tip>
);

function Account({ logic }: LogicProps) {
  const { boundId } = logic;
  // The `!` holds because the page draws `Account` only if there is a holder.
  const { xm, sfzhm, uid } = logic.holder!;
  return (
    <>
      <Tip persistent>{t('请您填写与账户所有者实名一致的[汉罗]账号，并确保该账号您可以正常登录使用！')}</Tip>
      <Card>
        <FormRow label={t('名称')}>{xm}</FormRow>
        <FormRow label={t('证件号码')}>{sfzhm}</FormRow>
      </Card>
      <Card>
        {boundId ? (
          <FormRow
            label={t('汉罗账号KEY')}
            below={t('您的账户{uid}已绑定汉罗，无须再次绑定，汉罗ID：{id}', { uid, id: boundId })}
          >
            <Link tone="agreement" onTap={() => openAddress(settlementAddress())}>
              [{t('查看结算记录')}]
            </Link>
          </FormRow>
        ) : (
          <>
            <FieldRow
              of={logic}
              field="key"
              kind="code"
              label={t('汉罗账号KEY')}
              placeholder={t('请输入[汉罗]账号KEY')}
              ownLine
            />
            <Text size={12} tone="subtitle">
              {t('还没有[汉罗]账号？')}
              <Link tone="agreement" onTap={() => openWebPage(settings.HANLO_URL)}>
                {t('【立即注册】')}
              </Link>
            </Text>
          </>
        )}
      </Card>
      <Card title={t('注意事项')}>
        <SafeHtml size={12} text={tLines(NOTICE)} />
      </Card>
    </>
  );
}

/**
 * Stays visible below the form, whereas `NOTES` open from the header action. Both are kept as
 * source texts and pass through `tLines` only when they are shown.
 */
const NOTICE = [
  '1. 请您填写与账户所有者实名一致的[汉罗]账号KEY；',
  '2. 请确保您填写的[汉罗]账号可正常登录，账号无任何异常。',
];
const NOTES = [
  '1、在当前页面填写与账户所有者实名一致的[汉罗]账号KEY；',
  '2、请确保您填写的[汉罗]账号可正常登录，账号无任何风险异常；',
  '3、目前仅支持绑定一个[汉罗]账号KEY；',
  '4、如您没有[汉罗]账号，请您先注册[汉罗]账号；',
  '5、绑定[汉罗]账号，可用于资金结算使用。',
];
