import { getBalance } from '#/api/account/account';
import { getPageText, type RechargeChannel } from '#/api/contents';
import {
  getRechargeOffer,
  getWechatPayment,
  openRechargeOrder,
  openSorviOrder,
  type RechargedAccount,
} from '#/api/funds/recharge';
import { roundUpToYuan } from '#/base/bids';
import { t } from '#/base/i18n';
import { isAtLeast, parseAmount } from '#/base/money';
import { byBrand, currentBrand, settings } from '#/base/settings';
import { webLink } from '#/base/web_links';
import { PageLogic } from '#/navigation';
import { openUrl } from '#/platform/launcher';
import { pay, type Payment } from '#/platform/payment_plugin';
import { trackEvent } from '#/services/analytics';
import { user } from '#/services/user';
import { action, derived, type LoadOptions, poll, Resource, state, Validator } from '#/state';
import { Consent, showAlert, showWhile, toast } from '#/ui';
import { PaymentMethod } from '#/views/payment_methods';
import { webview } from '../web/routes';
import { WechatQrDialog } from './wechat_qr_dialog';

/**
 * Korvan's payment methods, in the order in which the page shows them. Each has the call that creates an order, and the
 * app in which the user pays.
 */
const KORVAN_WAYS = {
  aliPay: { openOrder: openRechargeOrder.aliPay, app: 'alipay' },
  wx: { openOrder: openRechargeOrder.wx, app: 'wechat' },
  huabei: { openOrder: openRechargeOrder.huabei, app: 'alipay' },
} as const;
type KorvanWay = keyof typeof KORVAN_WAYS;

/**
 * Sorvi's payment methods, in the order in which the page shows them. The value says where the user pays.
 * `openSorviOrder` creates the orders for all methods.
 */
const SORVI_WAYS = {
  aliPay: 'browser',
  antom: 'browser',
  wx: 'wechat',
  wechat: 'qrCode',
  paypal: 'browser',
  bitPay: 'browser',
  bank: 'browser',
} as const;
type SorviWay = keyof typeof SORVI_WAYS;

type Way = KorvanWay | SorviWay;
const ways = (): readonly Way[] =>
  Object.keys(byBrand<object>({ korvan: KORVAN_WAYS, sorvi: SORVI_WAYS })) as Way[];

async function loadOffer(options: LoadOptions) {
  const isSorvi = currentBrand() === 'sorvi';
  const { data } = isSorvi ? await getPageText.with(options)('zftd') : { data: null };
  const offer = await getRechargeOffer.with(options)();
  const { uid, zh } = await user.getOverview();
  const { alipayChannels: aliPay = [], digitalChannels: bitPay = [] } = data ?? {};
  const channels: Partial<Record<Way, readonly RechargeChannel[]>> = { aliPay, bitPay };
  const isOn = (way: Way) => offer.xz !== '1' && offer[PaymentMethod[way].value] === '1';
  return {
    ways: ways().filter(isOn),
    channels,
    /** The user's own account, with the ids that the brand's payment server expects. */
    account: isSorvi ? { uid: offer.uid, email: offer.email } : { uid: String(uid), email: zh },
  };
}

const POLL_MS = 2000;

/** Returns the message for the result of a payment. */
const saying = (end: Payment): string =>
  ({
    paid: byBrand({ korvan: t('充值成功'), sorvi: t('充值成功！') }),
    unknown: t('正在处理中...'),
    failed: t('充值失败'),
  })[end];

interface RechargeArgs {
  readonly type?: string;
  readonly payAmount?: string;
}

export class RechargeLogic extends PageLogic<RechargeArgs> {
  readonly offer = new Resource({ load: loadOffer });
  readonly balance = new Resource({
    load: (options) => getBalance.with({ ...options, quiet: true })(), // a failed `offer` already shows a toast
  });
  /** The amount in whole yuan. Starts with the amount from the link, rounded up. */
  @state accessor money = String(roundUpToYuan(this.args.payAmount ?? '') || '');
  readonly consent = new Consent(
    () => [{ text: t('《在线充值服务协议》'), url: webLink('chargePage') }],
    () => t('请阅读并同意') + t('《在线充值服务协议》'),
  );
  /** Whether the money goes to another account. */
  @state accessor forFriend = false;
  @state accessor uid = '';
  @state accessor email = '';
  @state private accessor chosenWay: string | undefined = this.args.type;
  @state private accessor chosenChannel: string | undefined = undefined;

