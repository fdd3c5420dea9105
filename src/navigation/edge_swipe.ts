import { goBack } from './back_key';

/** A swipe must start within this distance from the left edge, in pixels. */
const EDGE = 20;
/** If the finger rests for this many milliseconds before it is lifted, the gesture isn't a swipe. */
const RESTED_MS = 60;

interface Swipe {
  readonly fromX: number;
  readonly fromY: number;
  /** The last position of the finger. */
  readonly x: number;
  readonly at: number;
  /** Whether the swipe goes back if the finger is lifted now. */
  readonly goesBack: boolean;
}

/**
 * Goes back when the user swipes from the left edge of a page to the right, like the phone's back key. Also works on a
 * loading mask that lets the user leave the page.
 *
 * The last movement must go to the right. The whole movement must go further to the right than up or down. Otherwise,
 * the user is scrolling the page.
 */
export function handleEdgeSwipe(): void {
  let swipe: Swipe | undefined;

  addEventListener('touchstart', ({ touches, target, timeStamp: at }) => {
    const page = (target as Element).closest('section[data-kind="page"], [data-can-leave="true"]');
    const { clientX: x, clientY: y } = touches[0]!;
    const near = touches.length === 1 && page && x - page.getBoundingClientRect().left < EDGE;
    swipe = near ? { fromX: x, fromY: y, x, at, goesBack: false } : undefined;
  });
  addEventListener('touchmove', ({ touches, timeStamp: at }) => {
    // Chromium sometimes sends the last movement of the previous touch late.
    if (!swipe || at < swipe.at) return;
    const { clientX: x, clientY: y } = touches[0]!;
    const goesBack = x > swipe.x && x - swipe.fromX > Math.abs(y - swipe.fromY);
    swipe = { ...swipe, x, at, goesBack };
  });
  addEventListener('touchend', ({ timeStamp }) => {
    if (swipe?.goesBack && timeStamp - swipe.at < RESTED_MS) goBack();
    swipe = undefined;
  });
  addEventListener('touchcancel', () => {
    swipe = undefined;
  });
}
