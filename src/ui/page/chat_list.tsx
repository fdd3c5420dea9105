import type { ComponentChildren } from 'preact';
import { useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { Virtualizer, type VirtualizerHandle } from 'virtua';
import { RowContainer } from '../list/row_container';
import css from './chat_list.module.css';
import { PullToRefresh } from './pull_to_refresh';

/** After the user has scrolled, new messages don't scroll the list for this many milliseconds. */
const READING_MS = 10_000;
/**
 * How long the rows stay unchanged after the finger is lifted, in milliseconds. The `click` event of a tap comes within
 * this time.
 */
const TAPPED_MS = 300;

interface ChatListProps<Row> {
  /** The rows, from the oldest to the newest. */
  readonly of: readonly Row[];
  readonly row: (row: Row) => ComponentChildren;
  /**
   * Returns whether the user wrote the row. The list always scrolls to a new row of the user. It scrolls to other new
   * rows only if the user hasn't just scrolled.
   */
  readonly isOwn?: (row: Row) => boolean;
  /** Loads older rows when the user pulls the list down at its top. Resolves to whether the rows were loaded. */
  readonly onLoadOlder?: () => Promise<boolean>;
  /** The view if there are no rows. */
  readonly empty?: ComponentChildren;
}

/**
 * A list of messages that starts at its end and scrolls to each new message. It never scrolls while a finger is down.
 * The visible rows stay in place when older rows are added above them.
 *
 * To change a row, replace its object. A row with the same object isn't rendered again.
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
  /**
   * The rows at the moment when a finger touched the list. Undefined otherwise. New rows wait until the finger is
   * lifted, because they would move the rows under the finger.
   */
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
      scroller.scrollTo({ top: scroller.scrollTop, behavior: 'instant' }); // stops a running smooth scroll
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
          <Virtualizer as={RowContainer} ref={shown} data={rows} shift={hasOlder} scrollRef={scroller}>
            {(each) => <>{row(each)}</>}
          </Virtualizer>
        </div>
      )}
    </PullToRefresh>
  );
}
