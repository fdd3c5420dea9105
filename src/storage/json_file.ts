import { isJsonObject, type JsonObject } from '#/base/record';
import { host } from '#/platform/host';
import { withFallback } from './with_fallback';

/**
 * A JSON file on the device, for data that changes often. All browser tabs share the file, so each tab writes only the
 * parts that it has changed.
 */
export abstract class JsonFile {
  private lastTask: Promise<unknown> = Promise.resolve();
  private nextWrite: Promise<boolean> | undefined;
  /** The keys of the changed parts that aren't written yet. */
  protected readonly unwritten = new Set<string>();

  constructor(protected readonly path: string) {}

  /**
   * Returns the new content of the whole file. `changed` contains the keys of the changed parts. If the result is
   * undefined, nothing is written.
   */
  protected abstract content(changed: ReadonlySet<string>): Promise<object | undefined>;

  /** Returns the stored text. Empty if there is no file. */
  protected async stored(): Promise<string> {
    return new TextDecoder().decode((await host.readFile({ path: this.path })) ?? undefined);
  }

  /**
   * Writes the parts with these keys to the device, together with all changes that are made before the write starts.
   * Resolves to false if this fails. The next write then includes these parts.
   */
  save(changed: readonly string[] = []): Promise<boolean> {
    for (const key of changed) this.unwritten.add(key);
    return (this.nextWrite ??= this.enqueue(() => {
      this.nextWrite = undefined;
      return this.writeAlone();
    }));
  }

  /** Starts a task when all earlier tasks have ended. */
  protected enqueue<Result>(task: () => Promise<Result>): Promise<Result> {
    const result = this.lastTask.then(task);
    this.lastTask = result.catch(() => undefined);
    return result;
  }

  /**
   * Writes while no other browser tab writes the same file. Otherwise, two tabs that change the file at the same time
   * would overwrite each other's changes.
   * Some phones have no locks, but there the app has only one page. A browser refuses locks if the user has blocked
   * cookies. In both cases, the file is written without a lock.
   */
  private writeAlone(): Promise<boolean> {
    const write = () => this.write();
    const locks = 'navigator' in globalThis ? (navigator as Partial<Navigator>).locks : undefined;
    return locks ? locks.request(this.path, write).catch(write) : write();
  }

  /** Never rejects. Resolves to false if the device can't store the file. */
  protected async write(): Promise<boolean> {
    const changed = new Set(this.unwritten);
    this.unwritten.clear();
    const isKept = await withFallback(`保存${this.path}失败`, false, async () => {
      const content = await this.content(changed);
      const bytes = content && new TextEncoder().encode(JSON.stringify(content));
      if (bytes) await host.writeFile({ path: this.path, bytes });
      return true;
    });
    if (!isKept) for (const key of changed) this.unwritten.add(key);
    return isKept;
  }
}

/** A file with named values. Values that are undefined are removed from the file. */
export class KeyValueFile extends JsonFile {
  constructor(
    path: string,
    private readonly values: () => ReadonlyMap<string, unknown>,
  ) {
    super(path);
  }

  protected async content(changed: ReadonlySet<string>): Promise<object> {
    const stored = parseJsonObject(await this.stored());
    const current = this.values();
    const own = stored ? [...changed].map((key) => [key, current.get(key)] as const) : current;
    return { ...stored, ...Object.fromEntries(own) };
  }

  /**
   * Returns the stored values, with the changes of this browser tab that aren't written yet. Empty if the file is
   * damaged.
   */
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
