/*
 * Collects what a transfer out needs: the way, the domains, the reasons and, for the fast way, a
 * registrar that receives the domains. The chosen way controls which rules apply and which cards
 * are visible. A valid form goes to the check page, which sends the request. Registrar accounts
 * are edited in a dialog or on their own page, and afterwards the loaded registrars are updated
 * here, so that the displayed account is current.
 */
import { getTargetRegistrars, sendTransfersOut, type TargetRegistrar } from '#/api/transfers/out';
import { isDomainName } from '#/base/formats';
import { t, tLines, tServer } from '#/base/i18n';
import { open, openWebPage, page, PageLogic } from '#/navigation';
import { action, derived, DomainLines, Resource, state, Validator } from '#/state';
import {
  bindField,
  Card,
  Chip,
  Chips,
  ChoiceRow,
  Collapse,
  Column,
  DomainLinesInput,
  Field,
  FormPage,
  FormRow,
  Icon,
  Link,
  RadioGroup,
  Text,
  Tip,
  toast,
} from '#/ui';
import { bgDomainOutFlowFast, bgDomainOutFlowNormal, bgDomainOutFlowOrigin } from '#/ui/pictures';
import { showNotes } from '#/views/notes';
import type { TransferOutParams } from './params';
import { editRegistrarAccount, registrarText } from './registrar_account';
import { registrarAccountManage, transferOutCheck, transferOutList } from './routes';
import { OUT_WAYS, type OutWay } from './transfer_out_ways';

/** The reasons for a transfer. The server gets the texts that the user sees. */
const REASONS = ['续费价格太高', '解析不稳定', '功能不够', '交易不太方便', '域名出售了', '其他'] as const;
/**
 * Derived from the array, so a new text there is immediately a valid reason.
 */
type Reason = (typeof REASONS)[number];

export class TransferOutLogic extends PageLogic<TransferOutParams> {
  /**
   * The index comes from the page's parameters. If it matches no way, the first way is selected
   * and the given domains are dropped as well, as the line for `domains` below uses the same test.
   */
  @state accessor way: OutWay = OUT_WAYS[this.args.index] ?? OUT_WAYS[0];
  readonly domains = new DomainLines({
    clearOn: [this, sendTransfersOut],
    domains: OUT_WAYS[this.args.index] ? this.args.domains : [],
    max: 500,
    // Gives an error text for a wrong line and false for a correct one.
    rule: (line) => !isDomainName(line) && t('域名输入格式不正确'),
  });
  /** The registrars that accept a fast transfer. */
  readonly registrars = new Resource({
    // Keeps all fields of a registrar and adds `value` and `label` for the choice row. As `value`
    // is the `zcs`, the chosen value can be stored directly and looked up again later.
    load: async (options) => {
      const all = await getTargetRegistrars.with(options)(true);
      return all.map((registrar) => ({
        ...registrar,
        value: registrar.zcs,
        label: registrarText(registrar),
      }));
    },
  });
  /**
   * Only the key is stored. The registrar itself is looked up in the loaded list, so it reflects
   * an account that was changed in the meantime.
   */
  @state accessor zcs: string | undefined = undefined;
  @state accessor reasons: readonly Reason[] = [];
  @state accessor otherReason = '';

  readonly rules = new Validator({
    domains: () => this.domains.missing(t('请输入要转出的域名！')),
    // Tests the registrar that was found and not the stored key, so a key that is missing from the
    // loaded list isn't accepted.
    registrar: () => this.way.kind === 'fast' && !this.registrar && t('请选择注册商！'),
    // Selecting "其他" is enough by itself, because its own text counts as a reason even if nothing
    // is typed.
    reasons: () => this.allReasons.length === 0 && t('请选择原因！'),
    lines: () => this.domains.wrongLine?.error ?? (this.domains.all.length > 100 && t('最多只能输入100行！')),
  });

