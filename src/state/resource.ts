import { Cancelled } from '#/base/failure';
import type { Choice } from '#/base/record';
import { dataAwaited } from '#/base/topics';
import { Loadable, type LoadableSpec, type LoadOptions } from './loadable';
import { state } from './state';

interface ResourceSpec<Value> extends LoadableSpec {
  /** A call of the API without arguments, or a function that passes its options on to the calls that it makes. */
  readonly load:
    | { with(options: LoadOptions): () => Promise<Value> }
    | ((options: LoadOptions) => Promise<Value>);
}

/** One value from the server, such as the details of a domain. After a failure, the old value stays. */
export class Resource<Value> extends Loadable<never> {
  /** Undefined until it is loaded. Set it to show a change that the server has made. */
  @state accessor value: Value | undefined = undefined;

  constructor(private readonly spec: ResourceSpec<Value>) {
    super(spec);
  }

  /**
   * For actions that need the value. Returns it, and loads it first if it is missing or if `isUsable` returns false.
   * The page is covered meanwhile. If the load fails, this throws and so ends the action.
   */
  async getOrLoad(isUsable?: (value: Value) => boolean): Promise<Value> {
    const value = await this.tryLoad(isUsable);
    if (value === undefined) throw this.failure!; // the user has already seen the reason
    return value;
  }

  /** Like `getOrLoad`, but returns undefined if the load fails. Throws `Cancelled` if the user leaves the page. */
  async tryLoad(isUsable: (value: Value) => boolean = () => true): Promise<Value | undefined> {
    if (this.value !== undefined && isUsable(this.value)) return this.value;
    const loading = this.refreshIfIdle();
    dataAwaited.publish(loading);
    await loading;
    if (this.closeSignal?.aborted) throw new Cancelled();
    if (this.failed) return undefined;
    if (this.value === undefined) throw new Cancelled();
    return this.value;
  }

  /** Changes a part of the value. Call this after the server has made the change. */
  patch(change: Partial<Value>): void {
    if (this.value !== undefined) this.value = { ...this.value, ...change };
  }

  protected get isMissing(): boolean {
    return this.value === undefined;
  }

  protected loadAll(): Promise<void> {
    const { load } = this.spec;
    const send = (options: LoadOptions) => ('with' in load ? load.with(options)() : load(options));
    return this.load('all', send, (value) => {
      this.value = value;
    });
  }
}

/**
 * Returns the choices of a filter. The first choice has the label `all` and means "no filter". `choices` come from the
 * server, and are undefined until they are loaded.
 */
export const withAllChoice = (all: string, choices: readonly Choice[] = []): readonly Choice[] => [
  { value: '', label: all },
  ...choices,
];
