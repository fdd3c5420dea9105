import { type FeePayment, getOwedFee, type OwedFeeAnswer, payFee } from '#/api/auction_releases/releases';
import { t, tServer } from '#/base/i18n';
import { amountText, parseAmount } from '#/base/money';
import { endedReleasesChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import {
  action,
  BatchRun,
  type CheckedLine,
  Checks,
  isPending,
  type Outcome,
  PagedList,
  perItem,
} from '#/state';
import {
  escapeHtml,
  Link,
  List,
  ListHeader,
  outcomeText,
  Page,
  RecordCard,
  Row,
  SafeHtml,
  showConfirm,
  type Tone,
} from '#/ui';

type Check = CheckedLine<OwedFeeAnswer>;

export class PayReleaseFeesLogic extends PageLogic<readonly string[]> {
  readonly checks = new Checks<OwedFeeAnswer>({
    idempotentCall: payFee,
    lines: this.args,
    check: (ym, options) => getOwedFee.with({ ...options, returnRefusal: true })(ym),
    fee: feeIn,
    needsFee: true,
    page: this,
  });
  /** The payments of the fees. A fee can't be selected again once its payment was sent. */
  private readonly payments = new BatchRun<string, FeePayment>({
    items: this.args,
    send: perItem((ym, options) => payFee.with({ ...options, quiet: true, returnRefusal: true })(ym)),
    idempotentCall: payFee,
    signal: this.closeSignal,
    changes: [endedReleasesChanged],
  });
  readonly fees = new PagedList<Check>({
    rows: () => this.checks.list.rows,
    key: ({ id }) => String(id),
    canSelect: (check) => owesFee(check) && !this.checks.isDone(check) && isUnsent(this.paymentOf(check)),
  });

  get isChecking(): boolean {
    return this.checks.pendingCount > 0;
  }

  override onOpen(): Promise<void> {
    this.fees.selection.add(this.fees.rows); // a row counts as selected once its check has found an unpaid fee
    return this.check();
  }

  /** Checks all domains that have no result yet. */
  check(): Promise<void> {
    return this.checks.start();
  }

  /** Returns the payment of the fee for a domain. It exists even before it is sent. */
  paymentOf({ id }: Check): Outcome<string, FeePayment> {
    return this.payments.outcomes.find((payment) => payment.id === id)!;
  }

  @action async submit(selected: readonly Check[]): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('您确认支付流拍费吗')))) return;
    const unpaid = selected.filter(this.fees.selection.canSelect);
    await this.payments.retry(...unpaid.map((check) => this.paymentOf(check)));
  }
}

const feeIn = ({ data }: OwedFeeAnswer): number | undefined => parseAmount(data?.qian ?? '');
/** Whether the user owes a fee, and the server has sent its amount. */
const owesFee = ({ result }: Check): boolean => !!result && result.code >= 1 && feeIn(result) !== undefined;
/**
 * Whether this page hasn't sent the payment yet. `state` doesn't show this: it can also be "unknown" because the result
 * of an earlier payment was unknown, and the user didn't want to pay again.
 */
const isUnsent = (payment: Outcome<string, FeePayment>): boolean =>
  !isPending(payment) && !payment.result && !payment.failure;

/** Checks which fees the user owes for unsold domains, and pays them. */
export default page(PayReleaseFeesLogic, function PayReleaseFeesPage({ logic }) {
  const { fees, isChecking } = logic;
  return (
    <Page title={t('批量支付流拍费')}>
      <ListHeader of={fees} />
      <List
        of={fees}
        row={(check) => <Fee logic={logic} check={check} />}
        batch={{
          text: isChecking ? t('等待验证') : t('确认支付'),
          disabled: isChecking,
          loading: isChecking,
          onTap: (selected) => logic.submit(selected),
        }}
      />
    </Page>
  );
});

interface FeeProps {
  readonly logic: PayReleaseFeesLogic;
  readonly check: Check;
}

function Fee({ logic, check }: FeeProps) {
  const payment = logic.paymentOf(check);
  const isPaid = payment.state !== 'answered' && logic.checks.isDone(check); // the fee was paid on another page
  const [text, tone] = isPaid
    ? ([t('支付成功'), 'success'] as const)
    : isUnsent(payment)
      ? wordsOfCheck(check)
      : wordsOfPayment(payment);
  return (
    <RecordCard of={logic.fees} row={check} domain={check.item}>
      <Row gap={8} wrap>
        <SafeHtml text={tServer(text)} tone={tone} />
        {hasFailed(check) && <Link onTap={() => logic.check()}>{t('重新验证')}</Link>}
      </Row>
    </RecordCard>
  );
}

/** Whether the check has ended without a fee and without a refusal, so that the user can repeat it. */
const hasFailed = (check: Check): boolean =>
  !isPending(check) && !owesFee(check) && !(check.result && check.result.code < 1);

type Words = readonly [text: string, tone: Tone];

function wordsOfCheck(check: Check): Words {
  if (owesFee(check)) {
    const fee = escapeHtml(amountText(check.result?.data?.qian));
    return [t('需要流拍费￥{fee}元', { fee }), 'success'];
  }
  if (isPending(check)) return [t('流拍费验证中...'), 'error-text'];
  return [(!hasFailed(check) && check.result?.msg) || t('流拍费验证失败，请重试！'), 'error-text'];
}

function wordsOfPayment(payment: Outcome<string, FeePayment>): Words {
  const { state: now, result } = payment;
  if (now === 'answered')
    return result!.code >= 1
      ? [result!.msg || t('支付成功'), 'success']
      : [result!.msg || t('支付失败，请稍后重试'), 'error-text'];
  if (now === 'failed') return [t('支付失败，请稍后重试'), 'error-text'];
  return [now === 'unknown' ? outcomeText(payment) : t('正在处理中'), 'warning-text'];
}
