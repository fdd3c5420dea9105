import { isJsonObject } from '#/base/record';
import { sleep } from '#/base/sleep';
import { earlierResults, type LastOrder, newestResult } from '#/state/seen_results';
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
 * Remembers the last order for each item on the device. The key of an order is a hash, so that the files don't show what
 * the user has ordered.
 *
 * There are two files. The small one contains the orders without a clear reply. It is written before each order is sent:
 * if the app is killed, the next run knows that the result is unknown. The large file contains the orders that the
 * server has done. No order waits until it is written.
 */
export class OrderJournal {
  private readonly orders = new Map<string, LastOrder>();
  /** The orders that are being sent, and those whose success isn't stored yet. */
  private readonly sending = new Map<string, LastOrder>();
  private loading: Promise<void> | undefined;
  /**
   * Resolves when the large file can be written again. The more orders it contains, the longer this takes. Otherwise,
   * writing the file after each order would slow down a long batch.
   */
  private pause: Promise<void> | undefined;

  /** The times of the orders, by their keys. */
  private readonly unclearFile = new JsonFile('doubts.json', async () => {
    await this.load();
    const times: Record<string, number> = {};
    for (const [key, { isDone, time }] of this.orders) if (!isDone) times[key] = time;
    for (const [key, { time }] of this.sending) times[key] = time;
    return times;
  });
  /** The times and numbers of the orders, by their keys, and the number of all results so far. */
  private readonly doneFile = new JsonFile('done_orders.json', async () => {
    await this.load();
    await this.pause;
    this.pause = sleep(this.orders.size / 20);
    const done = [...this.orders].filter(([, { isDone }]) => isDone);
    const before = earlierResults.peek()!;
    const place = (number?: number) => (number === undefined ? null : before + number);
    const orders = done.map(([key, { time, number }]) => [key, [time, place(number)]]);
    return { count: before + newestResult.peek(), orders: Object.fromEntries(orders) };
  });

  /**
   * `clockOffset` returns how many milliseconds the server's clock is ahead of the device's. Undefined before the first
   * reply.
   */
  constructor(private readonly clockOffset: () => number | undefined) {}

  private get now(): number {
    return Date.now() + (this.clockOffset() ?? 0);
  }

  /** Reads the stored orders. Call this before the other methods. If it fails, the next call tries again. */
  read(): Promise<void> {
    return withFallback('读取订单失败', undefined, () => this.load());
  }

  private async load(): Promise<void> {
    this.loading ??= this.addStored().catch((error: unknown) => {
      this.loading = undefined;
      throw error;
    });
    await this.loading;
    if (this.clockOffset() === undefined) return;
    const { now } = this;
    for (const [key, { time }] of this.orders)
      if (!(Math.abs(now - time) < MAX_AGE_MS)) this.orders.delete(key);
  }

  private async addStored(): Promise<void> {
    const [unclear, done] = await Promise.all([this.unclearFile.read(), this.doneFile.read()]);
    const before = Number(done?.count) || 0;
    earlierResults.value = before;
    const stored = new Map<string, LastOrder>();
    for (const [key, values] of Object.entries(isJsonObject(done?.orders) ? done.orders : {})) {
      const [time, number] = Array.isArray(values) ? values : [];
      const isShown = typeof number === 'number';
      stored.set(key, { isDone: true, time: Number(time), number: isShown ? number - before : undefined });
    }
    // If the app was killed while it moved an order from one file to the other, both files contain it.
    for (const [key, time] of Object.entries(unclear ?? {}))
      stored.set(key, { isDone: false, time: Number(time) });
    for (const [key, order] of stored) if (!this.orders.has(key)) this.orders.set(key, order);
  }

  /** The orders that the server has done, or may have done, by their keys. */
  get all(): ReadonlyMap<string, LastOrder> {
    return this.orders;
  }

  /** Forgets orders whose result was unknown. Call this when the page has found out the result. */
  resolve(keys: readonly string[]): void {
    for (const key of keys) if (!this.orders.get(key)?.isDone) this.orders.delete(key);
    void this.unclearFile.save();
  }

  /**
   * Stores that these orders are being sent. Send them only after this has resolved: if the app is killed, the next run
   * must know them.
   */
  async begin(keys: readonly string[]): Promise<void> {
    for (const key of keys) this.sending.set(key, { isDone: false, time: this.now });
    await this.unclearFile.save();
  }

  /**
   * Stores the results of these orders. Returns the orders that the server has done. Their results still count as unseen:
   * call `markAsVisible` as soon as the user can see them.
   */
  end(results: ReadonlyMap<string, OrderResult>): readonly LastOrder[] {
    const ended = [...results.keys()].map((key) => [key, this.sending.get(key)!] as const);
    const done: LastOrder[] = [];
    for (const [key, sent] of ended) {
      const result = results.get(key);
      if (result === 'unknown') this.orders.set(key, sent);
      if (result !== 'done') continue;
      const order = { ...sent, isDone: true };
      this.orders.set(key, order);
      done.push(order);
    }
    void this.storeResults(ended, done.length > 0);
    return done;
  }

  /** If the device can't store a success, the next run of the app must still know that the order was sent. */
  private async storeResults(
    ended: readonly (readonly [key: string, sent: LastOrder])[],
    hasDone: boolean,
  ): Promise<void> {
    if (hasDone && !(await this.doneFile.save())) return;
    for (const [key, sent] of ended) if (this.sending.get(key) === sent) this.sending.delete(key);
    await this.unclearFile.save();
  }

  /** Numbers these results, because the user can see them from now on. */
  markAsVisible(done: readonly LastOrder[]): void {
    if (done.length === 0) return;
    let newest = newestResult.peek();
    for (const order of done) order.number = ++newest;
    newestResult.value = newest;
    void this.doneFile.save();
  }
}
