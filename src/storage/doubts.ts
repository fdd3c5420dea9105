import { isSource } from '#/base/record';
import { JsonFile } from './json_file';
import { orElse } from './or_else';

/** By then the user has seen what became of it. */
const KEPT_MS = 7 * 24 * 3_600_000;

/**
 * Orders that the server may have done, though no answer has come. The next run of the app knows them too, and those that
 * were on their way when this one was killed: each by its key, which tells nobody what it was, and the time.
 */
export class Doubts {
  private readonly unsure = new Map<string, number>();
  private readonly onTheWay = new Map<string, number>();
  private reading: Promise<void> | undefined;
  private readonly file = new JsonFile('doubts.json', () =>
    Object.fromEntries([...this.unsure, ...this.onTheWay]),
  );

  /** Whoever looks for one waits for this; the start of the app doesn't. */
  read(): Promise<void> {
    return (this.reading ??= orElse('读取未知订单失败', undefined, async () => {
      const stored: unknown = JSON.parse((await this.file.read()) || '{}');
      for (const [key, time] of Object.entries(isSource(stored) ? stored : {}))
        if (typeof time === 'number' && Date.now() - time < KEPT_MS) this.unsure.set(key, time);
    }));
  }

  get keys(): readonly string[] {
    return [...this.unsure.keys()];
  }
  has(key: string): boolean {
    return this.unsure.has(key);
  }

  add(keys: readonly string[]): void {
    for (const key of keys) this.unsure.set(key, Date.now());
    void this.file.save();
  }
  settle(keys: readonly string[]): void {
    if (keys.filter((key) => this.unsure.delete(key)).length > 0) void this.file.save();
  }

  /** Settles as soon as the order may go. */
  async begin(keys: readonly string[]): Promise<void> {
    for (const key of keys) this.onTheWay.set(key, Date.now());
    await this.file.save();
  }
  end(keys: readonly string[], isLost: boolean): void {
    for (const key of keys) {
      this.onTheWay.delete(key);
      if (isLost) this.unsure.set(key, Date.now());
    }
    void this.file.save();
  }
}
