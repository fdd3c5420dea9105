import { expect, test } from 'vitest';
import { SuffixPrice as Price } from '#/api/registration';
import { calculateFee } from './fee';

const prices = [
  { hz: 'com', zcjg: 33, cx: 1 },
  { hz: 'cn', zcjg: 29.9, cx: 0 },
  { hz: 'com.cn', zcjg: 100, cx: 1 },
  { hz: '中国', zcjg: 280, cx: 2 },
  { hz: 'top', zcjg: 0 },
  { hz: 'xyz' },
].map((price) => Price.parse(price));

test('calculateFee() lists a premium name with its own price, and puts a premium name without a price into `unpriced`', () => {
  const own: Readonly<Record<string, { readonly jg: string }>> = {
    'gold.com': { jg: '5188' },
    'silver.com': { jg: '' },
  };
  const names = ['a.com', 'gold.com', 'silver.com', 'b.com'];
  const fee = calculateFee(names, prices, 0.2, (name) => own[name]);
  expect(fee.details.map(({ premium, suffix, count, price }) => [premium ?? suffix, count, price])).toEqual([
    ['com', 2, 33],
    ['gold.com', 1, 5188],
  ]);
  expect([fee.total, fee.discount, fee.unpriced]).toEqual([5254, 14, ['silver.com']]);
});

test.each([
  ['a.com b.COM', 0.2, 'com 2×33 -14', 66],
  ['a.com.cn x.a.com.cn', 0.07, 'com.cn 1×100 -7', 100],
  ['a.cn b.cn c.cn', 0.2, 'cn 3×29.9 -0', 89.7],
  ['云.中国 xn--fiq228c.xn--fiqs8s 云。中国', 0.2, '中国 3×280 -0', 840],
  ['a.zz b.cn a.com', 0, 'cn 1×29.9 -0, com 1×33 -0', 62.9],
  ['a.zz b.xyz', 0.2, '', 0],
  ['a.top b.cn', 0.2, 'top 1×0 -0, cn 1×29.9 -0', 29.9],
])(
  'calculateFee() for the domains "%s" and the discount rate %f returns the items "%s" and the total %s',
  (names, rate, wanted, total) => {
    const fee = calculateFee(names.split(' '), prices, rate);
    const shown = fee.details.map(
      ({ suffix, count, price, discount }) => `${suffix} ${count}×${price} -${discount}`,
    );
    expect([shown.join(', '), fee.total]).toEqual([wanted, total]);
  },
);
