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
import { hkString, t } from '#/base/texts';
import { listingFollowed } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { action, Loaded, orReload, PagedList, state } from '#/state';
import {
  Amount,
  ask,
  askOne,
  askText,
  DomainRow,
  Link,
  List,
  ListChoice,
  ListHead,
  ListOrder,
  ListSearch,
  Page,
  Picture,
  Row,
  say,
  SideTab,
  Tag,
  toast,
} from '#/ui';
import { icRemarkEdit } from '#/ui/pictures';
import { allListings, buyConfirm, listingDetail } from '../market/routes';
import { shopHome } from '../shops/routes';
import { batchExport } from './routes';

const TONES: Readonly<Record<number, 'primary' | 'success'>> = { 0: 'primary', 1: 'success' };
const followedTone = ({ zt }: Pick<FollowedListing, 'zt'>) => TONES[zt] ?? 'content';

const SORTS = [
  { label: '默认排序', title: '出售价格', order: undefined },
  { label: '价格升序', title: '价格升序', order: 'asc' },
  { label: '价格降序', title: '价格降序', order: 'desc' },
] as const;
type Order = (typeof SORTS)[number]['order'];

/** The limit for a new remark; one that is longer already may stay so. */
const LONGEST = 24;
/** The server's list is up to date only after a moment. */
const SETTLED_MS = 1000;

class FollowedListingsLogic extends PageLogic {
  /** Whether the rows show all that is known. */
  @state accessor expanded = false;
  readonly states = new Loaded({ load: getFollowedStates });
  readonly listings = new PagedList({
    load: getFollowedListings,
    key: ({ id }) => id,
    query: { sou: '', zt: undefined as string | undefined, order: undefined as Order },
    reloadOn: [listingFollowed],
  });
  private readonly later = new Debounce(SETTLED_MS, this.closed);

  @action async remark({ id, ym, bz }: FollowedListing): Promise<void> {
    const text = await this.own(askText)({
      title: t('设置"{name}"备注', { name: toDisplayDomain(ym) }),
      hint: t('请输入域名备注'),
      value: bz,
      max: Math.max(LONGEST, bz.length),
    });
    if (text === undefined) return;
    say(await orReload(this.own(editRemark)(ym, text), () => this.listings.refresh()));
    this.listings.patch(id, { bz: text });
  }

  @action async operate(chosen: readonly FollowedListing[]): Promise<void> {
    const ids = chosen.map(({ id }) => id).filter(Boolean);
    const operate = await this.own(askOne)({
      批量购买: () =>
        ids.length > 0
          ? this.own(open)(buyConfirm, { list: ids, key: 'id', mode: '' })
          : toast(t('暂无数据')),
      批量取消: () => this.unfollow(ids),
      批量导出: () =>
        this.own(open)(
          batchExport,
          chosen.map(({ ym }) => ym),
        ),
    });
    await operate?.();
  }

  private async unfollow(ids: readonly string[]): Promise<void> {
    if (!(await this.own(ask)(t('确定要批量取消关注的域名吗？')))) return;
    say(await orReload(this.own(unfollowListings)(ids), () => this.listings.refresh()), t('取消成功'));
    this.later.run(() => this.listings.refresh());
  }
}

export default page(FollowedListingsLogic, function FollowedListingsPage({ logic }) {
  const { listings, states } = logic;
  return (
    <Page
      title={<ListSearch of={listings} by="sou" hint={t('搜索我关注的一口价域名')} />}
      action={{ text: t('一口价'), onTap: () => open(allListings, {}) }}
    >
      <ListHead of={listings}>
        <Row gap={12}>
          <ListChoice of={listings} by="zt" all={t('状态')} choices={states} />
          <ListOrder of={listings} by="order" orders={SORTS} />
        </Row>
      </ListHead>
      <List
        of={listings}
        row={(listing) => <FollowedRow listing={listing} logic={logic} />}
        batch={{
          text: t('批量操作'),
          none: t('请至少选择一条数据！'),
          onTap: (chosen) => logic.operate(chosen),
        }}
      />
      <SideTab open={logic.expanded} onTap={() => (logic.expanded = !logic.expanded)} />
    </Page>
  );
});

interface FollowedRowProps {
  readonly listing: FollowedListing;
  readonly logic: FollowedListingsLogic;
}

function FollowedRow({ listing, logic }: FollowedRowProps) {
  const { id, ym, qian, zt_txt, uid, dpurl, gxsj, bz } = listing;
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
                    {bz || '--'} <Picture of={icRemarkEdit} size={14} />
                  </Link>
                ),
                wide: true,
              },
            ]
          : []
      }
    >
      <Tag tone={followedTone(listing)}>{hkString(zt_txt)}</Tag>
    </DomainRow>
  );
}
