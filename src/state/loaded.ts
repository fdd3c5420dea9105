import { Interrupted } from '#/base/failure';
import type { Choice } from '#/base/record';
import { type LoadManner, Loading, type LoadingSpec } from './loading';
import { state } from './state';

interface LoadedSpec<Value> extends LoadingSpec {
  /** A call of the API that needs no more; or a job, which hands its manner on to the calls that it makes. */
  readonly load:
    | { with(manner: LoadManner): () => Promise<Value> }
    | ((manner: LoadManner) => Promise<Value>);
}

/** One thing that the server knows, such as the detail of a domain. After a failure the old value stays. */
export class Loaded<Value> extends Loading<never> {
  /** Undefined until it is known; set it to show a change that the server has taken. */
  @state accessor value: Value | undefined = undefined;

  constructor(private readonly spec: LoadedSpec<Value>) {
    super(spec);
  }

  /** For a tap that can't go on without it: loads it where it is missing, and ends the caller when it doesn't come. */
  async needed(): Promise<Value> {
    const value = await this.tried();
    if (value === undefined) throw this.failure ?? new Interrupted(); // the user knows why, or has left
    return value;
  }

  /** The same for one that goes on without it when it doesn't come. */
  async tried(): Promise<Value | undefined> {
    if (this.value !== undefined) return this.value;
    this.isAwaited = true;
    try {
      do await this.pull();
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
    const send = (manner: LoadManner) => ('with' in load ? load.with(manner)() : load(manner));
    return this.load('all', send, (value) => {
      this.value = value;
    });
  }
}

/** The choices of a filter: one for everything first, then those that the server has named, once they are here. */
export const withAll = (all: string, choices: readonly Choice[] = []): readonly Choice[] => [
  { value: '', label: all },
  ...choices,
];
