/** The history with a query in front, each once; the same history when nothing was asked. Lines lose blanks and doubles. */
export function addToHistory(history: readonly string[], query: string): readonly string[] {
  const lines = query.split('\n').map((line) => line.trim());
  const entry = [...new Set(lines)].filter(Boolean).join('\n');
  return entry ? [entry, ...history.filter((other) => other !== entry)] : history;
}

const GAP = 6;
const FOLD_CHIP = 32;

/** How many chips stand in one line, beside the one that unfolds the rest; at least one, which may be cut. */
export function foldedCount(widths: readonly number[], room: number): number {
  const fitting = (limit: number) => {
    let end = -GAP;
    const over = widths.findIndex((width) => (end += GAP + Math.min(width, room)) > limit);
    return over < 0 ? widths.length : over;
  };
  const all = fitting(room);
  return all === widths.length ? all : Math.max(1, fitting(room - GAP - FOLD_CHIP));
}
