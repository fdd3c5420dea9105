import { expect, test } from 'vitest';
import { isValidPhoneWithPrefix, phoneAreaName } from './phone_areas';

test.each([
  ['+86', '13800000000', '1380000000 23800000000 1380000000a'],
  ['+852', '41234567', '31234567 412345678'],
  ['+63', '09123456789 9123456789', '08123456789 91234567890'],
  ['+1', '12345678 123456789012', '1234567 1234567890123'],
  ['+999', '', '12345678'],
])('%s accepts the phone numbers "%s" and rejects "%s"', (code, good, bad) => {
  const valid = (number: string) => isValidPhoneWithPrefix(number, code);
  expect(good.split(' ').filter(Boolean).every(valid)).toBe(true);
  expect(bad.split(' ').some(valid)).toBe(false);
});

test('phoneAreaName() returns the region of an area code', () => {
  expect(['+86', '+1', '+999'].map(phoneAreaName)).toEqual(['中国大陆', '加拿大或美国', undefined]);
});
