import { isJsonObject, type JsonObject } from '#/base/record';
import { host } from '#/platform/host';
import { withFallback } from './with_fallback';

/** A JSON file on the device, for data that changes often. */
export class JsonFile {
  private lastTask: Promise<unknown> = Promise.resolve();
  private nextWrite: Promise<boolean> | undefined;

  /** `content` returns what the file must contain. If it throws an error, nothing is written. */
  constructor(
    private readonly path: string,
    private readonly content: () => object | Promise<object>,
  ) {}

  /** Returns undefined if there is no file, and an empty object if the file is damaged. */
  async read(): Promise<JsonObject | undefined> {
    const bytes = await host.readFile({ path: this.path });
    return bytes ? (parseJsonObject(new TextDecoder().decode(bytes)) ?? {}) : undefined;
  }

  /**
   * Writes the file. The file then also contains all changes that are made before the write starts. Never rejects:
   * resolves to false if the device can't store the file.
   */
  save(): Promise<boolean> {
    return (this.nextWrite ??= this.enqueue(`保存${this.path}失败`, async () => {
      this.nextWrite = undefined;
      const bytes = new TextEncoder().encode(JSON.stringify(await this.content()));
      await host.writeFile({ path: this.path, bytes });
    }));
  }

  /** Unlike `save`, this works even if the storage is full. Resolves to false if the file still exists. */
  delete(): Promise<boolean> {
    return this.enqueue(`删除${this.path}失败`, () => host.deleteFile({ path: this.path }));
  }

  /** Starts a task when all earlier tasks have ended. Resolves to whether the task has succeeded. */
  private enqueue(failed: string, task: () => Promise<void>): Promise<boolean> {
    const result = this.lastTask.then(() => withFallback(failed, false, () => task().then(() => true)));
    this.lastTask = result;
    return result;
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