  readonly rules = new Validator({
    uid: () => this.forFriend && !this.uid.trim() && t('请输入代充账户ID'),
    email: () => this.forFriend && !this.email.trim() && t('请输入代充账户邮箱'),
    money: () => !isAtLeast(parseAmount(this.money), 1) && t('请输入充值金额'),
  });

  /**
   * Reloads the balance each time the page becomes visible. Many payments are made in another app or page, and only the
   * balance shows their result.
   */
  override async onOpen(): Promise<void> {
    this.onVisible(() => this.balance.refresh());
    const { uid, zh } = await user.getOverview();
    this.uid ||= String(uid);
    this.email ||= zh;
  }

  @derived get way(): Way | undefined {
    const { ways = [] } = this.offer.value ?? {};
    return ways.find((way) => way === this.chosenWay) ?? ways[0];
  }
  @derived get channels(): readonly RechargeChannel[] {
    return (this.way && this.offer.value?.channels[this.way]) ?? [];
  }
  @derived get channel() {
    return this.channels.find(({ payChannelId }) => payChannelId === this.chosenChannel) ?? this.channels[0];
  }

  /** Selects another payment method and its first channel. */
  chooseWay(way: PaymentMethod): void {
    if (way === this.way) return;
    this.chosenWay = way;
    this.chosenChannel = undefined;
  }
  chooseChannel(id: string): void {
    this.chosenChannel = id;
  }

  @action async submit(): Promise<void> {
    if (this.consent.missing) return toast(this.consent.missing);
    const { way, offer, forFriend } = this;
    if (!offer.value) return offer.refreshIfIdle(); // loads the payment methods first, so that the user sees them
    if (!way) return toast(t('暂无可选数据！'));
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const account = forFriend ? { uid: this.uid.trim(), email: this.email.trim() } : offer.value.account;
    const end = await (currentBrand() === 'korvan'
      ? this.payKorvan(way as KorvanWay, account)
      : this.paySorvi(way as SorviWay, account));
    void this.balance.refresh();
    if (!end) return;
    await showAlert(saying(end));
    if (end !== 'failed') this.close();
  }

  // `payKorvan()` and `paySorvi()` return the result of the payment. They return undefined if the app can't learn the
  // result, so that only the new balance shows it. If the user closes the page before the order is created, nothing is
  // paid.

  private async payKorvan(way: KorvanWay, account: RechargedAccount): Promise<Payment | undefined> {
    const { openOrder, app } = KORVAN_WAYS[way];
    const { ALIPay, WXPay } = await openOrder.with({ signal: this.closeSignal })(this.money, account);
    const attributes = { charge_way: app === 'wechat' ? '1' : '0', is_friendly: this.forFriend };
    trackEvent('online_charge', { label: 'times1' });
    trackEvent('online_charge', { label: 'times', attributes });
    switch (app) {
      case 'wechat':
        return this.payInWeChat(WXPay);
      case 'alipay':
        return pay(ALIPay.orderString, settings.APP_SCHEME_ALIPAY);
    }
  }

  private async paySorvi(way: SorviWay, account: RechargedAccount): Promise<Payment | undefined> {
    const td = this.channel?.payChannelId ?? PaymentMethod[way].value;
    const { id, url } = await this.whileOpen(openSorviOrder)(this.money, account, td);
    switch (SORVI_WAYS[way]) {
      case 'wechat':
        return this.payInWeChat(url);
      case 'browser':
        await this.whileOpen(openUrl)(url);
        return undefined;
      case 'qrCode':
        return this.payByQrCode(id, url);
    }
  }

  private async payByQrCode(id: string, url: string): Promise<Payment | undefined> {
    const paid = await this.whileOpen(showWhile)(<WechatQrDialog code={url} />, (signal) =>
      poll({
        request: (signal) => getWechatPayment.with({ signal })(id),
        isDone: ({ code }) => code === 1,
        intervalMs: POLL_MS,
        signal,
      }),
    );
    return paid && 'paid';
  }

  /**
   * Opens WeChat to pay. `address` is a link to the WeChat app, a web page that leads there, or the path of such a page
   * on the API server.
   */
  private async payInWeChat(address: string): Promise<undefined> {
    if (!address) return;
    const isLink = /^(?!https?:)[a-z][\w+.-]*:/i.test(address);
    const url = /^http/i.test(address) ? address : settings.API_URL + address.replace(/^\/+/, '');
    const isMissing = isLink
      ? !(await this.whileOpen(openUrl)(address))
      : await this.open(webview, { url, handlewechatopenfail: '1' });
    if (isMissing) toast(t('您还没有安装微信！'));
  }
}
