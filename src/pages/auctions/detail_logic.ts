import {
  type BidingDetailsData,
  doChujia,
  getCjRecord,
  getDetails,
  lxjjZtEnum,
  toggleFollow,
  toggleHide,
  updateRemark,
} from '#/api/auctions/auctions';
import { actualPaidInitialPrice, minBidPrice, setJjChujia, step } from '#/api/bids/bids';
import { type BidMode, stepped, wholeYuan } from '#/base/bids';
import { toDisplayDomain } from '#/base/domain_names';
import { Failure } from '#/base/failure';
import { amountOf, percentOf, showAmount } from '#/base/money';
import { t } from '#/base/texts';
import { MyBiddingTabChangeEvent, OfflineBidCheckItemRefreshEvent } from '#/base/topics';
import { PageLogic } from '#/navigation';
import { Refused } from '#/network/request';
import { traceEvent } from '#/services/usage_events';
import { checkUserIsLogin, user } from '#/services/user';
import { action, Countdown, derived, follow, Loaded, type LoadManner, orReload, poll, state } from '#/state';
import { ask, askText, inTone, plain, say, toast } from '#/ui';
import { askBudget, bidRules } from '#/views/bid_rules';
import { dbAllDomains } from './routes';
import { showWxReminder } from './wx_reminder';

/** Why the auction is loaded, as the server wants to know. */
type Reason =
  | 'init'
  | 'pullRefresh'
  | 'rightRefresh'
  | 'periodRefresh'
  | 'waitEndRefresh'
  | 'stopRefresh'
  | 'remark'
  | 'chujia';
/** The user didn't ask for these, and hears nothing when they fail. */
const BY_ITSELF: readonly Reason[] = ['periodRefresh', 'waitEndRefresh', 'stopRefresh'];

/** Between two questions after the end, until the server has closed the auction, and after a bid without an answer. */
const WAIT_MS = 5000;
/** An amount isn't replaced while it is typed. */
const TYPING_MS = 5000;

interface Auction extends BidingDetailsData {
  /** When it ends, by `performance.now()`. */
  readonly ends: number;
  readonly loadedAt: Date;
}

/** A link names an auction by its id, the hall by its domain. */
export class BiddingDetailLogic extends PageLogic<string> {
  readonly auction = new Loaded({ load: (manner) => this.load(manner), until: this.closed });
  /** Nothing for a visitor. */
  readonly records = new Loaded({
    load: async (manner) =>
      user.isLogin ? getCjRecord.with({ ...manner, quiet: true })(this.id, this.last) : null,
    until: this.closed,
  });
  readonly countdown = new Countdown(this.closed, (left) => this.tick(left));
  /** A bid to which no answer came: until the auction has loaded again, nobody knows whether it counts. */
  @state accessor unsure: string | undefined = undefined;
  @state accessor showsAgentInfo = true;
  @state private accessor isGone = false;
  @state private accessor chosenMode: BidMode = 'proxy';
  /** What the user has typed; other amounts follow the auction. */
  @state private accessor typed: Readonly<Partial<Record<BidMode, string>>> = {};
  private typedAt = -Infinity;
  private next: Reason = 'init';
  private last: Reason = 'init';

  override opened(): void {
    if (user.isLogin) void user.info(); // agents see more
    follow(
      () => this.auction.value,
      (auction) => auction && this.take(auction),
      this.closed,
    );
    follow(
      () => this.isGone && !this.hidden,
      (leaves) => {
        if (leaves) this.replace(dbAllDomains);
      },
      this.closed,
    );
    follow(
      () => this.isWon,
      (isWon) => {
        if (isWon) traceEvent('domain_auction_success', { label: 'times' });
      },
      this.closed,
    );
    this.whenSeen(() => this.auction.value && this.refreshByItself('periodRefresh'));
    this.every(WAIT_MS, () => this.isClosing && this.refreshByItself('waitEndRefresh'));
  }

  @derived get isWon(): boolean {
    const { zt, iflx, sysj } = this.auction.value ?? {};
    return zt === 1 && iflx === 1 && sysj === 0;
  }
  /** Its time is over, but the server may still prolong it. */
  @derived get isClosing(): boolean {
    return this.auction.value?.zt === 0 && this.countdown.left === 0;
  }

  // --- Loading ---

  refresh(reason: Reason): Promise<void> {
    this.next = reason;
    return this.auction.refresh();
  }
  private async refreshByItself(reason: Reason): Promise<void> {
    if (!this.auction.loading) await this.refresh(reason);
  }

