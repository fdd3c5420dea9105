import { Failure, isTransient, SessionEnded } from '#/base/failure';
import type { AnyTopic } from '#/base/topic';
import { signedInAgain, unknownOutcomeSeen } from '#/base/topics';
import { isForeground, isOnline } from '#/platform/device';
import { batch, effect, state, untracked, watch } from './state';

// Loads data from the server for the views that show it. This file uses these words:
//
// - Outdated (`isStale`): the data must be loaded again, for example because the user has changed something.
// - Stuck: a load that has been running for so long that it may never end.

/** The request options of a load. Calls of the API take them like this: `getDetail.with(options)(id)`. */
export interface LoadOptions {
  /** Aborted when the result is no longer needed. */
  readonly signal: AbortSignal;
  /** Whether a failure shows no toast, because the user already sees the reason. */
  readonly quiet?: true;
  /** Whether the request is sent again if the connection fails. */
  readonly canRetry?: true;
}

export interface LoadableSpec {
  /** When one of these topics is published, the data becomes outdated. */
  readonly reloadOn?: readonly AnyTopic[];
  /** Whether the data is loaded again each time it becomes visible, for data that changes often. By default false. */
  readonly reloadOnShow?: boolean;
}

interface Page {
  readonly closeSignal: AbortSignal;
}

/** The page for which `createFor` is creating an object. */
let owner: Page | undefined;

/**
 * Creates an object for a page, such as its logic. The lists and resources that `create` creates before its first
 * `await` end with the page: when the page closes, they stop loading, and they never load again.
 *
 * If a view creates an object whose actions load lists, the view must call this function, too.
 */
export function createFor<Own>(page: Page, create: () => Own): Own {
  const before = owner;
  owner = page;
  try {
    return create();
  } finally {
    owner = before;
  }
}

/**
 * The delay before the first automatic retry, for data without a reload button. It doubles with each retry, up to
 * `MAX_BACKOFF_MS`.
 */
const BACKOFF_MS = 3000;
const MAX_BACKOFF_MS = 60_000;

/**
 * A load that takes longer than this may never end, for example because the network has changed. Then `refreshIfIdle` no
 * longer waits for it, but starts a new load. The new load gets twice as much time.
 */
const STUCK_MS = 8000;

/**
 * The base class of `PagedList` and `Resource`: data from the server that views show. The data loads when it is visible
 * and outdated, and when `refresh` is called. A new load cancels the running load without a message. After a failure,
 * the old data stays.
 */
export abstract class Loadable<Part extends string> {
  /** The part of the data that is being loaded. Undefined if nothing is loading. */
  @state accessor loading: Part | 'all' | undefined = undefined;
  /**
   * The part of the data whose last load has failed. Undefined if no load has failed. `failure` contains the reason.
   */
  @state accessor failed: Part | 'all' | undefined = undefined;
  @state accessor failure: Failure | undefined = undefined;
  /** Whether the data must load as soon as it is visible. False once a load has begun, even if the load then fails. */
  @state accessor isStale = true;
  private abortRunning = new AbortController();
  private refreshing: Promise<void> = Promise.resolve();
  private sentAt = -Infinity;
  private stuckAfterMs = STUCK_MS;
  /** Whether a load that failed because the session had expired was repeated in the new session. */
  private retriedInNewSession = false;
  /** The number of views that show the reason for a failure in place of the data. */
  private errorViews = 0;
  /** The number of failed loads since the last successful one. */
  private failures = 0;
  /**
   * Whether the running load shows no toast if it fails: it is an automatic retry, or another view shows the reason.
   */
  private isSilent = false;
  /** Aborted when the page is closed. Then no more data is loaded. Undefined if the data belongs to no page. */
  protected readonly closeSignal = owner?.closeSignal;

  constructor(private readonly options: LoadableSpec = {}) {
    this.closeSignal?.addEventListener('abort', () => this.cancel());
  }

  /** Loads the data again. Cancels a running load, because its result may already be outdated. */
  refresh(): Promise<void> {
    return this.start(false);
  }

  private start(isSilent: boolean): Promise<void> {
    this.isSilent = isSilent;
    this.refreshing = this.loadAll();
    return this.refreshing;
  }

  /** Reloads the data after the user has pulled the list down (pull-to-refresh). */
  pull(): Promise<void> {
    return this.refreshIfIdle();
  }

