/** A second touch of the same finger comes within this time, and lands within so many pixels. */
const AGAIN_MS = 800;
const NEAR = 24;
/** A finger that trembles is quicker than one that means the next. */
const TREMBLE_MS = 300;
/** Who moves further doesn't tap. */
const TAP = 10;

interface Touched {
  readonly x: number;
  readonly y: number;
  readonly control: Element | undefined;
  readonly says: string;
}

/** What takes a tap at this place; where nothing does, what is there. */
export const controlAt = (x: number, y: number): Element | undefined => {
  const [top] = document.elementsFromPoint(x, y).filter((part) => !part.matches('[data-guard]'));
  return top?.closest('button, a, label, input, textarea') ?? top;
};
const wordsOf = (control?: Element): string => (control?.matches('button, a') && control.textContent) || '';

/**
 * A quick second touch is meant for what was there at the first one. Whatever has come under the finger since takes none
 * for a moment, unless it leads back; the same control has a rule of its own. What is taken off one after another, as the
 * filters of a list are, only waits until the finger can't tremble any more.
 */
export function preventGhostClicks(): void {
  const guard = document.createElement('div');
  guard.dataset.guard = '';
  Object.assign(guard.style, {
    position: 'fixed',
    zIndex: '9', // above all dialogs
    width: `${2 * NEAR}px`,
    height: `${2 * NEAR}px`,
    borderRadius: '50%',
    touchAction: 'none',
  });
  guard.addEventListener('mousedown', (event) => event.preventDefault()); // the keyboard stays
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
      if (!isNew || past >= (isNext ? TREMBLE_MS : AGAIN_MS)) guard.remove();
      else if (!guard.isConnected) document.body.append(guard);
      if (past < AGAIN_MS) requestAnimationFrame(look);
    };
    Object.assign(guard.style, { left: `${x - NEAR}px`, top: `${y - NEAR}px` });
    requestAnimationFrame(look);
  };

  addEventListener(
    'pointerdown',
    ({ clientX: x, clientY: y, target }) => {
      const control = controlAt(x, y);
      down = target === guard ? undefined : { x, y, control, says: wordsOf(control) };
    },
    true,
  );
  addEventListener(
    'pointerup',
    ({ clientX: x, clientY: y }) => {
      if (down && Math.hypot(x - down.x, y - down.y) < TAP) watch(down);
      down = undefined;
    },
    true,
  );
}

/** A finger that moves scrolls what lies below. */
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
