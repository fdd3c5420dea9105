import { bid } from '#/api/auctions/auctions';
import { getMyAuctions, type MyAuction, step } from '#/api/bids/bids';
import { nextAmount } from '#/base/bids';
import { isSameDomain } from '#/base/domain_names';
import type { MarketListParams } from '#/base/filter/filter_params';
import { t } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import { myBidsChanged, ownBidChanged } from '#/base/topics';
import { Logic } from '#/navigation';
import { user } from '#/services/user';
import { action, loadAllPages, type LoadOptions, PagedList, type Pagination, watch } from '#/state';
import {
  Button,
  Dropdown,
  List,
  ListFilter,
  ListHeader,
  requireSelection,
  Row,
  showActionSheet,
  toast,
} from '#/ui';
import { DomainListFilter, DomainListFilterView } from '#/views/domain_list_filter';
import { AGENT_OPERATIONS, bidForAll, ENDED_OPERATIONS, leastBid, OPERATIONS } from './my_bids_operations';
import { EndedAuctionRow, RunningAuctionRow } from './my_bids_rows';

interface MyBidsTabKind {
  readonly title: string;
  /** "1" lists the auctions that the user follows, "2" the auctions that the user has hidden. */
  readonly gz?: string;
  readonly sfcj?: boolean;
  readonly isEnded?: boolean;
}

/** Links contain the index of a tab, so the order of the tabs must not change. */
export const TABS: readonly MyBidsTabKind[] = [
  { title: '我参与的' },
  { title: '我出价的', sfcj: true },
  { title: '我关注的', gz: '1' },
  { title: '我隐藏的', gz: '2' },
  { title: '已结束的', isEnded: true },
];

interface MyBidsTab extends MyBidsTabKind {
  /** The search or filter that the tab starts with. Without it, the tab lists all its auctions. */
  readonly start?: MarketListParams;
}

interface Query {
  readonly filter: JsonObject;
  readonly status: string;
  /** The sort field and the sort direction, such as "qian desc". Empty for the default order. */
  readonly order: string;
}

/** How many rows a batch action accepts. */
const MOST = 500;

export class MyBidsTabLogic extends Logic<MyBidsTab> {
  readonly filter = new DomainListFilter(this, {
    type: this.args.isEnded ? 'bidEnd' : 'myBid',
    start: this.args.start,
    search: (filter) => this.auctions.refine({ filter }),
  });
  /** `extra` is the time when the app has asked for the first page, by `performance.now()`. */
  readonly auctions = new PagedList<MyAuction, Query, number>({
    load: (paging, query, options) => this.load(paging, query, options),
    key: ({ id }) => id,
    query: { filter: this.filter.map, status: '', order: '' },
    reloadOn: [myBidsChanged],
  });

  override onOpen(): void {
    void user.getOverview(); // loads `isAgent`, because agents see more details
    ownBidChanged.subscribe(
      (id) => void this.auctions.reloadRow(id, (row) => this.find(row)),
      this.closeSignal,
    );
    // While the tab is visible, its rows show whether earlier bids have succeeded.
    watch(
      () => (this.hidden ? [] : this.auctions.rows),
      (rows) => {
        const ids = rows.map(({ id }) => id);
        if (ids.length > 0) void bid.resolveUnconfirmed(ids, this.auctions.extra!);
      },
      this.closeSignal,
    );
  }

  private async load(paging: Pagination, { filter, status, order }: Query, options: LoadOptions) {
    const { gz, sfcj, isEnded } = this.args;
    const [field, direction] = order.split(' ');
    const state = isEnded
      ? { zt: '1', zts: status, ...(direction && { field, order: direction }) }
      : { lxzt: status };
    const askedAt = performance.now();
    const page = await getMyAuctions.with(options)(paging, { gz, sfcj, extra: { ...filter, ...state } });
    return { ...page, extra: askedAt };
  }

  /** Loads an auction again. Its state can have changed, so this doesn't use the filter by state. */
  private async find({ id, ym }: MyAuction): Promise<MyAuction | undefined> {
    const { gz, sfcj } = this.args;
    const rows = await loadAllPages(getMyAuctions, { gz, sfcj, extra: { gjz_cha: ym } }, this.closeSignal);
    return rows.find((row) => row.id === id) ?? rows.find((row) => isSameDomain(row.ym, ym));
  }

