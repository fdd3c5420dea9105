import { type BidMode, nextAmount } from '#/base/bids';
import { toCompareKey } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { isAtLeast, parseAmount } from '#/base/money';
import { page, PageLogic } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import { user } from '#/services/user';
import { action, derived, PagedList, RowValidator, state } from '#/state';
import {
  Amount,
  AmountInput,
  askAmount,
  Button,
  DomainRow,
  List,
  Page,
  requireSelection,
  Row,
  showConfirm,
  toast,
} from '#/ui';
import { bidRules } from '#/views/bid_rules';
import type { BatchBidParams } from './params';
import { batchBidResult } from './routes';

type Bid = BatchBidParams['list'][number];

export class BatchBidLogic extends PageLogic<BatchBidParams | undefined> {
  private readonly all = this.args?.list ?? [];
  readonly canSwitch = this.all.some(supportsPaid);
  @state accessor mode: BidMode = this.canSwitch ? (this.args?.mode ?? 'proxy') : 'proxy';
  /** The budgets that the user has changed on this page. The keys are the ids of the auctions. */
  @state private accessor typed: Readonly<Record<string, string>> = {};
  readonly bids = new PagedList<Bid>({
    rows: this.all,
    key: ({ id }) => id,
    selectionKey: ({ ym }) => toCompareKey(ym),
    canSelect: (bid) => !this.isPaid || supportsPaid(bid),
  });
  readonly rules = new RowValidator(this.bids, {
    amount: (bid) =>
      !isAtLeast(parseAmount(this.amountOf(bid)), 0.01) &&
      (this.isPaid ? t('请输入最高预算') : t('出价不能低于最低出价价格')),
  });

  override onOpen(): void {
    this.bids.selection.add(this.all);
  }

  @derived get isPaid(): boolean {
    return this.mode === 'actual_paid';
  }

  /** Switches between `proxy` and `actual_paid` bids, which `BidMode` explains. This clears the typed budgets. */
  turn(): void {
    this.typed = {};
    this.mode = this.isPaid ? 'proxy' : 'actual_paid';
  }

  amountOf({ id, price, actual_paid_price }: Bid): string {
    return this.isPaid ? (this.typed[id] ?? actual_paid_price.trim()) : price;
  }
  type(budget: string, ...bids: readonly Bid[]): void {
    this.typed = { ...this.typed, ...Object.fromEntries(bids.map(({ id }) => [id, budget])) };
  }
  step(bid: Bid, more: boolean): void {
    this.type(nextAmount(this.amountOf(bid), more, { step: Math.max(1, bid.bid_step), least: 1 }), bid);
  }

  @action async setAll(): Promise<void> {
    const selected = requireSelection(this.bids);
    const budget = await this.whileOpen(askAmount)({
      title: t('统一预算'),
      placeholder: t('请输入统一金额'),
      validate: (typed) => (typed ? undefined : t('最高预算金额格式不正确，请重新输入')),
    });
    if (budget) this.type(budget, ...selected);
  }

  /** Reads the amounts before the dialogs open, so that the app sends exactly what the user confirms. */
  @action async submit(selected: readonly Bid[]): Promise<void> {
    const { mode } = this;
    const list = selected.map((bid) => ({
      ...bid,
      [this.isPaid ? 'actual_paid_price' : 'price']: this.amountOf(bid),
    }));
    const wrong = this.rules.validate(selected);
    if (wrong) return toast(wrong);
    const question = t('您确定要对域名进行批量出价吗？\n一旦出价无法反悔？').replaceAll('\n', '<br>');
    if (!(await this.whileOpen(showConfirm)(`${question}<br>${bidRules()}`, { align: 'start' }))) return;
    await requireUnprotected(this);
    this.replace(batchBidResult, { mode, list });
  }
}

function supportsPaid({ support_actual_paid }: Bid): boolean {
  return support_actual_paid === 1;
}

export default page(BatchBidLogic, function BatchBidPage({ logic }) {
  const { isPaid, bids } = logic;
  const title = user.isAgent ? t('代理出价') : t('批量出价');
  return (
    <Page
      title={isPaid ? t('实付出价') : title}
      action={
        logic.canSwitch
          ? { text: isPaid ? t('切换代理出价') : t('切换实付出价'), onTap: () => logic.turn() }
          : undefined
      }
    >
      <List
        kind="rows"
        of={bids}
        row={(bid) => (
          <DomainRow
            of={bids}
            row={bid}
            domain={bid.ym}
            whole
            end={
              isPaid && supportsPaid(bid) ? (
                <AmountInput
                  value={logic.amountOf(bid)}
                  onInput={(budget) => logic.type(budget, bid)}
                  onStep={(more) => logic.step(bid, more)}
                  error={logic.rules.isWrong('amount', bid)}
                  maxLength={8}
                  placeholder={t('最高预算')}
                />
              ) : (
                <Amount value={logic.amountOf(bid)} tone={isPaid ? 'title' : 'error'} />
              )
            }
          />
        )}
        batch={{
          text: t('确定出价'),
          onTap: (selected) => logic.submit(selected),
          warm: isPaid,
          middle: isPaid && (
            <Row justify="end">
              <Button variant="plain" onTap={() => logic.setAll()}>
                {t('统一预算')}
              </Button>
            </Row>
          ),
        }}
      />
    </Page>
  );
});
