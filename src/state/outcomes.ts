import { Failure, NoResponse } from '#/base/failure';
import { t } from '#/base/i18n';
import type { BatchProgress } from '#/base/topics';
import { AmbiguousAnswers } from './ambiguous_answers';
import { state } from './state';

// This file keeps the outcome of each item of a batch, and has the rules for changing an outcome. `batch_run.ts` decides
// which items are sent, and when.

/**
 * The outcome of one item. Its `state` is first `unsent`, then `waiting`, then `sending`, and finally one of these:
 *
 * - `answered`: the server has replied. The reply may be a refusal.
 * - `failed`: this batch hasn't done the item, so it can be sent again. `failure` says why.
 * - `unknown`: the server may have done the item, because no clear reply came. The item stays unknown until a later
 *   request succeeds. If the server refuses a later request, the first one may still have succeeded. This can even be
 *   the reason for the refusal.
 */
export interface Outcome<Item, Result> {
  /** The item's index in the original list. It stays the same when items are changed or removed. */
  readonly id: number;
  readonly item: Item;
  readonly state: 'unsent' | 'waiting' | 'sending' | 'answered' | 'failed' | 'unknown';
  /**
   * The last answer. An `unknown` item also has an answer if it was sent again and the server has refused it. The item
   * then stays `unknown`, because the first request may have succeeded.
   */
  readonly result?: Result;
  readonly failure?: Failure;
  /** Answers from which it isn't clear whether the server has done this item. */
  readonly ambiguous?: AmbiguousAnswers<Result>;
  /** Whether the user has changed the item since the last answer. `result` is then about the old version. */
  readonly edited?: true;
  /** The outcome before the item was sent again. Undefined as soon as the new outcome is known. */
  readonly previous?: Outcome<Item, Result>;
}

export interface OutcomesSpec<Item, Result> {
  readonly items: readonly Item[];
  /**
   * Whether a result means that the item is done. Otherwise the item can be sent again. By default, a result with a
   * `code` below 1 is a refusal.
   */
  readonly isSuccess?: (result: Result) => boolean;
  /**
   * Whether the requests change nothing on the server. Items without a reply can then be sent again, and nothing is
   * reported after the page is closed.
   */
  readonly isReadOnly?: boolean;
}

/**
 * While replies arrive, views update at most once in this time. Otherwise, the app would count and render all items
 * again after each reply, and there can be thousands of replies.
 */
const PACE_MS = 200;

/** The items of a batch, each with its outcome. */
export class Outcomes<Item, Result> {
  /**
   * The outcomes by their ids. Views update when this object is replaced, but not when the map changes: see `PACE_MS`.
   */
  @state private accessor latest: { readonly outcomes: Map<number, Outcome<Item, Result>> };
  private showing: ReturnType<typeof setTimeout> | undefined;
  /**
   * Whether the batch has sent a request. A request doesn't count if the user has cancelled it, for example by closing
   * its captcha.
   */
  private hasSent = false;
  /** Whether the batch has ended, and at least one item was sent. Stays true while items are sent again. */
  hasEndedOnce = false;

  constructor(protected readonly spec: OutcomesSpec<Item, Result>) {
    this.latest = { outcomes: new Map(spec.items.map((item, id) => [id, { id, item, state: 'unsent' }])) };
  }

