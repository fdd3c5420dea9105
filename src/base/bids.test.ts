import { expect, test } from 'vitest';
import { nextAmount, roundUpToYuan } from './bids';

test.each([
  ['of an auction, for more', '1500', true, { step: 100, least: 1000 }, '1600'],
  ['of an auction, for less', '1700', false, { step: 100, least: 1650 }, '1650'],
  ['really paid', '50', false, { step: 100, least: 0 }, '0'],
  ['of many, without an amount', '', true, { step: 10, least: 1 }, '10'],
  ['of many, for less', '5', false, { step: 10, least: 1 }, '1'],
  ['of my auctions, below the least bid', '100', true, { step: 20, least: 150, first: 150 }, '150'],
  ['of my auctions, above it', '150', true, { step: 20, least: 150, first: 150 }, '170'],
  ['refused', '120', false, { step: 10, least: 115 }, '115'],
])('the next amount %s', (_, typed, more, rule, next) => {
  expect(nextAmount(typed, more, rule)).toBe(next);
});

test('no digit of an amount changes its place', () => {
  expect(['150.00', '1,000.5', '', '99999999'].map(roundUpToYuan)).toEqual([150, 1001, 0, 99_999_999]);
});
