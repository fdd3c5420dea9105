import { expect, test } from 'vitest';
import { listingTypeOf, parseConditionMap, parsePreset } from './saved_conditions';

test.each([
  [parseConditionMap, 'a=1&&=2&b&c=%E8%8C%B6+d=e&time=9&kv_app_name=x&a=', { a: '', c: '茶+d=e' }],
  [parseConditionMap, 'off=50%&on=50%25', { off: '50%', on: '50%' }],
  [parseConditionMap, '', {}],
  [parsePreset, 'a=%25E8%258C%25B6&b=1+2&c=1%2B2', { a: '茶', b: '1 2', c: '1 2' }],
  [parsePreset, 'off=50%&on=50%2525', { off: '50%', on: '50%' }],
])('the function %o reads the saved search "%s" as %j', (read, text, conditions) => {
  expect(read(text)).toEqual(conditions);
});

test('listingTypeOf() returns "onePriceSuccessRecord" only if a saved search finds sold listings with a fixed price', () => {
  expect(listingTypeOf('onePriceShop', { zt: '1' })).toBe('onePriceSuccessRecord');
  expect(listingTypeOf('onePrice', { zt: '0' })).toBe('onePrice');
  expect(listingTypeOf('bid', { zt: '1' })).toBe('bid');
});
