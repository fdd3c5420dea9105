import { ValuesFile } from './json_file';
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
  private readonly file = new ValuesFile('doubts.json', () => new Map([...this.unsure, ...this.onTheWay]));

  /** Whoever looks for one waits for this; the start of the app doesn't. */
  read(): Promise<void> {
    return (this.reading ??= orElse('读取未知订单失败', undefined, async () => {
      const stored = await this.file.readValues();
      // The clock may have been set back since.
      for (const [key, time] of stored)
        if (Math.abs(Date.now() - Number(time)) < KEPT_MS) this.unsure.set(key, Number(time));
      const old = [...stored.keys()].filter((key) => !this.unsure.has(key));
      if (old.length > 0) void this.file.saveOnly(old);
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
    void this.file.saveOnly(keys);
  }
  settle(keys: readonly string[]): void {
    const gone = keys.filter((key) => this.unsure.delete(key));
    if (gone.length > 0) void this.file.saveOnly(gone);
  }

  /** Settles as soon as the order may go. */
  async begin(keys: readonly string[]): Promise<void> {
    for (const key of keys) this.onTheWay.set(key, Date.now());
    await this.file.saveOnly(keys);
  }
  end(keys: readonly string[], isLost: boolean): void {
    for (const key of keys) {
      this.onTheWay.delete(key);
      if (isLost) this.unsure.set(key, Date.now());
    }
    void this.file.saveOnly(keys);
  }
}
