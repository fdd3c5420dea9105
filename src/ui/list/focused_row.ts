import { useState } from 'preact/hooks';

/**
 * Keeps the row with the focused field in a `Virtualizer`. Without this, the field would lose the focus if the row isn't
 * visible for a moment, for example because the keyboard opens.
 *
 * `keepMounted` is for the `Virtualizer`. Each row needs `onFocusIn={keep(index)}`.
 */
export function useFocusedRow() {
  const [keepMounted, setKept] = useState<readonly number[]>([]);
  const keep = (index: number) => (event: FocusEvent) => {
    if ((event.target as HTMLElement).matches('input, textarea')) setKept([index]);
  };
  return { keepMounted, keep };
}
