import { isJsonObject, type JsonObject } from '#/base/record';
import { host } from '#/platform/host';
import { withFallback } from './with_fallback';

/** A file of JSON on the device for something that changes often. */
export class JsonFile {
  private writing: Promise<boolean> = Promise.resolve(true);
  private nextWrite: Promise<boolean> | undefined;

  constructor(
    private readonly path: string,
    private readonly content: () => unknown,
  ) {}

  /** Its text as it was last saved; empty when there is none. */
  async read(): Promise<string> {
    await this.writing;
    return this.stored();
  }

  protected async stored(): Promise<string> {
    return new TextDecoder().decode((await host.readFile({ path: this.path })) ?? undefined);
  }

  /** Answers whether the content is safe on the device. What changes before the write starts goes with it. */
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

/** A file of named values. Only what this page has changed is written: another page of the browser may have changed the rest. */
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

  /** None where it is damaged. */
  async readValues(): Promise<Map<string, unknown>> {
    return new Map(Object.entries(parseJsonObject(await this.read()) ?? {}));
  }

  /** The values of these have changed; those without one any more go. */
  async saveKeys(keys: readonly string[]): Promise<boolean> {
    const note = () => keys.forEach((key) => this.unwritten.add(key));
    note();
    const isKept = await this.save();
    if (!isKept) note();
    return isKept;
  }
}

/** The object that a text holds, if it does. */
export function parseJsonObject(json: string): JsonObject | undefined {
  try {
    const value: unknown = JSON.parse(json);
    return isJsonObject(value) ? value : undefined;
  } catch {
    return undefined;
  }
}
