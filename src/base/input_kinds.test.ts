import { expect, test } from 'vitest';
import {
  inputToValue,
  type InputKind,
  normalizeInput,
  refusalOf,
  valueIn,
  valueToInput,
} from './input_kinds';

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
  ['digits', '12', '你好', undefined],
  ['digits', '', '1,200', '1200'],
  ['digits', '', '账户12,345', '12345'],
  ['digits', '', '账户：12，345，等级3', '12345'],
  ['digits', '', '12,3456', undefined],
  ['digits', '', '1 200', undefined],
  ['digits', '', '12.345', undefined],
  ['digits', '', '12/345', undefined],
  ['digits', '', '1O2345', undefined],
  ['digits', '', '3级账户100517', '100517'],
  ['digits', '', 'ID100517', '100517'],
  ['digits', '', '驗證碼 1234，10分鐘內有效', '1234'],
  ['digits', '', '12:30 验证码 123456', '123456'],
  ['digits', '', '尊敬的138****1234用户，123456为您的验证码，60s内有效', '123456'],
  ['digits', '', '验证码：123456，客服热线95105555', '123456'],
  ['digits', '', 'A7k2Qx', undefined],
  ['emailCode', 'A7', 'A7k', 'A7k'],
  ['emailCode', 'A7', 'A7k2Qx', 'A7k2Qx'],
  ['emailCode', '', '您的验证码是A7k2Qx，5分钟内有效', 'A7k2Qx'],
  ['emailCode', '', '您的驗證碼是ＱＷＥＲＴＹ，5分鐘內有效', 'QWERTY'],
  ['emailCode', '', '【Sorvi】验证码 012 345，请于2026-12-31 12:30前输入', '012345'],
  ['emailCode', '', 'Your code is A7k2Qx. It expires in 5 minutes.', 'A7k2Qx'],
  ['emailCode', '', '【Sorvi】您的验证码是QWERTY，5分钟内有效', 'QWERTY'],
  ['emailCode', '', '尊敬的trader88：验证码为【A7k2Qx】，客服热线400-800-1234', 'A7k2Qx'],
  ['emailCode', '', 'A7k2Qx，订单B8x3', undefined],
  ['emailCode', '123', '您的验证码', undefined],
  ['digits', '1234567890', '账户8821 等级3', '8821'],
  ['digits', '12345', '12a5', '125'],
  ['yuan', '0', '05', '5'],
  ['yuan', '1050', '050', '050'],
  ['yuan', '050', '2050', '2050'],
  ['yuan', '12', '1,200', '1200'],
  ['yuan', '0', '00', '0'],
  ['yuan', '', '300.00', '300'],
  ['yuan', '12', '￥ 1，200。00 元', '1200'],
  ['yuan', '289', '289。', '289.'],
  ['yuan', '289.', '289.0', '289.'],
  ['yuan', '12', '12a', undefined],
  ['yuan', '3', '3万', undefined],
  ['yuan', '12.', '12.5', undefined],
  ['yuan', '70.50', '70.5', '70.'],
  ['yuan', '12', '1a2', undefined],
  ['yuan', '289', '2.89', undefined],
  ['yuan', '70.50', '7050', undefined],
  ['yuan', '28900', '289.00', '289.'],
  ['yuan', '12', 'abc', undefined],
  ['yuan', '12', '', ''],
  ['amount', '19', '19。', '19.'],
  ['amount', '19.5', '19.50', '19.50'],
  ['amount', '19.50', '19.505', undefined],
  ['amount', '1.5', '1.5.', undefined],
  ['amount', '', '.', '0.'],
  ['amount', '0', '0.5', '0.5'],
  ['amount', '', '.85', '0.85'],
  ['amount', '1.5', '.5', '0.5'],
  ['amount', '0.5', '02.5', '2.5'],
  ['amount', '8170659', '.8170659', undefined],
  ['amount', '123456789', '12.3456789', undefined],
  ['amount', '8170659', '87.9999999999999', '88'],
  ['phone', '', '１38', '138'],
  ['phone', '', '\u202D+86 138 0000 0168\u202C', '13800000168'],
  ['phone', '', '(0086) 138-0000-0168', '13800000168'],
  ['phone', '', '+852 6123 4567', '+85261234567'],
  ['phone', '', '电话：138 0000 0168', '13800000168'],
  ['phone', '', '0571-8800-0168', '0571-8800-0168'],
  ['phone', '', '8613800138000', '13800138000'],
  ['phone', '', '+852 6123-4567', '+85261234567'],
  ['text', '0', '０1', '０1'],
  ['domains', '', 'ａ。cn｜好。\n\u200Bb.cn', 'a.cn｜好。\nb.cn'],
  ['domain', '', '\u200Bｎｓ1。a．cn', 'ns1.a.cn'],
])(
  'if the user changes a "%s" field from "%s" to "%s", normalizeInput() returns "%s" (undefined: refused)',
  (kind, before, typed, shown) => {
    expect(normalizeInput(kind, typed, before)).toBe(shown);
  },
);

test.each<[kind: InputKind, value: string, shown: string]>([
  ['yuan', '1,000.00', '1000'],
  ['yuan', '70.50', '70.5'],
  ['amount', '1,000.00', '1000'],
  ['amount', '12.5000', '12.5'],
  ['amount', '20元', '20'],
  ['amount', '', ''],
  ['amount', '--', ''],
  ['yuan', '-1', ''],
  ['text', '--', '--'],
])('a "%s" field shows the value "%s" of the server as "%s"', (kind, value, shown) => {
  expect(valueToInput(kind, value)).toBe(shown);
});