  private get id(): string {
    return this.auction.value?.id.trim() || this.args.trim();
  }

  private async load(manner: LoadManner): Promise<Auction> {
    [this.last, this.next] = [this.next, 'pullRefresh'];
    if (!this.id) throw new Failure(t('竞价ID错误，请刷新后重试'));
    const quiet = manner.quiet || !!this.unsure || BY_ITSELF.includes(this.last);
    const sent = performance.now();
    try {
      const found = await getDetails.with({ ...manner, quiet })(this.id, this.last);
      if (!found.ym) throw new Failure(t('加载失败'));
      // The time that is left was right halfway between the question and its answer.
      const ends = (sent + performance.now()) / 2 + found.sysj * 1000;
      return { ...found, ends, loadedAt: new Date() };
    } catch (error) {
      if (error instanceof Refused && error.message.includes('竞价信息不存在')) {
        if (quiet) say(error.reply);
        this.isGone = true;
      }
      throw error;
    }
  }

  private take({ ends }: Auction): void {
    const isTyping = performance.now() - this.typedAt < TYPING_MS;
    if (!isTyping && Number(this.typed.proxy ?? Infinity) < this.least) this.type(undefined, 'proxy');
    this.countdown.set((ends - performance.now()) / 1000);
    this.records.stale = true;
  }

  /** Loads the more often the nearer the end is. */
  private tick(left: number): void {
    if (this.hidden || this.auction.value?.zt === 1) return;
    const isDue = left > 300 ? left <= 600 && left % 20 === 0 : left % 10 === 0;
    if (isDue) void this.refreshByItself(left === 0 ? 'stopRefresh' : 'periodRefresh');
  }

  // --- The amount ---

  @derived get canSwitch(): boolean {
    const { ifsjchu, yd } = this.auction.value ?? {};
    return user.isAgent && ifsjchu === 1 && yd !== 0;
  }
  @derived get mode(): BidMode {
    return this.canSwitch ? this.chosenMode : 'proxy';
  }
  /** In whole yuan, as it stands in the field. */
  @derived get amount(): string {
    const { value: auction } = this.auction;
    const usual = () => {
      if (!auction) return '';
      return String(
        this.mode === 'proxy' ? this.least : wholeYuan(actualPaidInitialPrice(auction, auction.zdqian)),
      );
    };
    return this.typed[this.mode] ?? usual();
  }
  /** The least that a proxy takes. */
  @derived get least(): number {
    return Math.max(1, this.auction.value ? minBidPrice(this.auction.value) : 0);
  }
  /** What a bid by proxy keeps back of the user's money. */
  @derived get frozen(): number {
    return percentOf(Number(this.amount), (this.auction.value?.bzj ?? 0) * 100, Math.ceil);
  }

  /** A budget is dropped by turning to the other way; an amount for the proxy stays. */
  chooseMode(mode: BidMode): void {
    this.type(undefined, 'actual_paid');
    this.chosenMode = mode;
  }

  type(text: string | undefined, mode = this.mode): void {
    this.typed = { ...this.typed, [mode]: text };
    this.typedAt = text === undefined ? -Infinity : performance.now();
  }

  stepAmount(more: boolean): void {
    const { value: auction } = this.auction;
    if (!auction) return;
    const { amount, mode, least } = this;
    const isPaid = mode === 'actual_paid';
    // Below the price of the moment there is nothing to gain.
    const isLow = !more && !isPaid && amountOf(auction.qian) >= Number(amount);
    const next = stepped(amount, more, { step: isLow ? 0 : step(auction), least: 0 });
    if (more || isPaid || Number(next) >= least) return this.type(next);
    this.type(String(least));
    toast(t('出价不能低于最低出价价格'));
  }

  /** The keyboard was put away. */
  endTyping(): void {
    if (this.mode !== 'proxy' || Number(this.amount) >= this.least) return;
    this.type(undefined);
    toast(t('出价不能低于最低出价价格'));
  }

  // --- Bidding ---

