/*
 * Loads one shop together with a paged list of its listings, and carries out sorting, filtering,
 * bookmarking, buying and exporting. The shop has to arrive before the listings, because its `px`
 * setting supplies the order that the list is requested with. A hidden seller has no details to
 * load, so such a shop gets an empty value and the list is found through `dpurl`. Purchases and
 * changes made elsewhere reach the page through subscriptions that end with its close signal.
 */
import { getListings, type Listing } from '#/api/market/listings';
import { collectShop, getShop, uncollectShop } from '#/api/shops/shops';
import { Cancelled, Failure } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import { listingsBought } from '#/base/topics';
import { PageLogic } from '#/navigation';
import { syncListings } from '#/services/listing_sync';
import { requireSignIn } from '#/services/user';
import {
  action,
  derived,
  type LoadOptions,
  PagedList,
  reloadIfUnknown,
  Resource,
  state,
  watch,
} from '#/state';
import { showActionSheet, showAnswer, toast } from '#/ui';
import { purchaseOf } from '../market/params';
import { buyConfirm } from '../market/routes';
import { batchExport } from '../portfolio/routes';
import { shopSearch } from './routes';

interface Args {
  /** The seller's id. It contains stars if the seller hides it. */
  readonly dpid?: string;
  readonly dpurl?: string;
}

const order = (code: string, label: string) => ({ code, label, title: label });
type Order = ReturnType<typeof order>;

/** The sort orders with the server's codes. The user can't change their direction. */
export const ORDERS: readonly Order[] = [
  order('0', '默认'),
  order('3', '域名价格'),
  order('5', '发布时间'),
  order('7', '注册时间'),
  order('37', '到期时间'),
  order('1', '域名长度'),
  order('11', '百度权重'),
  order('13', '百度收录'),
  order('33', '谷歌收录'),
  order('27', '百度反链'),
  order('9', '搜狗PR'),
  order('25', '搜狗收录'),
  order('21', '网站外链'),
  order('17', '域名估价'),
  order('19', '域名排序'),
  order('23', '建站历史评分'),
  order('29', '建站历史年龄'),
  order('39', '终端数量'),
  order('999', '随机展示'),
];

export class ShopHomeLogic extends PageLogic<Args> {
  /**
   * Field initialisers run from top to bottom. `isHidden`, `tao` and the query of `listings` read
   * the fields above them, so these declarations can't be reordered.
   */
  private readonly dpid = this.args.dpid ?? '';
  /** Whether the seller hides their id. Then only the listings can be loaded, not the details of the shop. */
  private readonly isHidden = this.dpid.includes('*') && !!this.args.dpurl;
  /** Identifies the shop in requests for its listings. URL-encoded. */
  private readonly tao = encodeURIComponent(this.isHidden ? this.args.dpurl! : this.dpid);

  readonly shop = new Resource({ load: (options) => this.loadShop(options) });
  readonly listings = new PagedList<Listing, JsonObject>({
    load: async (paging, filter, options) => {
      // The default order of the listings is a setting of the shop, so the shop must be loaded first.
      if (!this.shop.value) await this.shop.refreshIfIdle();
      // Without a shop the default order is unknown, so the list fails with the shop's own
      // failure. If the shop has none, the load counts as cancelled.
      if (!this.shop.value) throw this.shop.failure ?? new Cancelled();
      // `jgpx` comes after the spread, so the current order wins over a `jgpx` in the filter.
      return getListings.with(options)(paging, { ...filter, jgpx: this.order.code });
    },
    key: ({ id }) => String(id),
    query: { tao: this.tao },
    pageSize: 20,
  });
  @state private accessor chosen: Order | undefined = undefined;

  @derived get order(): Order {
    // The user's choice comes first, then the setting of the shop, then the first entry. With `px`
    // '5' and no choice, the result is the entry for '5'. A code that isn't in `ORDERS`, or a
    // hidden shop without `data`, gives '0'.
    const usual = this.shop.value?.data?.px;
    return this.chosen ?? ORDERS.find(({ code }) => code === usual) ?? ORDERS[0]!;
  }

  override onOpen(): void {
    // After a lost connection, the shop loads again by itself, but a failed list doesn't.
    const reloadListings = (hasShop: boolean) => {
      // A list that hasn't failed is left alone, so rows that are already loaded stay in place.
      if (hasShop && this.listings.failed) void this.listings.refresh();
    };
    watch(() => !!this.shop.value, reloadListings, this.closeSignal);
    syncListings(this.listings, this.closeSignal);
    listingsBought.subscribe((bought) => {
      // `tj` belongs to the value of the shop and not to `listings`, so bought domains have to be
      // removed from it separately.
      const { tj = [] } = this.shop.value ?? {};
      this.shop.patch({ tj: tj.filter(({ id }) => !bought.includes(id)) });
    }, this.closeSignal);
  }

  private async loadShop(options: LoadOptions) {
    // The object counts as a loaded value although `data` is null. That lets the check in
    // `listings` pass, and the list loads in the default order.
    if (this.isHidden) return { data: null, tj: [] };
    // With `returnRefusal` a refusal arrives as a reply, so a `code` below 1 can be handled here
    // with a message and by closing the page.
    const { code, msg, data, tj } = await getShop.with({ ...options, returnRefusal: true })(this.dpid);
    if (code >= 1) return { data, tj };
    toast(tServer(msg) || t('没有找到指定的店铺'));
    this.close();
    // The throw keeps the resource from taking `undefined` as a loaded shop after the page has
    // closed.
    throw new Failure(msg);
  }

  async sort(wanted: Order): Promise<void> {
    // The choice must be stored before the list is refined. `load` overwrites `jgpx` with
    // `order.code`, so the other way round it could still request the old order.
    this.chosen = wanted;
    await this.listings.refine({ tao: this.tao, jgpx: wanted.code });
  }

  @action async toggleCollect(): Promise<void> {
    await requireSignIn();
    // Read after the sign-in, which can take a while, so that the toggle starts from the current
    // value.
    const { value } = this.shop;
    if (!value?.data) return;
    // 1 means collected. Any other value of `sc` makes the tap collect the shop.
    const collects = value.data.sc !== 1;
    const turn = collects ? this.whileOpen(collectShop) : this.whileOpen(uncollectShop);
    const reply = await reloadIfUnknown(turn(this.dpid), () => this.shop.refresh());
    // Changes only the flag in the loaded value, so a known success needs no second request: 1
    // becomes 0, anything else becomes 1.
    this.shop.patch({ data: { ...value.data, sc: collects ? 1 : 0 } });
    showAnswer(reply, collects ? t('已收藏') : t('已取消收藏'));
  }

  async search(): Promise<void> {
    // `tao` is already URL-encoded, and the search page passes it on as it is.
    await this.open(shopSearch, { tao: this.tao, jgpx: this.order.code });
  }

  async chooseOperation(selected: readonly Listing[]): Promise<void> {
    const names = selected.map(({ ym }) => ym);
    // The sheet returns the function of the chosen entry, which runs after the sheet is done.
    // Without a choice there is nothing to call.
    const operation = await this.whileOpen(showActionSheet)({
      批量购买: () => this.open(buyConfirm, purchaseOf(selected)),
      批量导出: () => this.open(batchExport, names),
    });
    await operation?.();
  }
}
