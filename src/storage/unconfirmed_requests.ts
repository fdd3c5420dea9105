import { JsonFile } from './json_file';
import { withFallback } from './with_fallback';

/** Orders are forgotten after a week. By then, the user has seen whether the order has succeeded. */
const MAX_AGE_MS = 7 * 24 * 3_600_000;

/**
 * The result of an order, according to the last reply.
 *
 * - `refused`: the server has refused the last request. An earlier request for the same order may have succeeded, if it
 *   got no reply.
 * - `asked`: a refusal with a question to the user, such as whether they accept a higher price.
 * - `unknown`: no clear reply came.
 */
export type OrderResult = 'done' | 'refused' | 'asked' | 'unknown';

/**
 * Remembers the orders that the server may have done although no reply came. They are stored on the device, so that the
 * next run of the app knows them too.
 *
 * The file also contains the orders that are being sent, and the finished items of running batches. If the app is
 * killed, the next run asks the user before it sends these orders again.
 *
 * The file contains only a hash and the time of each order, so it doesn't show what the user has ordered.
 */
export class UnconfirmedRequests {
  private unconfirmed = new Map<string, number>();
  private readonly sending = new Map<string, number>();
  /** The finished items of the running batches. */
  private readonly finished = new Map<string, number>();
  private readonly file = new JsonFile('doubts.json', async () => {
    await this.load();
    return Object.fromEntries([...this.unconfirmed, ...this.finished, ...this.sending]);
  });
  private loading: Promise<void> | undefined;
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

  /** Reads the stored orders. Call this before `has` and `keys`. If it fails, the next call tries again. */
  read(): Promise<void> {
    return withFallback('读取未知订单失败', undefined, () => this.load());
  }

  private async load(): Promise<void> {
    this.loading ??= this.addStored().catch((error: unknown) => {
      this.loading = undefined;
      throw error;
    });
    await this.loading;
    if (this.clockOffset === undefined) return;
    for (const [key, time] of this.unconfirmed)
      if (!(Math.abs(this.now - time) < MAX_AGE_MS)) this.unconfirmed.delete(key);
  }
  private async addStored(): Promise<void> {
    const stored = Object.entries((await this.file.read()) ?? {});
    const times = stored.map(([key, time]) => [key, Number(time)] as const);
    this.unconfirmed = new Map([...times, ...this.unconfirmed]);
  }

  get keys(): readonly string[] {
    return [...this.unconfirmed.keys(), ...this.finished.keys()];
  }
  has(key: string): boolean {
    return this.unconfirmed.has(key);
  }
  /** Whether the server has done this item, and its batch is still running. */
  isFinished(key: string): boolean {
    return this.finished.has(key);
  }

  /** Forgets that these orders were unconfirmed. Call this when their result is known. */
  remove(keys: readonly string[]): void {
    this.removeFrom(this.unconfirmed, keys);
  }
  /** Forgets the finished items of a batch that has ended. */
  endBatch(keys: readonly string[]): void {
    this.removeFrom(this.finished, keys);
  }
  private removeFrom(orders: Map<string, number>, keys: readonly string[]): void {
    const gone = keys.filter((key) => orders.delete(key));
    if (gone.length > 0) void this.file.save();
  }

  /**
   * Stores that these orders are being sent. Send them only after this has resolved: if the app is killed, the next run
   * must know them.
   */
  async begin(keys: readonly string[]): Promise<void> {
    for (const key of keys) this.sending.set(key, this.now);
    await this.file.save();
  }

  /** Stores the results of these orders. `inBatch` contains the keys of the items that a running batch has finished. */
  end(results: ReadonlyMap<string, OrderResult>, inBatch: ReadonlySet<string>): void {
    for (const [key, result] of results) {
      this.sending.delete(key);
      if (result === 'done') this.unconfirmed.delete(key);
      if (result === 'done' && inBatch.has(key)) this.finished.set(key, this.now);
      if (result === 'unknown') this.unconfirmed.set(key, this.now);
    }
    void this.file.save();
  }
}
