import type { ComponentChildren } from 'preact';
import { useEffect, useRef } from 'preact/hooks';
import type { Resource } from '#/state/resource';
import { preferences } from '#/storage';

interface ReservedSpaceProps {
  /** The resource that `children` shows. Its value may turn out to be empty. */
  readonly of: Resource<unknown>;
  /** The name under which the device stores the last height. Use the same name wherever the same content is shown. */
  readonly name: string;
  /** The expected height in pixels, until the real height is known. */
  readonly defaultHeight: number;
  readonly children: ComponentChildren;
}

/**
 * Reserves space above a list for content that is loading, so that the rows don't move when the content appears. After
 * a failure, the space is given up. Otherwise the rows would move at the beginning and the end of each automatic retry.
 */
export function ReservedSpace({ of: loaded, name, defaultHeight, children }: ReservedSpaceProps) {
  const box = useRef<HTMLDivElement>(null);
  const hasFailed = useRef(false);
  hasFailed.current ||= !!loaded.failed;
  const isComing = loaded.value === undefined && !hasFailed.current;
  const key = `reserved_height_${name}` as const;
  // Stores the height only when a value arrives. The user may expand or collapse the content later, but this isn't
  // remembered when the page opens again.
  useEffect(() => {
    const { offsetParent, offsetHeight } = box.current!;
    if (loaded.value === undefined || !offsetParent || preferences.getString(key) === String(offsetHeight))
      return;
    void preferences.setString(key, String(offsetHeight));
  }, [loaded.value]);
  return (
    <div
      ref={box}
      style={{
        display: 'flow-root',
        minHeight: isComing ? Number(preferences.getString(key, String(defaultHeight))) : undefined,
      }}
    >
      {children}
    </div>
  );
}
