/*
 * Form with which a user starts a domain exchange by offering domains to another account, named by
 * ID and email address. `submit` checks the fields and the consent, sends the offer through
 * `sendWanted`, shows the answer and then opens the list of exchanges. The domains wanted in
 * return are not asked for here, because the receiver enters them later on the detail page.
 */
import { offerExchange } from '#/api/push/exchange';
import { t } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action, DomainLines, sendWanted, state, Validator } from '#/state';
import {
  Card,
  Consent,
  ConsentCheckbox,
  FieldRow,
  FormPage,
  FormRow,
  inTone,
  SafeHtml,
  showAnswer,
  Tip,
  toast,
} from '#/ui';
import { Explanation } from '#/views/explanation';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { domainExchangeList } from './routes';

/**
 * The argument holds the domains that the form starts with.
 */
export class DomainExchangeLogic extends PageLogic<readonly string[]> {
  /**
   * `max` has to agree with the limit of 100 that the placeholder of the field tells the user.
   */
  readonly domains = new DomainLines({
    clearOn: [this, offerExchange],
    domains: this.args,
    max: 100,
    maxImported: Infinity,
  });
  /** The ID and the email address of the other account. */
  @state accessor receiver = '';
  @state accessor email = '';
  /** The element with the terms. The link in the consent text scrolls to it. */
  terms: HTMLElement | null = null;
  /**
   * `terms` is read only when the link is tapped, as the element does not exist yet when the logic
   * is created. Without an element the tap does nothing.
   */
  readonly consent = new Consent(
    () => [{ text: t('《域名交换规则》'), onTap: () => this.terms?.scrollIntoView({ behavior: 'smooth' }) }],
    () => t('请先阅读并同意《域名交换规则》！'),
  );
  /**
   * The ID and the email address are trimmed here as in `submit`, so input of blanks only is
   * refused instead of being sent as an empty string.
   */
  readonly rules = new Validator({
    domains: () => this.domains.validate(),
    receiver: () => !this.receiver.trim() && t('请填写对方的账户ID！'),
    email: () => !this.email.trim() && t('请填写接收方账户邮箱！'),
  });

  /**
   * Loads the overview from which the page takes the user's own ID. Until it is there, that row
   * stays empty.
   */
  override async onOpen(): Promise<void> {
    await user.getOverview();
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate() ?? this.consent.missing;
    if (wrong) return toast(wrong);
    const { all, group } = this.domains;
    // The order matters: these become the last two arguments of `offerExchange`, the email address
    // before the ID. Both are strings, so the compiler would not notice a swap. `as const` keeps
    // the fixed length that the spread needs.
    const receiver = [this.email.trim(), this.receiver.trim()] as const;
    // Uses `wanted` instead of `all`, since the user may have skipped some domains by the time the
    // offer is sent. Without a group, its id is sent as an empty string.
    const offer = (wanted: readonly string[]) =>
      this.whileOpen(offerExchange)(wanted.join('\n'), group?.id ?? '', ...receiver);
    showAnswer(await sendWanted(this.whileOpen(offerExchange), all, offer));
    // The user can leave the page while the answer is on its way. The list must not open then.
    if (!this.closeSignal.aborted) await this.open(domainExchangeList);
  }
}

/**
 * The `ref` at the bottom hands the element with the terms to the logic. Preact calls it with null
 * when the element is removed, so `terms` does not keep an old element.
 */
export default page(DomainExchangeLogic, function DomainExchangePage({ logic }) {
  return (
    <FormPage
      title={t('发起交换域名')}
      action={{ text: t('查看'), onTap: () => open(domainExchangeList) }}
      submit={{ text: t('确定'), onTap: () => logic.submit() }}
      consent={<ConsentCheckbox of={logic.consent} />}
    >
      <Tip>
        {t('交换前请务必自行查询域名的whois状态以及域名其它信息,如因未查询带来的后果，本站不承担任何责任。')}
      </Tip>
      <Card>
        <FormRow label={t('发起方ID')}>{user.overview?.uid ?? ''}</FormRow>
      </Card>
      <GroupDomainsInput
        of={logic.domains}
        placeholder={t('发起方提供域名，每行一个，最多100个')}
        lines={8}
        error={logic.rules.error('domains')}
      />
      <Card>
        <FieldRow
          of={logic}
          field="receiver"
          kind="digits"
          label={t('请求接收方账户ID')}
          placeholder={t('请填写对方的账户ID！')}
        />
        <FieldRow
          of={logic}
          field="email"
          kind="email"
          label={t('请求接收方账户邮箱')}
          placeholder={t('请填写对方的账户邮箱')}
        />
      </Card>
      <Card title={t('接收方提供的域名')}>
        <SafeHtml
          size={12}
          text={[
            inTone('error', '* ') +
              t('待请求发起后，接收方确认时提供，对方提供域名确认后， 您还需要确认一次才完成交易。'),
            inTone('error', `* ${t('服务费，请查看域名交换规则第3条。')}`),
            inTone(
              'error',
              t('注意事项：请勿虚假交易，我司风控部门会对交易进行核实，如发现虚假交易，将影响你的账户使用。'),
            ),
          ].join('<br>')}
        />
      </Card>
      <div ref={(part) => void (logic.terms = part)}>
        <Explanation of="fqjhym" titled />
      </div>
    </FormPage>
  );
});
