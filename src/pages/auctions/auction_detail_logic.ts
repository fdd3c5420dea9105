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
import { toDisplayDomain } from '#/base/domain_names';
import { Failure } from '#/base/failure';
import { amountOf, showAmount } from '#/base/money';
import { t } from '#/base/texts';
import { myBidsChanged, ownBidChanged } from '#/base/topics';
import { PageLogic } from '#/navigation';
import { Refused } from '#/network/request';
import { traceEvent } from '#/services/usage_events';
import { needSignIn, user } from '#/services/user';
import { action, Countdown, derived, follow, Loaded, type LoadManner, orReload, poll, state } from '#/state';
import { ask, askText, inTone, plain, say, toast, needPrice } from '#/ui';
import { askBudget, bidRules } from '#/views/bid_rules';
import { OwnBid } from './own_bid';
import { allAuctions } from './routes';
import { askWechatReminders } from './wechat_reminders';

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

interface Auction extends AuctionDetail {
  /** When it ends, by `performance.now()`. */
  readonly ends: number;
  readonly loadedAt: Date;
}

/** A link names an auction by its id, the hall by its domain. */
export class AuctionDetailLogic extends PageLogic<string> {
  readonly auction = new Loaded({ load: (manner) => this.load(manner), until: this.closed });
  /** Nothing for a visitor. */
  readonly records = new Loaded({
    load: async (manner) =>
      user.isLogin ? getBidRecords.with({ ...manner, quiet: true })(this.id, this.last) : null,
    until: this.closed,
  });
  readonly ownBid = new OwnBid(() => this.auction.value);
  readonly countdown = new Countdown(this.closed, (left) => this.tick(left));
  /** A bid to which no answer came: until the auction has loaded again, nobody knows whether it counts. */
  @state accessor unsure: string | undefined = undefined;
  @state accessor showsAgentInfo = true;
  @state private accessor isGone = false;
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
        if (leaves) this.replace(allAuctions);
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
    this.every(WAIT_MS, () => {
      if (this.isClosing) void this.refreshByItself('waitEndRefresh');
    });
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
    if (!this.auction.isComing) await this.refresh(reason);
  }

  private get id(): string {
    return this.auction.value?.id.trim() || this.args.trim();
  }

  private async load(manner: LoadManner): Promise<Auction> {
    [this.last, this.next] = [this.next, 'pullRefresh'];
    if (!this.id) throw new Failure(t('竞价ID错误，请刷新后重试'));
    const quiet = manner.quiet || !!this.unsure || BY_ITSELF.includes(this.last);
    let sent = performance.now();
    const mayRepeat = () => {
      sent = performance.now(); // a try that was lost says nothing of the time that is left
      return true;
    };
    try {
      const found = await getAuctionDetail.with({ ...manner, quiet, mayRepeat })(this.id, this.last);
      if (!found.ym) throw new Failure(t('加载失败'));
      // The time that is left was right halfway between the question and its answer.
      const ends = (sent + performance.now()) / 2 + found.sysj * 1000;
      return { ...found, ends, loadedAt: new Date() };
    } catch (error) {
      if (error instanceof Refused && error.message.includes('竞价信息不存在')) {
        if (quiet && !this.isGone) say(error.reply);
        this.isGone = true;
      }
      throw error;
    }
  }

  private take({ ends }: Auction): void {
    this.ownBid.renew();
    this.countdown.set((ends - performance.now()) / 1000);
    this.records.stale = true;
  }

  /** Loads the more often the nearer the end is. */
  private tick(left: number): void {
    if (this.hidden || this.auction.value?.zt === 1) return;
    const isDue = left > 300 ? left <= 600 && left % 20 === 0 : left % 10 === 0;
    if (isDue) void this.refreshByItself(left === 0 ? 'stopRefresh' : 'periodRefresh');
  }

  // --- Bidding ---

  /** Whatever arrives meanwhile, what the user agrees to is what is sent. */
  @action async bid(): Promise<void> {
    await needSignIn();
    const { id, ownBid } = this;
    const { value: auction } = this.auction;
    if (!auction || auction.zt === 1 || this.unsure) return;
    const { mode, isPaid, amount, frozen, wrong } = ownBid;
    if (wrong) return toast(wrong);
    if (!isPaid) needPrice(auction.bzj);
    if (auction.yd === 0) needPrice(auction.cr_qian);
    if (auction.yd === 0 && !(await this.own(agreesToFee)(auction.cr_qian))) return;
    if (!(await (isPaid ? this.own(agreesToBudget)(amount) : this.own(agreesToProxy)(amount, frozen))))
      return;

    const sending = this.own(bid.with({ onlyOne: true }))(id, amount, { isActualPaidMode: isPaid });
    const answer = await orReload(sending, () => this.learn(id, amount));
    say(answer);
    const isDone = answer.code === 1;
    if (isDone) ownBid.took(mode);
    await this.refresh('chujia');
    if (isDone) ownBidChanged.send(id);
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
      isDone: () => this.isGone || this.auction.value?.ends !== before,
      ms: WAIT_MS,
      until: this.closed,
    });
    this.unsure = undefined;
    if (!this.closed.aborted) await bid.noteKnown(id);
    ownBidChanged.send(id);
  }

  // --- The user's own marks ---

  @action async follow(): Promise<void> {
    const gz = this.auction.value?.gz === 1 ? 0 : 1;
    say(await orReload(this.own(toggleFollow)(this.id, gz === 1), () => this.refresh('remark')));
    this.auction.patch({ gz });
    ownBidChanged.send(this.id);
    traceEvent('domain_ykj_follow', { label: 'times' });
  }

  @action async hide(): Promise<void> {
    await needSignIn();
    const isyc = this.auction.value?.isyc === 1 ? 0 : 1;
    say(await orReload(this.own(toggleHide)(this.id, isyc === 1), () => this.refresh('remark')));
    this.auction.patch({ isyc });
    myBidsChanged.send();
  }

  @action async remind(): Promise<void> {
    await needSignIn();
    if (this.auction.value) await this.own(askWechatReminders)(this.auction.value);
  }

  @action async editRemark(): Promise<void> {
    await needSignIn();
    const { value: auction } = this.auction;
    if (!auction) return;
    const remark = await this.own(askText)({
      kind: 'dialog',
      title: t('修改备注'),
      hint: t('请输入需要修改的备注'),
      value: auction.bz_sc,
    });
    if (remark === undefined) return;
    const refresh = () => this.refresh('remark');
    say(await orReload(this.own(updateRemark)(auction.ym, remark), refresh));
    await refresh();
  }

  // --- Bids while the user is away ---

  @action async toggleOffline(): Promise<void> {
    const { value: auction } = this.auction;
    if (!auction) return;
    if (offlineBidState(auction) === 'unOpen') await this.changeBudget();
    else await this.endOffline();
  }

  @action async changeBudget(): Promise<void> {
    await needSignIn();
    const { ym = '', lxjj_zdcj } = this.auction.value ?? {};
    const budget = await this.own(askBudget)({
      title: t('修改({name})预算', { name: toDisplayDomain(ym) }),
      value: String(lxjj_zdcj || ''),
      check: (typed) => (Number(typed) > 0 ? undefined : t('请输入最高预算')),
    });
    if (budget !== undefined) await this.setOffline(budget);
  }

  @action async endOffline(): Promise<void> {
    await needSignIn();
    if (await this.own(ask)(t('确定要取消离线竞价？'), { title: t('离线竞价提示') }))
      await this.setOffline(undefined);
  }

  private async setOffline(budget: string | undefined): Promise<void> {
    const { id } = this;
    const refresh = () => this.refresh('remark');
    const answer = await orReload(this.own(setOfflineBid)(id, budget), refresh);
    say(answer);
    if (answer.code === 1) ownBidChanged.send(id);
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
