import { expect, test } from 'vitest';
import { depositRate, leastOffer, leastOfferText } from './params';

test.each([
  ['1000', '80', 800, '800'],
  ['100', '29', 28, '28'],
  ['180', '35', 62, '62'],
  ['15', '100', 15, '20'],
  ['1,000.50', '80', 800, '800'],
  ['', '', 0, '20'],
])('the least offer for %s at %s percent', (price, kjbl, least, told) => {
  expect([leastOffer({ price, kjbl }), leastOfferText({ price, kjbl })]).toEqual([least, told]);
});

test('without a rate nothing is kept as a deposit', () => {
  expect([depositRate({ kjdjbl: '0.1' }), depositRate({ kjdjbl: '' })]).toEqual([0.1, 0]);
});
