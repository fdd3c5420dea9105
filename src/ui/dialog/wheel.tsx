import { useLayoutEffect, useRef } from 'preact/hooks';
import css from './wheel.module.css';

interface WheelProps {
  readonly items: readonly string[];
  /** The index of the chosen item. If it is outside the list, the nearest item is chosen. */
  readonly at: number;
  readonly onTurn: (at: number) => void;
  readonly label: string;
  /** The height of a row, in pixels. */
  readonly row?: 38 | 40;
}

/** How long an item must be in the middle before the user can have read it. */
const READING_MS = 200;
/** When the user has last turned a wheel to another item. */
let turnedAt = -Infinity;

/** Whether a wheel was still turning at this time or later, or had just stopped. */
export const wasTurning = (at: number): boolean => at - turnedAt < READING_MS;

/** A column of texts that the user turns like a wheel. The text in the middle is chosen. */
export function Wheel({ items, at, onTurn, label, row = 38 }: WheelProps) {
  const wheel = useRef<HTMLUListElement>(null);
  const shown = useRef<number | undefined>(undefined);
  // Whether the wheel scrolls because `at` has changed, and not because the user turns it. The rows that pass the
  // middle during this scroll aren't chosen.
  const bySelf = useRef(false);
  const chosen = Math.max(0, Math.min(at, items.length - 1));
  useLayoutEffect(() => {
    if (shown.current === chosen) return;
    const top = chosen * row;
    bySelf.current = wheel.current!.scrollTop !== top;
    wheel.current!.scrollTo({ top, behavior: shown.current === undefined ? 'instant' : 'smooth' });
    shown.current = chosen;
  }, [chosen, items]);

  const turned = () => {
    if (!wheel.current) return; // the wheel has been removed, but its closing animation still sends scroll events
    const rows = wheel.current.scrollTop / row;
    const now = Math.min(Math.round(rows), items.length - 1);
    if (bySelf.current) {
      bySelf.current = Math.abs(rows - shown.current!) > 0.1;
    } else if (now !== shown.current) {
      shown.current = now;
      turnedAt = performance.now();
      onTurn(now);
    }
  };
  const byHand = () => {
    bySelf.current = false;
  };
  return (
    <ul
      ref={wheel}
      class={css.wheel}
      style={{ '--row': `${row}px` }}
      role="listbox"
      aria-label={label}
      tabIndex={0}
      onScroll={turned}
      onPointerDown={byHand}
      onWheel={byHand}
      onKeyDown={byHand}
    >
      {items.map((item, place) => (
        <li key={place} role="option" aria-selected={place === chosen} onClick={() => onTurn(place)}>
          {item}
        </li>
      ))}
    </ul>
  );
}
