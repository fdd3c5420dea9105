/*
 * Lists the user's listings in one sale state and runs operations on one or several of them. The
 * filter and the sort order change the query of the paged list, which also reloads when listings
 * or domains change elsewhere. Edits first load full drafts, because the edit pages work on those.
 * Changes to one listing and confirmed moves then go to the result page, which sends the requests,
 * while changes to several pass through the drafts page.
 */
import { isPriceGuaranteed } from '#/api/market/guarantee';
import { displayDomain } from '#/api/replies';
import { getListingDrafts, ListingDraft, NO_EDIT } from '#/api/selling/publish';
import { getMyListings, type ListingState, type MyListing } from '#/api/selling/sales';
import { addDays, formatDate, nowInChina } from '#/base/dates';
import { missingFrom } from '#/base/domain_names';
import type { MarketListParams } from '#/base/filter/filter_params';
import type { FilterType } from '#/base/filter/filter_type';
import { t, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { digits } from '#/base/record';
import { myDomainsChanged, myListingsChanged } from '#/base/topics';
import { Logic, open } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import { action, PagedList } from '#/state';
import {
  Amount,
  escapeHtml,
  Icon,
  List,
  ListFilter,
  ListHeader,
  ListSortMenu,
  RecordCard,
  Row,
  showActionSheet,
  showConfirm,
  Text,
  toast,
  useAutoLoad,
} from '#/ui';
import { icBaojia, iconDing, icSaleLog } from '#/ui/pictures';
import { DomainListFilter, DomainListFilterView } from '#/views/domain_list_filter';
import { listingDetail } from '../market/routes';
import { batchExport, batchSetGroup } from '../portfolio/routes';
import { groupNames, showGroups } from './groups';
import { applyTo, editable, numberIn } from './listing_edit';
import type { ListingResultParams } from './params';
import { listingDrafts, listingEdit, listingLog, listingResult, refreshDates, refreshFacts } from './routes';

type Chosen = readonly MyListing[];

/**
 * `title` is a text key that is translated on display. `status` selects the listings and also
 * decides which facts, actions and batch operations are offered.
 */
interface MyListingsTabKind {
  readonly title: string;
  readonly status: ListingState;
  readonly filter: FilterType;
}

/** Links contain the index of a tab, so the order must not change. */
export const SALE_TABS: readonly MyListingsTabKind[] = [
  { title: '出售中', status: 'ON_SELLING', filter: 'csz' },
  { title: '已下架', status: 'ON_SOLD_OUT', filter: 'yxj' },
  { title: '已出售', status: 'ON_SOLDED', filter: 'ycs' },
];

interface MyListingsTab extends MyListingsTabKind {
  /** The search conditions. By default, the tab shows all listings. */
  readonly start?: MarketListParams;
  /** Shows only the listings that were sold on this day. */
  readonly date?: string;
}

/**
 * The first entry matches the initial query, in which `ascending` is undefined.
 */
const SORTS = [
  { label: '默认排序', title: '出售价格', ascending: undefined },
  { label: '价格从低到高', title: '从低到高', ascending: true },
  { label: '价格从高到低', title: '从高到低', ascending: false },
] as const;

/** The operations that need a confirmation, with the question for one listing and for several. */
const MOVES = {
  soldOut: { one: '是否确定要将域名{name}下架？', many: '是否确定批量下架选中记录？' },
  putAway: { one: '是否确定要将域名{name}上架？', many: '是否确定批量上架选中记录？' },
  delete: {
    one: '是否确定要将域名{name}删除？删除后5天内无法重新添加！',
    many: '是否确定批量删除选中记录？删除后5天内无法重新添加！',
  },
} as const satisfies Partial<Record<ListingResultParams['operation'], object>>;
type Move = keyof typeof MOVES;

const LAST_DAYS = 12;
/**
 * Returns the days that the filter offers as the day of the sale: the last `LAST_DAYS` days. If `asked` is an earlier
 * day, the filter offers this day too.
 */
function soldDays(asked?: string) {
  // Counts back from today in China: `ago` runs from 0 to 11, so today comes first and the day 11
  // days ago last.
  const last = Array.from({ length: LAST_DAYS }, (_, ago) => formatDate(addDays(nowInChina(), -ago)));
  const days = !asked || last.includes(asked) ? last : [...last, asked];
  return days.map((day) => ({ value: day, label: day }));
}

const NO_ID = '记录ID为空，无法操作';
const LOADING = { loading: '加载中...' };
const namesOf = (chosen: Chosen): readonly string[] => chosen.map(({ ym }) => ym);

/**
 * Serves both a tab of the listings page and the search page, which differ in the `start` and
 * `date` they pass.
 */
export class MyListingsTabLogic extends Logic<MyListingsTab> {
  /**
   * Must be declared before `sales`, whose initial query reads `filter.map`. The reverse reference
   * to `sales` is harmless, because it sits in a callback that runs after both fields exist.
   */
  readonly filter = new DomainListFilter(this, {
    type: this.args.filter,
    start: this.args.start,
    search: (filter) => this.sales.refine({ filter }),
  });
  /**
   * The result page announces `myListingsChanged` for its operations, so the list reloads after a
   * change without a call from here.
   */
  readonly sales = new PagedList({
    load: getMyListings,
    key: ({ id }) => id,
    query: {
      status: this.args.status,
      date: this.args.date ?? '',
      filter: this.filter.map,
      ascending: undefined as boolean | undefined,
    },
    reloadOn: [myListingsChanged, myDomainsChanged],
  });
  readonly groups = groupNames();
  /** The choices for the day of the sale. */
  readonly days = soldDays(this.args.date);

  // --- One listing ---

  @action async edit({ id }: MyListing): Promise<void> {
    // The draft is requested by id, so a blank id stops here with a message.
    if (!id.trim()) return toast(t(NO_ID));
    // If no draft comes back, `load` has already told the user, and `row` is undefined, which
    // skips the remaining steps.
    const [row] = await this.load([id]);
    const edit = row && (await this.open(listingEdit, row));
    // No fee is needed here, because the edit page has already converted a buyer's price into a
    // sale price for a single listing.
    if (edit) await this.open(listingResult, { operation: 'update', list: [applyTo(edit, row)] });
  }

  @action async move(sale: MyListing, move: Move): Promise<void> {
    if (await this.whileOpen(showConfirm)(t(MOVES[move].one, { name: escapeHtml(displayDomain(sale)) })))
      await this.send([sale], move);
  }

  // --- All selected listings ---

  /** Returns the operations for the selected listings. The key of each operation is its text in the menu. */
  private operationsFor(chosen: Chosen): Readonly<Record<string, () => unknown>> {
    // Returns a function, so the question appears when the user picks the operation and not while
    // the menu is being built.
    const move = (to: Move) => async () => {
      if (await this.whileOpen(showConfirm)(t(MOVES[to].many))) await this.send(chosen, to);
    };
    const change = { 批量修改: () => this.change(chosen) };
    const last = { 批量导出: () => this.open(batchExport, namesOf(chosen)) };
    // Sold listings have no batch button, so the operations below this branch are for listings on
    // sale.
    if (this.args.status === 'ON_SOLD_OUT')
      return { ...change, 批量上架: move('putAway'), 批量删除: move('delete'), ...last };
    return {
      ...change,
      批量下架: move('soldOut'),
      批量分组: () => this.open(batchSetGroup, { data: namesOf(chosen), fs: '1' }),
      // This and the other operations that pass names identify the listings by domain, while
      // changes and moves use the ids.
      批量更新属性: () => this.open(refreshFacts, namesOf(chosen)),
      更新发布时间: () => this.open(refreshDates, namesOf(chosen)),
      ...last,
    };
  }

  @action async chooseOperation(chosen: Chosen): Promise<void> {
    const operation = await this.whileOpen(showActionSheet)(this.operationsFor(chosen));
    // If the menu is closed without a choice, there is no operation to run.
    await operation?.();
  }

  private async change(chosen: Chosen): Promise<void> {
    const rows = await this.load(chosen.map(({ id }) => id));
    // `NO_EDIT` takes the place of the loaded period, and the edit page counts it as no period
    // chosen.
    const data = rows.map((row) => ({ ...row, period: NO_EDIT }));
    // Finds the selected domains for which no draft came back. With 5 selected and 3 drafts
    // loaded, the next page gets the other 2 names.
    const leftOut = missingFrom(data, namesOf(chosen));
    if (data.length > 0) await this.open(listingDrafts, { czfs: '2', data, leftOut });
  }

  /** Loads the listings with the fields that the seller can change. */
  private async load(ids: readonly string[]): Promise<readonly ListingDraft[]> {
    const load = this.whileOpen(getListingDrafts.with(LOADING));
    // `editable` brings the server's values into the form that the edit fields expect: a price of
    // "1200.00" becomes "1200", and a fee code other than 0 or 1 becomes empty.
    const rows = (await load({ xgfs: '2', czfs: '2', ids })).map(editable);
    if (rows.length === 0) toast(t('未获取到可修改数据'));
    return rows;
  }

  private async send(sales: Chosen, operation: Move): Promise<void> {
    // Has to finish before the result page opens, because that page starts sending as soon as it
    // is open.
    await requireUnprotected(this);
    // Only a single listing is checked here. Among several, the result page reports a blank id as
    // the result of that listing and still processes the others.
    if (sales.length === 1 && !sales[0]!.id.trim()) return toast(t(NO_ID));
    // Carries over the id for the request, the name for the result card and the price. The other
    // draft fields get their defaults, because a move doesn't read them.
    const list = sales.map((sale) =>
      ListingDraft.parse({ id: sale.id, ym: displayDomain(sale), qian: sale.qian }),
    );
    await this.open(listingResult, { operation, list });
  }
}

export function MyListingsTabView({ logic }: { readonly logic: MyListingsTabLogic }) {
  const { sales, filter } = logic;
  const isSold = logic.args.status === 'ON_SOLDED';
  // The cards show group names, but a listing contains only the group ids.
  useAutoLoad(logic.groups);
  return (
    <>
      <DomainListFilterView of={filter} />
      <ListHeader of={sales}>
        {isSold && <ListFilter of={sales} field="date" allText={t('售出时间')} choices={logic.days} />}
        <ListSortMenu of={sales} field="ascending" orders={SORTS} />
      </ListHeader>
      <List
        of={sales}
        row={(sale) => <MyListingCard sale={sale} logic={logic} />}
        batch={
          isSold ? undefined : { text: t('批量操作'), onTap: (selected) => logic.chooseOperation(selected) }
        }
      />
    </>
  );
}

interface ItemProps {
  readonly sale: MyListing;
  readonly logic: MyListingsTabLogic;
}

/**
 * Facts and actions that don't fit the sale state become false entries, so the order of the others
 * stays the same in each tab. A missing value is shown as "--", and so is a cost of 0.
 */
function MyListingCard({ sale, logic }: ItemProps) {
  const { id, dqsj, sxfcd_txt, zu, tj, rq, jssj, mj_sj, bz, wtqian, dx_uid, zuid } = sale;
  const { status } = logic.args;
  // A sold listing is a record: its card isn't tied to the list for selection, and it offers no
  // action except the log.
  const isSold = status === 'ON_SOLDED';
  const name = displayDomain(sale);
  // The button only starts the move. `move` asks for confirmation before anything is sent.
  const button = (text: string, move: Move) => ({ text, onTap: () => logic.move(sale, move) });
  return (
    <RecordCard
      of={isSold ? undefined : logic.sales}
      row={sale}
      domain={name}
      note={bz.trim()}
      onTap={() => open(listingDetail, { data: id })}
      state={
        <Row gap={6}>
          {digits(dx_uid) > 0 && <Icon of={iconDing} size={16} />}
          {isPriceGuaranteed(sale) && <Icon of={icBaojia} size={16} color="var(--warning)" />}
          {wtqian.trim() ? <Amount value={wtqian} /> : <Text tone="error">--</Text>}
        </Row>
      }
      facts={[
        { name: t('域名分组'), value: showGroups(zuid, logic.groups.value), wide: zuid.length > 0 },
        { name: t('过期时间'), value: dqsj.trim() || '--' },
        { name: t('手续费'), value: tServer(sxfcd_txt.trim()) || '--' },
        { name: t('成本价'), value: numberIn(zu) > 0 ? amountText(zu.trim()) : '--' },
        !isSold && { name: t('是否推荐'), value: tServer(tj.trim()) || '--' },
        !isSold && { name: t('浏览量'), value: rq.trim() || '--' },
        status === 'ON_SOLD_OUT' && { name: t('结束时间'), value: timeText(jssj), wide: true },
        isSold && { name: t('售出时间'), value: timeText(mj_sj), wide: true },
      ]}
      actions={[
        { text: t('日志'), picture: icSaleLog, onTap: () => open(listingLog, { id, ym: name }) },
        status === 'ON_SELLING' && button(t('下架'), 'soldOut'),
        status === 'ON_SOLD_OUT' && button(t('删除'), 'delete'),
        status === 'ON_SOLD_OUT' && button(t('上架'), 'putAway'),
        !isSold && { text: t('修改'), onTap: () => logic.edit(sale), primary: true },
      ]}
    />
  );
}

/**
 * Returns the time. Returns "--" if the server has sent an empty text or an early date, such as "1970-01-01": both mean
 * that there is no time.
 */
const timeText = (time: string): string => (/^(?:-0001-11-30|1970-01-01$|$)/.test(time.trim()) ? '--' : time);
