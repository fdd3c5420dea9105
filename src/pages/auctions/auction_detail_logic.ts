import {
  type AuctionDetail,
  bid,
  getAuctionDetail,
  getBidRecords,
  offlineBidState,
  toggleFollow,
  toggleHide,
  updateRemark,
} from '#/api/auctions/auctions';
import { setOfflineBid } from '#/api/bids/bids';
import { nowInChina } from '#/base/dates';
import { toDisplayDomain } from '#/base/domain_names';
import { Failure, SessionEnded } from '#/base/failure';
import { t } from '#/base/i18n';
import { amountText, isAtLeast, parseAmount } from '#/base/money';
import { myBidsChanged, ownBidChanged, sessionStarted, signedInAgain } from '#/base/topics';
import { PageLogic } from '#/navigation';
import { Refused } from '#/network/request';
import { isForeground } from '#/platform/device';
import { trackEvent } from '#/services/analytics';
import { requireSignIn, user } from '#/services/user';
import {
  action,
  Countdown,
  derived,
  type LoadOptions,
  poll,
  reloadIfUnknown,
  Resource,
  state,
  watch,
} from '#/state';
import {
  askText,
  escapeHtml,
  inTone,
  requirePrice,
  sendAndReload,
  showAnswer,
  showConfirm,
  toast,
} from '#/ui';
import { askBudget, bidRules } from '#/views/bid_rules';
import { OwnBid } from './own_bid';
import { allAuctions } from './routes';
import { askWechatReminders } from './wechat_reminders';

/**
 * Why the app loads the auction, for example because the user has pulled down the page (`pullRefresh`). The server
 * expects the reason in the request.
 */
type Reason =
  | 'init'
  | 'pullRefresh'
  | 'rightRefresh'
  | 'periodRefresh'
  | 'waitEndRefresh'
  | 'stopRefresh'
  | 'remark'
  | 'chujia';
/** The reasons for which the app reloads the auction automatically. These loads show no toast if they fail. */
const BY_ITSELF: readonly Reason[] = ['periodRefresh', 'waitEndRefresh', 'stopRefresh'];

/**
 * The milliseconds between two automatic reloads of the auction. The app reloads it in this way while the server hasn't
 * closed an auction whose time is over, and after a bid that got no reply.
 */
const WAIT_MS = 5000;

interface Auction extends AuctionDetail {
  /** When the auction ends, as a value of `performance.now()`. */
  readonly ends: number;
  /** When the app has asked the server for this auction, by `performance.now()`. */
  readonly askedAt: number;
  /** The value of `sessionStarted.count` at that time. */
  readonly session: number;
  readonly loadedAt: Date;
}

/** The argument of the page is the id of the auction, or its domain. */
export class AuctionDetailLogic extends PageLogic<string> {
  readonly auction = new Resource({
    load: (options) => this.load(options),
    // If the session has expired, the server replies as to a visitor, without the user's balance and bid. Only the
    // request for `records` then fails, and so starts the automatic sign-in.
    reloadOn: [signedInAgain],
  });
  /** The bids in the auction. `null` if the user isn't signed in, because only signed-in users can see the bids. */
  readonly records = new Resource({
    load: async (options) =>
      user.isSignedIn ? getBidRecords.with({ ...options, quiet: true })(this.id, this.last) : null,
  });
  readonly ownBid = new OwnBid(() => this.auction.value);
  readonly countdown = new Countdown(this.closeSignal, (left) => this.tick(left));
  /**
   * The amount of a bid that got no reply. The server may have accepted this bid, so the user can't bid again until the
   * auction has reloaded.
   */
  @state accessor unsure: string | undefined = undefined;
  @state accessor showsAgentInfo = true;
  @state private accessor isGone = false;
  private next: Reason = 'init';
  private last: Reason = 'init';

  override onOpen(): void {
    if (user.isSignedIn) void user.getOverview(); // loads `isAgent`, because agents see more details
    watch(
      () => this.auction.value,
      (auction) => auction && this.take(auction),
      this.closeSignal,
    );
    // While the page is visible, it shows whether an earlier bid has succeeded.
    watch(
      () => (this.hidden ? undefined : this.auction.value),
      (auction) => {
        if (auction) void bid.resolveUnconfirmed([auction.id], auction.askedAt);
      },
      this.closeSignal,
    );
    watch(
      () => this.isGone && !this.hidden,
      (leaves) => {
        if (leaves) this.replace(allAuctions);
      },
      this.closeSignal,
    );
    watch(
      () => this.isClosed,
      (isClosed) => {
        if (isClosed) void this.loadResult();
      },
      this.closeSignal,
    );
    // Reloads the auction when the page becomes visible again. A request that is still running is replaced, because its
    // reply may be out of date.
    this.onVisible(() => this.auction.value && this.refresh('periodRefresh'));
    this.every(WAIT_MS, () => {
      if (this.isClosing) void this.refreshByItself('waitEndRefresh');
    });
  }

