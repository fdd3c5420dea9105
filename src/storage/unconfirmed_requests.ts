import { KeyValueFile } from './json_file';
import { withFallback } from './with_fallback';

/** Older entries are deleted: after a week, the user has seen the result of the request. */
const MAX_AGE_MS = 7 * 24 * 3_600_000;

/**
 * Requests that the server may have executed although no reply came. They are stored, so that the next run of the app
 * knows them. This includes requests that were in flight when the app was killed. Only a hash of each request and its
 * time are stored, so the file doesn't show what the user has ordered.
 */
export class UnconfirmedRequests {
  private readonly unconfirmed = new Map<string, number>();
  private readonly inFlight = new Map<string, number>();
  private reading: Promise<void> | undefined;
  private readonly file = new KeyValueFile(
    'doubts.json',
    () => new Map([...this.unconfirmed, ...this.inFlight]),
  );

  /**
   * Reads the stored requests at the first call. Must be awaited before `has` and `keys` are used. The start of the app
   * doesn't wait for it.
   */
  read(): Promise<void> {
    return (this.reading ??= withFallback('读取未知订单失败', undefined, async () => {
      const stored = await this.file.readValues();
      // `Math.abs`, because the clock may have been set back since the entry was written.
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

  /** Stores that these requests are in flight. They may be sent when this resolves. */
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
