import { isJsonObject, type JsonObject } from '#/base/record';
import { host } from '#/platform/host';
import { withFallback } from './with_fallback';

/** A JSON file on the device, for data that changes often. */
export class JsonFile {
  private writing: Promise<boolean> = Promise.resolve(true);
  private nextWrite: Promise<boolean> | undefined;

  constructor(
    private readonly path: string,
    private readonly content: () => unknown,
  ) {}

  /** Returns the stored text, after running writes have ended. Empty if there is no file. */
  async read(): Promise<string> {
    await this.writing;
    return this.stored();
  }

  protected async stored(): Promise<string> {
    return new TextDecoder().decode((await host.readFile({ path: this.path })) ?? undefined);
  }

  /**
   * Writes the content to the device. Resolves to false if this fails. Changes that are made before the write starts
   * are included.
   */
  save(): Promise<boolean> {
    return (this.nextWrite ??= this.writing.then(() => {
      this.nextWrite = undefined;
      return (this.writing = this.write());
    }));
  }

  private write(): Promise<boolean> {
    return withFallback(`保存${this.path}失败`, false, async () => {
      const json = JSON.stringify(await this.content());
      await host.writeFile({ path: this.path, bytes: new TextEncoder().encode(json) });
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

  constructor(path: string, values: () => ReadonlyMap<string, unknown>) {
    super(path, async () => {
      const own = [...this.unwritten];
      this.unwritten.clear();
      const stored = parseJsonObject(await this.stored().catch(() => ''));
      const changed = stored ? own.map((key) => [key, values().get(key)] as const) : values();
      return { ...stored, ...Object.fromEntries(changed) };
    });
  }

  /** Empty if the file is missing or damaged. */
  async readValues(): Promise<Map<string, unknown>> {
    return new Map(Object.entries(parseJsonObject(await this.read()) ?? {}));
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
