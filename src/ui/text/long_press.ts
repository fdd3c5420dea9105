import { useEffect, useRef } from 'preact/hooks';

const LONG_MS = 500;
/** A finger that moves farther scrolls. */
const STILL = 10;

/** Tells when a finger rests on a view. What its lifting sets off is no tap then: `wasLong` says so. */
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
          navigator.vibrate(20);
          onLong();
        }, LONG_MS);
        press.current = { x, y, long: false, timer };
      },
      onPointerMove: ({ clientX, clientY }: PointerEvent) => {
        if (Math.hypot(clientX - press.current.x, clientY - press.current.y) > STILL) end();
      },
      onPointerUp: end,
      onPointerCancel: end,
      // The device's own menu; and a desk's mouse would carry a picture away.
      onContextMenu: (event: Event) => event.preventDefault(),
      onDragStart: (event: Event) => event.preventDefault(),
    },
  };
}
