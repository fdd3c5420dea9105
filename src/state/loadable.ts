import { Cancelled, Failure, isTransient } from '#/base/failure';
import type { AnyTopic } from '#/base/topic';
import { signedInAgain, unknownOutcomeSeen } from '#/base/topics';
import { isForeground, isOnline } from '#/platform/device';
import { batch, effect, state, untracked, watch } from './state';

/** How a load sends, as calls of the API take it: `getDetail.with(options)(id)`. */
export interface LoadOptions {
  /** Says that the load is no longer wanted. */
  readonly signal: AbortSignal;
  /** The place of what was to come says why there is none. */
  readonly quiet?: true;
  /** A bad line gets further tries. */
  readonly canRetry?: true;
}

export interface LoadableSpec {
  /** News that make it out of date. */
  readonly reloadOn?: readonly AnyTopic[];
  /** Whether it loads again each time the page becomes visible, for data that changes often. By default it doesn't. */
  readonly reloadOnShow?: boolean;
  /** Nothing loads any more for a page that was left: its `closed`. */
  readonly signal?: AbortSignal;
}

/** After so long, what has no button to load it again does so by itself; then after twice as long, up to a minute. */
const BACKOFF_MS = 3000;
const MAX_BACKOFF_MS = 60_000;

/** A load that takes longer may never end, as after a change of networks: the next one takes its place, and has twice as long. */
const STUCK_MS = 8000;

/**
 * What comes from the server and is shown: it loads as soon as it is in sight, again after news, and whenever it is
 * told to. The newest load wins; the others end without a word. After a failure everything stays as it was.
 */
export abstract class Loadable<Part extends string> {
  /** What is on its way. */
  @state accessor loading: Part | 'all' | undefined = undefined;
  /** What failed last, and why. */
  @state accessor failed: Part | 'all' | undefined = undefined;
  @state accessor failure: Failure | undefined = undefined;
  /** Never loaded, or out of date: it loads as soon as it is in sight. */
  @state accessor isStale = true;
  /** A tap waits for it. The view covers the page meanwhile: what the tap asks then must not meet another page. */
  @state accessor isAwaited = false;
  private abortRunning = new AbortController();
  private refreshing: Promise<void> = Promise.resolve();
  private sentAt = -Infinity;
  private stuckAfterMs = STUCK_MS;
  /** The session had expired, and it was loaded again in the new one. */
  private retriedInNewSession = false;
  /** Views that say in its place why it isn't there. */
  private errorViews = 0;
  /** So often has it tried by itself since it came last. */
  private retries = 0;
  /** Nobody has asked for the running load, and the user knows already why nothing comes. */
  private isSilent = false;

  constructor(private readonly options: LoadableSpec = {}) {}

  /** Loads anew. A load that is under way is left: it may be older than what calls for this one. */
  refresh(): Promise<void> {
    return this.start(false);
  }

  private start(isSilent: boolean): Promise<void> {
    this.isSilent = isSilent;
    this.refreshing = this.loadAll();
    return this.refreshing;
  }

  /** For a user who pulls to see news: joins a refresh that is under way, unless its failure would go without a word. */
  refreshIfIdle(): Promise<void> {
    return this.isRefreshing && !this.isSilent ? this.refreshing : this.refresh();
  }

  /** A refresh is under way that can be waited for. */
  get isRefreshing(): boolean {
    return this.loading === 'all' && performance.now() - this.sentAt < this.stuckAfterMs;
  }

