/*
 * Changes the offline budgets of the orders that are passed to the page, after a confirmation, and
 * then shows the result for each order. `args.mode` picks the texts and decides whether the
 * budgets are typed or set to "0". Typed amounts are kept in the selection of `orders`, and
 * `budgetOf` reads them for the fields, the validation and the requests. As soon as `run` is set,
 * the results take the place of the form.
 */
import { offlineBudget, setOfflineBudget } from '#/api/backorders/orders';
import type { ServerAnswer } from '#/api/replies';
import { nextAmount } from '#/base/bids';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import { backordersChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import { action, BatchRun, PagedList, perItem, RowValidator, state } from '#/state';
import {
  AmountInput,
  askAmount,
  Button,
  DomainRow,
  List,
  ListHeader,
  OutcomeCard,
  Page,
  requireSelection,
  ResultPage,
  showConfirm,
  toast,
} from '#/ui';
import { isBudget } from './my_backorders_tab';
import type { BackorderBudgetParams } from './params';

type Order = BackorderBudgetParams['list'][number];

/** The texts of the page and of its confirmation dialog. The key is `mode`. */
const WORDS = {
  set: {
    title: '设置离线预算',
    ask: '修改离线竞价预算',
    question: '您确定要修改这些域名的离线竞价预算吗？',
  },
  cancel: {
    title: '取消离线竞价预算',
    ask: '取消离线竞价预算',
    question: '您确定要取消这些域名的离线竞价预算吗？',
  },
};

export class BackorderBudgetLogic extends PageLogic<BackorderBudgetParams> {
  readonly isSet = this.args.mode === 'set';
  readonly words = WORDS[this.args.mode];
  readonly orders = new PagedList<Order>({ rows: this.args.list, key: ({ id }) => id });
  readonly rules = new RowValidator(this.orders, {
    // In `cancel` mode the rule gives false for every order, so a stored budget can't block the
    // cancellation.
    budget: (order) => this.isSet && !isBudget(this.budgetOf(order)) && t('请输入正整数'),
  });
  /**
   * The requests that set the budgets. Undefined until the user has confirmed them. After that, the page shows the
   * results.
   */
  @state accessor run: BatchRun<Order, ServerAnswer> | undefined = undefined;

  override onOpen(): void {
    // Selects all orders at first, so in `set` mode the user deselects those that should keep
    // their budget.
    this.orders.selection.add(this.args.list);
  }

  /** Returns the budget in the field. "0" means no budget. */
  budgetOf(order: Order): string {
    // A typed amount wins over the stored one. If `offlineBudget` gives 500, the field shows "500"
    // until the user types. If there is neither, it shows "0".
    return this.orders.selection.amountOf(order) ?? String(offlineBudget(order) ?? 0);
  }
  type(budget: string, ...orders: readonly Order[]): void {
    this.orders.selection.type(budget, ...orders);
  }
  step(order: Order, more: boolean): void {
    this.type(nextAmount(this.budgetOf(order), more, { step: 1, least: 0 }), order);
  }

  @action async setAll(): Promise<void> {
    const selected = requireSelection(this.orders);
    const budget = await this.whileOpen(askAmount)({
      title: t('批量修改预算'),
      placeholder: t('请输入修改价格'),
      validate: (typed) => (isBudget(typed) ? undefined : t('请输入正整数')),
    });
    // Only fills in the fields of the selected orders. Nothing is sent before `submit`, and
    // without an amount the fields stay as they are.
    if (budget) this.type(budget, ...selected);
  }

  @action async submit(selected: readonly Order[]): Promise<void> {
    // Fixes the budgets before the dialog opens: in these copies, `ys` is the amount from the
    // field, or "0" to cancel. What is typed later doesn't change the requests.
    const items = selected.map((order) => ({ ...order, ys: this.isSet ? this.budgetOf(order) : '0' }));
    const wrong = this.rules.validate(selected);
    if (wrong) return toast(wrong);
    if (!(await this.whileOpen(showConfirm)(t(this.words.question), { title: t(this.words.ask) }))) return;
    const run = new BatchRun<Order, ServerAnswer>({
      items,
      send: perItem(({ ym, ys }, options) => setOfflineBudget.with({ ...options, quiet: true })(ym, ys)),
      signal: this.closeSignal,
      changes: [backordersChanged],
    });
    await requireUnprotected(this);
    // The form stays visible up to this point, because setting `run` switches the page to the
    // results. This comes before `send`, so the results are already on the screen while the
    // requests run.
    this.run = run;
    await run.send();
    // If the run reports that it is unsent, the form comes back. The typed budgets are still
    // there, because they are kept in `orders` and not in `run`.
    if (run.isUnsent) this.run = undefined;
  }
}

/** Sets or cancels the offline budgets of several orders. The server bids up to this budget while the user is away. */
export default page(BackorderBudgetLogic, function BackorderBudgetPage({ logic }) {
  const { run, words, isSet, orders } = logic;
  if (run)
    return (
      <ResultPage
        title={t(words.title)}
        of={run}
        totals="words"
        row={(outcome) => (
          <OutcomeCard
            of={outcome}
            domain={outcome.item.ym}
            capitalL
            about={isSet ? `${t('预算：')}¥${amountText(outcome.item.ys)}` : undefined}
            compact
          />
        )}
        bottom={false}
      />
    );
  // In `cancel` mode the rows get no list to be selected in and the list gets no batch action, so
  // the button at the bottom submits all rows. In `set` mode only the selected rows are submitted.
  return (
    <Page
      title={t(words.title)}
      action={isSet ? { text: t('批量修改'), onTap: () => logic.setAll() } : undefined}
      bottom={
        !isSet && (
          <>
            <Button variant="plain" wide onTap={() => logic.close()}>
              {t('取消')}
            </Button>
            <Button wide onTap={() => logic.submit(orders.rows)}>
              {t('确定取消')}
            </Button>
          </>
        )
      }
    >
      <ListHeader of={orders} />
      <List
        kind="rows"
        of={orders}
        row={(order) => (
          <DomainRow
            of={isSet ? orders : undefined}
            row={order}
            domain={order.ym}
            whole
            capitalL
            end={
              isSet && (
                <AmountInput
                  value={logic.budgetOf(order)}
                  onInput={(budget) => logic.type(budget, order)}
                  onStep={(more) => logic.step(order, more)}
                  error={logic.rules.isWrong('budget', order)}
                  placeholder={t('最高预算')}
                />
              )
            }
          />
        )}
        batch={
          isSet
            ? { text: t('提交'), onTap: (selected) => logic.submit(selected), hideCount: true }
            : undefined
        }
      />
    </Page>
  );
});
