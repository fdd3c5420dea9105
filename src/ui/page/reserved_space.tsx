import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import type { Resource } from '#/state/resource';

interface ReservedSpaceProps {
  /** Shown in it; it may turn out to be nothing. */
  readonly of: Resource<unknown>;
  /** The same wherever the same is shown. */
  readonly name: string;
  /** How high it is as a rule, in pixels. */
  readonly defaultHeight: number;
  readonly children: ComponentChildren;
}

/** By name, as they were last seen. */
const heights = new Map<string, number>();

/** Keeps the place of something above a list while it is on its way, so that the rows don't move when it comes. */
export function ReservedSpace({ of: loaded, name, defaultHeight, children }: ReservedSpaceProps) {
  const box = useRef<HTMLDivElement>(null);
  const isComing = loaded.value === undefined && !loaded.failed;
  useLayoutEffect(() => {
    const { offsetParent, offsetHeight } = box.current!;
    if (loaded.value !== undefined && offsetParent) heights.set(name, offsetHeight);
  });
  return (
    <div
      ref={box}
      style={{ display: 'flow-root', minHeight: isComing ? (heights.get(name) ?? defaultHeight) : 0 }}
    >
      {children}
    </div>
  );
}
