import { expect, test } from 'vitest';
import { RowSelection } from './row_selection';
import { effect } from './state';

// "C" can't be selected.
test.each<[string, (selection: RowSelection<string>) => void, string, boolean]>([
  ['no row is selected at first', () => undefined, '', false],
  [
    'the selected rows are in the order of the list',
    (selection) => [...'ba'].forEach((row) => selection.toggle(row)),
    'ab',
    false,
  ],
  ['`toggle()` ignores a row that can not be selected', (selection) => selection.toggle('C'), '', false],
  ['`toggleAll()` selects all rows that can be selected', (selection) => selection.toggleAll(), 'abd', true],
  [
    'selecting all rows one by one sets `isAllSelected`',
    (selection) => [...'abd'].forEach((row) => selection.toggle(row)),
    'abd',
    true,
  ],
  [
    'deselecting one row resets `isAllSelected`',
    (selection) => (selection.toggleAll(), selection.toggle('b')),
    'ad',
    false,
  ],
  [
    '`toggleAll()` deselects all rows if all are selected',
    (selection) => (selection.toggleAll(), selection.toggleAll()),
    '',
    false,
  ],
])('`RowSelection`: %s', (_, tap, chosen, all) => {
  const selection = new RowSelection(
    () => [...'abCd'],
    (row) => row,
    (row) => row !== 'C',
  );
  tap(selection);
  expect([selection.selected.join(''), selection.isAllSelected]).toEqual([chosen, all]);
});

test.each([
  ['`toggleAll()` leaves out the `manualOnly` rows', 'c', '', 'ab'],
  [
    'if the user has selected a `manualOnly` row individually, this row stays selected when `toggleAll()` selects the others',
    'c',
    'c',
    'abc',
  ],
  ['if all rows are `manualOnly`, `toggleAll()` selects all of them', 'abc', '', 'abc'],
])('`toggleAll()` treats `manualOnly` rows differently: %s', (_, manual, first, expected) => {
  const selection = new RowSelection(
    () => [...'abc'],
    (row) => row,
    undefined,
    (row) => manual.includes(row),
  );
  if (first) selection.toggle(first);
  selection.toggleAll();
  expect([selection.selected.join(''), selection.isAllSelected]).toEqual([expected, true]);
  selection.toggleAll();
  expect(selection.selected).toEqual([]);
});

test('a view that reads `has()` for a row updates only when this row is selected or deselected', () => {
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
