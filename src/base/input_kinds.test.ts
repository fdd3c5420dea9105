import { expect, test } from 'vitest';
import { inputToValue, type InputKind, normalizeInput, valueIn, valueToInput } from './input_kinds';

test.each<[kind: InputKind, before: string, typed: string, shown: string | undefined]>([
  ['digits', '', '０12a', '012'],
  ['digits', '12345', '12.345', '12345'],
  ['digits', '', '账户ID：100517 等级：3', '100517'],
  ['digits', '7', '验证码 012 345，5分钟内有效', '012345'],
  ['digits', '', '6222 0212 3456 7', '6222021234567'],
  ['digits', '', '账号：41-001200040001234', '41001200040001234'],
  ['digits', '', '100517 2026-12-31', '100517'],
  ['digits', '', '100517、103942', undefined],
  ['digits', '', '100517(100517)', '100517'],
  ['digits', '', '账户 100517 电话 13800000168', undefined],
  ['digits', '', '验证码 1234 10分钟内有效', '1234'],
  ['digits', '', '验证码 1234 24小时内有效', '1234'],
  ['digits', '', '2026-12-31 1234', '1234'],
  ['digits', '', '你好', ''],
  ['digits', '1234567890', '账户8821 等级3', '8821'],
  ['digits', '12345', '12a5', '125'],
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
  ['yuan', '', '12.800', undefined],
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
  ['amount', '', '100 200', undefined],
  ['phone', '', '１38', '138'],
  ['phone', '', '\u202D+86 138 0000 0168\u202C', '13800000168'],
  ['phone', '', '(0086) 138-0000-0168', '13800000168'],
  ['phone', '', '+852 6123 4567', '+85261234567'],
  ['phone', '', '电话：138 0000 0168', '13800000168'],
  ['phone', '', '0571-8800-0168', '0571-8800-0168'],
  ['text', '0', '０1', '０1'],
  ['domains', '', 'ａ。cn｜好。\n\u200Bb.cn', 'a.cn｜好。\nb.cn'],
  ['domain', '', '\u200Bｎｓ1。a．cn', 'ns1.a.cn'],
])(
  'if the user changes a "%s" field from "%s" to "%s", normalizeInput() returns "%s" (undefined: refused)',
  (kind, before, typed, shown) => {
    expect(normalizeInput(kind, typed, before)).toBe(shown);
  },
);

test.each<[kind: InputKind, value: string, shown: string, meant: string]>([
  ['yuan', '1,000.00', '1000', '1000'],
  ['yuan', '70.50', '70.50', '70.50'],
  ['amount', '1,000.00', '1000.00', '1000'],
  ['amount', '19.', '19.', '19'],
  ['yuan', '050', '050', '50'],
  ['amount', '0.5', '0.5', '0.5'],
  ['text', 'Mr.', 'Mr.', 'Mr.'],
])('a "%s" field shows the value "%s" as "%s", and reads that text as "%s"', (kind, value, shown, meant) => {
  expect([valueToInput(kind, value), inputToValue(kind, shown)]).toEqual([shown, meant]);
});

/** For each pasted text: the value that each kind of field sends. Undefined if the field refuses the text. */
const PASTED: Readonly<Record<string, Readonly<Partial<Record<InputKind, string | undefined>>>>> = {
  // An invisible character at the start, and a blank at the end.
  '\u200Ba1。ｂ＠c ': {
    text: '\u200Ba1。ｂ＠c ',
    password: '\u200Ba1。ｂ＠c ',
    code: 'a1。b@c',
    email: 'a1.b@c',
    domain: 'a1.b@c',
  },
  '（Ｋ－1）！': { text: '（Ｋ－1）！', password: '（Ｋ－1）！', code: '(K-1)!', domain: '（K-1）！' },
  'mxbiz1.qq。com': { text: 'mxbiz1.qq。com', domain: 'mxbiz1.qq.com', domains: 'mxbiz1.qq.com' },
  'ａ.cn\t好。\nb。cn|ｃ。': { text: 'ａ.cn\t好。\nb。cn|ｃ。', domains: 'a.cn\t好。\nb.cn|ｃ。' },
  '1.2万': { text: '1.2万', yuan: undefined, amount: undefined },
  '1e5': { yuan: undefined, amount: undefined },
  '3万5': { yuan: undefined, amount: undefined },
  '9,99': { yuan: undefined, amount: undefined },
  '12.800': { yuan: undefined, amount: undefined },
  '￥1，200.00 元': { yuan: '1200', amount: '1200' },
  ' ': { text: ' ', code: '', digits: '', yuan: '', amount: '' },
  '+86 138 0000 0168': { text: '+86 138 0000 0168', digits: '8613800000168', phone: '13800000168' },
  '+852.61234567': { phone: '+852.61234567' },
};
test.each(
  Object.entries(PASTED).flatMap(([text, sent]) =>
    Object.entries(sent).map(([kind, value]) => [kind as InputKind, text, value] as const),
  ),
)('a "%s" field sends %j as %j', (kind, text, value) => {
  expect(valueIn(kind, text)).toBe(value);
});

test.each([
  ['+852', '+852 6123 4567', '61234567'],
  ['+852', '00852-61234567', '61234567'],
  ['+852', '+86 13800000168', '+8613800000168'],
  ['', '+1 2025550168', '+12025550168'],
])('if the area code is "%s", the input "%s" is changed to the phone number "%s"', (area, typed, number) => {
  expect(normalizeInput('phone', typed, '', area)).toBe(number);
});