  @derived get isWon(): boolean {
    const { zt, iflx, sysj } = this.auction.value ?? {};
    return zt === 1 && iflx === 1 && sysj === 0;
  }
  /** Whether the time is over, but the server hasn't closed the auction yet. The server may still extend the time. */
  @derived get isClosing(): boolean {
    return this.auction.value?.zt === 0 && this.countdown.secondsLeft === 0;
  }
  /** Whether the time is over, and the server has closed the auction. */
  @derived private get isClosed(): boolean {
    return !!this.auction.value?.zt && this.countdown.secondsLeft === 0;
  }

  // --- Loading ---

  refresh(reason: Reason): Promise<void> {
    this.next = reason;
    return this.auction.refresh();
  }
  private async refreshByItself(reason: Reason): Promise<void> {
    if (!this.auction.isRefreshing) await this.refresh(reason);
  }

  /** Called when the server has closed the auction. Loads its final state. */
  private async loadResult(): Promise<void> {
    await this.refresh('stopRefresh');
    if (this.isWon) trackEvent('domain_auction_success', { label: 'times' });
  }

  private get id(): string {
    return this.auction.value?.id.trim() || this.args.trim();
  }

  private async load(options: LoadOptions): Promise<Auction> {
    [this.last, this.next] = [this.next, 'pullRefresh'];
    if (!this.id) throw new Failure(t('竞价ID错误，请刷新后重试'));
    const quiet = options.quiet || !!this.unsure || BY_ITSELF.includes(this.last);
    const session = sessionStarted.count;
    let askedAt = performance.now();
    const canRetry = () => {
      askedAt = performance.now(); // a retry restarts the measurement of the time
      return true;
    };
    try {
      const found = await getAuctionDetail.with({ ...options, quiet, canRetry })(this.id, this.last);
      if (!found.ym) throw new Failure(t('加载失败'));
      // The server sends the remaining seconds (`sysj`). The app assumes that the server has read its clock halfway
      // between the request and the reply.
      const ends = (askedAt + performance.now()) / 2 + found.sysj * 1000;
      return { ...found, ends, askedAt, session, loadedAt: nowInChina() };
    } catch (error) {
      if (error instanceof Refused && error.message.includes('竞价信息不存在')) {
        if (quiet && !this.isGone) showAnswer(error.reply);
        this.isGone = true;
      }
      throw error;
    }
  }

  private take({ ends }: Auction): void {
    this.ownBid.renew();
    this.countdown.set((ends - performance.now()) / 1000);
    // After a sign-in, `records` load again by themselves, but only once. Otherwise, the app would sign in without end if
    // the server also rejects the new session.
    if (!(this.records.failure instanceof SessionEnded)) this.records.isStale = true;
  }

  /**
   * Called each second with the remaining seconds. Reloads the auction every 20 seconds in the last ten minutes, and
   * every 10 seconds in the last five.
   */
  private tick(left: number): void {
    if (this.hidden || !isForeground.value || this.auction.value?.zt === 1) return;
    const isDue = left > 300 ? left <= 600 && left % 20 === 0 : left % 10 === 0;
    if (isDue) void this.refreshByItself('periodRefresh');
  }

  // --- Bidding ---

  /**
   * Reads the amount before the dialogs open. If the auction reloads meanwhile, the app still sends what the user has
   * confirmed.
   */
  @action async bid(): Promise<void> {
    await requireSignIn();
    // After an expired session, the page can still show the reply for a visitor. It doesn't say whether the user has
    // already paid for the right to bid.
    const auction = await this.auction.getOrLoad(({ session }) => session === sessionStarted.count);
    const { id, ownBid } = this;
    if (auction.zt === 1 || this.unsure) return;
    const { mode, isPaid, amount, frozen, wrong } = ownBid;
    if (wrong) return toast(wrong);
    if (auction.yd === 0) requirePrice(auction.cr_qian);
    if (auction.yd === 0 && !(await this.whileOpen(agreesToFee)(auction.cr_qian))) return;
    if (
      !(await (isPaid
        ? this.whileOpen(agreesToBudget)(amount)
        : this.whileOpen(agreesToProxy)(amount, frozen)))
    )
      return;

    const sending = this.whileOpen(bid.with({ onlyCode1: true }))(id, amount, { isActualPaidMode: isPaid });
    const answer = await reloadIfUnknown(sending, () => this.learn(id, amount));
    showAnswer(answer);
    const isDone = answer.code === 1;
    if (isDone) ownBid.took(mode);
    await this.refresh('chujia');
    if (isDone) ownBidChanged.publish(id);
    const key = this.auction.value?.yd === 1 ? 'domain_auction' : 'domain_rush_auction';
    trackEvent(key, { label: 'times1' });
    trackEvent(key, { label: isDone ? 'success' : 'fail' });
  }

