import { expect, test } from 'vitest';
import { nextAmount, roundUpToYuan } from './bids';

test.each([
  ['a tap on "+" raises the bid by one step', '1500', true, { step: 100, least: 1000 }, '1600'],
  [
    'a tap on "−" does not set the bid below the lowest allowed bid',
    '1700',
    false,
    { step: 100, least: 1650 },
    '1650',
  ],
  ['a tap on "−" does not set the bid below 0', '50', false, { step: 100, least: 0 }, '0'],
  [
    'if the field is empty, a tap on "+" sets the bid to the amount of one step',
    '',
    true,
    { step: 10, least: 1 },
    '10',
  ],
  [
    'if one step is more than the current bid, a tap on "−" sets the lowest allowed bid',
    '5',
    false,
    { step: 10, least: 1 },
    '1',
  ],
  [
    'if the bid is lower than the minimum (`first`), a tap on "+" raises it to this minimum',
    '100',
    true,
    { step: 20, least: 150, first: 150 },
    '150',
  ],
  [
    'if the bid is exactly the minimum (`first`), a tap on "+" raises it by one step',
    '150',
    true,
    { step: 20, least: 150, first: 150 },
    '170',
  ],
  [
    'if the lowest allowed bid is less than one step away, a tap on "−" sets this bid',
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
