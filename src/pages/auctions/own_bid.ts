import type { AuctionDetail } from '#/api/auctions/auctions';
import { actualPaidInitialPrice, minBidPrice, step } from '#/api/bids/bids';
import { type BidMode, nextAmount, roundUpToYuan } from '#/base/bids';
import { t } from '#/base/i18n';
import { parseAmount, percentOf } from '#/base/money';
import { user } from '#/services/user';
import { derived, state } from '#/state';
import { toast } from '#/ui';

/** An amount isn't replaced while it is typed. */
const TYPING_MS = 5000;

/** What the user is going to bid: the least that is taken, until they want something else. */
export class OwnBid {
  @state private accessor chosenMode: BidMode = 'proxy';
  @state private accessor chosen: Readonly<Partial<Record<BidMode, string>>> = {};
  private typedAt = -Infinity;

  constructor(private readonly auction: () => AuctionDetail | undefined) {}

  @derived get canSwitch(): boolean {
    const { ifsjchu, yd } = this.auction() ?? {};
    return user.isAgent && ifsjchu === 1 && yd !== 0;
  }
  @derived get mode(): BidMode {
    return this.canSwitch ? this.chosenMode : 'proxy';
  }
  get isPaid(): boolean {
    return this.mode === 'actual_paid';
  }

  /** In whole yuan, as it stands in the field. */
  @derived get amount(): string {
    const auction = this.auction();
    if (!auction) return '';
    const usual = this.isPaid ? roundUpToYuan(actualPaidInitialPrice(auction, auction.zdqian)) : this.least;
    return this.chosen[this.mode] ?? String(usual);
  }
  /** What a proxy takes. */
  @derived get least(): number {
    const auction = this.auction();
    return Math.max(1, auction ? minBidPrice(auction) : 0);
  }
  /** What a bid by proxy keeps back of the user's money. */
  @derived get frozen(): number {
    return percentOf(Number(this.amount), (this.auction()?.bzj ?? 0) * 100, Math.ceil);
  }
  /** Why it can't be sent. */
  get wrong(): string | undefined {
    if (this.isPaid) return Number(this.amount) > 0 ? undefined : t('请输入最高预算');
    return Number(this.amount) < this.least ? t('出价不能低于最低出价价格') : undefined;
  }

  /** A budget is dropped by turning to the other way; an amount for the proxy stays. */
  turnTo(mode: BidMode): void {
    this.set(undefined, 'actual_paid');
    this.chosenMode = mode;
  }

  type(text: string): void {
    this.typedAt = performance.now();
    this.set(text);
  }

  step(more: boolean): void {
    const auction = this.auction();
    if (!auction) return;
    // Below the price of the moment there is nothing to gain.
    const isLow = !more && !this.isPaid && parseAmount(auction.qian) >= Number(this.amount);
    this.set(nextAmount(this.amount, more, { step: isLow ? 0 : step(auction), least: 0 }));
    if (!more) this.endTyping();
  }

  /** Puts the least in place of what is too little, and says so. */
  endTyping(): void {
    if (this.isPaid || !this.wrong) return;
    toast(this.wrong);
    this.set(undefined);
  }

  /** The auction has gone on: what was enough may not be any more. */
  renew(): void {
    const isTyping = performance.now() - this.typedAt < TYPING_MS;
    if (!isTyping && Number(this.chosen.proxy ?? Infinity) < this.least) this.set(undefined, 'proxy');
  }

  /** The server has taken it: the next one begins anew. */
  took(mode: BidMode): void {
    this.set(undefined, mode);
  }

  private set(text: string | undefined, mode = this.mode): void {
    this.chosen = { ...this.chosen, [mode]: text };
  }
}