  // --- Bids for the selected rows ---

  /** The last amount that the user has set for all selected rows. The dialog suggests it again. */
  sameAmount = '';
  amountOf(auction: MyAuction): string {
    return this.auctions.selection.amountOf(auction) ?? String(leastBid(auction));
  }
  type(amount: string, ...auctions: readonly MyAuction[]): void {
    this.auctions.selection.type(amount, ...auctions);
  }
  stepAmount(auction: MyAuction, more: boolean): void {
    const least = leastBid(auction);
    this.type(
      nextAmount(this.amountOf(auction), more, { step: step(auction), least, first: least }),
      auction,
    );
  }

  /** Shows the menu with the batch actions for the selected rows. */
  @action async chooseOperation(): Promise<void> {
    if (!this.mayGoOn()) return;
    const operation = await this.whileOpen(showActionSheet)(
      this.args.isEnded ? ENDED_OPERATIONS : user.isAgent ? AGENT_OPERATIONS : OPERATIONS,
      { maxHeight: '80vh' }, // otherwise, the user would have to scroll to the last actions
    );
    await operation?.(this.auctions.selection.selected, this);
  }

  async bid(): Promise<void> {
    if (this.mayGoOn()) await bidForAll(this.auctions.selection.selected, this);
  }

  private mayGoOn(): boolean {
    const { length } = requireSelection(this.auctions);
    if (length > MOST) toast(t('最多可以选择{count}条', { count: MOST }));
    return length <= MOST;
  }
}

const STATES = { 领先: '1', 落后: '2' };
const ENDED_STATES = { 得标: '1', 失标: '2', 待扣款: '3' };

export function MyBidsTabView({ logic }: { readonly logic: MyBidsTabLogic }) {
  const { auctions, filter } = logic;
  const { isEnded } = logic.args;
  return (
    <>
      <DomainListFilterView of={filter} />
      <ListHeader of={auctions}>
        {isEnded && <EndedOrders of={auctions} />}
        <ListFilter
          of={auctions}
          field="status"
          allText={t('所有')}
          title={t('状态')}
          canReselect
          choices={isEnded ? ENDED_STATES : STATES}
        />
      </ListHeader>
      <List
        kind="rows"
        of={auctions}
        infiniteScroll
        row={(auction) =>
          isEnded ? (
            <EndedAuctionRow auction={auction} of={auctions} />
          ) : (
            <RunningAuctionRow auction={auction} logic={logic} />
          )
        }
        batch={
          isEnded
            ? { text: t('批量操作'), onTap: () => logic.chooseOperation() }
            : {
                text: t('出价'),
                onTap: () => logic.bid(),
                middle: (
                  <Row justify="end">
                    <Button variant="plain" onTap={() => logic.chooseOperation()}>
                      {t('批量操作')}
                    </Button>
                  </Row>
                ),
              }
        }
      />
    </>
  );
}

interface Order {
  readonly field: string;
  readonly title: string;
  /** The sort directions. The keys are the texts that the button shows. */
  readonly ways: Readonly<Record<string, string>>;
  readonly of: string;
}

/** The list can be sorted by one of these fields at a time. */
const ORDERS: readonly Order[] = [
  { field: 'qian', title: '结拍价格', of: '价格', ways: { 从高到低: 'desc', 从低到高: 'asc' } },
  { field: 'jssj', title: '结束时间', of: '时间', ways: { 从近到远: 'desc', 从远到近: 'asc' } },
];

const EndedOrders = ({ of: list }: { readonly of: MyBidsTabLogic['auctions'] }) => (
  <>
    {ORDERS.map(({ field, title, of: what, ways }) => {
      const known = Object.entries(ways).map(([way, direction]) => ({ way, value: `${field} ${direction}` }));
      const chosen = known.find(({ value }) => value === list.query.order);
      return (
        <Dropdown
          key={field}
          text={t(chosen?.way ?? title)}
          choices={[
            { value: '', text: '默认排序' },
            ...known.map(({ way, value }) => ({ value, text: what + way })),
          ]}
          value={chosen?.value ?? ''}
          onChoose={(order) => list.refine({ order })}
          width="auto"
        />
      );
    })}
  </>
);
