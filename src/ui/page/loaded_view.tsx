import type { ComponentChildren } from 'preact';
import { online } from '#/platform/device';
import type { Loaded } from '#/state/loaded';
import { Bones } from './bones';
import { LoadFailed, Offline } from './placeholder';
import { Pull } from './pull';
import { pulled, useLoading } from './use_loading';

interface LoadedViewProps<Value> {
  readonly of: Loaded<Value>;
  /** It is a form: loading it anew would drop what the user has set in it, so it can't be pulled. */
  readonly still?: boolean;
  /** How many fields each of its cards has: as much room is kept for them. */
  readonly fields?: readonly number[];
  readonly children: (value: Value) => ComponentChildren;
}

/** Shows a value as soon as it is known, and lets the user pull to load it anew. */
export function LoadedView<Value>({ of: loaded, still, fields, children }: LoadedViewProps<Value>) {
  useLoading(loaded, true);
  const { value, failed, failure } = loaded;
  const view = () => {
    if (value !== undefined) return children(value);
    if (!online.value) return <Offline />;
    return failed ? (
      <LoadFailed why={failure?.message} onRetry={() => loaded.refresh()} />
    ) : (
      <Bones of="fields" fields={fields} />
    );
  };
  return still ? <>{view()}</> : <Pull onRefresh={pulled(loaded)}>{view}</Pull>;
}
