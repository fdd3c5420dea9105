import type { AuctionDetail } from '#/api/auctions/auctions';
import { actualPaidInitialPrice, minBidPrice, step } from '#/api/bids/bids';
import { type BidMode, nextAmount, roundUpToYuan } from '#/base/bids';
import { t } from '#/base/i18n';
import { isAtLeast, parseAmount, percentOf } from '#/base/money';
import { user } from '#/services/user';
import { derived, state } from '#/state';
import { toast } from '#/ui';

/**
 * For this time after the last key press, `renew()` doesn't change the amount, because the user may still be typing.
 */
const TYPING_MS = 5000;

/**
 * The kind and the amount of the user's next bid. `BidMode` explains the two kinds. By default, the amount is the
 * lowest possible bid for `proxy`, and the server's next price for `actual_paid`.
 */
export class OwnBid {
  @state accessor mode: BidMode = 'proxy';
  @state private accessor chosen: Readonly<Partial<Record<BidMode, string>>> = {};
  private typedAt = -Infinity;

  constructor(private readonly auction: () => AuctionDetail | undefined) {}

  /**
   * Whether the user can choose the kind of the bid. If they have chosen `actual_paid`, this stays true: after an expired
   * session, the server replies as to a visitor, and this must not change the user's bid.
   */
  @derived get canSwitch(): boolean {
    const { ifsjchu, yd } = this.auction() ?? {};
    return this.isPaid || (user.isAgent && ifsjchu === 1 && yd !== 0);
  }
  get isPaid(): boolean {
    return this.mode === 'actual_paid';
  }

  /** The amount in the field, in whole yuan. Empty until the auction has loaded, or if no amount is known. */
  @derived get amount(): string {
    const auction = this.auction();
    if (!auction) return '';
    const usual = this.isPaid ? roundUpToYuan(actualPaidInitialPrice(auction, auction.zdqian)) : this.least;
    return this.chosen[this.mode] ?? String(usual ?? '');
  }
  /** The lowest amount for a `proxy` bid. Undefined if it isn't known. */
  @derived private get least(): number | undefined {
    const auction = this.auction();
    const least = auction && minBidPrice(auction);
    return least === undefined ? undefined : Math.max(1, least);
  }
  /** How much of the user's balance a `proxy` bid freezes. */
  @derived get frozen(): number {
    return percentOf(parseAmount(this.amount) ?? 0, (this.auction()?.bzj ?? 0) * 100, Math.ceil);
  }
  /** Why the bid can't be sent. Undefined if it can be sent. */
  get wrong(): string | undefined {
    if (this.isPaid) return isAtLeast(parseAmount(this.amount), 1) ? undefined : t('请输入最高预算');
    return this.isTooLow(this.amount) ? t('出价不能低于最低出价价格') : undefined;
  }

  /**
   * Switches between the two kinds of bids. Clears the amount that was typed for `actual_paid`, but keeps the amount
   * for `proxy`.
   */
  turnTo(mode: BidMode): void {
    this.set(undefined, 'actual_paid');
    this.mode = mode;
  }

  type(text: string): void {
    this.typedAt = performance.now();
    this.set(text);
  }

  step(more: boolean): void {
    const auction = this.auction();
    if (!auction) return;
    // If a `proxy` amount is at or below the current price, "−" doesn't lower it any further, because such a bid can't
    // win.
    const isLow =
      !more && !this.isPaid && isAtLeast(parseAmount(auction.qian), parseAmount(this.amount) ?? 0);
    this.set(nextAmount(this.amount, more, { step: isLow ? 0 : step(auction), least: 0 }));
    if (!more) this.endTyping();
  }

  /**
   * Called when the user has finished typing. Replaces a `proxy` amount that is too low with the lowest possible one,
   * and shows a toast.
   */
  endTyping(): void {
    if (this.isPaid || !this.wrong) return;
    toast(this.wrong);
    this.set(undefined);
  }

  /**
   * Called when the auction has loaded again. If a typed `proxy` amount has become too low, replaces it. While the user
   * is still typing, the amount stays.
   */
  renew(): void {
    const isTyping = performance.now() - this.typedAt < TYPING_MS;
    const { proxy } = this.chosen;
    if (!isTyping && proxy !== undefined && this.isTooLow(proxy)) this.set(undefined, 'proxy');
  }

  /** Called when the server has accepted a bid. The next bid starts with the default amount again. */
  took(mode: BidMode): void {
    this.set(undefined, mode);
  }

  /** Bids are at least 1 yuan, even if the lowest amount isn't known. */
  private isTooLow(amount: string): boolean {
    return !isAtLeast(parseAmount(amount), this.least ?? 1);
  }

  private set(text: string | undefined, mode = this.mode): void {
    this.chosen = { ...this.chosen, [mode]: text };
  }
}
