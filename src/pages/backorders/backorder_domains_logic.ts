import {
  placeBackorder,
  type BackorderCheck,
  type Channel,
  checkBackorder,
  getBackorderGroups,
  shouldUseMatchedChannel,
} from '#/api/backorders/orders';
import { getCollectedNames } from '#/api/portfolio/follows';
import { checkNotProtected } from '#/api/security/protection';
import { Debounce } from '#/base/debounce';
import { toDisplayDomain } from '#/base/domain_names';
import { filledLines } from '#/base/lines';
import { t } from '#/base/texts';
import { open, PageLogic } from '#/navigation';
import { needSignIn, user } from '#/services/user';
import { action, derived, Loaded, type LoadManner, Rules, state } from '#/state';
import { ask, Consent, inTone, plain, say, toast, needPrice } from '#/ui';
import { BackorderedDomains } from './backordered_domains';
import { channelName, ChannelOffer } from './channel_offer';
import { backorderTerms, placeBackorders } from './place_backorders';
import { backorderChannel } from './routes';

interface Found {
  readonly name: string;
  readonly status?: BackorderCheck;
}

/** How long the user has stopped typing a domain before the server is asked about it. */
const TYPED_MS = 500;

export class BackorderDomainsLogic extends PageLogic<readonly string[]> {
  readonly domains = new BackorderedDomains(this.args, [this, placeBackorder]);
  readonly channels = new ChannelOffer();
  readonly groups = new Loaded({ load: getBackorderGroups });
  readonly consent = new Consent(backorderTerms, () => t('请先阅读并同意《域名预订抢注服务协议》！'));
  readonly rules = new Rules({ domains: () => this.domains.all.length === 0 && t('域名不能为空！') });
  @state accessor isRemarkOpen = false;
  @state accessor remark = '';
  @state accessor groupId = '';
  @state accessor budget = '';
  private readonly found = new Loaded({ load: (manner) => this.find(manner), until: this.closed });
  private readonly later = new Debounce(TYPED_MS, this.closed);
  private collected: readonly string[] | undefined;

  override opened(): void {
    if (user.isLogin) void user.info(); // agents have a budget
    void this.found.refresh();
  }

  // --- The domains ---

  /** The one in the field; many are not asked about. */
  @derived get name(): string {
    return this.domains.isBatch ? '' : this.domains.text.trim();
  }
  /** What can be done with it, as soon as that is known. */
  @derived get status(): BackorderCheck | undefined {
    const { value } = this.found;
    return value?.name === this.name ? value.status : undefined;
  }

  typeOne(text: string): void {
    this.domains.type(text);
    this.later.run(() => void this.found.refresh());
  }

  turn(): void {
    this.domains.turn();
    void this.found.refresh();
  }

  private async find(manner: LoadManner): Promise<Found> {
    const { name } = this;
    if (!name) return { name };
    const status = await checkBackorder.with(manner)(name);
    if (name !== this.name) return { name };
    if (status.code !== 1) {
      say({ msg: status.msg }, t('服务异常'));
      return { name };
    }
    if (shouldUseMatchedChannel(status)) this.channels.want(status.td);
    return { name, status };
  }

  /** Takes the domains that the user has put by. */
  @action async importCollected(): Promise<void> {
    await needSignIn();
    this.collected ??= filledLines(await this.own(getCollectedNames)()).map(toDisplayDomain);
    this.domains.replace(this.collected);
    toast(t('已导入{count}个域名！', { count: this.collected.length }));
  }

  // --- The rest ---

  toggleRemark(): void {
    this.isRemarkOpen = !this.isRemarkOpen;
    [this.remark, this.budget] = ['', ''];
  }

  @action async chooseChannel(): Promise<void> {
    await needSignIn();
    const chosen = await this.own(open)(backorderChannel, {
      data: this.channels.chosen?.id ?? '',
      isEdit: '0',
    });
    if (chosen) this.channels.want(chosen.id);
  }

  /** What the user agrees to is what is sent: until then the server may have named another channel. */
  @action async submit(): Promise<void> {
    const wrong = this.rules.check() ?? this.consent.missing;
    if (wrong) return toast(wrong);
    await needSignIn();
    await this.channels.needed();
    const channel = this.channels.chosen;
    if (!channel) return toast(t('请选择预订通道'));
    const terms = {
      channelId: channel.id,
      remark: this.remark.trim(),
      groupId: this.groupId,
      budget: this.budget.trim(),
    };
    const orders = this.domains.all.map((domain) => ({ domain, ...terms }));
    const deposit = this.status?.mianfei === 1 ? '0' : channel.qian1;
    for (const price of [channel.qian, deposit]) needPrice(price);
    if (!(await this.own(ask)(questionFor(channel, deposit)))) return;
    if (terms.budget) await this.own(checkNotProtected)();
    await placeBackorders(this, orders, { text: t('预订中...'), group: 20 });
  }
}

function questionFor(channel: Channel, deposit: string): string {
  const each = (amount: string) => `${inTone('error', `￥${plain(amount)}${t('元')}`)}/${t('个')}`;
  const notice = t(
    '域名抢注价格，已经包含了域名的注册费用。如抢注成功，必须在3天内补齐抢注价的全款，如未在规定时限内补款，我们可能封锁您的账户以及域名保证金不退。如抢注失败，我们不收你任何费用，保证金全退还(可提现)！让您安心、放心！确定预订吗？ 一旦预订无法取消哦！',
  );
  return [
    `${t('通道名称：')}[${plain(channelName(channel))}]`,
    t('通道价格：') + each(channel.qian),
    t('预订保证金：') + each(deposit),
    inTone('subtitle', notice),
  ].join('<br>');
}
