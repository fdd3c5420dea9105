import { KeyValueFile } from './json_file';
import { withFallback } from './with_fallback';

/** Older entries are deleted: after a week, the user has seen the result of the order. */
const MAX_AGE_MS = 7 * 24 * 3_600_000;

/**
 * What is known about an order after its reply. `refused` is only about the last request: an earlier request for the
 * same order, which got no reply, may have succeeded. `asked` is a refusal that asks the user to confirm something,
 * such as a higher price.
 */
export type OrderResult = 'done' | 'refused' | 'asked' | 'unknown';

/**
 * Orders that the server may have executed although no reply came. They are stored on the device, so that other browser
 * tabs and the next run of the app know them too. The file also has the orders that are being sent, and the finished
 * items of batches that are still running: if the app is killed, the next run asks about them. Only a hash of each order
 * and its time are stored, so the file doesn't show what the user has ordered.
 */
export class UnconfirmedRequests {
  private unconfirmed = new Map<string, number>();
  private readonly sending = new Map<string, number>();
  /** The finished items of the batches that run in this browser tab. */
  private readonly finished = new Map<string, number>();
  private readonly file = new KeyValueFile(
    'doubts.json',
    () => new Map([...this.unconfirmed, ...this.finished, ...this.sending]),
  );
  /** How many milliseconds the server's clock is ahead of the device's. Undefined before the first reply. */
  private clockOffset: number | undefined;

  /** Takes the server's time from the `date` header of a reply. The device's clock may be wrong by days. */
  setServerTime(date: string): void {
    const time = Date.parse(date);
    if (time) this.clockOffset = time - Date.now();
  }
  private get now(): number {
    return Date.now() + (this.clockOffset ?? 0);
  }

  /** Reads the file again, because other browser tabs may have changed it. Call this before `has` and `keys`. */
  read(): Promise<void> {
    return withFallback('读取未知订单失败', undefined, async () => {
      const stored = await this.file.readValues();
      const isOwn = (key: string) =>
        (this.finished.has(key) || this.sending.has(key)) && !this.unconfirmed.has(key);
      const others = [...stored].filter(([key]) => !isOwn(key));
      const isOld = ([, time]: readonly [string, unknown]) =>
        this.clockOffset !== undefined && !(Math.abs(this.now - Number(time)) < MAX_AGE_MS);
      this.unconfirmed = new Map(
        others.filter((entry) => !isOld(entry)).map(([key, time]) => [key, Number(time)]),
      );
      const old = others.filter(isOld).map(([key]) => key);
      if (old.length > 0) void this.file.save(old);
    });
  }

  get keys(): readonly string[] {
    return [...this.unconfirmed.keys(), ...this.finished.keys()];
  }
  has(key: string): boolean {
    return this.unconfirmed.has(key);
  }
  /** Whether this is a finished item of a running batch. */
  isFinished(key: string): boolean {
    return this.finished.has(key);
  }

  /** Forgets unconfirmed orders, because their result is known now. */
  remove(keys: readonly string[]): void {
    this.removeFrom(this.unconfirmed, keys);
  }
  /** Forgets the finished items of a batch that has ended. */
  endBatch(keys: readonly string[]): void {
    this.removeFrom(this.finished, keys);
  }
  private removeFrom(orders: Map<string, number>, keys: readonly string[]): void {
    const gone = keys.filter((key) => orders.delete(key));
    if (gone.length > 0) void this.file.save(gone);
  }

  /** Stores that these orders are being sent. Send them only after this has resolved. */
  async begin(keys: readonly string[]): Promise<void> {
    for (const key of keys) this.sending.set(key, this.now);
    await this.file.save(keys);
  }

  /** Stores the results of these orders. `inBatch` has those that belong to a batch that is still running. */
  end(results: ReadonlyMap<string, OrderResult>, inBatch: ReadonlySet<string>): void {
    for (const [key, result] of results) {
      this.sending.delete(key);
      if (result === 'done') this.unconfirmed.delete(key);
      if (result === 'done' && inBatch.has(key)) this.finished.set(key, this.now);
      if (result === 'unknown') this.unconfirmed.set(key, this.now);
    }
    void this.file.save([...results.keys()]);
  }
}
