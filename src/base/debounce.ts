/**
 * Runs only the last action of a burst, `ms` milliseconds after it was passed to `run`. Runs nothing once `signal` is
 * aborted.
 */
export class Debounce {
  private timer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly ms: number,
    private readonly signal: AbortSignal,
  ) {
    signal.addEventListener('abort', () => this.cancel(), { once: true });
  }

  run(action: () => void): void {
    this.cancel();
    if (!this.signal.aborted) this.timer = setTimeout(action, this.ms);
  }

  cancel(): void {
    clearTimeout(this.timer);
  }
}
