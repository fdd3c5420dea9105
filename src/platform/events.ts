import type { HostEvent } from './host';

/**
 * Passes each event to all listeners. Events that come before the first listener are kept for it, such as the link that
 * started the app.
 */
export class Events {
  private readonly takers = new Set<(event: HostEvent) => void>();
  private early: HostEvent[] = [];

  listen(take: (event: HostEvent) => void, signal?: AbortSignal): void {
    if (signal?.aborted) return;
    this.takers.add(take);
    signal?.addEventListener('abort', () => this.takers.delete(take), { once: true });
    // At the start, several modules call `listen` one after another. The early events wait until all of them listen.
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
