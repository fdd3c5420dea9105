import {
  getBuyerSurcharges,
  getFormerCosts,
  getFormerReservePrices,
  type ListingDraft,
  LONG_SELL,
} from '#/api/selling/publish';
import { getOwnShop } from '#/api/shops/own_shop';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { changedPrice, getSalePriceByBuyerPrice, ListingPriceKind } from '#/base/listing_price';
import { decimal, digits } from '#/base/record';
import { sleep } from '#/base/sleep';
import { uniqueByDomain } from '#/base/unique_by_domain';
import { PageLogic } from '#/navigation';
import { tradeTerms } from '#/services/trade_terms';
import { action, PagedList, Resource, RowValidator, state } from '#/state';
import {
  askAmount,
  askConsent,
  Checkbox,
  Column,
  Consent,
  requireSelection,
  showActionSheet,
  showConfirm,
  Text,
  toast,
  withLoading,
} from '#/ui';
import { askNewPrices } from '#/views/ask_new_prices';
import { importPrices } from '#/views/import_prices';
import { groupNames } from './groups';
import { applyTo, buyerPrice, editable, numberIn, wholeYuan } from './listing_edit';
import type { ListingDraftsParams } from './params';
import { buildPriceWarningItems, PriceWarnings } from './price_warnings';
import { listingEdit, listingResult } from './routes';

/** The lowest price for a buyer: 1 yuan, plus the minimum fee of 3 yuan. */
const LEAST_FOR_BUYER = 4;

const NOT_CHOSEN = '-99';
/** How long `submit` waits for the settings of the shop. */
const SHOP_MS = 3000;

const keyOf = ({ id, ym }: ListingDraft): string => `${id} ${toCompareKey(ym)}`;

/**
 * The fields that can be filled in with earlier amounts: the cost `zu` and the price `qian`. Only empty fields are
 * filled in.
 */
const IMPORTS = {
  zu: { what: 'cost', field: 'zu', find: getFormerCosts },
  qian: { what: 'reserve', field: 'qian', find: getFormerReservePrices, read: wholeYuan },
} as const;

export class ListingDraftsLogic extends PageLogic<ListingDraftsParams> {
  readonly isPublish = this.args.czfs === '1';
  /** If a domain was entered several times, only its first price counts. */
  readonly rows = new PagedList<ListingDraft>({
    rows: uniqueByDomain(this.args.data, keyOf).map((row) => this.begun(row)),
    key: keyOf,
  });
  /** The buyer's fee, as a fraction of the price. */
  readonly fee = new Resource({ load: getBuyerSurcharges });
  /**
   * The user's shop. If the seller lowers a price by at least `jgbl` percent, the page shows a warning. If the shop
   * can't be loaded, no error is shown, because the account may have no shop.
   */
  private readonly shop = new Resource({
    load: (options) => getOwnShop.with({ ...options, quiet: true })(),
  });
  readonly groups = groupNames();
  /** The keys of the rows that the last price warning was about. */
  @state private accessor warned: readonly string[] = [];
  readonly rules = new RowValidator(this.rows, {
    fee: ({ ym, sxf_cd }) =>
      !sxf_cd && t('请选择域名：{domain}的手续费承担', { domain: toDisplayDomain(ym) }),
    price: ({ ym, qian }) =>
      numberIn(qian) < 1 && t('请输入域名：{domain}的价格', { domain: toDisplayDomain(ym) }),
    period: ({ ym, period }) =>
      (!period || period.id === NOT_CHOSEN) &&
      t('请输入域名：{domain}的出售周期', { domain: toDisplayDomain(ym) }),
  });
  @state accessor isSynPut = false;
  private readonly consent = new Consent(tradeTerms);

  override onOpen(): void {
    this.rows.selection.toggleAll();
    void this.shop.refresh();
  }

  private begun(row: ListingDraft): ListingDraft {
    const isOpen = !row.period || row.period.id === NOT_CHOSEN;
    return { ...editable(row), period: this.isPublish && isOpen ? LONG_SELL : row.period };
  }

  private get threshold(): number {
    return decimal(this.shop.value?.jgbl);
  }

  /** Whether the last price warning was about this row, and the row still has a price that needs a warning. */
  isWarned(row: ListingDraft): boolean {
    return (
      this.warned.includes(this.rows.key(row)) &&
      this.rows.selection.has(row) &&
      buildPriceWarningItems([row], this.threshold).length > 0
    );
  }

  // --- One row ---

  setPrice(row: ListingDraft, qian: string): void {
    this.rows.patch(this.rows.key(row), { qian });
  }
  step(row: ListingDraft, more: boolean): void {
    this.setPrice(row, String(Math.max(1, numberIn(row.qian) + (more ? 1 : -1))));
  }

  /**
   * Asks what the buyer should pay, and sets the seller's price accordingly. If this exact amount isn't possible, uses
   * the next lower amount.
   */
  @action async setBuyerPrice(row: ListingDraft): Promise<void> {
    const fd = await this.fee.getOrLoad();
    const now = buyerPrice(row, fd);
    if (now === undefined) return;
    const typed = await this.whileOpen(askAmount)({
      title: t('买家购买价格'),
      placeholder: t('请输入买家购买价格'),
      value: now ? String(now) : '',
      ok: t('完成'),
      maxLength: 9,
      validate: (text) =>
        numberIn(text) !== now && numberIn(text) < LEAST_FOR_BUYER ? t('请输入正确的价格') : undefined,
    });
    if (typed === undefined || numberIn(typed) === now) return;
    const { sxf_cd } = row;
    this.setPrice(row, String(getSalePriceByBuyerPrice(numberIn(typed), { sxf_cd, fd })));
  }

