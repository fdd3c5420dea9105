import { expect, test } from 'vitest';
import { addToHistory, foldedCount } from './search_history_list';

test.each([
  ['a repeated query moves to the front of the search history', ['a', 'b', 'c'], 'b', ['b', 'a', 'c']],
  [
    'spaces around the lines of a query are removed, and so are empty and repeated lines',
    [],
    ' a.example \n\nb.example\na.example',
    ['a.example\nb.example'],
  ],
  [
    'if two queries have the same lines in another order, both queries stay in the search history',
    ['a\nb'],
    'b\na',
    ['b\na', 'a\nb'],
  ],
  ['a blank query is not added to the search history', ['a'], ' \n ', ['a']],
])('addToHistory(): %s', (_, history, query, after) => {
  expect(addToHistory(history, query)).toEqual(after);
});

test.each([
  ['if all chips fit exactly in the line, all of them are shown', [100, 100, 88], 300, 3],
  ['if the button that expands the list needs space, fewer chips are shown', [100, 100, 89], 300, 2],
  ['if the first chip is wider than the line, only this chip is shown', [400, 50], 300, 1],
  [
    'if the first chip leaves no space for the button that expands the list, this chip is still shown',
    [280, 50],
    300,
    1,
  ],
])(
  'foldedCount() returns the number of chips in the collapsed search history: %s',
  (_, widths, room, count) => {
    expect(foldedCount(widths, room)).toBe(count);
  },
);
