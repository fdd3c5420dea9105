import { expect, test } from 'vitest';
import { lineFormatsIn, maskedEmail, maskedName } from './plain_text';

test.each([
  ['ab.c@a.example', 'a****@a.example'],
  ['"a@b"@[10.0.0.1]', '"****@[10.0.0.1]'],
  ['ab..c@a.example', 'ab..c@a.example'],
  ['13800000000', '13800000000'],
  ['', ''],
])('maskedEmail("%s") returns "%s"', (email, shown) => {
  expect(maskedEmail(email)).toBe(shown);
});

test('maskedName() shows only the first character', () => {
  expect(maskedName('𠮷小明')).toBe('𠮷**');
  expect(maskedName('')).toBe('');
});

test.each([
  [
    '<p>格式1&nbsp;:  域名</p><div>例如：a.cn</div>说明<BR />格式 2：<b>域名</b>|报价',
    '格式1 : 域名\n格式 2：域名|报价',
  ],
  ['只需输入域名', ''],
])('lineFormatsIn("%s") returns only the lines that describe an input format', (text, formats) => {
  expect(lineFormatsIn(text)).toBe(formats);
});
