import { expect, test } from 'vitest';
import { depositRate, leastOffer, leastOfferText } from './params';

test.each([
  ['1000', '80', 800, '800'],
  ['100', '29', 28, '28'],
  ['180', '35', 62, '62'],
  ['15', '100', 15, '20'],
  ['1,000.50', '80', 800, '800'],
  ['', '', 0, '20'],
])(
  'for the price "%s" and a minimum of "%s" percent, the lowest offer is %s, and the user sees "%s"',
  (price, kjbl, least, told) => {
    expect([leastOffer({ price, kjbl }), leastOfferText({ price, kjbl })]).toEqual([least, told]);
  },
);

test('depositRate() returns 0 if the server sends no rate', () => {
  expect([depositRate({ kjdjbl: '0.1' }), depositRate({ kjdjbl: '' })]).toEqual([0.1, 0]);
});
