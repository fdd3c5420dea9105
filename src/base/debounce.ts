/**
 * Runs an action `ms` milliseconds after the call of `run`. If `run` is called again before that, only the new action
 * runs. Runs nothing once `signal` is aborted.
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
