import type { ComponentChildren } from 'preact';
import { useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { Virtualizer, type VirtualizerHandle } from 'virtua';
import css from './chat_list.module.css';
import { PullToRefresh } from './pull_to_refresh';

/** So long does whoever has scrolled by hand read in peace. */
const READING_MS = 10_000;
/** A finger that has been lifted has tapped by then. */
const TAPPED_MS = 300;

interface ChatListProps<Row> {
  /** The newest last. */
  readonly of: readonly Row[];
  readonly row: (row: Row) => ComponentChildren;
  /** The user's own come into sight at once, whatever is being read. */
  readonly isOwn?: (row: Row) => boolean;
  /** Pulled down at the top: older rows come in front. Answers whether that went well. */
  readonly onLoadOlder?: () => Promise<boolean>;
  /** In place of the rows when there are none. */
  readonly empty?: ComponentChildren;
}

/**
 * What is said one after another, seen from its end. It follows what is new, but never moves under a finger; and what is
 * in sight stays there when older rows come in front. A row is drawn anew only when it is another object.
 */
export function ChatList<Row extends object>({
  of: all,
  row,
  isOwn,
  onLoadOlder,
  empty,
}: ChatListProps<Row>) {
  const frame = useRef<HTMLDivElement>(null);
  const shown = useRef<VirtualizerHandle>(null);
  const before = useRef<readonly Row[]>([]);
  const hand = useRef({ isDown: false, scrolledAt: -Infinity });
  /** What was there when a finger came down: few rows would make room for a new one. */
  const [held, hold] = useState<readonly Row[]>();
  const rows = held ?? all;
  const last = rows.at(-1);
  const hasOlder =
    before.current.length > 0 && before.current[0] !== rows[0] && before.current.at(-1) === last;

  useLayoutEffect(() => {
    const isFirst = before.current.length === 0;
    const isNew = before.current.at(-1) !== last;
    before.current = rows;
    if (!last || !isNew || hand.current.isDown) return;
    if (isOwn?.(last)) hand.current.scrolledAt = -Infinity;
    if (performance.now() - hand.current.scrolledAt < READING_MS) return;
    shown.current!.scrollToIndex(rows.length - 1, { align: 'end', smooth: !isFirst });
  }, [rows]);
  useLayoutEffect(() => {
    if (!held) hand.current.isDown = false;
  }, [held]);

  useEffect(() => {
    const end = new AbortController();
    const scroller = frame.current!.parentElement!;
    const follow = (events: readonly string[], react: () => void) => {
      for (const event of events)
        scroller.addEventListener(event, react, { passive: true, signal: end.signal });
    };
    const scrolled = () => {
      hand.current.scrolledAt = performance.now();
    };
    let tapped: ReturnType<typeof setTimeout>;
    follow(['touchstart'], () => {
      clearTimeout(tapped);
      hand.current.isDown = true;
      hold(before.current);
      scroller.scrollTo({ top: scroller.scrollTop, behavior: 'instant' }); // and stop there
    });
    follow(['touchmove', 'wheel'], scrolled);
    follow(['touchend', 'touchcancel'], () => {
      clearTimeout(tapped);
      tapped = setTimeout(() => hold(undefined), TAPPED_MS);
    });
    return () => end.abort();
  }, []);

  const scroller = {
    get current() {
      return frame.current?.parentElement ?? null;
    },
  };
  return (
    <PullToRefresh onRefresh={onLoadOlder}>
      {() => (
        <div ref={frame} class={css.rows}>
          {rows.length === 0 && empty}
          <Virtualizer ref={shown} data={rows} shift={hasOlder} scrollRef={scroller}>
            {(each) => <>{row(each)}</>}
          </Virtualizer>
        </div>
      )}
    </PullToRefresh>
  );
}
