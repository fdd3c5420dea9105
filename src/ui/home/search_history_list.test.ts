import { expect, test } from 'vitest';
import { addToHistory, foldedCount } from './search_history_list';

test.each([
  ['in front, and once', ['a', 'b', 'c'], 'b', ['b', 'a', 'c']],
  ['as clean lines', [], ' a.example \n\nb.example\na.example', ['a.example\nb.example']],
  ['in their order', ['a\nb'], 'b\na', ['b\na', 'a\nb']],
  ['not when blank', ['a'], ' \n ', ['a']],
])('remembers a query %s', (_, history, query, after) => {
  expect(addToHistory(history, query)).toEqual(after);
});

test.each([
  ['all that fit', [100, 100, 88], 300, 3],
  ['fewer, with room to unfold the rest', [100, 100, 89], 300, 2],
  ['one that is wider than the line', [400, 50], 300, 1],
  ['one, also when it leaves no room', [280, 50], 300, 1],
])('folds to %s', (_, widths, room, count) => {
  expect(foldedCount(widths, room)).toBe(count);
});
