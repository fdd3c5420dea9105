import { Cancelled } from '#/base/failure';
import type { Choice } from '#/base/record';
import { Loadable, type LoadableSpec, type LoadOptions } from './loadable';
import { state } from './state';

interface ResourceSpec<Value> extends LoadableSpec {
  /** A call of the API that needs no more; or a job, which hands its options on to the calls that it makes. */
  readonly load:
    | { with(options: LoadOptions): () => Promise<Value> }
    | ((options: LoadOptions) => Promise<Value>);
}

/** One thing that the server knows, such as the detail of a domain. After a failure the old value stays. */
export class Resource<Value> extends Loadable<never> {
  /** Undefined until it is known; set it to show a change that the server has taken. */
  @state accessor value: Value | undefined = undefined;

  constructor(private readonly spec: ResourceSpec<Value>) {
    super(spec);
  }

  /** For a tap that can't go on without it: loads it where it is missing, and ends the caller when it doesn't come. */
  async getOrLoad(): Promise<Value> {
    const value = await this.tryLoad();
    if (value === undefined) throw this.failure ?? new Cancelled(); // the user knows why, or has left
    return value;
  }

  /** The same for one that goes on without it when it doesn't come. */
  async tryLoad(): Promise<Value | undefined> {
    if (this.value !== undefined) return this.value;
    this.isAwaited = true;
    try {
      do await this.refreshIfIdle();
      while (this.loading === 'all'); // another load has taken its place
    } finally {
      this.isAwaited = false;
    }
    return this.value;
  }

  /** Shows a change that the server has taken, in a part of the value. */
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

/** The choices of a filter: one for everything first, then those that the server has named, once they are here. */
export const withAllChoice = (all: string, choices: readonly Choice[] = []): readonly Choice[] => [
  { value: '', label: all },
  ...choices,
];
