import { getBalance } from '#/api/account/account';
import { getRechargeOffer } from '#/api/funds/recharge';
import { type ListingToBuy, loadListingsToBuy } from '#/api/market/buying';
import { missingFrom } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { amountText, isPriceKnown, parseAmount, sum, sumOfKnown } from '#/base/money';
import { uniqueByDomain } from '#/base/unique_by_domain';
import { PageLogic } from '#/navigation';
import { showCustomerService } from '#/services/customer_service';
import { requireUnprotected } from '#/services/require_unprotected';
import { tradeTerms } from '#/services/trade_terms';
import { action, derived, type LoadOptions, PagedList, Resource, state } from '#/state';
import { askEither, Consent, inTone, showConfirm, toast } from '#/ui';
import type { PaymentMethod } from '#/views/payment_methods';
import { recharge } from '../funds/routes';
import type { PurchaseParams } from './params';
import { buyResult } from './routes';

/** The highest amount of one payment by WeChat, in yuan. */
const MOST_BY_WECHAT = 100_000;

export class BuyConfirmLogic extends PageLogic<PurchaseParams> {
  /** The listings to buy, the user's balance and the available payment methods. */
  readonly order = new Resource({ load: (options) => this.load(options) });
  readonly listings = new PagedList({ rows: () => this.order.value?.listings ?? [], key: ({ id }) => id });
  readonly consent = new Consent(tradeTerms);
  @state accessor way: PaymentMethod = 'balance';
  @state accessor expanded = false;
  /** Whether `balance` is out of date: the user has opened the recharge page, and the new balance hasn't loaded yet. */
  private isBalanceOld = false;

  /** The listings that the page buys: all with a known price. */
  @derived get priced(): readonly ListingToBuy[] {
    return this.listings.rows.filter(({ qian }) => isPriceKnown(qian));
  }
  /** The total price of the listings in `priced`. Undefined if no price is known. */
  @derived get total(): number | undefined {
    return this.priced.length > 0 ? sumOfKnown(this.priced.map(({ qian }) => qian)) : undefined;
  }
  /** How much money the user has to add to the balance. */
  @derived get missing(): number {
    const { value } = this.order;
    return value && this.total !== undefined ? Math.max(0, sum([this.total, -value.balance])) : 0;
  }

  private async load(options: LoadOptions) {
    const { list, key, names } = this.args;
    const wanted = list.filter((each) => each.trim());
    const [found, { zfb, wx }, { kqian }] = await Promise.all([
      loadListingsToBuy(wanted, key || 'id', options),
      getRechargeOffer.with({ ...options, loading: undefined })(),
      getBalance.with(options)(),
    ]);
    const ways: readonly PaymentMethod[] = [
      'balance',
      ...(zfb === '1' ? (['aliPay'] as const) : []),
      ...(wx === '1' ? (['wx'] as const) : []),
    ];
    const listings = uniqueByDomain(found, ({ id }) => id);
    const leftOut = missingFrom(listings, list).map((each) => names?.[list.indexOf(each)] ?? each);
    return { listings, leftOut, ways, balance: parseAmount(kqian)! }; // `kqian` exists: otherwise, `getBalance` throws
  }

  @action async remove({ id }: ListingToBuy): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('确定删除此条记录吗？')))) return;
    this.order.patch({ listings: this.listings.rows.filter((listing) => listing.id !== id) });
  }

  @action async buy(): Promise<void> {
    if (this.order.loading) return toast(t('加载中...'));
    if (this.listings.rows.length === 0) return toast(t('暂无数据'));
    if (this.consent.missing) return toast(this.consent.missing);
    const { total, way } = this;
    if (total === undefined) return toast(t('暂未获取到价格，请稍后再试！'));
    if (this.isBalanceOld) await this.readBalance();
    if (way !== this.way) return;
    const { missing } = this;
    if (way !== 'balance' || missing > 0) return this.recharge(missing || total);
    const list = this.priced;
    await requireUnprotected(this);
    this.replace(buyResult, { list });
  }

  /**
   * Opens the recharge page again and again, until the balance is high enough or the user stops. Once the balance is
   * high enough, it becomes the selected payment method. The purchase itself only starts when the user taps the button
   * again.
   */
  private async recharge(first: number): Promise<void> {
    if (!(await this.mayRecharge(first))) return;
    for (let amount = first; ; amount = this.missing) {
      this.isBalanceOld = true;
      if (!(await this.openRecharge(amount))) return;
      await this.readBalance();
      if (this.missing === 0) return;
      if (!(await this.whileOpen(showConfirm)(t('您的余额不足，请充值再继续操作，是否充值？')))) return;
    }
  }

  /** Opens the recharge page. Then asks the user whether they have recharged, and returns the answer. */
  private async openRecharge(amount: number): Promise<boolean> {
    await this.open(recharge, { type: this.way, payAmount: String(amount) });
    const answer = await this.whileOpen(askEither)(t('您是否已完成充值？'), {
      cancel: `${t('充值遇到问题')}?`,
      ok: t('已完成充值'),
    });
    if (answer === false) await this.whileOpen(showCustomerService)();
    return answer === true;
  }

  private async readBalance(): Promise<void> {
    const { kqian } = await this.whileOpen(getBalance.with({ loading: '' }))();
    this.isBalanceOld = false;
    this.order.patch({ balance: parseAmount(kqian)! });
    if (this.missing === 0) this.way = 'balance';
  }

  private mayRecharge(amount: number): boolean | Promise<boolean> {
    if (this.way === 'aliPay')
      return this.whileOpen(showConfirm)(
        t('当前需充值:￥{amount}元,是否确定开始充值?', { amount: inTone('error', amountText(amount)) }),
      );
    const isTooMuch = this.way === 'wx' && amount > MOST_BY_WECHAT;
    if (isTooMuch) toast(t('抱歉，充值金额超过微信单笔限额(10万元)，请使用其它充值方式！'));
    return !isTooMuch;
  }
}
