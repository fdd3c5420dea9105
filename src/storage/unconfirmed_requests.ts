import { KeyValueFile } from './json_file';
import { withFallback } from './with_fallback';

/** By then the user has seen what became of it. */
const MAX_AGE_MS = 7 * 24 * 3_600_000;

/**
 * Orders that the server may have done, though no answer has come. The next run of the app knows them too, and those that
 * were on their way when this one was killed: each by its key, which tells nobody what it was, and the time.
 */
export class UnconfirmedRequests {
  private readonly unconfirmed = new Map<string, number>();
  private readonly inFlight = new Map<string, number>();
  private reading: Promise<void> | undefined;
  private readonly file = new KeyValueFile(
    'doubts.json',
    () => new Map([...this.unconfirmed, ...this.inFlight]),
  );

  /** Whoever looks for one waits for this; the start of the app doesn't. */
  read(): Promise<void> {
    return (this.reading ??= withFallback('读取未知订单失败', undefined, async () => {
      const stored = await this.file.readValues();
      // The clock may have been set back since.
      for (const [key, time] of stored)
        if (Math.abs(Date.now() - Number(time)) < MAX_AGE_MS) this.unconfirmed.set(key, Number(time));
      const old = [...stored.keys()].filter((key) => !this.unconfirmed.has(key));
      if (old.length > 0) void this.file.saveKeys(old);
    }));
  }

  get keys(): readonly string[] {
    return [...this.unconfirmed.keys()];
  }
  has(key: string): boolean {
    return this.unconfirmed.has(key);
  }

  add(keys: readonly string[]): void {
    for (const key of keys) this.unconfirmed.set(key, Date.now());
    void this.file.saveKeys(keys);
  }
  remove(keys: readonly string[]): void {
    const gone = keys.filter((key) => this.unconfirmed.delete(key));
    if (gone.length > 0) void this.file.saveKeys(gone);
  }

  /** Settles as soon as the order may go. */
  async begin(keys: readonly string[]): Promise<void> {
    for (const key of keys) this.inFlight.set(key, Date.now());
    await this.file.saveKeys(keys);
  }
  end(keys: readonly string[], isLost: boolean): void {
    for (const key of keys) {
      this.inFlight.delete(key);
      if (isLost) this.unconfirmed.set(key, Date.now());
    }
    void this.file.saveKeys(keys);
  }
}
