/*
 * Lists the saved searches, opens one when it is tapped and deletes selected ones. The page reads
 * the rows and the selection from `SavedSearchManageLogic`; managing mode switches the cards to
 * selection and shows the delete button. A tap turns the stored text into conditions with
 * `conditionsOf` and opens the matching list. After a deletion, the rows are adjusted here and
 * other views are told through `savedSearchesChanged`.
 */
import { deleteMarketSearches, getMarketSearches, type MarketSearch } from '#/api/search/saved_searches';
import type { FilterType } from '#/base/filter/filter_type';
import { parseConditionMap } from '#/base/filter/saved_conditions';
import { t, tServer } from '#/base/i18n';
import { savedSearchesChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, PagedList, state } from '#/state';
import { confirmAndRun, List, ListFilter, ListHeader, Page, RecordCard, Tip } from '#/ui';
import { openSavedSearch } from '#/views/saved_queries';

export class SavedSearchManageLogic extends PageLogic {
  readonly searches = new PagedList({
    load: getMarketSearches,
    // The id identifies a row. `removeSelected` uses the same id for the request and for taking
    // the row out of the list.
    key: ({ id }) => id,
    query: { lx: '' },
  });
  /** Whether the user can select searches, to delete them. */
  @state accessor isManaging = false;

  manage(): void {
    this.isManaging = !this.isManaging;
    // Leaving the mode clears the selection. Otherwise the old choices would still be selected
    // when the user starts managing again.
    if (!this.isManaging) this.searches.selection.clear();
  }

  @action async removeSelected(selected: readonly MarketSearch[]): Promise<void> {
    // Each selected search is deleted by its own call, so some can succeed while others fail. The
    // result sorts them by outcome.
    const run = await confirmAndRun(
      this,
      selected,
      ({ id }, options) => deleteMarketSearches.with(options)(id),
      {
        question: t('是否确定删除选中的域名？'),
        summary: (counts) => t('删除成功{good}个，失败{bad}个', counts),
      },
    );
    // Only confirmed deletions count here. If 3 of 5 succeed, 3 rows disappear and the other 2
    // stay.
    const removed = run.succeeded.map(({ item }) => item.id);
    this.searches.change((rows) => rows.filter(({ id }) => !removed.includes(id)));
    // For these searches it isn't known whether the server deleted them, so the local rows can't
    // be trusted and the list is loaded again.
    if (run.unknown.length > 0) await this.searches.refresh();
    // Published after the list is up to date, and with the confirmed ids only.
    if (run.hasEffects) savedSearchesChanged.publish({ removed });
  }
}

/** The list that a saved search belongs to, by `lx`. All other values of `lx` stand for auctions. */
const MARKETS: Readonly<Record<number, FilterType>> = { 1: 'rush', 2: 'onePrice' };

/**
 * Returns the conditions of a saved search. `nr` contains either all conditions or the value of a single condition.
 * `mc` is the key of this single condition.
 */
export function conditionsOf({ nr, mc }: Pick<MarketSearch, 'nr' | 'mc'>): Readonly<Record<string, string>> {
  // A `=` or `&` in `nr` marks the form with all conditions: "a=1&b=2" goes to the parser. Plain
  // text such as "abc" with the `mc` "k" becomes { k: "abc" }, and without `mc` there are no
  // conditions.
  const conditions = /[=&]/.test(nr) ? parseConditionMap(nr) : mc ? { [mc]: nr } : {};
  // Conditions with a blank value are dropped, so { a: "1", b: " " } becomes { a: "1" }. The
  // values that remain aren't trimmed.
  return Object.fromEntries(Object.entries(conditions).filter(([, value]) => value.trim()));
}

export default page(SavedSearchManageLogic, function SavedSearchManagePage({ logic }) {
  const { searches, isManaging } = logic;
  return (
    <Page
      title={t('查询设置管理')}
      action={{ text: isManaging ? t('取消') : t('管理'), onTap: () => logic.manage() }}
    >
      <Tip>{t('由于系统新版升级，为保证系统兼容性，已清除老版本的保存设置，请重新保存，还望理解！')}</Tip>
      <ListHeader of={searches} title={t('全部查询设置')}>
        <ListFilter
          of={searches}
          field="lx"
          allText={t('全部类型')}
          choices={{ 域名查询: '1', 一口价: '2', 竞价: '3' }}
        />
      </ListHeader>
      <List
        of={searches}
        row={(search) => (
          <RecordCard
            of={isManaging ? searches : undefined}
            row={search}
            title={search.mc}
            onTap={() => openSavedSearch(MARKETS[search.lx] ?? 'bid', conditionsOf(search))}
            facts={[
              { name: t('类型'), value: tServer(search.lx_txt) },
              { name: t('时间'), value: search.sj, wide: true },
            ]}
          />
        )}
        batch={
          isManaging ? { text: t('删除'), onTap: (selected) => logic.removeSelected(selected) } : undefined
        }
      />
    </Page>
  );
});
