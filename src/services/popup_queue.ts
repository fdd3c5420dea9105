import { Failure } from '#/base/failure';
import { log } from '#/base/log';

/** The kinds of pop-ups. If several are waiting, the first kind in this list is shown first. */
const KINDS = ['chargeVerify', 'waitPay', 'kanjiaMsg'] as const;
export type PopupKind = (typeof KINDS)[number];
const ONCE: ReadonlySet<PopupKind> = new Set(['chargeVerify', 'waitPay']);

interface Pending {
  readonly show: () => Promise<unknown>;
  readonly settle: () => void;
}

/**
 * Shows pop-ups that the user hasn't asked for, one at a time. The kinds in `ONCE` are shown only once until the next
 * sign-in.
 */
export class PopupQueue {
  private readonly pending = new Map<PopupKind, Pending>();
  /** The kinds that are visible now, or that must not be shown again. */
  private seen = new Set<PopupKind>();
  private showing = false;

  /** If `canShow` returns false, the waiting pop-ups are dropped. */
  constructor(private readonly canShow: () => boolean) {}

  /**
   * Resolves when the pop-up is closed, or when it is clear that it won't be shown. A new pop-up replaces a waiting one
   * of the same kind.
   */
  enqueue(show: () => Promise<unknown>, type: PopupKind): Promise<void> {
    if (this.seen.has(type)) return Promise.resolve();
    this.pending.get(type)?.settle();
    return new Promise((settle) => {
      this.pending.set(type, { show, settle });
      queueMicrotask(() => void this.drain());
    });
  }

  /** Drops all waiting pop-ups, and allows all kinds again. Called when a user signs in. */
  reset(): void {
    this.drop();
    this.seen = new Set();
  }

  private drop(): void {
    for (const { settle } of this.pending.values()) settle();
    this.pending.clear();
  }

  private async drain(): Promise<void> {
    const type = KINDS.find((kind) => this.pending.has(kind));
    if (this.showing || !type) return;
    if (!this.canShow()) return this.drop();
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
