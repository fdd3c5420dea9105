import { goBack } from './back_key';

/** A swipe must start within this distance from the left edge, in pixels. */
const EDGE = 20;
/** If the finger rests for this many milliseconds before it is lifted, the gesture isn't a swipe. */
const RESTED_MS = 60;

/**
 * Goes back when the user swipes from the left edge of a page to the right, like the phone's back key. Also works on a
 * loading mask that lets the user leave the page.
 */
export function handleEdgeSwipe(): void {
  let last: { readonly x: number; readonly at: number } | undefined;
  let away = false;

  addEventListener('touchstart', ({ touches, target, timeStamp }) => {
    const page = (target as Element).closest('section[data-kind="page"], [data-can-leave="true"]');
    const { clientX: x } = touches[0]!;
    const near = touches.length === 1 && page && x - page.getBoundingClientRect().left < EDGE;
    last = near ? { x, at: timeStamp } : undefined;
    away = false;
  });
  addEventListener('touchmove', ({ touches, timeStamp }) => {
    if (!last) return;
    const { clientX: x } = touches[0]!;
    away = x > last.x;
    last = { x, at: timeStamp };
  });
  addEventListener('touchend', ({ timeStamp }) => {
    if (last && away && timeStamp - last.at < RESTED_MS) goBack();
    last = undefined;
  });
  addEventListener('touchcancel', () => {
    last = undefined;
  });
}
