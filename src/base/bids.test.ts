import { expect, test } from 'vitest';
import { nextAmount, roundUpToYuan } from './bids';

test.each([
  ['"+" adds one step', '1500', true, { step: 100, least: 1000 }, '1600'],
  ['"−" stops at the lowest bid', '1700', false, { step: 100, least: 1650 }, '1650'],
  ['"−" doesn\'t go below 0', '50', false, { step: 100, least: 0 }, '0'],
  ['"+" changes an empty field to the amount of one step', '', true, { step: 10, least: 1 }, '10'],
  [
    '"−" stops at the lowest bid if the step is larger than the amount',
    '5',
    false,
    { step: 10, least: 1 },
    '1',
  ],
  [
    '"+" changes an amount below `first` to `first`',
    '100',
    true,
    { step: 20, least: 150, first: 150 },
    '150',
  ],
  [
    '"+" adds one step if the amount is already `first`',
    '150',
    true,
    { step: 20, least: 150, first: 150 },
    '170',
  ],
  [
    '"−" stops at the lowest bid if the lowest bid is less than one step away',
    '120',
    false,
    { step: 10, least: 115 },
    '115',
  ],
])('nextAmount(): %s', (_, typed, more, rule, next) => {
  expect(nextAmount(typed, more, rule)).toBe(next);
});

test('roundUpToYuan() ignores thousands separators and rounds decimals up', () => {
  expect(['150.00', '1,000.5', '', '99999999'].map(roundUpToYuan)).toEqual([
    150,
    1001,
    undefined,
    99_999_999,
  ]);
});
