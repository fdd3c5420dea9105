import { followListing, getListings, type Listing } from '#/api/market/listings';
import { toDisplayDomain } from '#/base/domain_names';
import type { MarketListParams } from '#/base/filter/filter_params';
import { filterTypeOf } from '#/base/filter/filter_type';
import { t } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import { captchaClosed, listingFollowed } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { syncListings } from '#/services/listing_sync';
import { purchaseList } from '#/services/purchase_list';
import { ensureSignedIn, openAfterSignIn, requireSignIn } from '#/services/user';
import { action, BatchRun, PagedList, perItem } from '#/state';
import {
  Button,
  Column,
  copyToClipboard,
  escapeHtml,
  Icon,
  Row,
  showActionSheet,
  showAlert,
  showConfirm,
  toast,
  useAutoLoad,
  withBatchProgress,
} from '#/ui';
import { iconDomainCart } from '#/ui/pictures';
import { DomainListFilter } from '#/views/domain_list_filter';
import { ListingRow } from '#/views/listing_row';
import { MarketList } from '#/views/market_list';
import { batchExport } from '../portfolio/routes';
import { purchaseOf } from './params';
import { buyConfirm, buyDomains, purchaseListManage } from './routes';

type Chosen = readonly Listing[];

const followQuietly = followListing.with({ quiet: true });

interface Args {
  /** The kind of listings, as the number of a `FilterType`. By default the fixed-price listings on sale. */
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
  readonly listings = new PagedList<Listing, JsonObject>({
    load: (paging, filter, options) =>
      getListings.with(options)(paging, this.isSold ? { ...filter, zt: '1' } : filter),
    key: ({ id }) => String(id),
    query: this.filter.map,
    pageSize: 50,
  });

  override onOpen(): void {
    syncListings(this.listings, this.closeSignal);
    // The server shows no listings until the captcha is solved.
    captchaClosed.subscribe(() => !this.hidden && this.close(), this.closeSignal);
  }

  @action async showAside(): Promise<void> {
    await this.whileOpen(openAfterSignIn)(purchaseListManage);
  }

  @action async chooseOperation(chosen: Chosen): Promise<void> {
    const names = chosen.map(({ ym }) => ym);
    const operation = await this.whileOpen(showActionSheet)({
      批量购买: () => this.open(buyConfirm, purchaseOf(chosen)),
      批量砍价: () => this.open(buyDomains, { list: names, key: 'ym', mode: 'bargain' }),
      加入购物清单: () => this.putAside(chosen),
      批量关注: () => this.follow(chosen),
      批量复制: () => copyToClipboard(names.join('\n')),
      批量导出: () => this.open(batchExport, names),
    });
    await operation?.();
  }

  private async putAside(chosen: Chosen): Promise<void> {
    await ensureSignedIn();
    toast((await purchaseList.add(...chosen)) ? t('操作成功') : t('失败'));
  }

  private async follow(chosen: Chosen): Promise<void> {
    await requireSignIn();
    if (!(await this.whileOpen(showConfirm)(t('确定执行批量关注吗？')))) return;
    const run = new BatchRun({
      items: chosen,
      send: perItem(async ({ id, ym }: Listing) => {
        await followQuietly(String(id));
        listingFollowed.publish({ id: String(id), ym, followed: true });
        return true;
      }),
      concurrency: 20,
    });
    await withBatchProgress(t('加载中...'), run);
    const failed = run.outcomes.filter(({ state }) => state !== 'answered');
    if (failed.length === 0) return toast(t('批量关注成功'));
    const names = failed.map(({ item }) => escapeHtml(toDisplayDomain(item.ym))).join('、');
    await showAlert(t('以下域名：{names}关注失败，请稍后重试！', { names }), {
      title: t('温馨提示'),
      ok: t('我知道了'),
    });
  }
}

/** Shows the fixed-price listings of the market. `type` selects the listings on sale or the sold listings. */
export default page(AllListingsLogic, function AllListingsPage({ logic }) {
  const { listings, filter, isSold } = logic;
  useAutoLoad(purchaseList);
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
        onTap: (selected) => logic.chooseOperation(selected),
        middle: (
          <Column grow justify="center">
            <Button variant="bare" onTap={() => logic.showAside()}>
              <Row gap={4} justify="center">
                <Icon of={iconDomainCart} size={18} />
                {t('购买清单')}({purchaseList.count})
              </Row>
            </Button>
          </Column>
        ),
      }}
    />
  );
});
