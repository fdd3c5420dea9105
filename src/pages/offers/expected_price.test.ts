import { expect, test } from 'vitest';
import { canSetExpectedPrice, expectedPriceAt, inTenths, validateExpectedPrice } from './expected_price';

const offer = (wtqian: string, wtqian2: string) => ({ wtqian, wtqian2 });

test.each([
  ['8', '1000', '800'],
  ['80', '1000', '800'],
  ['85', '1000', '850'],
  ['8.5', '1000', '850'],
  ['100', '1000', '1000'],
  ['29', '100', '29'], // 29 % of 100 is 28.99… in floating-point numbers
  ['46', '50.00', '23'],
  ['0', '1000', ''],
  ['', '1000', ''],
  ['80', '保密', ''],
])('expectedPriceAt(): the discount "%s" on the price "%s" gives "%s"', (ratio, price, expected) => {
  expect(expectedPriceAt(ratio, offer('', price))).toBe(expected);
});

test.each(['8', '85', '8.5', '10', '100'])(
  'inTenths() converts the discount "%s" to tenths, and the discounted price stays the same',
  (typed) => {
    expect(expectedPriceAt(inTenths(typed), offer('', '1000'))).toBe(
      expectedPriceAt(typed, offer('', '1000')),
    );
  },
);

test.each([
  ['800', '1000', true, { '': true, 0: true, 800: false, 801: true, 999: true, 1000: false }, '801-999'],
  ['800.00', '1,000.00', true, { 801: true, 1000: false }, '801-999'],
  ['998', '1000', true, { 997: false, 999: true }, '999元'],
  ['999', '1000', false, { 1000: true }, ''],
  ['', '1000', false, { 750: true }, ''],
  ['800', '', false, { 750: true }, ''],
])(
  'whether the user can enter an expected price between the offer "%s" and the asking price "%s": %s',
  (wtqian, wtqian2, canSet, prices, words) => {
    const own = offer(wtqian, wtqian2);
    expect(canSetExpectedPrice(own)).toBe(canSet);
    for (const [price, isRight] of Object.entries(prices)) {
      const wrong = validateExpectedPrice(price, own);
      expect([price, wrong === undefined]).toEqual([price, isRight]);
      if (wrong) expect(wrong).toContain(words);
    }
  },
);
