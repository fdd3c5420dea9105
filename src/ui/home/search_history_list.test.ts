import { expect, test } from 'vitest';
import { addToHistory, foldedCount } from './search_history_list';

test.each([
  ['moves a repeated query to the front', ['a', 'b', 'c'], 'b', ['b', 'a', 'c']],
  [
    'trims the lines of a query, and removes empty and repeated lines',
    [],
    ' a.example \n\nb.example\na.example',
    ['a.example\nb.example'],
  ],
  ['keeps two queries with the same lines in another order', ['a\nb'], 'b\na', ['b\na', 'a\nb']],
  ['ignores a blank query', ['a'], ' \n ', ['a']],
])('addToHistory() %s', (_, history, query, after) => {
  expect(addToHistory(history, query)).toEqual(after);
});

test.each([
  ['all chips if they fit exactly', [100, 100, 88], 300, 3],
  ['fewer chips if the button that expands the list needs the space', [100, 100, 89], 300, 2],
  ['one chip if it is wider than the line', [400, 50], 300, 1],
  ['one chip even if it leaves no space for the button', [280, 50], 300, 1],
])('foldedCount() counts %s', (_, widths, room, count) => {
  expect(foldedCount(widths, room)).toBe(count);
});