  /** Always up to date, like all getters below. Only the views that read them update later: see `PACE_MS`. */
  get outcomes(): readonly Outcome<Item, Result>[] {
    return [...this.latest.outcomes.values()];
  }
  get answered(): readonly Outcome<Item, Result>[] {
    return this.outcomes.filter((outcome) => outcome.state === 'answered');
  }
  get succeeded(): readonly Outcome<Item, Result>[] {
    return this.outcomes.filter((outcome) => this.hasSucceeded(outcome));
  }
  /** The items that the server may have done, although no clear reply came. */
  get unknown(): readonly Outcome<Item, Result>[] {
    return this.outcomes.filter((outcome) => outcome.state === 'unknown');
  }
  /** The items that aren't done: unsent, failed and refused ones. */
  get unfinished(): readonly Outcome<Item, Result>[] {
    return this.outcomes.filter((outcome) => this.isUnfinished(outcome));
  }
  /** The items that the user can send again. If the result of an item is unknown, the app asks first. */
  get repeatable(): readonly Outcome<Item, Result>[] {
    return this.outcomes.filter((outcome) => !isPending(outcome) && !this.hasSucceeded(outcome));
  }
  /**
   * The items that a result page lists as problems. An item that is sent again stays in its list until its new outcome
   * is known.
   */
  get remaining(): Readonly<Record<'bad' | 'unknown', readonly Outcome<Item, Result>[]>> {
    return {
      bad: this.outcomes.filter((outcome) => this.isUnfinished(this.lastKnown(outcome))),
      unknown: this.outcomes.filter((outcome) => this.lastKnown(outcome).state === 'unknown'),
    };
  }
  get isRunning(): boolean {
    return this.outcomes.some(isPending);
  }
  /** The items that are neither waiting nor in flight. */
  get finished(): readonly Outcome<Item, Result>[] {
    return this.outcomes.filter((outcome) => !isPending(outcome));
  }
  /** Whether there is a result to show: the server has done or refused an item, or may have done it. */
  get hasResults(): boolean {
    return this.hasSent && this.answered.length + this.unknown.length > 0;
  }
  /** Whether the server has done an item, or may have done it. Pages that show the items are then outdated. */
  get hasEffects(): boolean {
    return this.succeeded.length + this.unknown.length > 0;
  }
  /**
   * Whether the batch has sent nothing, for example because the user didn't lift the operation protection. The page
   * then shows no result. Items can still be `unknown`, if an earlier order for them got no reply.
   */
  get isUnsent(): boolean {
    return !this.hasSent;
  }

  progress(of: readonly Outcome<Item, Result>[] = this.outcomes): BatchProgress {
    const itemsOf = (which: (outcome: Outcome<Item, Result>) => boolean) =>
      of.filter(which).map(({ item }) => item);
    return {
      all: itemsOf(() => true),
      done: itemsOf((outcome) => this.hasSucceeded(outcome)),
      unknown: itemsOf(({ state: now }) => now === 'unknown'),
      unsent: itemsOf(({ state: now }) => now === 'unsent'),
    };
  }

  /** Messages that are about several items together, and don't say what happened to each item. */
  get sharedMessages(): readonly string[] {
    const unknown = this.remaining.unknown.map((outcome) => this.lastKnown(outcome));
    return [...new Set(unknown.flatMap(({ ambiguous }) => ambiguous?.message || []))];
  }
  /**
   * How many items have succeeded (`good`), haven't succeeded (`bad`) or are unknown. Answers that can't be matched to
   * single items count too. An item that is sent again counts with its last outcome until its new outcome is known.
   */
  get counts(): Readonly<Record<'good' | 'bad' | 'unknown', number>> {
    const { succeeded, remaining } = this;
    const unknown = remaining.unknown.map((outcome) => this.lastKnown(outcome));
    const items = new Map<AmbiguousAnswers<Result>, number>();
    for (const { ambiguous } of unknown) if (ambiguous) items.set(ambiguous, (items.get(ambiguous) ?? 0) + 1);
    // If it isn't clear which answer belongs to which item, several items share their answers. These answers are
    // counted. But if one of the items was then sent again alone, one of the shared answers is outdated, and it isn't
    // clear which. In this case, none of the shared answers is counted.
    const shared = [...items].flatMap(([{ answers }, count]) => (answers.length <= count ? answers : []));
    const good = shared.filter((result) => this.isSuccess(result)).length;
    return {
      good: succeeded.length + good,
      bad: remaining.bad.length + shared.length - good,
      unknown: unknown.length - shared.length,
    };
  }

  /** Changes an item, unless it is in flight. */
  edit({ id }: Outcome<Item, Result>, item: Item): void {
    this.set([id], (outcome) => (outcome.state === 'sending' ? outcome : { ...outcome, item, edited: true }));
    this.show();
  }

  /** Removes an item, unless it is in flight. */
  remove({ id }: Outcome<Item, Result>): void {
    const { outcomes } = this.latest;
    if (outcomes.get(id)?.state !== 'sending') outcomes.delete(id);
    this.show();
  }

  // A `BatchRun` calls the following methods, in this order.

  /** These items will be sent. They keep their last outcome as `previous` until the new one is known. */
  protected wait(ids: readonly number[]): void {
    this.set(ids, (previous) => {
      const { id, item, edited } = previous;
      return { id, item, edited, state: 'waiting', previous };
    });
    this.show();
  }

  /**
   * The user wants to send this item again, although an earlier order may have done it. If the server refuses the item
   * now, the earlier order may still have succeeded.
   */
  protected repeat(id: number): void {
    this.set([id], (outcome) => ({ ...outcome, previous: { ...outcome.previous!, state: 'unknown' } }));
  }