  /**
   * Called when a bid got no reply. Tries to reload the auction until this succeeds. Until then the user can't bid
   * again, because the server may have accepted the first bid.
   */
  private async learn(id: string, amount: string): Promise<void> {
    const before = this.auction.value?.ends;
    this.unsure = amount;
    await poll({
      request: () => this.refresh('chujia'),
      isDone: () => this.isGone || this.auction.value?.ends !== before,
      intervalMs: WAIT_MS,
      signal: this.closeSignal,
    });
    this.unsure = undefined;
    ownBidChanged.publish(id);
  }

  // --- Follow, hide, reminders and remark ---

  @action async follow(): Promise<void> {
    const gz = this.auction.value?.gz === 1 ? 0 : 1;
    showAnswer(
      await reloadIfUnknown(this.whileOpen(toggleFollow)(this.id, gz === 1), () => this.refresh('remark')),
    );
    this.auction.patch({ gz });
    ownBidChanged.publish(this.id);
    trackEvent('domain_ykj_follow', { label: 'times' });
  }

  @action async hide(): Promise<void> {
    await requireSignIn();
    const isyc = this.auction.value?.isyc === 1 ? 0 : 1;
    showAnswer(
      await reloadIfUnknown(this.whileOpen(toggleHide)(this.id, isyc === 1), () => this.refresh('remark')),
    );
    this.auction.patch({ isyc });
    myBidsChanged.publish();
  }

  @action async remind(): Promise<void> {
    await requireSignIn();
    if (this.auction.value) await this.whileOpen(askWechatReminders)(this.auction.value);
  }

  @action async editRemark(): Promise<void> {
    await requireSignIn();
    const { value: auction } = this.auction;
    if (!auction) return;
    const remark = await this.whileOpen(askText)({
      kind: 'text',
      shape: 'dialog',
      title: t('修改备注'),
      placeholder: t('请输入需要修改的备注'),
      value: auction.bz_sc,
    });
    if (remark === undefined) return;
    await sendAndReload(this.whileOpen(updateRemark)(auction.ym, remark), () => this.refresh('remark'));
  }

  // --- Offline bids: the server bids while the user is away ---

  @action async toggleOffline(): Promise<void> {
    const { value: auction } = this.auction;
    if (!auction) return;
    if (offlineBidState(auction) === 'unOpen') await this.changeBudget();
    else await this.endOffline();
  }

  @action async changeBudget(): Promise<void> {
    await requireSignIn();
    const { ym = '', lxjj_zdcj } = this.auction.value ?? {};
    const budget = await this.whileOpen(askBudget)({
      title: t('修改({name})预算', { name: toDisplayDomain(ym) }),
      value: String(lxjj_zdcj || ''),
      validate: (typed) => (isAtLeast(parseAmount(typed), 1) ? undefined : t('请输入最高预算')),
    });
    if (budget !== undefined) await this.sendOfflineBid(budget);
  }

  @action async endOffline(): Promise<void> {
    await requireSignIn();
    if (await this.whileOpen(showConfirm)(t('确定要取消离线竞价？'), { title: t('离线竞价提示') }))
      await this.sendOfflineBid(undefined);
  }

  /** Sets the budget for the offline bid. Without a budget, ends the offline bid. */
  private async sendOfflineBid(budget: string | undefined): Promise<void> {
    const { id } = this;
    const refresh = () => this.refresh('remark');
    const answer = await reloadIfUnknown(this.whileOpen(setOfflineBid)(id, budget), refresh);
    showAnswer(answer);
    if (answer.code === 1) ownBidChanged.publish(id);
    await refresh();
  }
}

const strong = (amount: string | number): string =>
  inTone('error', `<b>${escapeHtml(amountText(parseAmount(String(amount))))}</b>`);

/** If the user has no right to bid yet, the first bid also buys this right. Asks the user to agree to the fee. */
function agreesToFee(fee: string): Promise<boolean> {
  const lines = [
    t('确认闯入竞价吗？这将会直接扣除{fee}元。', { fee: strong(fee) }),
    inTone(
      'error',
      t('[只有您最后得标此域名，那么才会退还这{fee}元，否则不退]', { fee: escapeHtml(amountText(fee)) }),
    ),
    t('[并且您当前看到的价格可能并非最新价格，请知晓！]'),
  ];
  return showConfirm(lines.join('<br>'), { title: t('闯入确认'), align: 'start' });
}

const agreesTo = (bid: string): Promise<boolean> =>
  showConfirm(`${bid}<br>${bidRules()}`, { title: t('出价确认'), align: 'start' });

const agreesToBudget = (amount: string): Promise<boolean> =>
  agreesTo(
    t('您确定要以最高预算{amount}元出价吗？将在预算范围内用最低能领先的价格进行出价！', {
      amount: strong(amount),
    }),
  );

const agreesToProxy = (amount: string, frozen: number): Promise<boolean> =>
  agreesTo(
    t('您确定要出价{amount}元吗？我们将冻结您{frozen}元？如出价后又被他人超价，系统会自动解除您的金额！', {
      amount: strong(amount),
      frozen: strong(frozen),
    }),
  );
