import { Failure } from '#/base/failure';
import type { AnyTopic } from '#/base/topic';
import { batch, effect, state, untracked } from './state';

/**
 * What comes from the server and is shown: it loads as soon as it is in sight, again after news, and whenever it is
 * told to. The newest load wins; the others end without a word. After a failure everything stays as it was.
 */
export abstract class Loading<Part extends string> {
  /** What is on its way. */
  @state accessor loading: Part | 'all' | undefined = undefined;
  /** What failed last. */
  @state accessor failed: Part | 'all' | undefined = undefined;
  /** Never loaded, or out of date: it loads as soon as it is in sight. */
  @state accessor stale = true;
  private running = new AbortController();
  private refreshing: Promise<void> = Promise.resolve();

  constructor(private readonly reloadOn: readonly AnyTopic[] = []) {}

  /** Loads anew. A load that is under way is left: it may be older than what calls for this one. */
  refresh(): Promise<void> {
    this.refreshing = this.loadAll();
    return this.refreshing;
  }

  /** For a user who pulls to see news: joins a refresh that is under way. */
  pull(): Promise<void> {
    return this.loading === 'all' ? this.refreshing : this.refresh();
  }

  /** Loads by itself what is stale, whenever it is in sight, until the answer is called. The views do this. */
  show(inSight: () => boolean): () => void {
    const left = new AbortController();
    const outdate = () => {
      this.stale = true;
    };
    for (const topic of this.reloadOn) topic.follow(outdate, left.signal);
    const end = effect(() => {
      if (this.stale && inSight()) void untracked(() => this.refresh());
    });
    return () => {
      end();
      left.abort();
      this.running.abort();
      if (this.loading === 'all') this.stale = true;
      this.loading = undefined;
    };
  }

  protected abstract loadAll(): Promise<void>;

  /** Sends for a part in place of whatever is on its way, and takes what came unless this was overtaken itself. */
  protected async load<Got>(
    part: Part | 'all',
    send: (signal: AbortSignal) => Promise<Got>,
    take: (got: Got) => void,
  ): Promise<void> {
    this.running.abort();
    this.running = new AbortController();
    const { signal } = this.running;
    batch(() => {
      this.loading = part;
      this.failed = undefined;
      if (part === 'all') this.stale = false;
    });
    try {
      const got = await send(signal);
      if (!signal.aborted) batch(() => take(got));
    } catch (error) {
      if (!signal.aborted) this.failed = part;
      if (!(error instanceof Failure)) throw error;
    } finally {
      if (!signal.aborted) this.loading = undefined;
    }
  }
}
