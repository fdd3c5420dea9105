/** Runs the last action of a burst, when it has been quiet for so long. A page that is gone runs none. */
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
