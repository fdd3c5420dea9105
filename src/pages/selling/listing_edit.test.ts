import { expect, test } from 'vitest';
import { ListingDraft } from '#/api/selling/publish';
import { applyTo, buyerPrice, editable } from './listing_edit';
import type { ListingChange } from './params';
import { buildPriceWarningItems } from './price_warnings';

const row = (values: object) => editable(ListingDraft.parse({ ym: 'a.cn', ...values }));

test.each<[now: object, percent: number, warnings: readonly string[]]>([
  [{ originalPrice: '100', qian: '71' }, 29, ['出售价格低于原出售价格的29%']],
  [{ originalPrice: '1,000.00', qian: '900' }, 12.5, []],
  [
    { originalPrice: '1,000.00', qian: '875', zu: '875.50' },
    12.5,
    ['出售价格低于原出售价格的12.5%', '出售价格低于成本价格'],
  ],
  [{ originalPrice: '100', qian: '1' }, 0, []],
  [{ qian: '0', zu: '' }, 20, []],
])(
  'for the prices %o, if the app warns about price cuts of at least %d percent (0: never), it shows the warnings %j',
  (values, percent, warnings) => {
    const now = { ...row(values), ...values };
    expect(buildPriceWarningItems([now], percent).map(({ message }) => message)).toEqual(warnings);
  },
);

test.each<[before: object, edit: ListingChange, after: object]>([
  [{ qian: '1,200.00', sxf_cd: ' 0' }, { remark: '新' }, { qian: '1200', jj: '新', sxf_cd: '0' }],
  [{ qian: '87.9999999999999', zu: '99.000000000001' }, { remark: '新' }, { qian: '88', zu: '99' }],
  [{ sxf_cd: '0' }, { buyPrice: '115' }, { qian: '100' }],
  [{ sxf_cd: '0' }, { buyPrice: '115', feeCode: '1' }, { qian: '115' }],
  [{ dx_fs: '3', bjsj: '2027-05-01' }, { cost: '' }, { dx_fs: '3', bjsj: '2027-05-01', zu: '' }],
  [{ dx_fs: '0' }, { autoRenew: true }, { dx_fs: '0' }],
  [{ dx_fs: '2' }, { autoRenew: true }, { dx_fs: '3', isNewGuarantee: false }],
  [
    { dx_fs: '0' },
    { isGuaranteed: true, guaranteedUntil: '2027-05-01' },
    { dx_fs: '2', isNewGuarantee: true },
  ],
  [
    { dx_fs: '2', bjsj: '2027-05-01', dx_uid: '7' },
    { isGuaranteed: false, isForAll: true },
    { dx_fs: '0', bjsj: '', dx_uid: '' },
  ],
])('applyTo(): the listing %o with the change %o becomes %o', (before, edit, after) => {
  expect(applyTo(edit, row(before), 0.15)).toMatchObject(after);
});

test('while the fee is unknown, buyerPrice() returns a price only if the seller pays the fee', () => {
  expect(buyerPrice(row({ qian: '100', sxf_cd: '0' }), undefined)).toBeUndefined();
  expect(buyerPrice(row({ qian: '100', sxf_cd: '1' }), undefined)).toBe(100);
});