  /**
   * Loads the data again. If a refresh is already running, waits for it instead. But if the running refresh is stuck,
   * or shows no message after a failure, a new refresh replaces it.
   */
  async refreshIfIdle(): Promise<void> {
    do await (this.isRefreshing && !this.isSilent ? this.refreshing : this.refresh());
    while (this.loading === 'all'); // another refresh has replaced this one
  }

  /** Whether a refresh is running. False if it has been running for so long that it may never end. */
  get isRefreshing(): boolean {
    return this.loading === 'all' && performance.now() - this.sentAt < this.stuckAfterMs;
  }

  /**
   * Loads the data whenever it is outdated and visible, until the returned function is called. Views call this. Without
   * a network, `isVisible` must return false.
   *
   * A failed load is repeated when `isVisible` becomes true again, and when the user returns to the app. If no view has a
   * reload button, the load is also repeated after a delay, because the old value may be wrong by now.
   *
   * `showsError` is true if the view shows the reason for a failure in place of the data. It is `'silent'` if another
   * view beside it shows the reason.
   */
  observe(isVisible: () => boolean, showsError: boolean | 'silent' = false): () => void {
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
        isVisible,
        outdateIf(() => true),
        left.signal,
      );
    watch(() => isVisible() && isForeground.value, retry, left.signal);
    // A load that was running when the network was lost may never get a reply, even when the network is back.
    watch(
      () => isOnline.value,
      (isOnline) => {
        if (!isOnline && this.loading === 'all') outdate();
      },
      left.signal,
    );
    unknownOutcomeSeen.subscribe(() => retry(isVisible()), left.signal);
    const end = effect(() => {
      if (this.isStale && isVisible()) void untracked(() => this.start(showsError === 'silent'));
    });
    const endRetries = effect(() => {
      const isOffered = this.errorViews > 0 && (this.isMissing || !this.mayBeWrong);
      if (isOffered || !hasFailed() || !isTransient(this.failure) || !isVisible() || !isForeground.value)
        return undefined;
      const wait = Math.min(BACKOFF_MS * 2 ** (this.failures - 1), MAX_BACKOFF_MS);
      const waiting = setTimeout(() => void this.start(true), wait);
      return () => clearTimeout(waiting);
    });
    return () => {
      end();
      endRetries();
      left.abort();
      if (showsError === true) this.errorViews--;
      this.cancel(); // if another view still shows the data, it loads the data again
    };
  }

  /** Cancels the running load. */
  private cancel(): void {
    this.abortRunning.abort();
    batch(() => {
      if (this.loading === 'all') this.isStale = true;
      this.loading = undefined;
    });
  }

  /**
   * Repeats a load that failed because the session had expired. The load is repeated only once. Otherwise, it would be
   * repeated without end if the server also rejects the new session.
   */
  private loadInNewSession(): void {
    if (this.retriedInNewSession || this.failed !== 'all' || !(this.failure instanceof SessionEnded)) return;
    this.retriedInNewSession = true;
    this.isStale = true;
  }

  /** Called when a view begins to show the data. `signal` is aborted when the view is removed. */
  protected onObserve?(signal: AbortSignal): void;

  protected abstract loadAll(): Promise<void>;
  /** Whether no data has been loaded yet. After a failure, the view then has nothing to show. */
  protected abstract get isMissing(): boolean;
  /**
   * Whether old data that is still visible may be wrong after a failed refresh. The refresh is then repeated
   * automatically. Without old data, the view shows the reason and a reload button, and nothing is repeated.
   */
  protected get mayBeWrong(): boolean {
    return true;
  }

  /**
   * Loads a part of the data. Cancels any running load first. Calls `take` with the result, unless another load has
   * replaced this one.
   */
  protected async load<Got>(
    part: Part | 'all',
    send: (options: LoadOptions) => Promise<Got>,
    take: (got: Got) => void,
  ): Promise<void> {
    if (this.closeSignal?.aborted) return;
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
      this.failures = 0;
      this.stuckAfterMs = STUCK_MS;
      batch(() => take(got));
    } catch (error) {
      if (!(error instanceof Failure)) {
        if (!signal.aborted) this.failed = part;
        throw error;
      }
      if (signal.aborted) return;
      this.failures++;
      [this.failed, this.failure] = [part, error];
      if (session !== signedInAgain.count) this.loadInNewSession();
    } finally {
      if (!signal.aborted) this.loading = undefined;
    }
  }
}
