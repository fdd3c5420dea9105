/*
 * Holds the state of the form that orders domains: the domains, the channel, the optional fields
 * and the consent. For a single domain, typing starts a delayed check on the server, and the reply
 * can suggest a channel or lower the quoted deposit to 0. Several domains aren't checked. `submit`
 * validates, requires the sign-in, loads the channels, copies the entered values and asks for
 * confirmation, in this order, before it hands the orders to `placeBackorders`.
 */
import {
  type BackorderCheck,
  type Channel,
  checkBackorder,
  getBackorderGroups,
  placeBackorder,
  shouldUseMatchedChannel,
} from '#/api/backorders/orders';
import { getCollectedNames } from '#/api/portfolio/follows';
import { Debounce } from '#/base/debounce';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import { nonBlankLines } from '#/base/plain_text';
import { PageLogic } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import { requireSignIn, user } from '#/services/user';
import { action, derived, type LoadOptions, Resource, state, Validator } from '#/state';
import { Consent, escapeHtml, inTone, requirePrice, showAnswer, showConfirm, toast } from '#/ui';
import { BackorderedDomains } from './backordered_domains';
import { channelName, ChannelOffer } from './channel_offer';
import { backorderTerms, placeBackorders } from './place_backorders';
import { backorderChannel } from './routes';

/**
 * Keeps the name next to the reply, so that `status` can tell whether the reply belongs to the
 * current text. `status` is missing if nothing was asked or the reply can't be used.
 */
interface Found {
  readonly name: string;
  readonly status?: BackorderCheck;
}

/** How long after the last key press the app asks the server about the typed domain. */
const TYPED_MS = 500;

export class BackorderDomainsLogic extends PageLogic<readonly string[]> {
  readonly domains = new BackorderedDomains(this.args, [this, placeBackorder]);
  readonly channels = new ChannelOffer();
  readonly groups = new Resource({ load: getBackorderGroups });
  readonly consent = new Consent(backorderTerms, () => t('请先阅读并同意《域名预订抢注服务协议》！'));
  readonly rules = new Validator({ domains: () => this.domains.all.length === 0 && t('域名不能为空！') });
  @state accessor isRemarkOpen = false;
  @state accessor remark = '';
  @state accessor groupId = '';
  @state accessor budget = '';
  private readonly found = new Resource({ load: (options) => this.find(options) });
  private readonly later = new Debounce(TYPED_MS, this.closeSignal);
  private collected: readonly string[] | undefined;

  override onOpen(): void {
    if (user.isSignedIn) void user.getOverview(); // loads `isAgent`: only agents can set a budget
    void this.found.refresh();
  }

  // --- The domains ---

  /**
   * The typed domain, which the app checks. Empty if the user orders several domains, because the app doesn't check
   * those.
   */
  @derived get name(): string {
    return this.domains.isBatch ? '' : this.domains.text.trim();
  }
  /** The server's reply about the typed domain. Undefined until it has arrived. */
  @derived get status(): BackorderCheck | undefined {
    const { value } = this.found;
    // If the user changes "a.com" to "b.com", the old reply stops counting at once, not only when
    // the new reply arrives after the pause of 500 ms.
    return value?.name === this.name ? value.status : undefined;
  }

  typeOne(text: string): void {
    this.domains.text = text;
    this.later.run(() => void this.found.refresh());
  }

  turn(): void {
    this.domains.turn();
    // Checks without the typing delay. If `name` is empty now, `find` replaces the old reply
    // without a request.
    void this.found.refresh();
  }

  private async find(options: LoadOptions): Promise<Found> {
    const { name } = this;
    if (!name) return { name };
    const status = await checkBackorder.with(options)(name);
    // The text has changed during the request. Returning here keeps an outdated reply from showing
    // an error or changing the channel.
    if (name !== this.name) return { name };
    if (status.code !== 1) {
      showAnswer({ msg: status.msg }, t('服务异常'));
      return { name };
    }
    if (shouldUseMatchedChannel(status)) this.channels.want(status.td);
    return { name, status };
  }

  /** Replaces the typed domains with the domains that the user has collected, if there are any. */
  @action async importCollected(): Promise<void> {
    await requireSignIn();
    // Loads the collection once per page: later taps reuse the list, even an empty one. If the
    // request throws, nothing is assigned, so the next tap tries again.
    this.collected ??= nonBlankLines(await this.whileOpen(getCollectedNames)()).map(toDisplayDomain);
    if (this.collected.length > 0) this.domains.replace(this.collected);
    toast(t('已导入{count}个域名！', { count: this.collected.length }));
  }

  // --- The other fields ---

  toggleRemark(): void {
    this.isRemarkOpen = !this.isRemarkOpen;
    // Clears both texts whenever the section opens or closes, so a remark or budget that is no
    // longer visible isn't sent.
    [this.remark, this.budget] = ['', ''];
  }

  @action async chooseChannel(): Promise<void> {
    await requireSignIn();
    const chosen = await this.open(backorderChannel, {
      data: this.channels.chosen?.id ?? '',
      isEdit: '0',
    });
    if (chosen) this.channels.want(chosen.id);
  }

  /**
   * Reads the channel and the deposit before the dialog opens. If the server suggests another channel meanwhile, the
   * app still orders what the user has confirmed.
   */
  @action async submit(): Promise<void> {
    const wrong = this.rules.validate() ?? this.consent.missing;
    if (wrong) return toast(wrong);
    await requireSignIn();
    await this.channels.getOrLoad();
    const channel = this.channels.chosen;
    if (!channel) return toast(t('请选择预订通道'));
    const terms = {
      channelId: channel.id,
      remark: this.remark.trim(),
      groupId: this.groupId,
      budget: this.budget.trim(),
    };
    const orders = this.domains.all.map((domain) => ({ domain, ...terms }));
    // The dialog quotes no deposit if the check has returned `mianfei` 1. For several domains
    // `status` is undefined, so the channel's own deposit is quoted.
    const deposit = this.status?.mianfei === 1 ? '0' : channel.qian1;
    requirePrice(channel.qian);
    if (!(await this.whileOpen(showConfirm)(questionFor(channel, deposit)))) return;
    if (terms.budget) await requireUnprotected(this);
    await placeBackorders(this, orders, { text: t('预订中...'), batchSize: 20 });
  }
}

/**
 * The question is HTML, with lines joined by `<br>`. That is why the channel name and the amounts
 * are escaped before they are put into it.
 */
function questionFor(channel: Channel, deposit: string): string {
  const each = (amount: string) =>
    `${inTone('error', `￥${escapeHtml(amountText(amount))}${t('元')}`)}/${t('个')}`;
  const notice = t(
    '域名抢注价格，已经包含了域名的注册费用。如抢注成功，必须在3天内补齐抢注价的全款，如未在规定时限内补款，我们可能封锁您的账户以及域名保证金不退。如抢注失败，我们不收你任何费用，保证金全退还(可提现)！让您安心、放心！确定预订吗？ 一旦预订无法取消哦！',
  );
  return [
    `${t('通道名称：')}[${escapeHtml(channelName(channel))}]`,
    t('通道价格：') + each(channel.qian),
    t('预订保证金：') + each(deposit),
    inTone('subtitle', notice),
  ].join('<br>');
}