  /**
   * Loads by itself what is stale, whenever it is in sight, until the answer is called. What has failed gets another try
   * when the user or the network comes back, and where no view offers one, after a while: the old value may be wrong by
   * now. The views do this; `showsError` says that the view has a place for the reason why nothing came, or stands beside
   * one that has.
   */
  observe(inSight: () => boolean, showsError: boolean | 'silent' = false): () => void {
    const left = new AbortController();
    const outdate = () => {
      this.isStale = true;
    };
    const { reloadOn = [], reloadOnShow = false } = this.options;
    for (const topic of reloadOn) topic.subscribe(outdate, left.signal);
    signedInAgain.subscribe(() => this.loadInNewSession(), left.signal);
    this.onObserve?.(left.signal);
    if (showsError === true) this.errorViews++;
    const hasFailed = () => this.failed === 'all' || (this.failed !== undefined && this.isMissing);
    const outdateIf = (is: () => boolean) => (seen: boolean) => {
      if (seen && !this.loading && is()) outdate();
    };
    const retry = outdateIf(hasFailed);
    if (reloadOnShow)
      watch(
        inSight,
        outdateIf(() => true),
        left.signal,
      );
    watch(() => inSight() && isForeground.value, retry, left.signal);
    // What was under way when the network went can stay without an answer long after it is back.
    watch(
      () => isOnline.value,
      (isOnline) => {
        if (!isOnline && this.loading === 'all') outdate();
      },
      left.signal,
    );
    unknownOutcomeSeen.subscribe(() => retry(inSight()), left.signal);
    const end = effect(() => {
      if (this.isStale && inSight()) void untracked(() => this.start(showsError === 'silent'));
    });
    const endRetries = effect(() => {
      const isOffered = this.errorViews > 0 && (this.isMissing || !this.mayBeWrong);
      if (isOffered || !hasFailed() || !isTransient(this.failure) || !inSight() || !isForeground.value)
        return undefined;
      const wait = Math.min(BACKOFF_MS * 2 ** this.retries++, MAX_BACKOFF_MS);
      const waiting = setTimeout(() => void this.start(true), wait);
      return () => clearTimeout(waiting);
    });
    return () => {
      end();
      endRetries();
      left.abort();
      if (showsError === true) this.errorViews--;
      this.abortRunning.abort();
      if (this.loading === 'all') this.isStale = true;
      this.loading = undefined;
    };
  }

  /** Once: a server that takes no session for it would be asked without end. */
  private loadInNewSession(): void {
    if (this.retriedInNewSession || this.failed !== 'all' || !(this.failure instanceof Cancelled)) return;
    this.retriedInNewSession = true;
    this.isStale = true;
  }

  /** A view shows it until then. */
  protected onObserve?(signal: AbortSignal): void;

  protected abstract loadAll(): Promise<void>;
  /** Nothing is here yet that a failure would leave in sight. */
  protected abstract get isMissing(): boolean;
  /** What is in sight can't stay, and nobody would know that it has to be pulled. */
  protected get mayBeWrong(): boolean {
    return true;
  }

  /** Sends for a part in place of whatever is on its way, and takes what came unless this was overtaken itself. */
  protected async load<Got>(
    part: Part | 'all',
    send: (options: LoadOptions) => Promise<Got>,
    take: (got: Got) => void,
  ): Promise<void> {
    if (this.options.signal?.aborted) {
      this.loading = undefined; // nobody waits for what may still come
      return;
    }
    this.abortRunning.abort();
    this.abortRunning = new AbortController();
    const { signal } = this.abortRunning;
    const session = signedInAgain.count;
    if (this.loading === 'all' && !this.isRefreshing) this.stuckAfterMs *= 2;
    this.sentAt = performance.now();
    batch(() => {
      this.loading = part;
      [this.failed, this.failure] = [undefined, undefined];
      if (part === 'all') this.isStale = false;
    });
    try {
      const isTold = this.isSilent || (this.errorViews > 0 && this.isMissing);
      const got = await send({ signal, canRetry: true, ...(isTold && { quiet: true }) });
      if (signal.aborted) return;
      this.retriedInNewSession = false;
      this.retries = 0;
      this.stuckAfterMs = STUCK_MS;
      batch(() => take(got));
    } catch (error) {
      if (!(error instanceof Failure)) {
        if (!signal.aborted) this.failed = part;
        throw error;
      }
      if (signal.aborted) return;
      [this.failed, this.failure] = [part, error];
      if (session !== signedInAgain.count) this.loadInNewSession();
    } finally {
      if (!signal.aborted) this.loading = undefined;
    }
  }
}