  @action async edit(row: ListingDraft): Promise<void> {
    const edit = await this.open(listingEdit, row);
    if (edit) this.rows.patch(this.rows.key(row), applyTo(edit, row, this.fee.value));
  }

  @action async openToAll(row: ListingDraft): Promise<void> {
    if (await this.whileOpen(showConfirm)(t('确定取消定向一口价吗？')))
      this.rows.patch(this.rows.key(row), { dx_uid: '' });
  }

  @action async remove(row: ListingDraft): Promise<void> {
    if (await this.whileOpen(showConfirm)(t('您确定要删除吗？'))) this.rows.remove(this.rows.key(row));
  }

  // --- All selected rows ---

  @action async changeMany(): Promise<void> {
    const selected = requireSelection(this.rows);
    const hasDirected = !this.isPublish && selected.some(({ dx_uid }) => digits(dx_uid) > 0);
    const change = await this.whileOpen(showActionSheet)({
      仅批量修改出售价格: () => this.changePrices(),
      批量修改全部内容: () => this.editMany(),
      ...(hasDirected && { 批量取消定向一口价: () => this.openManyToAll() }),
    });
    await change?.();
  }

  private async changePrices(): Promise<void> {
    const types = Object.keys(ListingPriceKind) as ListingPriceKind[];
    const asked = await this.whileOpen(askNewPrices)({
      // The buyer's price can only be set if the fee is known.
      types: types.filter((type) => type !== 'buyPrice' || this.fee.value),
      none: t('请输入正确的价格'),
    });
    if (asked) this.applyBatchPriceChange(asked.type, asked.value);
  }

  applyBatchPriceChange(type: ListingPriceKind, value: number): void {
    const fd = this.fee.value ?? 0;
    // If the new price is the cost plus a surcharge, domains without a known cost are skipped. Otherwise, their price
    // would be only the surcharge.
    const isSkipped = ({ zu }: ListingDraft) => type.startsWith('cost') && numberIn(zu) <= 0;
    const skipped = this.rows.selection.selected.filter(isSkipped).length;
    if (skipped > 0) toast(t('已跳过{count}个没有成本价格的域名', { count: skipped }));
    this.rows.updateSelected((row) => {
      if (isSkipped(row)) return row;
      const [price, cost] = [numberIn(row.qian), numberIn(row.zu)];
      const now =
        type === 'buyPrice'
          ? getSalePriceByBuyerPrice(value, { sxf_cd: row.sxf_cd, fd })
          : changedPrice(type, value, { price, cost, fd });
      return { ...row, qian: String(now) };
    });
  }

  private async editMany(): Promise<void> {
    const edit = await this.open(listingEdit);
    if (!edit) return;
    if (edit.buyPrice) await this.fee.getOrLoad();
    this.rows.updateSelected((row) => applyTo(edit, row, this.fee.value));
  }

  private async openManyToAll(): Promise<void> {
    if (await this.whileOpen(showConfirm)(t('确定批量取消定向一口价吗？')))
      this.rows.updateSelected((row) => applyTo({ isForAll: true }, row));
  }

  @action async import(): Promise<void> {
    requireSelection(this.rows);
    const field = await this.whileOpen(showActionSheet)({
      一键导入成本: 'zu',
      一键导入释放拍卖保留价: 'qian',
    } as const);
    if (field) await this.importPrices(field);
  }

  importPrices(field: keyof typeof IMPORTS): Promise<void> {
    return importPrices<'zu' | 'qian', ListingDraft>(this, this.rows, IMPORTS[field]);
  }

  // --- Submitting ---

  @action async submit(): Promise<void> {
    const selected = requireSelection(this.rows);
    const wrong = this.rules.validate(selected);
    if (wrong) return toast(wrong);
    // Waits for the shop, because its settings say when to warn about a lowered price. If the shop can't be loaded, the
    // listings are sent without these warnings.
    if (!this.shop.value)
      await withLoading('', Promise.race([this.shop.refreshIfIdle(), sleep(SHOP_MS, this.closeSignal)]));
    if (this.closeSignal.aborted) return;

    const warnings = buildPriceWarningItems(selected, this.threshold);
    this.warned = warnings.map(({ row }) => this.rows.key(row));
    const options = { title: t('重要提示'), cancel: t('修改出售价格'), ok: t('确认提交') };
    if (warnings.length > 0 && !(await this.whileOpen(showConfirm)(<PriceWarnings of={warnings} />, options)))
      return this.rows.scrollTo(this.warned[0]!);
    if (!(await this.agrees())) return;
    if (
      !this.isPublish &&
      !(await this.whileOpen(showConfirm)(<PutOnSaleToo logic={this} />, { title: t('重要提示') }))
    )
      return;
    const operation = this.isPublish ? 'publish' : 'update';
    this.replace(listingResult, { operation, list: selected, isSynPut: !this.isPublish && this.isSynPut });
  }

  private agrees(): Promise<boolean> {
    const title = (
      <>
        {t('您确定要对域名进行发布吗？')}
        <br />
        {t('一旦卖出无法反悔？')}
      </>
    );
    return this.whileOpen(askConsent)(
      <Text tone="subtitle">{t('注意: 域名出售后系统会自动把域名转移给买家,无需卖家再次确认')}</Text>,
      { title, of: this.consent },
    );
  }
}

const PutOnSaleToo = ({ logic }: { readonly logic: ListingDraftsLogic }) => (
  <Column gap={10} align="center">
    <Text tone="error" size={16} align="center">
      {t('如果您的域名已经下架并且开启了保价，系统会强制同步上架。您是否确定操作？')}
    </Text>
    <Checkbox checked={logic.isSynPut} onTap={() => (logic.isSynPut = !logic.isSynPut)}>
      {t('同步上架')}
    </Checkbox>
  </Column>
);
