import type { Choice } from '#/base/record';
import type { AnyTopic } from '#/base/topic';
import { Loading } from './loading';
import { state } from './state';

export interface LoadedSpec<Value> {
  /** A call of the API that needs no more; or a job, whose signal says that it is no longer wanted. */
  readonly load:
    | { with(manner: { readonly signal: AbortSignal }): () => Promise<Value> }
    | ((signal: AbortSignal) => Promise<Value>);
  /** News that make the value out of date. */
  readonly reloadOn?: readonly AnyTopic[];
}

/** One thing that the server knows, such as the detail of a domain. After a failure the old value stays. */
export class Loaded<Value> extends Loading<never> {
  /** Undefined until it is known; set it to show a change that the server has taken. */
  @state accessor value: Value | undefined = undefined;

  constructor(private readonly spec: LoadedSpec<Value>) {
    super(spec.reloadOn);
  }

  protected loadAll(): Promise<void> {
    const { load } = this.spec;
    const send = (signal: AbortSignal) => ('with' in load ? load.with({ signal })() : load(signal));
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
