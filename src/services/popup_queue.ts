import { Failure } from '#/base/failure';
import { log } from '#/base/log';

/** In the order in which waiting pop-ups are shown. */
const KINDS = ['chargeVerify', 'waitPay', 'kanjiaMsg'] as const;
export type PopupKind = (typeof KINDS)[number];
const ONCE: ReadonlySet<PopupKind> = new Set(['chargeVerify', 'waitPay']);

interface Pending {
  readonly show: () => Promise<unknown>;
  readonly settle: () => void;
}

/** Shows the pop-ups that nobody has asked for one at a time, and some of them once until the next sign-in. */
export class PopupQueue {
  private readonly pending = new Map<PopupKind, Pending>();
  /** The kinds that are on the screen or need not be shown again. */
  private seen = new Set<PopupKind>();
  private showing = false;
  private paused = false;

  /** Settles when the pop-up is closed again, or won't be shown. A newer one of its kind takes its place. */
  enqueue(show: () => Promise<unknown>, type: PopupKind): Promise<void> {
    if (this.seen.has(type)) return Promise.resolve();
    this.pending.get(type)?.settle();
    return new Promise((settle) => {
      this.pending.set(type, { show, settle });
      queueMicrotask(() => void this.drain());
    });
  }

  /** Keeps back what isn't on the screen yet. */
  pause(): void {
    this.paused = true;
  }
  resume(): void {
    this.paused = false;
    void this.drain();
  }

  /** Begins anew, for somebody else. */
  reset(): void {
    for (const { settle } of this.pending.values()) settle();
    this.pending.clear();
    this.seen = new Set();
  }

  private async drain(): Promise<void> {
    const type = KINDS.find((kind) => this.pending.has(kind));
    if (this.paused || this.showing || !type) return;
    const { show, settle } = this.pending.get(type)!;
    const { seen } = this;
    this.pending.delete(type);
    seen.add(type);
    this.showing = true;
    try {
      await show();
    } catch (error) {
      if (!(error instanceof Failure)) log(error, 'error');
    }
    if (!ONCE.has(type)) seen.delete(type);
    this.showing = false;
    settle();
    void this.drain();
  }
}
