import { expect, test } from 'vitest';
import { readTyped, shownValue, typedValue } from './typed';

test.each([
  ['digits', '', '０12a', '012'],
  ['digits', '12345', '12.345', '12345'],
  ['digits', '', '账户ID：100517 等级：3', '100517'],
  ['digits', '7', '验证码 012 345，5分钟内有效', '012345'],
  ['digits', '', '6222 0212 3456 7', '6222021234567'],
  ['digits', '', '账号：41-001200040001234', '41001200040001234'],
  ['digits', '', '100517 2026-12-31', '100517'],
  ['digits', '', '100517、103942', undefined],
  ['digits', '', '100517(100517)', '100517'],
  ['digits', '', '你好', ''],
  ['yuan', '0', '05', '5'],
  ['yuan', '1050', '050', '050'],
  ['yuan', '050', '2050', '2050'],
  ['yuan', '12', '1,200', '1200'],
  ['yuan', '0', '00', '0'],
  ['yuan', '', '¥41.00', '41.'],
  ['yuan', '', '１２００．００', '1200.'],
  ['yuan', '', '￥ 1，200。00 元', '1200.'],
  ['yuan', '289', '289。', '289.'],
  ['yuan', '289.', '289.0', '289.'],
  ['yuan', '12', '12a', '12'],
  ['yuan', '12', '1a2', undefined],
  ['yuan', '', '41-52', undefined],
  ['yuan', '', '289,00', undefined],
  ['yuan', '', '1.5万', undefined],
  ['yuan', '', '$1.5M', undefined],
  ['yuan', '289', '2.89', undefined],
  ['yuan', '70.50', '7050', undefined],
  ['yuan', '28900', '289.00', '289.'],
  ['yuan', '', '2026.12.31', undefined],
  ['yuan', '12', 'abc', undefined],
  ['yuan', '12', '', ''],
  ['amount', '19', '19。', '19.'],
  ['amount', '19.5', '19.50', '19.50'],
  ['amount', '19.50', '19.505', undefined],
  ['amount', '1.5', '1.5.5', '1.5.5'],
  ['amount', '0', '0.5', '0.5'],
  ['amount', '', '-3', '3'],
  ['amount', '', '.85', '0.85'],
  ['amount', '1.5', '.5', '0.5'],
  ['amount', '0.5', '02.5', '2.5'],
  ['amount', '', 'HK$1,234.50', '1234.50'],
  ['phone', '', '１38', '138'],
  ['phone', '', '\u202D+86 138 0000 0168\u202C', '+8613800000168'],
  ['text', '0', '０1', '０1'],
])('a field for %s that showed "%s" takes "%s" as "%s"', (kind, before, typed, shown) => {
  expect(readTyped(kind, typed, before)).toBe(shown);
});

test.each([
  ['yuan', '1,000.00', '1000', '1000'],
  ['yuan', '70.50', '70.50', '70.50'],
  ['amount', '1,000.00', '1000.00', '1000.00'],
  ['amount', '19.', '19.', '19'],
  ['yuan', '050', '050', '50'],
  ['amount', '0.5', '0.5', '0.5'],
  ['text', 'Mr.', 'Mr.', 'Mr.'],
])('a field for %s shows "%s" as "%s", which means "%s"', (kind, value, shown, meant) => {
  expect([shownValue(kind, value), typedValue(kind, shown)]).toEqual([shown, meant]);
});
