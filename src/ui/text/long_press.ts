import { useEffect, useRef } from 'preact/hooks';

/** A touch that takes at least this long isn't a tap. */
export const LONG_MS = 500;
/** A finger that moves more than this many pixels is scrolling. */
const STILL = 10;

/**
 * Calls `onLong` when the user presses and holds an element. The `click` event that follows is not a tap: `wasLong`
 * returns true then.
 */
export function useLongPress(onLong: () => void) {
  const press = useRef({
    x: 0,
    y: 0,
    long: false,
    timer: undefined as ReturnType<typeof setTimeout> | undefined,
  });
  const end = () => clearTimeout(press.current.timer);
  useEffect(() => end, []);
  return {
    wasLong: () => press.current.long,
    fingers: {
      onPointerDown: ({ clientX: x, clientY: y }: PointerEvent) => {
        end();
        const timer = setTimeout(() => {
          press.current.long = true;
          if ('vibrate' in navigator) navigator.vibrate(20); // Firefox and Safari have no `vibrate`
          onLong();
        }, LONG_MS);
        press.current = { x, y, long: false, timer };
      },
      onPointerMove: ({ clientX, clientY }: PointerEvent) => {
        if (Math.hypot(clientX - press.current.x, clientY - press.current.y) > STILL) end();
      },
      onPointerUp: end,
      onPointerCancel: end,
      // Prevents the device's own context menu, and dragging a picture with the mouse.
      onContextMenu: (event: Event) => event.preventDefault(),
      onDragStart: (event: Event) => event.preventDefault(),
    },
  };
}
