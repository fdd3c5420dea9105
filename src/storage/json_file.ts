import { host } from '#/platform/host';
import { orElse } from './or_else';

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

  /** For the content, which may follow what another page of the browser has saved. */
  async stored(): Promise<string> {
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
    return orElse(`保存${this.path}失败`, false, async () => {
      const json = JSON.stringify(await this.content());
      await host.writeFile({ path: this.path, bytes: new TextEncoder().encode(json) });
      return true;
    });
  }
}
