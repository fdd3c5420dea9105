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
  ['the fee is at least 3 yuan', 10, buyerPays, 13],
  ['the decimals of the price are dropped before the fee is added', 10.7, buyerPays, 13],
  ['a fee of 2.95 yuan is raised to the minimum of 3 yuan', 59, buyerPays, 62],
  ['a fee of exactly 3 yuan, which is the minimum, is not changed', 60, buyerPays, 63],
  ['a fee of 4.95 yuan is rounded down to 4', 99, buyerPays, 103],
  ['a fee of 29 % of 100 is exactly 29', 100, { sxf_cd: '', fd: 0.29 }, 129],
  ['if the seller pays the fee, the buyer pays only the price', 10.7, sellerPays, 10],
  ['if the rate of the fee is 0, the buyer pays only the price', 10.7, { sxf_cd: '0', fd: 0 }, 10],
  ["the buyer pays 0 if the seller's price is negative", -5, buyerPays, 0],
])('getBuyerPriceBySalePrice(): %s', (_, price, fee, paid) => {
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
])('getSalePriceByBuyerPrice(%d, %j) returns %d', (paid, fee, price) => {
  expect(getSalePriceByBuyerPrice(paid, fee)).toBe(price);
});

test.each<[ListingPriceKind, number, number, number]>([
  ['samePrice', 10.9, 100, 10],
  ['priceAdd', 10, 100, 110],
  ['priceAdd', 0.71, 100.29, 101],
  ['priceDown', 10, 100, 90],
  ['priceDown', 150, 100, 0],
  // A percentage is rounded up, but 7 % of 100 is exactly 7.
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
])('changedPrice() with "%s" and the value %d changes the price %d to %d', (type, value, price, changed) => {
  expect(changedPrice(type, value, { price, cost: 80, fd: 0.05 })).toBe(changed);
});
