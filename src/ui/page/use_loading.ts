import { useContext, useEffect } from 'preact/hooks';
import { t } from '#/base/texts';
import { Here } from '#/navigation/place';
import { online } from '#/platform/device';
import type { Loading } from '#/state/loading';
import { effect, untracked } from '#/state/state';
import { cover } from '../basic/screen';

/** Lets what a view shows load by itself: see `Loading.show`. */
export function useLoading(of: Loading<string> | undefined, explains: boolean | 'beside' = false): void {
  const place = useContext(Here);
  useEffect(() => of?.show(() => !place.hidden && online.value, explains), [of, place]);
  useEffect(() => effect(() => (of?.isAwaited ? untracked(() => cover(t('加载中...'))) : undefined)), [of]);
}

/** For a `Pull`: loads it anew, and answers whether that went well. */
export const pulled = (of: Loading<string>) => async (): Promise<boolean> => {
  await of.pull();
  return !of.failed;
};
