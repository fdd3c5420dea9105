import { useContext, useEffect } from 'preact/hooks';
import { PageContext } from '#/navigation/page_scope';
import { isOnline } from '#/platform/device';
import type { Loadable } from '#/state/loadable';

/** Loads the data of a view automatically while the view is visible: see `Loadable.observe`. */
export function useAutoLoad(of: Loadable<string> | undefined, showsError: boolean | 'silent' = false): void {
  const place = useContext(PageContext);
  useEffect(() => of?.observe(() => !place.hidden && isOnline.value, showsError), [of, place]);
}

/** Returns an `onRefresh` handler for `PullToRefresh`. It reloads the data and resolves to whether that succeeded. */
export const refreshHandler = (of: Loadable<string>) => async (): Promise<boolean> => {
  await of.pull();
  return !of.failed;
};
