/**
 * Returns the history with the query moved or added to the front. Removes blank and repeated lines from the query.
 * Returns the same array if the query is blank.
 */
export function addToHistory(history: readonly string[], query: string): readonly string[] {
  const lines = query.split('\n').map((line) => line.trim());
  const entry = [...new Set(lines)].filter(Boolean).join('\n');
  return entry ? [entry, ...history.filter((other) => other !== entry)] : history;
}

const GAP = 6;
const FOLD_CHIP = 32;

/**
 * Returns how many chips fit on one line. If some don't fit, it leaves space for the button that expands the list.
 * Returns at least 1, even if that chip is cut off.
 */
export function foldedCount(widths: readonly number[], room: number): number {
  const fitting = (limit: number) => {
    let end = -GAP;
    const over = widths.findIndex((width) => (end += GAP + Math.min(width, room)) > limit);
    return over < 0 ? widths.length : over;
  };
  const all = fitting(room);
  return all === widths.length ? all : Math.max(1, fitting(room - GAP - FOLD_CHIP));
}
