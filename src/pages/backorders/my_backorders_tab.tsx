/*
 * Lists the orders of one state or one search and lets the user change them singly or in batches.
 * `MyBackordersTabLogic` owns the paged list; the view draws it, and each row calls back into the
 * logic. Changes to a single order follow one path: ask the user, send the request, then patch the
 * row in place. Batch actions send nothing here but open other pages with the chosen orders.
 * Whether budgets are offered is decided in one getter, which the filter, the menu and the rows
 * share.
 */
import {
  type Backorder,
  type BackorderQuery,
  getBackorderRemark,
  getBackorders,
  hasOfflineBudget,
  offlineBudget,
  setOfflineBudget,
} from '#/api/backorders/orders';
import { editRemark } from '#/api/portfolio/remarks';
import { getDeletionDays } from '#/base/day_choices';
import { Debounce } from '#/base/debounce';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { backordersChanged } from '#/base/topics';
import { Logic, open } from '#/navigation';
import { expandedRows } from '#/services/expanded_rows';
import { user } from '#/services/user';
import { action, PagedList, reloadIfUnknown } from '#/state';
import {
  askAmount,
  askEither,
  DropdownButton,
  escapeHtml,
  ExpandRowsToggle,
  List,
  ListFilter,
  ListHeader,
  showActionSheet,
  showAnswer,
  showConfirm,
} from '#/ui';
import { askRemark } from '#/views/ask_remark';
import { batchExport, batchSetGroup } from '../portfolio/routes';
import { BudgetFilter } from './budget_filter';
import { MyBackorderRow } from './my_backorder_row';
import { backorderBudget } from './routes';

export interface MyBackordersTab {
  /** The state of the listed orders, as the server names it. Empty for all orders. */
  readonly status: string;
  /**
   * The server's untranslated text. The search result page passes an empty string, as it has no
   * tab bar.
   */
  readonly title: string;
  /** The search text. Undefined if the tab isn't the result of a search. */
  readonly words?: string;
  /** Whether the server lets the user set offline budgets. Undefined until it is known. */
  readonly hasBudgets: () => boolean | undefined;
}

type Chosen = readonly Backorder[];

/** How long the server needs until its list contains a changed budget. */
const SETTLED_MS = 800;
/**
 * Accepts whole numbers from 1 without leading zeros: '1' and '250' pass, while '', '0', '05' and
 * '1.5' don't. Zero has to fail because '0' is the value that cancels a budget.
 */
export const isBudget = (text: string): boolean => /^[1-9]\d*$/.test(text);

/**
 * One instance serves one tab. The status and words are read once, when the list is created.
 */
export class MyBackordersTabLogic extends Logic<MyBackordersTab> {
  readonly orders = new PagedList({
    load: getBackorders,
    // `changeBudget` and `changeRemark` pass this same `id` to `patch`, so the key and those calls
    // must change together.
    key: ({ id }) => id,
    query: { status: this.args.status, words: this.args.words } as BackorderQuery,
    reloadOn: [backordersChanged],
  });
  private readonly later = new Debounce(SETTLED_MS, this.closeSignal);

  /**
   * An agent may set budgets whatever the server's answer is. For others, an answer that is still
   * undefined counts as no.
   */
  get canOfflineBudget(): boolean {
    return !!this.args.hasBudgets() || user.isAgent;
  }

  // --- Batch actions ---

  @action async chooseOperation(chosen: Chosen): Promise<void> {
    // The menu resolves to the chosen function itself, or to undefined if the user picks nothing.
    // The spread order puts the budget actions between grouping and export.
    const operation = await this.whileOpen(showActionSheet)(
      this.canOfflineBudget ? { ...GROUP, ...BUDGETS, ...EXPORT } : { ...GROUP, ...EXPORT },
    );
    await operation?.(chosen);
  }

  // --- Actions for one order ---

