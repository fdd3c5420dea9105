import { expect, test } from 'vitest';
import { RowSelection } from './row_selection';
import { effect } from './state';

// "C" may not be selected.
test.each<[string, (selection: RowSelection<string>) => void, string, boolean]>([
  ['nothing at first', () => undefined, '', false],
  ["in the list's order", (selection) => [...'ba'].forEach((row) => selection.toggle(row)), 'ab', false],
  ['a forbidden row stays out', (selection) => selection.toggle('C'), '', false],
  ['all that may be', (selection) => selection.toggleAll(), 'abd', true],
  ['all, one by one', (selection) => [...'abd'].forEach((row) => selection.toggle(row)), 'abd', true],
  ['all but one', (selection) => (selection.toggleAll(), selection.toggle('b')), 'ad', false],
  ['all and none again', (selection) => (selection.toggleAll(), selection.toggleAll()), '', false],
])('selection: %s', (_, tap, chosen, all) => {
  const selection = new RowSelection(
    () => [...'abCd'],
    (row) => row,
    (row) => row !== 'C',
  );
  tap(selection);
  expect([selection.selected.join(''), selection.isAllSelected]).toEqual([chosen, all]);
});

test('rows that are selected only one by one are all selected when each is', () => {
  const selection = new RowSelection(
    () => [...'ab'],
    (row) => row,
    undefined,
    () => true,
  );
  const seen = [() => selection.toggleAll(), () => selection.toggle('a'), () => selection.toggle('b')].map(
    (tap) => {
      tap();
      return [selection.selected.join(''), selection.isAllSelected];
    },
  );
  expect(seen).toEqual([
    ['', false],
    ['a', false],
    ['ab', true],
  ]);
});

test('a row hears only whether it is selected itself', () => {
  const selection = new RowSelection(
    () => [...'ab'],
    (row) => row,
  );
  const seen: boolean[] = [];
  effect(() => void seen.push(selection.has('a')));
  selection.toggle('b');
  selection.toggleAll();
  selection.toggle('b');
  expect(seen).toEqual([false, true]);
});
