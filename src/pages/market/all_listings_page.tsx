import { followListing, getListings, type Listing } from '#/api/market/listings';
import { toDisplayDomain } from '#/base/domain_names';
import type { MarketListParams } from '#/base/filter_params';
import { filterTypeOf } from '#/base/filter_type';
import type { Source } from '#/base/record';
import { t } from '#/base/texts';
import { captchaClosed, listingFollowed } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { hearOfListings } from '#/services/listing_news';
import { purchaseList } from '#/services/purchase_list';
import { needSignIn, openSignedIn, signedIn } from '#/services/user';
import { action, BatchRun, each, PagedList } from '#/state';
import {
  Column,
  ask,
  askOne,
  Button,
  copy,
  coveredBatch,
  Picture,
  plain,
  Row,
  tell,
  toast,
  useLoading,
} from '#/ui';
import { iconDomainCart } from '#/ui/pictures';
import { DomainListFilter } from '#/views/domain_list_filter';
import { ListingRow } from '#/views/listing_row';
import { MarketList } from '#/views/market_list';
import { batchExport } from '../portfolio/routes';
import { buyConfirm, buyDomains, purchaseListManage } from './routes';

type Chosen = readonly Listing[];

const followQuietly = followListing.with({ quiet: true });

interface Args {
  /** The number of the list. */
  readonly type?: string;
  readonly data?: MarketListParams;
}

export class AllListingsLogic extends PageLogic<Args> {
  readonly type = /^-?\d+$/.test(this.args.type ?? '') ? filterTypeOf(this.args.type!) : 'onePrice';
  readonly isSold = this.type === 'onePriceSuccessRecord';
  readonly filter = new DomainListFilter(this, {
    type: this.type,
    start: this.args.data,
    search: (map) => this.listings.search(map),
  });
  readonly listings = new PagedList<Listing, Source>({
    load: (paging, filter, manner) =>
      getListings.with(manner)(paging, this.isSold ? { ...filter, zt: '1' } : filter),
    key: ({ id }) => String(id),
    query: this.filter.map,
    size: 50,
  });

  override opened(): void {
    hearOfListings(this.listings, this.closed);
    // The server shows nothing to those who don't solve it.
    captchaClosed.follow(() => !this.hidden && this.close(), this.closed);
  }

  @action async showAside(): Promise<void> {
    await this.own(openSignedIn)(purchaseListManage);
  }

  @action async operate(chosen: Chosen): Promise<void> {
    const names = chosen.map(({ ym }) => ym);
    const operate = await this.own(askOne)({
      批量购买: () =>
        this.own(open)(buyConfirm, { list: chosen.map(({ id }) => String(id)), key: 'id', mode: '' }),
      批量砍价: () => this.own(open)(buyDomains, { list: names, key: 'ym', mode: 'bargain' }),
      加入购物清单: () => this.putAside(chosen),
      批量关注: () => this.follow(chosen),
      批量复制: () => copy(names.join('\n')),
      批量导出: () => this.own(open)(batchExport, names),
    });
    await operate?.();
  }

  private async putAside(chosen: Chosen): Promise<void> {
    await signedIn();
    toast((await purchaseList.add(...chosen)) ? t('操作成功') : t('失败'));
  }

  private async follow(chosen: Chosen): Promise<void> {
    await needSignIn();
    if (!(await this.own(ask)(t('确定执行批量关注吗？')))) return;
    const run = new BatchRun({
      items: chosen,
      send: each(async ({ id, ym }: Listing) => {
        await followQuietly(String(id));
        listingFollowed.send({ id: String(id), ym, followed: true });
        return true;
      }),
      together: 20,
    });
    await coveredBatch(t('加载中...'), run);
    const failed = run.outcomes.filter(({ state }) => state !== 'answered');
    if (failed.length === 0) return toast(t('批量关注成功'));
    const names = failed.map(({ item }) => plain(toDisplayDomain(item.ym))).join('、');
    await tell(t('以下域名：{names}关注失败，请稍后重试！', { names }), {
      title: t('温馨提示'),
      ok: t('我知道了'),
    });
  }
}

/** All that is on sale at fixed prices, or was sold. */
export default page(AllListingsLogic, function AllListingsPage({ logic }) {
  const { listings, filter, isSold } = logic;
  useLoading(purchaseList);
  return (
    <MarketList
      title={t('域名一口价')}
      of={listings}
      filter={filter}
      queries="price"
      row={(item, expanded) => (
        <ListingRow item={item} of={listings} expanded={expanded} canOpenShop showBuy={!isSold} />
      )}
      batch={{
        text: t('批量操作'),
        disabled: isSold,
        onTap: (chosen) => logic.operate(chosen),
        middle: (
          <Column grow at="center">
            <Button look="bare" onTap={() => logic.showAside()}>
              <Row gap={4} at="center">
                <Picture of={iconDomainCart} size={18} />
                {t('购买清单')}({purchaseList.count})
              </Row>
            </Button>
          </Column>
        ),
      }}
    />
  );
});
