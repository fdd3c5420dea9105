import { expect, test } from 'vitest';
import { minPrice, minPriceInt, ykjkjdjbl } from './params';

test.each([
  ['1000', '80', 800, '800'],
  ['90', '70', 63, '63'], // 62.99… in binary fractions
  ['15', '100', 15, '20'],
  ['19.50', '80', 0, '20'],
  ['', '', 0, '20'],
])('the least offer for %s at %s percent', (price, kjbl, least, told) => {
  expect([minPriceInt({ price, kjbl }), minPrice({ price, kjbl })]).toEqual([least, told]);
});

test('without a rate nothing is paid at once', () => {
  expect([ykjkjdjbl({ kjdjbl: '0.1' }), ykjkjdjbl({ kjdjbl: '' })]).toEqual([0.1, 0]);
});
