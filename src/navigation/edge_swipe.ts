import { goBack } from './back_key';

/** How near to the left edge a finger has to begin, in pixels. */
const EDGE = 20;
/** A finger that has rested for so long isn't flung. */
const RESTED_MS = 60;

/** A finger flung away from the left edge of a page goes back, as the phone's back key does. */
export function handleEdgeSwipe(): void {
  let last: { readonly x: number; readonly at: number } | undefined;
  let away = false;

  addEventListener('touchstart', ({ touches, target, timeStamp }) => {
    const page = (target as Element).closest('section[data-kind="page"]');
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