  /**
   * Undefined if nothing is chosen, if the list isn't loaded yet or if the chosen key isn't in it.
   */
  @derived get registrar(): TargetRegistrar | undefined {
    return this.registrars.value?.find(({ zcs }) => zcs === this.zcs);
  }
  /** The selected reasons and the typed one, even if "其他" isn't selected any more. */
  private get allReasons(): readonly string[] {
    // With "解析不稳定" selected and " abc " typed, the result has two entries, the second one being
    // "abc". If only spaces are typed, the trimmed text is empty and is filtered out.
    return [...this.reasons.map((reason) => t(reason)), this.otherReason.trim()].filter(Boolean);
  }

  /**
   * Replaces the array instead of changing it. A newly selected reason goes to the end, so the
   * reasons are sent in the order in which they were tapped.
   */
  toggleReason(reason: Reason): void {
    this.reasons = this.reasons.includes(reason)
      ? this.reasons.filter((each) => each !== reason)
      : [...this.reasons, reason];
  }

  /** Lets the user enter their account at the selected registrar. This account receives the domains. */
  @action async editAccount(): Promise<void> {
    // The assertion holds because the card offers this action for the fast way only after a
    // registrar has been found.
    const { zcs } = this.registrar!;
    // The argument differs from the `true` used for the fast registrars above, so this list is
    // requested separately and isn't taken from `registrars`.
    const choices = await this.whileOpen(getTargetRegistrars.with({ loading: '' }))(false);
    // If the selected registrar isn't among these choices, the entry from the fast list is used,
    // so the editor still starts with the right one.
    const first = choices.find((each) => each.zcs === zcs) ?? this.registrar;
    const saved = await this.whileOpen(editRegistrarAccount)({ choices, first });
    // No saved account means that there is nothing to update on this page.
    if (!saved) return;
    // Updates the account text without another request. The entry is found by the saved `zcs` and
    // not by the selected one, so the right registrar changes even if the user switched to another
    // in the editor.
    this.registrars.value = this.registrars.value?.map((each) =>
      each.zcs === saved.zcs ? { ...each, xx: saved.xx } : each,
    );
  }

  @action async manageAccounts(): Promise<void> {
    // The reload has to wait for the opened page, because accounts can be added or deleted there.
    await this.open(registrarAccountManage);
    await this.registrars.refresh();
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // Takes the translated reasons from `allReasons`, including the typed one, and not the raw
    // selection in `reasons`.
    const { way, zcs, allReasons: reasons, domains } = this;
    // `fs` is the server's name for the way, and the check page compares it as text. `kind` is
    // used only on this page.
    await this.open(transferOutCheck, {
      isOut: true,
      fs: way.fs,
      zcs,
      reasons,
      domains: domains.all,
    });
  }
}

/**
 * The type requires a picture for every kind, so a new way without one doesn't compile.
 */
const FLOWS: Readonly<Record<OutWay['kind'], string>> = {
  fast: bgDomainOutFlowFast,
  normal: bgDomainOutFlowNormal,
  origin: bgDomainOutFlowOrigin,
};

const NOTES = [
  '转出域名，是指把在本站管理的域名，转出本站，转到其它注册商进行管理。转出成功后您将自行到新的注册商管理该域名，本站也会删除该域名的记录。',
  '由于本站特殊性，一旦申请转出，无法自行取消。(域名将被锁定，无法进行其它操作，直到您转出完毕！)',
];
/**
 * Starts with the general notes, so a change to those appears here too.
 */
const ORIGIN_NOTES = [
  ...NOTES,
  '1. 域名转入注册商，是指把域名转入到，您在该域名注册商处的帐号内(如果没有，需要您自行注册帐号)。',
  '2. 转入后您将自行到注册商管理该域名，本站也会删除该域名的记录。',
];

/**
 * The kind of the chosen way decides what is displayed. "normal" has no card for the registrar,
 * "origin" has its own notes, and each kind has its own picture. Switching keeps the domains and
 * reasons, because they are stored in the logic and not in the sections.
 */
