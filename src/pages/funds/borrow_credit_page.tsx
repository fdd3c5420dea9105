import { borrow, getCredit, recalculateCredit } from '#/api/funds/credit';
import { t } from '#/base/i18n';
import { amountText, parseAmount } from '#/base/money';
import { open, page, PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { action, derived, onSuccess, reloadIfUnknown, Resource, state, Validator } from '#/state';
import {
  Amount,
  Card,
  Consent,
  ConsentCheckbox,
  FieldRow,
  FormPage,
  FormRow,
  inTone,
  Link,
  ResourcePart,
  SafeHtml,
  showAlert,
  showAnswer,
  showConfirm,
  Skeleton,
  Tip,
  toast,
} from '#/ui';
import { TICKETS } from '../help/params';
import { ticketAdd } from '../help/routes';
import { creditRules, loanList } from './routes';

const showRules = () => open(creditRules);

/** Borrows money on the account's credit. The first 24 hours are free. */
export class BorrowCreditLogic extends PageLogic {
  readonly info = new Resource({
    load: async (options) => {
      const info = await getCredit.with(options)();
      trackEvent('limit_apply', { label: 'times' });
      trackEvent('limit_apply', { label: 'success' });
      return info;
    },
  });
  @state accessor amount = '';
  @state accessor reason = '';
  readonly consent = new Consent(
    () => [{ text: t('《本站信用额度规则》'), onTap: showRules }],
    () => t('对不起，您未阅读并同意《本站信用额度规则》不予处理！'),
  );
  readonly rules = new Validator({
    amount: () => {
      const amount = parseAmount(this.amount);
      if (amount === undefined) return t('请输入要申请的额度！');
      return (
        amount > this.limit &&
        t('申请授信金额不能大于您的信用额度：{limit}元', { limit: amountText(this.info.value?.ed || '0') })
      );
    },
    reason: () => !this.reason.trim() && t('请输入您的申请原因！'),
    consent: () => this.consent.missing,
  });

  override onOpen(): void {
    onSuccess([this, borrow], ({ fields }) => {
      // If the user has changed the form since the request was sent, the form is for another loan. So it isn't cleared.
      if (fields.qian !== this.amount || fields.sm !== this.reason.trim()) return false;
      [this.amount, this.reason] = ['', ''];
      return true;
    });
  }

  /** The credit limit in whole yuan, rounded down. 0 until it is loaded, or if the server sends none. */
  @derived get limit(): number {
    return Math.trunc(parseAmount(this.info.value?.ed ?? '') ?? 0);
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const loan = [this.amount, this.reason.trim(), this.consent.isGiven] as const;
    if (!(await this.whileOpen(showConfirm)(terms()))) return;
    const request = this.whileOpen(borrow)(...loan);
    // If no reply comes, only the list of loans shows whether the money was borrowed.
    showAnswer(await reloadIfUnknown(request, () => this.showRequests()));
    await this.showRequests();
  }

  async showRequests(): Promise<void> {
    await this.open(loanList);
    await this.info.refresh();
  }

  @action async estimate(): Promise<void> {
    const answer = await this.whileOpen(recalculateCredit)();
    if (answer.code === 1) showAnswer(answer);
  }

  async askForMore(): Promise<void> {
    const wish = t('申请提升账户信用额度，我希望调整为:');
    await this.open(ticketAdd, {
      title: t(TICKETS.credit),
      content: wish + (this.info.value?.ed ?? ''),
    });
  }
}

export default page(BorrowCreditLogic, function BorrowCreditPage({ logic }) {
  return (
    <FormPage
      title={t('信用额度')}
      action={{ text: t('申请记录'), onTap: () => logic.showRequests() }}
      consent={<ConsentCheckbox of={logic.consent} />}
      submit={{ text: t('确定'), onTap: () => logic.submit(), disabled: !logic.info.value }}
    >
      <Tip onLink={showTips}>{`${inAnEmergency()}<a>${t('了解更多规则')}</a>`}</Tip>
      <ResourcePart of={logic.info} height={168} skeleton={<Skeleton of="fields" fields={[3]} />}>
        {({ uid, qian }) => (
          <Card>
            <FormRow label={t('您的账户')}>{uid}</FormRow>
            <FormRow label={t('可用资金')}>
              <Amount value={qian} unit="元" />
            </FormRow>
            <FormRow
              label={t('信用额度')}
              below={
                logic.limit < 1 && (
                  <Link onTap={() => logic.estimate()}>{t('计算我大概可以调整到多少额度？')}</Link>
                )
              }
            >
              <Amount value={logic.limit} unit="元" tone="title" />
              {logic.limit === 0 && <Link onTap={() => logic.askForMore()}>{t('申请调整额度')}</Link>}
            </FormRow>
          </Card>
        )}
      </ResourcePart>
      <Card>
        <FieldRow
          of={logic}
          field="amount"
          label={t('申请额度')}
          kind="yuan"
          maxLength={8}
          after={<span>{t('元')}</span>}
          help={`${t('申请额度不得超过您的信用额度')}.`}
        />
        <FormRow label={t('免费服务时间')}>24{t('小时')}</FormRow>
        <FieldRow
          of={logic}
          field="reason"
          kind="text"
          label={t('申请原因')}
          placeholder={t('请输入您的申请原因')}
        />
      </Card>
      <Card>
        <FormRow label={t('本站信用额度规则')} onTap={showRules} />
        <FormRow
          label={t('注意事项')}
          below={<SafeHtml text={warning()} size={12} tone="error" onLink={showRules} />}
        />
      </Card>
    </FormPage>
  );
});

const inAnEmergency = () => t('信用额度功能主要用于在竞价过程中临时急用，申请后请务必在24小时内归还。');

const showTips = () =>
  showAlert(
    [
      inAnEmergency(),
      t('本功能只适合临时申请使用，请不要进行长期申请使用。'),
      t('请注意：如果在免服务费时间内未归还，那么继续超出的时间，系统每小时按申请额度的0.1%收取服务费。'),
    ].join('\n'),
    { title: t('温馨提示'), align: 'start', ok: t('好的，我已知晓') },
  );

const terms = () =>
  [
    t('信用额度功能主要用于在竞价过程中紧急补款，申请成功后请务必在24小时内归还。'),
    inTone(
      'error-text',
      t('请注意：如果超过24小时未归还，那么继续超出的时间，系统每小时按申请金额的0.1%收取服务费。'),
    ),
    t('您是否确定操作?'),
  ].join('<br>');

const warning = () =>
  `${t('请务必先阅读')}<a>《${t('本站信用额度规则')}》</a>，${t('如因未阅读导致的后果自行承担！')}`;