  /** Sets or cancels the offline budget of an order. The server bids up to this budget while the user is away. */
  @action async changeBudget(order: Backorder): Promise<void> {
    // Without a budget there is nothing to cancel, so the question is skipped and `isSet` is true.
    // Otherwise the answer has three values: true to set, false to cancel, and undefined if the
    // user closed the dialog.
    const isSet =
      !hasOfflineBudget(order) ||
      (await this.whileOpen(askEither)(t('请选择您想要进行设置还是取消离线竞价预算？'), {
        title: t('温馨提示'),
        cancel: t('取消预算'),
        ok: t('设置预算'),
      }));
    if (isSet === undefined) return;
    // Both dialogs give undefined if the user backs out. Cancelling gives '0', which is a
    // non-empty string and so passes the check below: an order with `ys` '200' is sent '0'.
    const budget = isSet ? await this.whileOpen(askBudget)(order) : await this.whileOpen(mayCancel)(order);
    if (!budget) return;
    const answer = await this.sent(this.whileOpen(setOfflineBudget)(order.ym, budget));
    showAnswer(answer);
    // The server's message is shown in either case, but the row changes only with code 1.
    if (answer.code !== 1) return;
    // The patch shows the new budget at once. An immediate refresh could bring back the old value,
    // so it waits for `SETTLED_MS`, and a further change within that time starts the wait anew.
    this.orders.patch(order.id, { ys: budget });
    this.later.run(() => void this.orders.refresh());
  }

  @action async changeRemark({ id, ym }: Backorder): Promise<void> {
    // The current remark is fetched by domain rather than taken from the row. An empty string is a
    // valid new remark; only undefined means that the user cancelled.
    const value = await this.whileOpen(getBackorderRemark)(ym);
    const remark = await this.whileOpen(askRemark)(toDisplayDomain(ym), { value, maxLength: 500 });
    if (remark === undefined) return;
    showAnswer(await this.sent(this.whileOpen(editRemark)(ym, remark)));
    this.orders.patch(id, { bz: remark });
  }

  /**
   * Passes the answer through and has the list refreshed if it remains unknown whether the server
   * carried out the request.
   */
  private sent<Answer>(call: Promise<Answer>): Promise<Answer> {
    return reloadIfUnknown(call, () => this.orders.refresh());
  }
}

const askBudget = (order: Backorder): Promise<string | undefined> =>
  askAmount({
    title: t('设置离线竞价预算'),
    about: t('设置离线竞价的预算,一旦域名进入竞价,系统则会按此预算自动帮您添加离线竞价。'),
    placeholder: t('请输入'),
    value: hasOfflineBudget(order) ? String(offlineBudget(order)) : '',
    validate: (budget) => (isBudget(budget) ? undefined : t('请输入正整数')),
  });

/**
 * Resolves to the budget to send, as `askBudget` does, so `changeBudget` can treat both alike.
 */
async function mayCancel({ ym }: Backorder): Promise<string | undefined> {
  const question = t('您确定要取消 {name} 的离线竞价预算吗？', { name: escapeHtml(toDisplayDomain(ym)) });
  return (await showConfirm(question, { title: t('取消离线竞价预算') })) ? '0' : undefined;
}

/** The batch actions. The keys are the texts in the menu. */
type Operations = Readonly<Record<string, (chosen: Chosen) => unknown>>;
const namesOf = (chosen: Chosen): readonly string[] => chosen.map(({ ym }) => ym);
/**
 * Cuts the orders down to the fields that `BackorderBudgetParams` declares.
 */
const listOf = (chosen: Chosen) => chosen.map(({ id, ym, ys }) => ({ id, ym, ys }));

const GROUP: Operations = {
  设置分组: (chosen) => open(batchSetGroup, { data: namesOf(chosen), fs: '3' }),
};
const BUDGETS: Operations = {
  设置离线预算: (chosen) => open(backorderBudget, { mode: 'set', list: listOf(chosen) }),
  取消离线预算: (chosen) => open(backorderBudget, { mode: 'cancel', list: listOf(chosen) }),
};
const EXPORT: Operations = { 批量导出: (chosen) => open(batchExport, namesOf(chosen)) };

/**
 * The expanded state lives in the `expandedRows` service, not in the logic, so the tabs and the
 * search results share it.
 */
export function MyBackordersTabView({ logic }: { readonly logic: MyBackordersTabLogic }) {
  const { orders } = logic;
  return (
    <>
      <ListHeader of={orders}>
        <ListFilter of={orders} field="date" choices={getDeletionDays()} />
        {logic.canOfflineBudget && (
          <DropdownButton
            text={t('离线竞价筛选')}
            width="auto"
            panel={(close) => <BudgetFilter of={orders} close={close} />}
          />
        )}
      </ListHeader>
      <List
        kind="rows"
        of={orders}
        infiniteScroll
        row={(order) => <MyBackorderRow order={order} logic={logic} expanded={expandedRows.isOn} />}
        batch={{ text: t('批量操作'), onTap: (selected) => logic.chooseOperation(selected) }}
      />
      <ExpandRowsToggle open={expandedRows.isOn} onTap={() => (expandedRows.isOn = !expandedRows.isOn)} />
    </>
  );
}
