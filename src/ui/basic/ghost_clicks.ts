/** A touch repeats the last one if it comes within `AGAIN_MS`, at most `NEAR` pixels away. */
const AGAIN_MS = 500;
export const NEAR = 24;
/**
 * Replaces `AGAIN_MS` between controls with `data-in-turn`, such as buttons that remove an item: the user may tap
 * quickly to remove several items one after another. Also used after a touch that has only stopped a scroll.
 */
const TREMBLE_MS = 300;
/** A slow reply can change the page long after a tap. So the app looks at the touched place for `WATCHED_MS`. */
const WATCHED_MS = 10_000;
const LOOK_MS = 100;

/** The control at a place, as the user sees it. */
interface Seen {
  readonly control: Element | undefined;
  /**
   * The letters in the text of a button. If they change, the button may do something else. Numbers can change at any
   * time, such as the count of a tab or a balance that has just loaded.
   */
  readonly text: string;
}

interface Touch {
  readonly x: number;
  readonly y: number;
  /** The control at this place when the finger touched the screen. */
  readonly meant: Seen;
  /** The control that is at this place now. */
  seen: Seen;
  changedAt: number;
  /** When the finger has touched the screen or left it. */
  touchedAt: number;
  /** Whether the touch was a tap. If it has stopped a scroll, the browser sends neither `mousedown` nor `click`. */
  isTap: boolean;
  isIgnored: boolean;
}

/** The last touch. Undefined after `WATCHED_MS`, and after the user has scrolled. */
let last: Touch | undefined;

/** Ignores all clicks until the next touch. */
export function ignoreFurtherClicks(): void {
  if (last) last.isIgnored = true;
}

/** Returns the control at a position, even if it is in a dialog that doesn't accept taps yet. */
export const controlAt = (x: number, y: number): Element | undefined =>
  document
    .elementsFromPoint(x, y)
    .find((part) => !part.matches('[data-unread]'))
    ?.closest('button, a, label, input, textarea, [role=link]') ?? undefined;

function look(x: number, y: number): Seen {
  const control = controlAt(x, y);
  const text = (control?.matches('button, a') && control.textContent) || '';
  return { control, text: text.replace(/[^\p{L}]/gu, '') };
}

const isSame = (one: Seen, other: Seen) => one.control === other.control && one.text === other.text;

let timer: ReturnType<typeof setInterval>;
/** Notices whether something else has come to the place of the last touch. */
function watch(): void {
  const now = performance.now();
  if (last && now - last.touchedAt > WATCHED_MS) last = undefined;
  if (!last) return clearInterval(timer);
  const seen = look(last.x, last.y);
  if (!isSame(seen, last.seen)) last.changedAt = now;
  last.seen = seen;
}

/** Whether a touch repeats the previous one, but would hit something else. */
function isGhost(previous: Touch, { x, y, seen, touchedAt }: Touch): boolean {
  if (Math.hypot(x - previous.x, y - previous.y) > NEAR) return false;
  if (previous.isTap && isSame(previous.seen, previous.meant)) return false;
  const pause = touchedAt - previous.touchedAt;
  const isInTurn = [previous.meant, seen].every(({ control }) => control?.matches('[data-in-turn]'));
  if (isInTurn || !previous.isTap) return pause < TREMBLE_MS;
  return Math.min(pause, touchedAt - previous.changedAt) < AGAIN_MS;
}

/**
 * Ignores taps that would hit another control than the user has meant, because something else has come under the
 * finger. A tap counts only if the control that it was meant for is still at its place. A quick further touch at this
 * place is meant for the same control as the touch before.
 *
 * Back buttons always accept taps. They are in an element with `data-back`.
 */
export function preventGhostClicks(): void {
  const listen = <Name extends keyof WindowEventMap>(
    name: Name,
    react: (event: WindowEventMap[Name]) => void,
  ) => addEventListener(name, react, true);

  listen('pointerdown', ({ clientX: x, clientY: y, timeStamp: touchedAt, target }) => {
    watch();
    clearInterval(timer);
    timer = setInterval(watch, LOOK_MS);
    const seen = look(x, y);
    const isTap = !!seen.control?.matches(':disabled'); // disabled buttons get no `mousedown`
    const isIgnored = (target as Element).matches('[data-unread]');
    const next = { x, y, meant: seen, seen, changedAt: touchedAt, touchedAt, isTap, isIgnored };
    last = last && isGhost(last, next) ? { ...last, touchedAt, isIgnored: true } : next;
  });
  listen('pointerup', ({ timeStamp }) => {
    if (last) last.touchedAt = timeStamp;
  });
  // Not only at the `click`, because a field that loses the focus at `mousedown` may change the page.
  listen('mousedown', (event) => {
    watch();
    if (!last) return;
    last.isTap ||= !last.isIgnored;
    last.isIgnored ||= !isSame(last.seen, last.meant);
    if (last.isIgnored) event.preventDefault(); // otherwise, a text field would lose the focus
  });
  listen('click', (event) => {
    const isPointer = event.detail > 0; // 0 for the keyboard and for screen readers
    if (!last?.isIgnored || !isPointer || (event.target as Element).closest('[data-back]')) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  });
  const forget = () => {
    last = undefined;
  };
  listen('pointercancel', forget); // the browser has started to scroll
  listen('wheel', forget);
  listen('keydown', forget); // some keys scroll, too
}
