/*
 * Shows the fixed-price listings that the user follows, with search, a state filter and sorting by
 * price. Rows can be expanded to show the seller, the update time and a remark that can be edited.
 * Selected rows can be bought, unfollowed or exported. An edited remark is patched into its row,
 * whereas unfollowing loads the list again after a delay, because the server needs time to update
 * it. The list also reloads when `listingFollowed` is published.
 */
import { unfollowListings } from '#/api/market/listings';
import {
  type FollowedListing,
  getFollowedListings,
  getFollowedStates,
  sellerId,
} from '#/api/portfolio/follows';
import { editRemark } from '#/api/portfolio/remarks';
import { Debounce } from '#/base/debounce';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { listingFollowed } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { action, PagedList, reloadIfUnknown, Resource, state } from '#/state';
import {
  Amount,
  DomainRow,
  ExpandRowsToggle,
  Icon,
  Link,
  List,
  ListFilter,
  ListHeader,
  ListSearch,
  ListSortMenu,
  Page,
  showActionSheet,
  showAnswer,
  showConfirm,
  Tag,
  toast,
} from '#/ui';
import { icRemarkEdit } from '#/ui/pictures';
import { askRemark } from '#/views/ask_remark';
import { purchaseOf } from '../market/params';
import { allListings, buyConfirm, listingDetail } from '../market/routes';
import { shopHome } from '../shops/routes';
import { batchExport } from './routes';

/**
 * Only the states 0 and 1 have their own tone. Any other `zt` falls back to 'content' in
 * `followedTone`, so a new state from the server still gets a tag.
 */
const TONES: Readonly<Record<number, 'primary' | 'success'>> = { 0: 'primary', 1: 'success' };
const followedTone = ({ zt }: Pick<FollowedListing, 'zt'>) => TONES[zt] ?? 'content';

const SORTS = [
  { label: '默认排序', title: '出售价格', order: undefined },
  { label: '价格升序', title: '价格升序', order: 'asc' },
  { label: '价格降序', title: '价格降序', order: 'desc' },
] as const;
/**
 * Derived from `SORTS`, so it is 'asc', 'desc' or undefined. A new entry there widens the query
 * type too.
 */
type Order = (typeof SORTS)[number]['order'];

/** The maximum length of a new remark. A longer remark that already exists can keep its length. */
const LONGEST = 24;
/** How long the server needs to update the list after a change. */
const SETTLED_MS = 1000;

export class FollowedListingsLogic extends PageLogic {
  /** Whether the rows show all details. */
  @state accessor expanded = false;
  /**
   * The choices of the state filter come from the server and are loaded apart from the listings.
   */
  readonly states = new Resource({ load: getFollowedStates });
  readonly listings = new PagedList({
    load: getFollowedListings,
    // `remark` patches a row by this `id`, so the key and the patch must use the same field.
    key: ({ id }) => id,
    query: { sou: '', zt: undefined as string | undefined, order: undefined as Order },
    reloadOn: [listingFollowed],
  });
  /**
   * Waits for `SETTLED_MS` before it runs a refresh. Another unfollow within that second starts
   * the wait again, so that several changes lead to one reload. It is tied to the closing of the
   * page.
   */
  private readonly later = new Debounce(SETTLED_MS, this.closeSignal);

  @action async remark({ id, ym, bz }: FollowedListing): Promise<void> {
    // Keeps an old long remark editable without cutting it. A remark of 30 characters allows 30,
    // while one of 5 characters allows 24.
    const question = { value: bz, maxLength: Math.max(LONGEST, bz.length) };
    const text = await this.whileOpen(askRemark)(toDisplayDomain(ym), question);
    // Only undefined means that the user closed the dialog. An empty text goes on and is sent,
    // which is how a remark is erased.
    if (text === undefined) return;
    showAnswer(await reloadIfUnknown(this.whileOpen(editRemark)(ym, text), () => this.listings.refresh()));
    this.listings.patch(id, { bz: text });
  }

