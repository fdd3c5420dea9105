import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import type { Resource } from '#/state/resource';

interface ReservedSpaceProps {
  /** The resource that `children` shows. Its value may turn out to be empty. */
  readonly of: Resource<unknown>;
  /** The key under which the height is remembered. Use the same name wherever the same content is shown. */
  readonly name: string;
  /** The expected height in pixels, until the real height is known. */
  readonly defaultHeight: number;
  readonly children: ComponentChildren;
}

/** The last measured height for each `name`. */
const heights = new Map<string, number>();

/**
 * Reserves space above a list for content that is loading, so that the rows don't move when the content appears. After
 * a failure, the space is given up. Otherwise the rows would move at the beginning and the end of each automatic retry.
 */
export function ReservedSpace({ of: loaded, name, defaultHeight, children }: ReservedSpaceProps) {
  const box = useRef<HTMLDivElement>(null);
  const hasFailed = useRef(false);
  hasFailed.current ||= !!loaded.failed;
  const isComing = loaded.value === undefined && !hasFailed.current;
  useLayoutEffect(() => {
    const { offsetParent, offsetHeight } = box.current!;
    if (loaded.value !== undefined && offsetParent) heights.set(name, offsetHeight);
  });
  return (
    <div
      ref={box}
      style={{ display: 'flow-root', minHeight: isComing ? (heights.get(name) ?? defaultHeight) : undefined }}
    >
      {children}
    </div>
  );
}
