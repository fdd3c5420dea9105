import { whenVisible } from '#/platform/device';
import type { Batch, LastOrder } from '#/state/tap';
import { JsonFile } from './json_file';
import { withFallback } from './with_fallback';

/** After this time, the start of the app forgets an order. By then, the user has seen whether it has succeeded. */
const MAX_AGE_MS = 30 * 24 * 3_600_000;

/**
 * Runs a task when the user has had time to read a new result. If the app is killed earlier, the next start asks before
 * it repeats the order. Tests don't wait, because their restarts don't stop the timers of the app.
 */
export const reading = { wait: (task: () => void): void => void setTimeout(task, 1000) };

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
 * Remembers the last order for each item. The key of an order is a hash, so that the file doesn't show what the user has
 * ordered.
 *
 * The file contains only the orders whose result the user may not know. It is written before each order is sent: if the
 * app is killed, the next start knows that the order may have succeeded.
 */
export class OrderJournal {
  private readonly orders = new Map<string, LastOrder>();
  /** When each running order was sent. */
  private readonly running = new Map<string, number>();
  private loading: Promise<void> | undefined;

  private readonly file = new JsonFile('doubts.json', async () => {
    await this.load();
    const unclear = [...this.orders].flatMap(([key, { time, isRead }]) => (isRead ? [] : [[key, time]]));
    return Object.fromEntries([...unclear, ...this.running]);
  });

  /** Reads the file. Call this before the other methods. If it fails, the next call tries again. */
  read(): Promise<void> {
    return withFallback('读取订单失败', undefined, () => this.load());
  }

  private load(): Promise<void> {
    return (this.loading ??= this.addStored().catch((error: unknown) => {
      this.loading = undefined;
      throw error;
    }));
  }

  private async addStored(): Promise<void> {
    for (const [key, value] of Object.entries((await this.file.read()) ?? {})) {
      const time = Number(value);
      const isOld = Date.now() - time > MAX_AGE_MS;
      if (!isOld && !this.orders.has(key)) this.orders.set(key, { isDone: false, time });
    }
  }

  /** The last order for each item, if the server has done it or may have done it. */
  get all(): ReadonlyMap<string, LastOrder> {
    return this.orders;
  }

  /** Stores that these orders are being sent. Send them only after this has resolved. */
  async begin(keys: readonly string[]): Promise<void> {
    for (const key of keys) this.running.set(key, Date.now());
    await this.file.save();
  }

  /** Stores the results of these orders. Returns the successes. Call `show` as soon as the user can see them. */
  end(results: ReadonlyMap<string, OrderResult>, batch?: Batch): readonly LastOrder[] {
    const ended = [...results].flatMap(([key, result]) => {
      const time = this.running.get(key)!;
      this.running.delete(key);
      if (result !== 'done' && result !== 'unknown') return [];
      const order = { isDone: result === 'done', time, endedAt: performance.now(), batch };
      this.orders.set(key, order);
      return order;
    });
    // Without a refusal, the file needs no change: `begin` has stored these orders.
    if (ended.length < results.size) void this.file.save();
    return ended.filter(({ isDone }) => isDone);
  }

  /** Called when the user can see the results of these orders. */
  show(orders: readonly LastOrder[]): void {
    const unseen = orders.filter(({ shownAt }) => shownAt === undefined);
    for (const order of unseen) order.shownAt = performance.now();
    if (unseen.length === 0) return;
    const forget = () => {
      for (const order of unseen) order.isRead = true;
      void this.file.save();
    };
    reading.wait(() => whenVisible(forget));
  }
}
