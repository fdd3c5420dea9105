import { isJsonObject, type JsonObject } from '#/base/record';
import { host } from '#/platform/host';
import { withFallback } from './with_fallback';

/** A JSON file on the device, for data that changes often. */
export class JsonFile {
  private lastTask: Promise<unknown> = Promise.resolve();
  private nextWrite: Promise<boolean> | undefined;

  /** If `content` returns undefined, nothing is written. */
  constructor(
    protected readonly path: string,
    private readonly content: () => unknown,
  ) {}

  /** Waits until all running writes have ended, and returns the stored text. Empty if there is no file. */
  read(): Promise<string> {
    return this.enqueue(() => this.stored());
  }

  protected async stored(): Promise<string> {
    return new TextDecoder().decode((await host.readFile({ path: this.path })) ?? undefined);
  }

  /**
   * Writes the content to the device. Resolves to false if this fails. Changes that are made before the write starts
   * are included.
   */
  save(): Promise<boolean> {
    return (this.nextWrite ??= this.enqueue(() => {
      this.nextWrite = undefined;
      return this.writeAlone();
    }));
  }

  /** Starts a task when all earlier ones have ended. */
  protected enqueue<Result>(task: () => Promise<Result>): Promise<Result> {
    const result = this.lastTask.then(task);
    this.lastTask = result.catch(() => undefined);
    return result;
  }

  /**
   * Writes while no other browser tab writes the same file. Otherwise, two tabs that change it at the same time would
   * overwrite each other's changes. On a phone, where the app has only one page, there may be no locks. Browsers also
   * refuse a lock if the user has blocked cookies.
   */
  private writeAlone(): Promise<boolean> {
    const write = () => this.write();
    const locks = 'navigator' in globalThis ? (navigator as Partial<Navigator>).locks : undefined;
    return locks ? locks.request(this.path, write).catch(write) : write();
  }

  /** Never rejects. Resolves to false if the device can't store the file. */
  protected write(): Promise<boolean> {
    return withFallback(`保存${this.path}失败`, false, async () => {
      const content = await this.content();
      const json = content === undefined ? undefined : JSON.stringify(content);
      if (json) await host.writeFile({ path: this.path, bytes: new TextEncoder().encode(json) });
      return true;
    });
  }
}

/**
 * A file with named values. Writes only the values that this page has changed, because another browser tab may have
 * changed the others.
 */
export class KeyValueFile extends JsonFile {
  private readonly unwritten = new Set<string>();

  constructor(
    path: string,
    private readonly values: () => ReadonlyMap<string, unknown>,
  ) {
    super(path, async () => {
      const own = [...this.unwritten];
      this.unwritten.clear();
      const stored = parseJsonObject(await this.stored());
      const current = values();
      const changed = stored ? own.map((key) => [key, current.get(key)] as const) : current;
      return { ...stored, ...Object.fromEntries(changed) };
    });
  }

  /** Returns the stored values, with the changes of this page that aren't written yet. Empty if the file is damaged. */
  readValues(): Promise<Map<string, unknown>> {
    return this.enqueue(async () => {
      const stored = new Map<string, unknown>(Object.entries(parseJsonObject(await this.stored()) ?? {}));
      const current = this.values();
      for (const key of this.unwritten) {
        const value = current.get(key);
        if (value === undefined) stored.delete(key);
        else stored.set(key, value);
      }
      return stored;
    });
  }

  /**
   * Writes the current values of these keys. Keys that have no value any more are removed from the file. Resolves to
   * false if this fails.
   */
  async saveKeys(keys: readonly string[]): Promise<boolean> {
    const note = () => keys.forEach((key) => this.unwritten.add(key));
    note();
    const isKept = await this.save();
    if (!isKept) note();
    return isKept;
  }
}

/** Returns undefined if the text isn't a JSON object. */
export function parseJsonObject(json: string): JsonObject | undefined {
  try {
    const value: unknown = JSON.parse(json);
    return isJsonObject(value) ? value : undefined;
  } catch {
    return undefined;
  }
}
