import { expect, test } from 'vitest';
import { minPrice, minPriceInt, ykjkjdjbl } from './params';

test.each([
  ['1000', '80', 800, '800'],
  ['100', '29', 28, '28'],
  ['180', '35', 62, '62'],
  ['15', '100', 15, '20'],
  ['1,000.50', '80', 800, '800'],
  ['', '', 0, '20'],
])('the least offer for %s at %s percent', (price, kjbl, least, told) => {
  expect([minPriceInt({ price, kjbl }), minPrice({ price, kjbl })]).toEqual([least, told]);
});

test('without a rate nothing is kept as a deposit', () => {
  expect([ykjkjdjbl({ kjdjbl: '0.1' }), ykjkjdjbl({ kjdjbl: '' })]).toEqual([0.1, 0]);
});
