import { Failure, Interrupted, mayPass } from '#/base/failure';
import type { AnyTopic } from '#/base/topic';
import { orderLookedFor, signedInAgain } from '#/base/topics';
import { inFront, online } from '#/platform/device';
import { batch, effect, follow, state, untracked } from './state';

/** How a load sends, as calls of the API take it: `getDetail.with(manner)(id)`. */
export interface LoadManner {
  /** Says that the load is no longer wanted. */
  readonly signal: AbortSignal;
  /** The place of what was to come says why there is none. */
  readonly quiet?: true;
  /** A bad line gets further tries. */
  readonly mayRepeat?: true;
}

export interface LoadingSpec {
  /** News that make it out of date. */
  readonly reloadOn?: readonly AnyTopic[];
  /** It is out of date when it comes into sight again so many milliseconds after it has loaded: 0 for what changes often. */
  readonly freshFor?: number;
  /** Nothing loads any more for a page that was left: its `closed`. */
  readonly until?: AbortSignal;
}

/** After so long, what has no button to load it again does so by itself; then after twice as long, up to a minute. */
const RETRY_MS = 3000;
const LONGEST_RETRY_MS = 60_000;

/** A load that takes longer may never end, as after a change of networks: the next one takes its place, and has twice as long. */
const STUCK_MS = 8000;

/**
 * What comes from the server and is shown: it loads as soon as it is in sight, again after news, and whenever it is
 * told to. The newest load wins; the others end without a word. After a failure everything stays as it was.
 */
export abstract class Loading<Part extends string> {
  /** What is on its way. */
  @state accessor loading: Part | 'all' | undefined = undefined;
  /** What failed last, and why. */
  @state accessor failed: Part | 'all' | undefined = undefined;
  @state accessor failure: Failure | undefined = undefined;
  /** Never loaded, or out of date: it loads as soon as it is in sight. */
  @state accessor stale = true;
  /** A tap waits for it. The view covers the page meanwhile: what the tap asks then must not meet another page. */
  @state accessor isAwaited = false;
  private running = new AbortController();
  private refreshing: Promise<void> = Promise.resolve();
  private sentAt = -Infinity;
  private patience = STUCK_MS;
  private loadedAt = Infinity;
  /** The session had expired, and it was loaded again in the new one. */
  private triedAgain = false;
  /** Views that say in its place why it isn't there. */
  private explainers = 0;
  /** So often has it tried by itself since it came last. */
  private retries = 0;
  /** Nobody has asked for the running load, and the user knows already why nothing comes. */
  private isBeside = false;

  constructor(private readonly manner: LoadingSpec = {}) {}

  /** Loads anew. A load that is under way is left: it may be older than what calls for this one. */
  refresh(): Promise<void> {
    return this.start(false);
  }

  private start(isBeside: boolean): Promise<void> {
    this.isBeside = isBeside;
    this.refreshing = this.loadAll();
    return this.refreshing;
  }

  /** For a user who pulls to see news: joins a refresh that is under way, unless its failure would go without a word. */
  pull(): Promise<void> {
    return this.isComing && !this.isBeside ? this.refreshing : this.refresh();
  }

  /** A refresh is under way that can be waited for. */
  get isComing(): boolean {
    return this.loading === 'all' && performance.now() - this.sentAt < this.patience;
  }

  /**
   * Loads by itself what is stale, whenever it is in sight, until the answer is called. What has failed gets another try
   * when the user or the network comes back, and where no view offers one, after a while: the old value may be wrong by
   * now. The views do this; `explains` says that the view has a place for the reason why nothing came, or stands beside
   * one that has.
   */
  show(inSight: () => boolean, explains: boolean | 'beside' = false): () => void {
    const left = new AbortController();
    const outdate = () => {
      this.stale = true;
    };
    const { reloadOn = [], freshFor = Infinity } = this.manner;
    for (const topic of reloadOn) topic.follow(outdate, left.signal);
    signedInAgain.follow(() => this.loadInNewSession(), left.signal);
    this.shown?.(left.signal);
    if (explains === true) this.explainers++;
    const isOld = () => performance.now() - this.loadedAt >= freshFor;
    const hasFailed = () => this.failed === 'all' || (this.failed !== undefined && this.isMissing);
    const outdateIf = (is: () => boolean) => (seen: boolean) => {
      if (seen && !this.loading && is()) outdate();
    };
    const retry = outdateIf(hasFailed);
    follow(inSight, outdateIf(isOld), left.signal);
    follow(() => inSight() && inFront.value, retry, left.signal);
    // What was under way when the network went can stay without an answer long after it is back.
    follow(
      () => online.value,
      (isOnline) => {
        if (!isOnline && this.loading === 'all') outdate();
      },
      left.signal,
    );
    orderLookedFor.follow(() => retry(inSight()), left.signal);
    const end = effect(() => {
      if (this.stale && inSight()) void untracked(() => this.start(explains === 'beside'));
    });
    const endRetries = effect(() => {
      const isOffered = this.explainers > 0 && (this.isMissing || !this.mayBeWrong);
      if (isOffered || !hasFailed() || !mayPass(this.failure) || !inSight() || !inFront.value)
        return undefined;
      const wait = Math.min(RETRY_MS * 2 ** this.retries++, LONGEST_RETRY_MS);
      const waiting = setTimeout(() => void this.start(true), wait);
      return () => clearTimeout(waiting);
    });
    return () => {
      end();
      endRetries();
      left.abort();
      if (explains === true) this.explainers--;
      this.running.abort();
      if (this.loading === 'all') this.stale = true;
      this.loading = undefined;
    };
  }

  /** Once: a server that takes no session for it would be asked without end. */
  private loadInNewSession(): void {
    if (this.triedAgain || this.failed !== 'all' || !(this.failure instanceof Interrupted)) return;
    this.triedAgain = true;
    this.stale = true;
  }

  /** A view shows it until then. */
  protected shown?(until: AbortSignal): void;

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
    send: (manner: LoadManner) => Promise<Got>,
    take: (got: Got) => void,
  ): Promise<void> {
    if (this.manner.until?.aborted) {
      this.loading = undefined; // nobody waits for what may still come
      return;
    }
    this.running.abort();
    this.running = new AbortController();
    const { signal } = this.running;
    const session = signedInAgain.count;
    if (this.loading === 'all' && !this.isComing) this.patience *= 2;
    this.sentAt = performance.now();
    batch(() => {
      this.loading = part;
      [this.failed, this.failure] = [undefined, undefined];
      if (part === 'all') this.stale = false;
    });
    try {
      const isTold = this.isBeside || (this.explainers > 0 && this.isMissing);
      const got = await send({ signal, mayRepeat: true, ...(isTold && { quiet: true }) });
      if (signal.aborted) return;
      this.loadedAt = performance.now();
      this.triedAgain = false;
      this.retries = 0;
      this.patience = STUCK_MS;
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
