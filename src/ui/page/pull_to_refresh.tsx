import type { ComponentChildren } from 'preact';
import { useContext, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { PageContext } from '#/navigation/page_scope';
import { Spinner } from '../basic/spinner';
import css from './pull_to_refresh.module.css';

/** How far the user must pull the content to start a load on release, in pixels. */
const ENOUGH_PX = 70;
const DONE_MS = 1000;

const HEADS = {
  still: '下拉刷新',
  enough: '松开开始刷新数据',
  running: '刷新中...',
} as const;

interface PullToRefreshProps {
  readonly hidden?: boolean;
  /**
   * Whether the content is outdated, because new content is still loading. Outdated content is dimmed and can't be
   * tapped.
   */
  readonly isPreviousData?: boolean;
  /** Whether the background is white, for lists of plain rows. By default it is grey, for cards. */
  readonly white?: boolean;
  /**
   * When one of these values changes, the content scrolls back to the start. A header that was scrolled out of view
   * stays out of view.
   */
  readonly resetKeys?: readonly unknown[];
  /** Called when the user pulls down at the top. Resolves to whether the refresh succeeded. */
  readonly onRefresh?: () => Promise<boolean>;
  /** Called when the user pulls up at the end of the content. */
  readonly onLoadMore?: () => unknown;
  /**
   * Renders the content. `enough` is true while the content is pulled up far enough to call `onLoadMore` on release.
   */
  readonly children: (enough: boolean) => ComponentChildren;
}

/** The finger that pulls the content. Other fingers change nothing until it is lifted. */
interface Touch {
  readonly finger: number;
  /** The position at which the pull started. Before a pull starts, it is the last position of the finger. */
  readonly x: number;
  readonly y: number;
  /**
   * The direction of the pull: `down` at the top of the content, `up` at its end, `across` for a horizontal move.
   * Undefined while the content itself scrolls.
   */
  readonly way?: 'down' | 'up' | 'across';
  readonly px: number;
}

/**
 * Scrollable content that can also be pulled beyond both ends. A pull moves the content by `transform`, which needs no
 * new layout.
 */
export function PullToRefresh({
  hidden,
  isPreviousData,
  white,
  resetKeys,
  onRefresh,
  onLoadMore,
  children,
}: PullToRefreshProps) {
  const box = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const touch = useRef<Touch>(undefined);
  const [head, setHead] = useState<keyof typeof HEADS>('still');
  const [result, setResult] = useState<'刷新完成' | '刷新失败'>();
  const [enoughBelow, setEnoughBelow] = useState(false);

  useLayoutEffect(() => {
    const timer = setTimeout(() => setResult(undefined), DONE_MS);
    return () => clearTimeout(timer);
  }, [result]);

  // Scrolls the content back to the start when `resetKeys` change. A hidden element can't be scrolled, so this waits
  // until the content is visible again.
  const { hidden: away } = useContext(PageContext);
  const shown = useRef(resetKeys);
  useLayoutEffect(() => {
    if (away || hidden || !resetKeys || resetKeys.every((part, at) => part === shown.current![at])) return;
    shown.current = resetKeys;
    const above = content.current!.querySelector<HTMLElement>('[data-above]');
    content.current!.scrollTop = Math.min(content.current!.scrollTop, above?.offsetHeight ?? 0);
  });

  const move = (px: number, ms = 0) => {
    if (!box.current) return; // the page was closed meanwhile
    box.current.style.transition = `transform ${ms}ms`;
    box.current.style.transform = px ? `translateY(${px}px)` : '';
  };

  /** Returns the direction of a pull that starts with this move. Undefined while the content itself can scroll. */
  const begin = (last: Touch, x: number, y: number): Touch['way'] => {
    const { scrollTop, clientHeight, scrollHeight } = content.current!;
    if (Math.abs(x - last.x) > Math.abs(y - last.y)) return 'across';
    if (onRefresh && y > last.y && scrollTop <= 0) return 'down';
    if (onLoadMore && y < last.y && scrollTop + clientHeight >= scrollHeight - 1) return 'up';
    return undefined;
  };
  const start = ({ touches: [finger, ...others] }: TouchEvent) => {
    if (others.length > 0) return;
    const { identifier, clientX: x, clientY: y } = finger!;
    touch.current = { finger: identifier, x, y, px: 0 };
  };
  /** Returns the finger that pulls, if it is still on the screen. */
  const fingerIn = ({ touches }: TouchEvent) =>
    [...touches].find(({ identifier }) => identifier === touch.current?.finger);
  const drag = (event: TouchEvent) => {
    const [last, finger] = [touch.current, fingerIn(event)];
    if (!last || !finger || head === 'running' || last.way === 'across') return;
    const { clientX: x, clientY: y } = finger;
    const { way, y: from } = last;
    if (way) {
      const px = Math.max(0, way === 'down' ? y - from : from - y) / 2;
      touch.current = { ...last, px };
      move(way === 'down' ? px : -px);
      if (way === 'down') setHead(px < ENOUGH_PX ? 'still' : 'enough');
      else setEnoughBelow(px >= ENOUGH_PX);
    } else {
      touch.current = { ...last, x, y, way: begin(last, x, y) };
    }
    if (touch.current.way !== 'across' && touch.current.way && event.cancelable) event.preventDefault();
  };

  const release = async (event: TouchEvent) => {
    if (!touch.current || fingerIn(event)) return;
    const { way, px } = touch.current;
    const enough = px >= ENOUGH_PX && event.type !== 'touchcancel';
    touch.current = undefined;
    if (way !== 'down' && way !== 'up') return;
    if (way === 'up' && enough) onLoadMore?.();
    setEnoughBelow(false);
    if (way !== 'down' || !enough) {
      move(0, 200);
      return setHead('still');
    }
    move(ENOUGH_PX, 200);
    setHead('running');
    setResult(undefined);
    setResult((await onRefresh!()) ? '刷新完成' : '刷新失败');
    // Without an animation: the new rows must not move when the user sees them and taps one.
    move(0);
    setHead('still');
  };
  return (
    <div class={css.frame} hidden={hidden} data-fills>
      <div ref={box} class={css.box}>
        <div class={css.head} aria-hidden={head === 'still'}>
          {head === 'running' && <Spinner />}
          {t(HEADS[head])}
        </div>
        <div
          ref={content}
          class={css.content}
          inert={isPreviousData}
          data-white={white}
          onTouchStart={start}
          onTouchMove={drag}
          onTouchEnd={release}
          onTouchCancel={release}
        >
          {children(enoughBelow)}
        </div>
        {result && <div class={css.result}>{t(result)}</div>}
      </div>
    </div>
  );
}