  @action async chooseOperation(selected: readonly FollowedListing[]): Promise<void> {
    // Rows without an `id` are left out here, because buying and unfollowing need one. The export
    // works with names and so still includes those rows.
    const ids = selected.map(({ id }) => id).filter(Boolean);
    const names = selected.map(({ ym }) => ym);
    const operation = await this.whileOpen(showActionSheet)({
      批量购买: () => (ids.length > 0 ? this.open(buyConfirm, purchaseOf(selected)) : toast(t('暂无数据'))),
      批量取消: () => this.unfollow(ids),
      批量导出: () => this.open(batchExport, names),
    });
    // Runs the chosen function only after the sheet has returned. Closing the sheet gives
    // undefined, so nothing runs.
    await operation?.();
  }

  /**
   * Asks first, then sends all ids in one call. If no reply arrives, the list is loaded at once,
   * because the listings may already be unfollowed.
   */
  private async unfollow(ids: readonly string[]): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('确定要批量取消关注的域名吗？')))) return;
    showAnswer(
      await reloadIfUnknown(this.whileOpen(unfollowListings)(ids), () => this.listings.refresh()),
      t('取消成功'),
    );
    // An immediate refresh could still bring back the listings that were just unfollowed, so the
    // normal path waits.
    this.later.run(() => this.listings.refresh());
  }
}

export default page(FollowedListingsLogic, function FollowedListingsPage({ logic }) {
  const { listings, states } = logic;
  return (
    <Page
      title={<ListSearch of={listings} field="sou" placeholder={t('搜索我关注的一口价域名')} />}
      action={{ text: t('一口价'), onTap: () => open(allListings, {}) }}
    >
      <ListHeader of={listings}>
        <ListFilter of={listings} field="zt" allText={t('状态')} choices={states} />
        <ListSortMenu of={listings} field="order" orders={SORTS} />
      </ListHeader>
      <List
        kind="rows"
        of={listings}
        row={(listing) => <FollowedRow listing={listing} logic={logic} />}
        batch={{
          text: t('批量操作'),
          emptyText: t('请至少选择一条数据！'),
          // Whole rows are passed, not only ids, because the purchase and the export need other
          // fields too.
          onTap: (selected) => logic.chooseOperation(selected),
        }}
      />
      <ExpandRowsToggle open={logic.expanded} onTap={() => (logic.expanded = !logic.expanded)} />
    </Page>
  );
});

interface FollowedRowProps {
  readonly listing: FollowedListing;
  readonly logic: FollowedListingsLogic;
}

/**
 * The price, the name and the state are shown in both forms of the row. The details, and with them
 * the links to the shop and to the remark, exist only while `logic.expanded` is true.
 */
function FollowedRow({ listing, logic }: FollowedRowProps) {
  const { id, ym, qian, zt_txt, uid, dpurl, gxsj, bz } = listing;
  // The shop is opened by the seller's `uid` together with `dpurl`, while the link text comes from
  // `sellerId`.
  const shop = <Link onTap={() => open(shopHome, { dpid: uid, dpurl })}>{sellerId(listing)}</Link>;
  return (
    <DomainRow
      of={logic.listings}
      row={listing}
      domain={ym}
      end={<Amount value={qian} />}
      onTap={() => open(listingDetail, { data: id })}
      facts={
        logic.expanded
          ? [
              { name: t('卖家ID'), value: shop, wide: true },
              { name: t('更新时间'), value: gxsj, wide: true },
              {
                name: t('备注信息'),
                value: (
                  <Link onTap={() => logic.remark(listing)}>
                    {bz || '--'} <Icon of={icRemarkEdit} size={14} />
                  </Link>
                ),
                wide: true,
              },
            ]
          : []
      }
    >
      <Tag tone={followedTone(listing)}>{tServer(zt_txt)}</Tag>
    </DomainRow>
  );
}