export default page(TransferOutLogic, function TransferOutPage({ logic }) {
  const { way, domains, rules, reasons } = logic;
  const { kind } = way;
  return (
    <FormPage
      title={t('域名转出')}
      action={{ text: t('查看'), onTap: () => open(transferOutList) }}
      submit={{ text: t('转出'), onTap: () => logic.submit() }}
    >
      <RadioGroup
        variant="segments"
        choices={OUT_WAYS.map((each) => ({ value: each.kind, text: each.name }))}
        value={kind}
        onChoose={(chosen) => (logic.way = OUT_WAYS.find((each) => each.kind === chosen)!)}
      />
      <Tip onLink={() => showNotes({ bt: t(way.question), sm: tLines(way.answer) })}>
        {`<a>${t(way.question)}</a>`}
      </Tip>
      <DomainLinesInput
        of={domains}
        placeholder={t('请输入域名，每行一个，最多500个')}
        lines={5}
        error={rules.error('domains') ?? rules.error('lines')}
      />
      {kind !== 'normal' && <TargetRegistrarCard logic={logic} />}
      <Collapse title={t('转出原因')} open>
        <FormRow error={rules.error('reasons')}>
          <Column gap={12} padding={[8, 0]} grow>
            <Chips gap={10}>
              {REASONS.map((reason) => (
                <Chip
                  key={reason}
                  selected={reasons.includes(reason)}
                  onTap={() => logic.toggleReason(reason)}
                >
                  {t(reason)}
                </Chip>
              ))}
            </Chips>
            {reasons.includes('其他') && (
              <Field
                {...bindField(logic, 'otherReason')}
                kind="text"
                placeholder={t('请输入转出原因')}
                lines={3}
              />
            )}
          </Column>
        </FormRow>
      </Collapse>
      <Collapse title={(kind === 'fast' ? t('快速') : t('普通')) + t('转出流程')}>
        <Icon of={FLOWS[kind]} size="full" />
      </Collapse>
      <Card>
        <FormRow
          label={t('注意事项')}
          onTap={() => showNotes({ bt: t('注意事项'), sm: tLines(kind === 'origin' ? ORIGIN_NOTES : NOTES) })}
        />
      </Card>
    </FormPage>
  );
});

/** The fields for the registrar that gets the domains, and for the user's account there. */
function TargetRegistrarCard({ logic }: { readonly logic: TransferOutLogic }) {
  // With the fast way, the user chooses a registrar first, and the account and website rows appear
  // once it is found. With the original registrar there is no choice, so the account row is
  // visible at once and leads to the page with all accounts.
  const { way, registrar, registrars, rules } = logic;
  const isFast = way.kind === 'fast';
  // The saved account text is shown only for the fast way. If it is missing, and always for the
  // original registrar, a link text asks the user to set up an account.
  const account = (isFast && registrar?.xx) || <Text tone="link">{t('设置转入账户信息')}</Text>;
  return (
    <Card>
      {isFast && (
        <ChoiceRow
          label={t('转入原注册商')}
          title={t('快速转出目前仅支持部分注册商')}
          choices={registrars}
          value={logic.zcs}
          onChoose={(zcs) => (logic.zcs = zcs)}
          shown={registrar && tServer(`${registrar.mc}【${registrar.gj}】`)}
          error={rules.error('registrar')}
          below={t('*请选择您希望转入的注册商，快速转出目前仅支持部分注册商。')}
        />
      )}
      {(!isFast || registrar) && (
        <FormRow
          label={t('转入账户')}
          onTap={() => (isFast ? logic.editAccount() : logic.manageAccounts())}
          below={t('以便我们把域名PUSH到您的外部账户，如果没有账户，请您自行到注册商网站注册账号。')}
        >
          {account}
        </FormRow>
      )}
      {isFast && registrar && (
        <FormRow label={t('注册商网址')}>
          <Link underlined onTap={() => openWebPage(registrar.wz)}>
            {registrar.wz}
          </Link>
        </FormRow>
      )}
    </Card>
  );
}
