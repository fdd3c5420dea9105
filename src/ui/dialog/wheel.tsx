import { useLayoutEffect, useRef } from 'preact/hooks';
import css from './wheel.module.css';

interface WheelProps {
  readonly items: readonly string[];
  /** The place of the chosen item; beyond the ends the nearest one is meant. */
  readonly at: number;
  readonly onTurn: (at: number) => void;
  readonly label: string;
  /** The height of a row. */
  readonly row?: 38 | 40;
}

/** A column of texts that a finger turns; the one in the middle is chosen. */
export function Wheel({ items, at, onTurn, label, row = 38 }: WheelProps) {
  const wheel = useRef<HTMLUListElement>(null);
  const shown = useRef<number | undefined>(undefined);
  // While the wheel turns by itself, what it passes is not chosen.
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
    if (!wheel.current) return; // its sheet is on the way out
    const rows = wheel.current.scrollTop / row;
    const now = Math.min(Math.round(rows), items.length - 1);
    if (bySelf.current) {
      bySelf.current = Math.abs(rows - shown.current!) > 0.1;
    } else if (now !== shown.current) {
      shown.current = now;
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
