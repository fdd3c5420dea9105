import { checkNotProtected } from '#/api/security/protection';
import { type BidMode, stepped } from '#/base/bids';
import { toCompareKey } from '#/base/domain_names';
import { amountOf } from '#/base/money';
import { t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action, derived, PagedList, state } from '#/state';
import {
  Amount,
  AmountInput,
  ask,
  askAmount,
  Button,
  DomainRow,
  List,
  needChosen,
  Page,
  Row,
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
  /** The budgets that differ from those the page was opened with, by id. */
  @state private accessor typed: Readonly<Record<string, string>> = {};
  readonly bids = new PagedList<Bid>({
    rows: this.all,
    key: ({ id }) => id,
    alike: ({ ym }) => toCompareKey(ym),
    selectable: (bid) => !this.isPaid || supportsPaid(bid),
  });

  override opened(): void {
    this.bids.ticks.add(this.all);
  }

  @derived get isPaid(): boolean {
    return this.mode === 'actual_paid';
  }

  /** Budgets that were typed are dropped by turning to the other way. */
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
    this.type(stepped(this.amountOf(bid), more, { step: Math.max(1, bid.bid_step), least: 1 }), bid);
  }

  @action async setAll(): Promise<void> {
    const chosen = needChosen(this.bids);
    const budget = await this.own(askAmount)({
      title: t('统一预算'),
      hint: t('请输入统一金额'),
      check: (typed) => (typed ? undefined : t('最高预算金额格式不正确，请重新输入')),
    });
    if (budget) this.type(budget, ...chosen);
  }

  /** What the user agrees to is what is sent, whatever happens during the questions. */
  @action async submit(chosen: readonly Bid[]): Promise<void> {
    const { mode } = this;
    const list = chosen.map((bid) => ({
      ...bid,
      [this.isPaid ? 'actual_paid_price' : 'price']: this.amountOf(bid),
    }));
    if (!chosen.every((bid) => amountOf(this.amountOf(bid)) > 0))
      return toast(this.isPaid ? t('请输入最高预算') : t('出价不能低于最低出价价格'));
    const question = t('您确定要对域名进行批量出价吗？\n一旦出价无法反悔？').replaceAll('\n', '<br>');
    if (!(await this.own(ask)(`${question}<br>${bidRules()}`, { align: 'start' }))) return;
    await this.own(checkNotProtected)();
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
                />
              ) : (
                <Amount value={logic.amountOf(bid) || '--'} tone={isPaid ? 'title' : 'error'} />
              )
            }
          />
        )}
        batch={{
          text: t('确定出价'),
          onTap: (chosen) => logic.submit(chosen),
          warm: isPaid,
          middle: isPaid && (
            <Row at="end">
              <Button look="plain" onTap={() => logic.setAll()}>
                {t('统一预算')}
              </Button>
            </Row>
          ),
        }}
      />
    </Page>
  );
});
