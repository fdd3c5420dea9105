import { expect, test } from 'vitest';
import {
  changedPrice,
  getBuyerPriceBySalePrice,
  getSalePriceByBuyerPrice,
  type ListingPriceKind,
} from './listing_price';

const buyerPays = { sxf_cd: '0', fd: 0.05 };
const sellerPays = { sxf_cd: '1', fd: 0.05 };

test.each([
  ['a small fee is 3', 10, buyerPays, 13],
  ['parts of a yuan are dropped', 10.7, buyerPays, 13],
  ['still 3', 59, buyerPays, 62],
  ['just 3', 60, buyerPays, 63],
  ['the fee is rounded down', 99, buyerPays, 103],
  ['29 % of 100 are 29', 100, { sxf_cd: '', fd: 0.29 }, 129],
  ['the seller bears it', 10.7, sellerPays, 10],
  ['no fee', 10.7, { sxf_cd: '0', fd: 0 }, 10],
  ['nothing to pay', -5, buyerPays, 0],
])('the buyer pays: %s', (_, price, fee, paid) => {
  expect(getBuyerPriceBySalePrice(price, fee)).toBe(paid);
});

test.each([
  [105, buyerPays, 100],
  [104, buyerPays, 99],
  [64, buyerPays, 61],
  [1000, buyerPays, 953],
  [4, buyerPays, 1],
  [3, buyerPays, 0],
  [0, buyerPays, 0],
  [-5, buyerPays, 0],
  [13, sellerPays, 13],
  [13, { sxf_cd: '0', fd: 0 }, 13],
])('for a buyer who pays %d, the seller asks', (paid, fee, price) => {
  expect(getSalePriceByBuyerPrice(paid, fee)).toBe(price);
});

test.each<[ListingPriceKind, number, number, number]>([
  ['samePrice', 10.9, 100, 10],
  ['priceAdd', 10, 100, 110],
  ['priceAdd', 0.71, 100.29, 101],
  ['priceDown', 10, 100, 90],
  ['priceDown', 150, 100, 0],
  // A part is rounded up, and 7 % of 100 are 7.
  ['rateAdd', 7, 100, 107],
  ['rateAdd', 7, 200, 214],
  ['rateAdd', 7, 101, 109],
  ['rateDown', 7, 100, 93],
  ['rateDown', 7, 101, 93],
  ['rateDown', 150, 100, 0],
  ['sameRate', 7, 100, 7],
  ['sameRate', 7, 101, 8],
  ['buyPrice', 105, 100, 100],
  ['buyPrice', 106, 100, 101],
  ['buyPrice', 63, 100, 60],
  ['buyPrice', 20, 100, 17],
  ['buyPrice', 2, 100, 0],
  ['costPriceAdd', 10, 100, 90],
  ['costRateAdd', 7, 100, 86],
])('%s with %d makes of %d', (type, value, price, changed) => {
  expect(changedPrice(type, value, { price, cost: 80, fd: 0.05 })).toBe(changed);
});
