import { buyListing, withPrice } from '#/api/market/buying';
import { asksToConfirm, displayDomain, type ServerAnswer } from '#/api/replies';
import { NoResponse } from '#/base/failure';
import { digits } from '#/base/record';
import { myDomainsChanged } from '#/base/topics';
import { PageLogic, type PageScope } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { purchaseList } from '#/services/purchase_list';
import { action, batch, state, Tap } from '#/state';
import { storedPurchaseList } from '#/storage';
import { OPERATED } from './operate_result_types';
import type { OperateResultParams, OperateResultType } from './params';

/**
 * The kinds of results. Each kind has its own tab on the page. "booked" exists only for backorders (`advance`): the
 * account has already ordered the domain before.
 */
export type End = 'good' | 'bad' | 'booked' | 'unknown';

export class OperateResultItem {
  @state accessor answer: ServerAnswer;
  /** When the page opened. It shows no newer results of other pages. */
  private readonly opened = new Tap();
  /** Whether the server may have processed the request, although no reply says so. */
  @state private accessor isUnknown: boolean;

  constructor(
    readonly page: PageScope,
    readonly id: number,
    answer: ServerAnswer,
    isUnknown: boolean,
    private readonly type: OperateResultType = 'fixedPrice',
  ) {
    this.answer = answer;
    this.isUnknown = isUnknown;
  }

  /**
   * The domain in the line that the user has entered. The rest of the line can contain a password, so it is left out.
   */
  get domain(): string {
    return displayDomain(this.answer).split('|')[0]!;
  }

  get end(): End {
    const { code } = this.answer;
    if (this.type === 'advance' && (code === -9 || code === -92)) return 'booked';
    if (this.isUnknown) return 'unknown';
    return code >= 1 ? 'good' : 'bad';
  }

  /**
   * Whether the server asks the user to confirm a purchase, for example at a new price. Always false for other
   * operations, because the `id` in their replies isn't the id of a listing.
   */
  get asks(): boolean {
    return this.type === 'fixedPrice' && this.end !== 'good' && asksToConfirm(this.answer);
  }

  /** Confirms the purchase and buys the listing. The new reply replaces the old one. The item stays in its tab. */
  @action async buy(): Promise<void> {
    const { id, ym, qian, ty } = this.answer;
    const buyer = await storedPurchaseList.currentUid();
    try {
      const answer = await withPrice(
        await buyAloud.with({ tap: this.opened.withoutConsents() })(id, qian, digits(ty)),
        id,
      );
      if (answer.code === 1) void purchaseList.bought(buyer, id);
      batch(() => {
        this.isUnknown &&= answer.code < 1;
        this.answer = { ...answer, ym, id: answer.id || id };
      });
    } catch (error) {
      if (error instanceof NoResponse) {
        batch(() => {
          this.isUnknown = true;
          this.answer = { ...this.answer, msg: error.message };
        });
      }
      throw error;
    } finally {
      myDomainsChanged.publish();
    }
  }
}

const buyAloud = buyListing.with({ quiet: false, loading: '加载中...' });

export class OperateResultLogic extends PageLogic<OperateResultParams> {
  readonly items = [
    ...this.args.list.map((answer, i) => new OperateResultItem(this, i, answer, false, this.args.type)),
    ...(this.args.unknown ?? []).map(
      (answer, i) => new OperateResultItem(this, -1 - i, answer, true, this.args.type),
    ),
  ];
  readonly ended: Readonly<Record<End, readonly OperateResultItem[]>> = {
    good: this.endedAs('good'),
    bad: this.endedAs('bad'),
    booked: this.endedAs('booked'),
    unknown: this.endedAs('unknown'),
  };

  override onOpen(): void {
    const { good, bad } = this.ended;
    trackEvent(OPERATED[this.args.type].trace ?? 'ignore', {
      totalCount: this.items.length,
      successCount: good.length,
      failCount: bad.length,
    });
  }

  private endedAs(end: End): readonly OperateResultItem[] {
    return this.items.filter((item) => item.end === end);
  }
}
