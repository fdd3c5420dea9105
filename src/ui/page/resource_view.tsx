import type { ComponentChildren } from 'preact';
import { isOnline } from '#/platform/device';
import type { Resource } from '#/state/resource';
import { LoadFailed, Offline } from './empty_state';
import { PullToRefresh } from './pull_to_refresh';
import { Skeleton } from './skeleton';
import { refreshHandler, useAutoLoad } from './use_auto_load';

interface ResourceViewProps<Value> {
  readonly of: Resource<Value>;
  /** It is a form: loading it anew would drop what the user has set in it, so it can't be pulled. */
  readonly noPull?: boolean;
  /** How many fields each of its cards has: as much room is kept for them. */
  readonly fields?: readonly number[];
  readonly children: (value: Value) => ComponentChildren;
}

/** Shows a value as soon as it is known, and lets the user pull to load it anew. */
export function ResourceView<Value>({ of: loaded, noPull, fields, children }: ResourceViewProps<Value>) {
  useAutoLoad(loaded, true);
  const { value, failed, failure } = loaded;
  const view = () => {
    if (value !== undefined) return children(value);
    if (!isOnline.value) return <Offline />;
    return failed ? (
      <LoadFailed reason={failure?.message} onRetry={() => loaded.refresh()} />
    ) : (
      <Skeleton of="fields" fields={fields} />
    );
  };
  return noPull ? <>{view()}</> : <PullToRefresh onRefresh={refreshHandler(loaded)}>{view}</PullToRefresh>;
}
