import { expect, test } from 'vitest';
import { emailDesensitize, nameDesensitize } from './plain_text';

test.each([
  ['ab.c@a.example', 'a****@a.example'],
  ['"a@b"@[10.0.0.1]', '"****@[10.0.0.1]'],
  ['ab..c@a.example', 'ab..c@a.example'],
  ['13800000000', '13800000000'],
  ['', ''],
])('the address %s is shown as %s', (email, shown) => {
  expect(emailDesensitize(email)).toBe(shown);
});

test('a name shows its first character', () => {
  expect(nameDesensitize('𠮷小明')).toBe('𠮷**');
  expect(nameDesensitize('')).toBe('');
});