  /** Whatever arrives meanwhile, what the user agrees to is what is sent. */
  @action async bid(): Promise<void> {
    await checkUserIsLogin();
    const { id, mode, amount, frozen, unsure } = this;
    const { value: auction } = this.auction;
    if (!auction || auction.zt === 1 || unsure) return;
    const isPaid = mode === 'actual_paid';
    if (isPaid && !amount) return toast(t('请输入最高预算'));
    if (!isPaid && Number(amount) < this.least) return toast(t('出价不能低于最低出价价格'));
    if (auction.yd === 0 && !(await agreesToFee(auction.cr_qian))) return;
    if (!(await (isPaid ? agreesToBudget(amount) : agreesToProxy(amount, frozen)))) return;

    const answer = await orReload(doChujia(id, amount, { isActualPaidMode: isPaid }), () =>
      this.learn(id, amount),
    );
    say(answer);
    const isDone = answer.code === 1;
    if (isDone) this.type(undefined, mode);
    await this.refresh('chujia');
    if (isDone) OfflineBidCheckItemRefreshEvent.send(id);
    const key = this.auction.value?.yd === 1 ? 'domain_auction' : 'domain_rush_auction';
    traceEvent(key, { label: 'times1' });
    traceEvent(key, { label: isDone ? 'success' : 'fail' });
  }

  /** Finds out whether a bid counts. The old price would invite a second one. */
  private async learn(id: string, amount: string): Promise<void> {
    const before = this.auction.value?.ends;
    this.unsure = amount;
    await poll({
      ask: () => this.refresh('chujia'),
      isDone: () => this.auction.value?.ends !== before,
      ms: WAIT_MS,
      until: this.closed,
    });
    this.unsure = undefined;
    OfflineBidCheckItemRefreshEvent.send(id);
  }

  // --- The user's own marks ---

  @action async follow(): Promise<void> {
    const gz = this.auction.value?.gz === 1 ? 0 : 1;
    say(await toggleFollow(this.id, gz === 1));
    this.auction.patch({ gz });
    OfflineBidCheckItemRefreshEvent.send(this.id);
    traceEvent('domain_ykj_follow', { label: 'times' });
  }

  @action async hide(): Promise<void> {
    const isyc = this.auction.value?.isyc === 1 ? 0 : 1;
    say(await toggleHide(this.id, isyc === 1));
    this.auction.patch({ isyc });
    MyBiddingTabChangeEvent.send();
  }

  @action async remind(): Promise<void> {
    await checkUserIsLogin();
    if (this.auction.value) await showWxReminder(this.auction.value);
  }

  @action async editRemark(): Promise<void> {
    await checkUserIsLogin();
    const { value: auction } = this.auction;
    if (!auction) return;
    const remark = await askText({
      kind: 'dialog',
      title: t('修改备注'),
      hint: t('请输入需要修改的备注'),
      value: auction.bz_sc,
    });
    if (remark === undefined) return;
    const refresh = () => this.refresh('remark');
    say(await orReload(updateRemark(auction.ym, remark), refresh));
    await refresh();
  }

  // --- Bids while the user is away ---

  @action async toggleOffline(): Promise<void> {
    const { value: auction } = this.auction;
    if (!auction) return;
    if (lxjjZtEnum(auction) === 'unOpen') await this.changeBudget();
    else await this.endOffline();
  }

  @action async changeBudget(): Promise<void> {
    await checkUserIsLogin();
    const { ym = '', lxjj_zdcj } = this.auction.value ?? {};
    const budget = await askBudget(
      t('修改({name})预算', { name: toDisplayDomain(ym) }),
      String(lxjj_zdcj || ''),
    );
    if (budget !== undefined) await this.setOffline(budget);
  }

  @action async endOffline(): Promise<void> {
    await checkUserIsLogin();
    if (await ask(t('确定要取消离线竞价？'), { title: t('离线竞价提示') })) await this.setOffline(undefined);
  }

  private async setOffline(budget: string | undefined): Promise<void> {
    const { id } = this;
    const refresh = () => this.refresh('remark');
    const answer = await orReload(setJjChujia(id, budget), refresh);
    say(answer);
    if (answer.code === 1) OfflineBidCheckItemRefreshEvent.send(id);
    await refresh();
  }
}

const strong = (amount: string | number): string =>
  inTone('error', `<b>${plain(showAmount(amountOf(String(amount))))}</b>`);

/** Who has no right to bid buys it with the first bid. */
function agreesToFee(fee: string): Promise<boolean> {
  const lines = [
    t('确认闯入竞价吗？这将会直接扣除{fee}元。', { fee: strong(fee) }),
    inTone('error', t('[只有您最后得标此域名，那么才会退还这{fee}元，否则不退]', { fee: plain(fee) })),
    t('[并且您当前看到的价格可能并非最新价格，请知晓！]'),
  ];
  return ask(lines.join('<br>'), { title: t('闯入确认'), align: 'start' });
}

const agreesTo = (bid: string): Promise<boolean> =>
  ask(`${bid}<br>${bidRules()}`, { title: t('出价确认'), align: 'start' });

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
