/** A second touch counts as accidental within `AGAIN_MS`, if it is at most `NEAR` pixels away from the first touch. */
const AGAIN_MS = 800;
const NEAR = 24;
/**
 * Replaces `AGAIN_MS` for controls with `data-in-turn`, such as buttons that remove an item. This time is shorter,
 * because the user may tap quickly to remove several items one after another.
 */
const TREMBLE_MS = 300;
/** After an ignored touch, the next touches are also ignored, until the user has paused for this time. */
const PAUSE_MS = 500;
/** A finger that moves at least this many pixels scrolls, and doesn't tap. */
const TAP = 10;

interface Touched {
  readonly x: number;
  readonly y: number;
  readonly control: Element | undefined;
  readonly says: string;
  /**
   * Whether the touch had no effect. It has hit the invisible guard of `preventGhostClicks`, or a dialog that had just
   * opened.
   */
  readonly isIgnored: boolean;
}

/** Returns the control at a position. If there is none, returns the top element there. */
export const controlAt = (x: number, y: number): Element | undefined => {
  const [top] = document.elementsFromPoint(x, y).filter((part) => !part.matches('[data-guard]'));
  return top?.closest('button, a, label, input, textarea') ?? top;
};
const wordsOf = (control?: Element): string => (control?.matches('button, a') && control.textContent) || '';

let lastIgnored = -Infinity;
/** Whether the last ignored touch was less than `PAUSE_MS` ago. */
export const isStillTapping = (): boolean => performance.now() - lastIgnored < PAUSE_MS;
/**
 * Called when the user scrolls. The last ignored touch has then started the scroll, and wasn't an accidental tap. So
 * the app forgets this touch, and doesn't ignore the next tap.
 */
const endTapping = () => {
  lastIgnored = -Infinity;
};

/**
 * Stops an accidental second tap from hitting a control that has only just appeared under the finger. After each tap,
 * an invisible guard covers the new control for `AGAIN_MS`. If the user taps the guard, it stays until the user has
 * paused for `PAUSE_MS`.
 *
 * There are three exceptions:
 *
 * - Controls with `data-back` are never covered.
 * - A control that was visible before the first tap isn't covered, because it handles double taps itself.
 * - Controls with `data-in-turn`, such as the filters of a list, are often removed one after another. They are covered
 *   only for `TREMBLE_MS`.
 */
export function preventGhostClicks(): void {
  const guard = document.createElement('div');
  guard.dataset.guard = '';
  Object.assign(guard.style, {
    position: 'fixed',
    zIndex: '9', // the guard must be above all dialogs
    width: `${2 * NEAR}px`,
    height: `${2 * NEAR}px`,
    borderRadius: '50%',
    touchAction: 'none',
  });
  // Without this, a tap on the guard would take the focus from a text field, and the keyboard would close.
  guard.addEventListener('mousedown', (event) => event.preventDefault());
  // The guard may cover a part of a back button near the touch. A tap on this part must still go back.
  guard.addEventListener('click', ({ clientX, clientY }) => {
    const control = controlAt(clientX, clientY);
    if (control?.closest('[data-back]')) (control as HTMLElement).click();
  });
  letScroll(guard);
  let down: Touched | undefined;
  let ends = 0;

  const watch = ({ x, y, control, says }: Touched) => {
    guard.remove();
    const end = ++ends;
    const begun = performance.now();
    const look = () => {
      if (end !== ends) return;
      const now = controlAt(x, y);
      const isNew = (now !== control || wordsOf(now) !== says) && !now?.closest('[data-back]');
      const isNext = [control, now].every((each) => each?.matches('[data-in-turn]'));
      const past = performance.now() - begun;
      const isOver = isNext ? past >= TREMBLE_MS : past >= AGAIN_MS && !isStillTapping();
      if (!isNew || isOver) guard.remove();
      else if (!guard.isConnected) document.body.append(guard);
      if (past < AGAIN_MS || guard.isConnected) requestAnimationFrame(look);
    };
    Object.assign(guard.style, { left: `${x - NEAR}px`, top: `${y - NEAR}px` });
    requestAnimationFrame(look);
  };

  addEventListener(
    'pointerdown',
    ({ clientX: x, clientY: y, target }) => {
      const control = controlAt(x, y);
      const isIgnored = (target as Element).matches('[data-guard], [data-unread]');
      if (isIgnored && !control?.closest('[data-back]')) lastIgnored = performance.now();
      down = { x, y, control, says: wordsOf(control), isIgnored };
    },
    true,
  );
  addEventListener(
    'pointerup',
    ({ clientX: x, clientY: y }) => {
      if (!down) return;
      if (Math.hypot(x - down.x, y - down.y) >= TAP) endTapping();
      else if (!down.isIgnored) watch(down);
      down = undefined;
    },
    true,
  );
  addEventListener('pointercancel', endTapping, true); // the browser has started to scroll
}

/** Lets the user scroll the content below the invisible guard of `preventGhostClicks`. */
function letScroll(guard: HTMLElement): void {
  let from = 0;
  let below: Element | null | undefined;
  guard.addEventListener('touchstart', ({ touches: [finger] }) => {
    const { clientX, clientY } = finger!;
    from = clientY;
    below = controlAt(clientX, clientY);
    while (below && !/auto|scroll/.test(getComputedStyle(below).overflowY)) below = below.parentElement;
  });
  guard.addEventListener('touchmove', ({ touches: [finger] }) => {
    below?.scrollBy({ top: from - finger!.clientY, behavior: 'instant' });
    from = finger!.clientY;
  });
}