test.each<[kind: InputKind, shown: string, value: string]>([
  ['amount', '19.', '19'],
  ['yuan', '050', '50'],
  ['amount', '0.5', '0.5'],
  ['text', 'Mr.', 'Mr.'],
])('a "%s" field with the text "%s" has the value "%s"', (kind, shown, value) => {
  expect(inputToValue(kind, shown)).toBe(value);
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
  ' ': { text: ' ', code: '', digits: '', yuan: '', amount: '', percent: '' },
  '\u200B ': { yuan: '', amount: '' },
  '.': { yuan: undefined, amount: undefined },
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
  ['+852', '6123-4567', '61234567'],
  ['+852', '85261234567', '61234567'],
  ['+1', '(202) 555-0168', '2025550168'],
  ['+86', '(0571) 8800-0168', '(0571)8800-0168'],
  ['+86', '1-202-555-0168', '1-202-555-0168'],
  ['+86', '86-138-0000-0168', '13800000168'],
  ['', '+1 2025550168', '+12025550168'],
])('if the area code is "%s", the input "%s" is changed to the phone number "%s"', (area, typed, number) => {
  expect(normalizeInput('phone', typed, '', area)).toBe(number);
});

const NO = undefined;
/**
 * For each text: the value that is sent if the text is the whole content of a field, or a value in a line. Undefined if
 * the text is refused.
 */
const AMOUNTS: readonly (readonly [
  text: string,
  value: Readonly<Record<'yuan' | 'amount' | 'percent' | 'exactPercent', string | undefined>>,
])[] = [
  // Whole numbers, as people copy them from chats, tables and web pages
  ...[
    '1200',
    '1,200',
    '1，200',
    '１２００',
    '01200',
    ' 1200\t',
    '\u200B1200\u00A0',
    '1200.',
    '1200.0',
    '1,200.00',
    '１２００。００',
  ].map((text) => [text, { yuan: '1200', amount: '1200', percent: '1200', exactPercent: '1200' }] as const),
  // Amounts with a currency
  ...[
    '1200元',
    '1200 元',
    '¥1200',
    '￥1，200.00 元',
    '¥ 1,200.00',
    '1200¥',
    'CNY 1,200.00',
    'rmb1200',
    '１２００ＲＭＢ',
    '1,200.00 CNY',
    '人民币1200元',
    '1200人民幣',
    '¥\u00A0\u20091,200',
  ].map((text) => [text, { yuan: '1200', amount: '1200', percent: NO, exactPercent: NO }] as const),
  ...['50%', '50 %', '５０％', '50.00%'].map(
    (text) => [text, { yuan: NO, amount: NO, percent: '50', exactPercent: '50' }] as const,
  ),
  // Decimals
  ['87.9999999999999', { yuan: '88', amount: '88', percent: '88', exactPercent: '88' }],
  ['¥1,234.5000000001', { yuan: NO, amount: '1234.50', percent: NO, exactPercent: NO }],
  ['0', { yuan: '0', amount: '0', percent: '0', exactPercent: '0' }],
  ['0.00', { yuan: '0', amount: '0', percent: '0', exactPercent: '0' }],
  ['1.2', { yuan: NO, amount: '1.2', percent: NO, exactPercent: '1.2' }],
  ['.85', { yuan: NO, amount: '0.85', percent: NO, exactPercent: '0.85' }],
  ['¥1,234.50', { yuan: NO, amount: '1234.50', percent: NO, exactPercent: NO }],
  ['12.5%', { yuan: NO, amount: NO, percent: NO, exactPercent: '12.5' }],
  // Everything else
  ...[
    'GoDaddy.com',
    '面议。',
    '元',
    '¥',
    '%',
    '1.2万',
    '1.2（万）',
    '3仟',
    '3 k',
    '3万5',
    '叁佰',
    '5 thousand',
    '$1.5M',
    '1e5',
    '10²',
    '①',
    '½',
    '$300',
    'HK$1,234.50',
    'US 300',
    '300美元',
    '€300',
    '-5',
    '−5',
    '(5)',
    '2026.12.31',
    '2026-12-31',
    '21:00',
    '1.2.3.4',
    '41-52',
    '100 200',
    '1 200',
    '100\n200',
    '9,99',
    '289,00',
    '0,500',
    '12,00,000',
    '1,2000',
    ',200',
    '12.800',
    '1.200,00',
    '300元/年',
    '约300',
    '价格300元',
    '300起',
    '12a',
  ].map((text) => [text, { yuan: NO, amount: NO, percent: NO, exactPercent: NO }] as const),
];

test.each(
  AMOUNTS.flatMap(([text, values]) =>
    Object.entries(values).map(([kind, value]) => [kind as InputKind, text, value] as const),
  ),
)('a "%s" field, and a value of this kind in a line, sends %j as %j', (kind, text, value) => {
  const shown = normalizeInput(kind, text, '');
  expect([valueIn(kind, text), shown && inputToValue(kind, shown)]).toEqual([value, value]);
});

test.each<[kind: InputKind, refused: string, message: string]>([
  ['yuan', '88.50', '请输入整数'],
  ['yuan', '¥1,234.5 元', '请输入整数'],
  ['percent', '12.5%', '请输入整数'],
  ['amount', '0.125', '最多输入两位小数'],
  ['yuan', 'abc', '请输入正确的数字'],
  ['yuan', '12a', '请输入正确的数字'],
  ['yuan', '1.2万', '请输入正确的数字'],
  ['amount', '1.2.3', '请输入正确的数字'],
  ['digits', '100517、103942', '请输入正确的数字'],
  ['emailCode', '您的验证码', '请输入正确的验证码'],
])('if a "%s" field refuses "%s", the message is "%s"', (kind, text, message) => {
  expect([normalizeInput(kind, text, ''), refusalOf(kind, text)]).toEqual([undefined, message]);
});
