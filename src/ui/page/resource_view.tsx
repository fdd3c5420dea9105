import type { ComponentChildren } from 'preact';
import { isOnline } from '#/platform/device';
import type { Resource } from '#/state/resource';
import { LoadFailed, Offline } from './empty_state';
import { PullToRefresh } from './pull_to_refresh';
import { Skeleton } from './skeleton';
import { refreshHandler, useAutoLoad } from './use_auto_load';

interface ResourceViewProps<Value> {
  readonly of: Resource<Value>;
  /** Whether the user can't pull to reload. Set for forms, because a reload would discard the user's input. */
  readonly noPull?: boolean;
  /** The number of fields on each card of the skeleton. */
  readonly fields?: readonly number[];
  readonly children: (value: Value) => ComponentChildren;
}

/** Shows the value of a resource, or a skeleton while it is loading. The user can pull to reload it. */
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
