import { expect, test } from 'vitest';
import { depositRate, leastOffer } from './params';

test.each([
  ['1000', '80', 800],
  ['100', '29', 28],
  ['180', '35', 62],
  ['15', '100', 20],
  ['1,000.50', '80', 800],
  ['', '', 20],
])('for the price "%s" and a minimum of "%s" percent, the lowest offer is %s', (price, kjbl, least) => {
  expect(leastOffer({ price, kjbl })).toBe(least);
});

test('depositRate() returns 0 if the server sends no rate', () => {
  expect([depositRate({ kjdjbl: '0.1' }), depositRate({ kjdjbl: '' })]).toEqual([0.1, 0]);
});
