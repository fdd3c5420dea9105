import type { HostEvent } from './host';

/** Hands events to all who listen. What happens before anyone does waits for the first of them: a link may start the app. */
export class Events {
  private readonly takers = new Set<(event: HostEvent) => void>();
  private early: HostEvent[] = [];

  listen(take: (event: HostEvent) => void, signal?: AbortSignal): void {
    if (signal?.aborted) return;
    this.takers.add(take);
    signal?.addEventListener('abort', () => this.takers.delete(take), { once: true });
    // Several parts begin to listen at the start, one after another: all of them must be there first.
    queueMicrotask(() => {
      const early = this.early;
      this.early = [];
      for (const event of early) this.emit(event);
    });
  }

  emit(event: HostEvent): void {
    if (this.takers.size === 0) this.early.push(event);
    for (const take of this.takers) take(event);
  }
}
