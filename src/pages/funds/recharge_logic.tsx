import { accountYuE } from '#/api/account/account';
import { getPageJson } from '#/api/contents';
import {
  charge,
  type ChargeAccount,
  type ChargeTypeData,
  doCharge,
  getChargeType,
  wechatPayRes,
} from '#/api/funds/recharge';
import { amount } from '#/base/record';
import { flavor, settings } from '#/base/settings';
import { t } from '#/base/texts';
import { webLink } from '#/base/web_links';
import { open, PageLogic } from '#/navigation';
import { openUrlString } from '#/platform/launcher';
import { type Payment, pay } from '#/platform/payment_plugin';
import { AccountPayType } from '#/services/business_types';
import { traceEvent } from '#/services/usage_events';
import { user } from '#/services/user';
import { type LoadManner, action, derived, Loaded, poll, Rules, state } from '#/state';
import { Consent, showWhile, tell, toast } from '#/ui';
import { webview } from '../web/routes';
import { rechargeHistory } from './routes';
import { WechatQrDialog } from './wechat_qr_dialog';

/** The ways that a brand has, in the order in which it shows them. */
const WAYS = {
  koRvan: ['aliPay', 'wx', 'huabei'],
  soRvi: ['aliPay', 'antom', 'wx', 'wechat', 'paypal', 'bitPay', 'bank'],
} as const satisfies Readonly<Record<string, readonly AccountPayType[]>>;

const isOpen = (offer: ChargeTypeData, way: AccountPayType): boolean => {
  const { value } = AccountPayType[way];
  return offer.xz !== '1' && value in offer && offer[value as keyof ChargeTypeData] === '1';
};

async function loadOffer(manner: LoadManner) {
  const sorvi = flavor() === 'soRvi';
  const { data } = sorvi ? await getPageJson.with(manner)('zftd') : { data: null };
  const offer = await getChargeType.with(manner)();
  const channels = { aliPay: data?.alipayChannels, bitPay: data?.digitalChannels };
  const ways: readonly AccountPayType[] = WAYS[flavor()];
  return {
    account: { uid: offer.uid, email: offer.email },
    ways: ways.filter((way) => isOpen(offer, way)),
    channelsOf: (way?: AccountPayType) => channels[way as keyof typeof channels] ?? [],
  };
}

const POLL_MS = 2000;
const PAID: Readonly<Record<Payment, string>> = {
  paid: '充值成功',
  unknown: '正在处理中...',
  failed: '充值失败',
};

interface RechargeArgs {
  readonly type?: string;
  readonly payAmount?: string;
}

export class RechargeLogic extends PageLogic<RechargeArgs> {
  readonly offer = new Loaded({ load: loadOffer });
  readonly balance = new Loaded({ load: accountYuE });
  @state accessor money = String(Math.floor(amount(this.args.payAmount)) || '');
  readonly consent = new Consent(
    () => [{ text: t('《在线充值服务协议》'), url: webLink('chargePage') }],
    () => t('请阅读并同意') + t('《在线充值服务协议》'),
  );
  /** The money goes to another account. */
  @state accessor forFriend = false;
  @state accessor uid = String(user.userInfo?.uid ?? '');
  @state accessor email = user.userInfo?.zh ?? '';
  @state private accessor chosenWay: string | undefined = this.args.type;
  @state private accessor chosenChannel: string | undefined = undefined;

  readonly rules = new Rules({
    uid: () => this.forFriend && !this.uid.trim() && t('请输入代充账户ID'),
    email: () => this.forFriend && !this.email.trim() && t('请输入代充账户邮箱'),
    money: () => !(Number(this.money) > 0) && t('请输入充值金额'),
  });

  @derived get way(): AccountPayType | undefined {
    const { ways = [] } = this.offer.value ?? {};
    return ways.find((way) => way === this.chosenWay) ?? ways[0];
  }
  @derived get channels() {
    return this.offer.value?.channelsOf(this.way) ?? [];
  }
  @derived get channel() {
    return this.channels.find(({ payChannelId }) => payChannelId === this.chosenChannel) ?? this.channels[0];
  }

  chooseWay(way: AccountPayType): void {
    [this.chosenWay, this.chosenChannel] = [way, undefined];
  }
  chooseChannel(id: string): void {
    this.chosenChannel = id;
  }

  @action async showHistory(): Promise<void> {
    await open(rechargeHistory, { index: 0 });
    await this.balance.refresh();
  }

  @action async submit(): Promise<void> {
    if (this.consent.missing) return toast(this.consent.missing);
    const { way, offer, forFriend } = this;
    if (!way) return;
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    const account = forFriend ? { uid: this.uid.trim(), email: this.email.trim() } : offer.value!.account;
    await (flavor() === 'koRvan' ? this.payKorvan(way, account) : this.paySorvi(way, account));
    void this.balance.refresh();
  }

  private async payKorvan(way: AccountPayType, account: ChargeAccount): Promise<void> {
    const order = await doCharge[AccountPayType[way].value as keyof typeof doCharge](this.money, account);
    const attributes = { charge_way: way === 'wx' ? '1' : '0', is_friendly: this.forFriend };
    traceEvent('online_charge', { label: 'times1' });
    traceEvent('online_charge', { label: 'times', attributes });
    if (way === 'wx') return this.payInWeb(order.WXPay);
    const end = await pay(order.ALIPay.orderString, settings.APP_SCHEME_ALIPAY);
    void this.balance.refresh();
    await tell(t(PAID[end]));
    if (end !== 'failed') this.close();
  }

  private async paySorvi(way: AccountPayType, account: ChargeAccount): Promise<void> {
    const td = this.channel?.payChannelId ?? AccountPayType[way].value;
    const { id, url } = await charge(this.money, account, td);
    if (way === 'wx') return this.payInWeb(url);
    if (way !== 'wechat') {
      await openUrlString(url);
      return;
    }
    const paid = await showWhile(<WechatQrDialog code={url} />, (until) =>
      poll({
        ask: (signal) => wechatPayRes.with({ signal })(id),
        isDone: ({ code }) => code === 1,
        ms: POLL_MS,
        until,
      }),
    );
    if (!paid) return;
    void this.balance.refresh();
    await tell(t('充值成功！'));
    this.close();
  }

  /** WeChat is opened by a page of the web, or at once by a link. */
  private async payInWeb(address: string): Promise<void> {
    if (!address) return;
    const isPage = !/^[a-z][\w+.-]*:/i.test(address) || /^https?:/i.test(address);
    const url = isPage && !/^http/i.test(address) ? settings.API_URL + address : address;
    const missing = isPage
      ? await open(webview, { url, handlewechatopenfail: '1' })
      : !(await openUrlString(url)) && /^weixin:/i.test(url);
    if (missing) toast(t('您还没有安装微信！'));
  }
}