  /**
   * This item won't be sent, because it was ordered before or elsewhere. `isDone` says whether that order has succeeded.
   * Otherwise, its result is unknown. The outcome is `unknown` in both cases, because this batch has no result to show.
   */
  protected leaveOut(id: number, isDone: boolean): void {
    this.set([id], (outcome) =>
      isDone
        ? { id, item: outcome.item, state: 'unknown', failure: new NoResponse(t('上次操作已经成功')) }
        : { ...restored(outcome), state: 'unknown' },
    );
  }

  /** These items are sent in one request. */
  protected begin(ids: readonly number[]): void {
    this.set(ids, (outcome) => ({ ...outcome, state: 'sending' }));
  }

  /** The request has ended. `answer` is the result that `send` has returned for this item: see `BatchSpec`. */
  protected answer(id: number, answer: Result | AmbiguousAnswers<Result> | undefined): void {
    this.hasSent = true;
    this.set([id], (outcome) => {
      const { item } = outcome;
      if (answer instanceof AmbiguousAnswers)
        return { id, item, state: 'unknown', result: answer.refusal, ambiguous: answer };
      const isClear = answer !== undefined && (this.isSuccess(answer) || !this.mayBeDone(outcome));
      return { id, item, state: isClear ? 'answered' : 'unknown', result: answer };
    });
  }

  /** The request with these items has failed. */
  protected fail(ids: readonly number[], error: unknown): void {
    this.hasSent = true;
    const failure = error instanceof Failure ? error : undefined;
    const isSure = failure && (this.spec.isReadOnly || !(failure instanceof NoResponse));
    this.set(ids, (outcome) => ({
      id: outcome.id,
      item: outcome.item,
      state: isSure && !this.mayBeDone(outcome) ? 'failed' : 'unknown',
      failure,
    }));
  }

  /** `send` or `retry` has ended. The items that it hasn't sent get their previous outcomes again. */
  protected end(unsent: readonly number[]): void {
    this.set(unsent, restored);
    this.hasEndedOnce ||= this.hasSent && !this.isRunning;
    this.show();
  }

  /** Whether an earlier request may have done the item, although the server refuses it now. */
  private mayBeDone({ previous }: Outcome<Item, Result>): boolean {
    return previous!.state === 'unknown' && !this.spec.isReadOnly;
  }

  /** While an item is sent again, returns its previous outcome. */
  private lastKnown(outcome: Outcome<Item, Result>): Outcome<Item, Result> {
    const { previous } = outcome;
    return previous && (this.hasEndedOnce || previous.state !== 'unsent') ? previous : outcome;
  }

  protected hasSucceeded({ state: now, result }: Outcome<Item, Result>): boolean {
    return now === 'answered' && this.isSuccess(result as Result);
  }

  private isUnfinished(outcome: Outcome<Item, Result>): boolean {
    const { state: now } = outcome;
    return now === 'unsent' || now === 'failed' || (now === 'answered' && !this.hasSucceeded(outcome));
  }

  private isSuccess(result: Result): boolean {
    const { isSuccess = hasGoodCode } = this.spec;
    return isSuccess(result);
  }

  /** Returns the outcomes with these ids, without the items that the user has removed. */
  protected having(ids: readonly number[]): readonly Outcome<Item, Result>[] {
    return ids.flatMap((id) => this.latest.outcomes.get(id) ?? []);
  }

  private set(
    ids: readonly number[],
    change: (outcome: Outcome<Item, Result>) => Outcome<Item, Result>,
  ): void {
    for (const outcome of this.having(ids)) this.latest.outcomes.set(outcome.id, change(outcome));
    this.showing ??= setTimeout(() => this.show(), PACE_MS);
  }

  /** Updates the views at once. */
  private show(): void {
    clearTimeout(this.showing);
    this.showing = undefined;
    this.latest = { outcomes: this.latest.outcomes };
  }
}

/** Returns the outcome that an item had before it was sent again. */
function restored<Item, Result>({ previous, item, edited }: Outcome<Item, Result>): Outcome<Item, Result> {
  return { ...previous!, item, edited };
}

/** The server refuses with a `code` below 1. Results without a `code` are successes. */
const hasGoodCode = (answer: unknown): boolean =>
  typeof answer !== 'object' || answer === null || !('code' in answer) || Number(answer.code) >= 1;

export const isPending = ({ state: now }: Pick<Outcome<unknown, unknown>, 'state'>): boolean =>
  now === 'waiting' || now === 'sending';
