import { LONG_MS } from '../text/long_press';
import { controlAt, ignoreFurtherClicks, NEAR } from './ghost_clicks';

/** An element may still scroll if its last `scroll` event is at most this old. On a busy phone, these events are rare. */
const SCROLLS_MS = 1000;
/** If the browser treats a touch as a tap, it sends the `mousedown` within this time. */
const CLICK_MS = 100;

/**
 * While a list scrolls on by itself, each touch only stops the scrolling, even a touch on a button that doesn't scroll.
 * The browser then sends neither `mousedown` nor `click`, so this function sends them to the button.
 */
export function tapWhileScrolling(): void {
  /** When each element has scrolled for the last time, and when any element has. */
  const scrolledAt = new WeakMap<EventTarget, number>();
  let lastScrollAt = -Infinity;
  /** The last touch. Undefined if it isn't a tap, and after its `mousedown`. */
  let touch: PointerEvent | undefined;

  /** Whether a control doesn't scroll. A sticky control stays in place while the element around it scrolls. */
  const isFixed = (control: Element, now: number) => {
    let part: Element | null = control;
    while (part && getComputedStyle(part).position !== 'sticky') {
      if (now - (scrolledAt.get(part) ?? -Infinity) < SCROLLS_MS) return false;
      part = part.parentElement;
    }
    return true;
  };
  const tap = ({ clientX, clientY, timeStamp }: PointerEvent) => {
    const control = controlAt(clientX, clientY) as HTMLElement | undefined;
    if (!control || control.matches(':disabled') || !isFixed(control, timeStamp)) return;
    // With `detail`, the events count as those of a finger. So `preventGhostClicks` also checks them.
    const mouse = { bubbles: true, cancelable: true, clientX, clientY, detail: 1 };
    if (control.dispatchEvent(new MouseEvent('mousedown', mouse))) control.focus({ preventScroll: true });
    control.dispatchEvent(new MouseEvent('click', mouse));
    ignoreFurtherClicks(); // on a busy phone, the browser's own events may come later
  };

  const listen = <Name extends keyof WindowEventMap>(
    name: Name,
    react: (event: WindowEventMap[Name]) => void,
  ) => addEventListener(name, react, true);
  listen('scroll', ({ target, timeStamp }) => {
    scrolledAt.set(target!, timeStamp);
    lastScrollAt = timeStamp;
  });
  listen('pointerdown', (event) => {
    touch = event.timeStamp - lastScrollAt < SCROLLS_MS ? event : undefined;
  });
  listen('mousedown', () => {
    touch = undefined;
  });
  listen('pointerup', ({ clientX, clientY, timeStamp }) => {
    const own = touch;
    if (!own || timeStamp - own.timeStamp > LONG_MS) return;
    if (Math.hypot(clientX - own.clientX, clientY - own.clientY) > NEAR) return;
    setTimeout(() => own === touch && tap(own), CLICK_MS);
  });
}
