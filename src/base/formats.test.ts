import { expect, test } from 'vitest';
import { domainSuffix, hasInvalidChars, isDomainName, isPassword } from './formats';

const label = 'a'.repeat(63);

test.each([
  [' a.Example ', true, true],
  ['好茶.中国', true, true],
  ['二〇二六.com', true, true],
  ['ホテル.com', true, true],
  ['müller.com', true, true],
  ['हिन्दी.com', true, true],
  ['域名：a.com', false, false],
  ['a\u200B.com', false, false],
  ['xn--fiq228c.example', true, true],
  [`${label}.example`, true, true],
  ['a-b.example', true, true],
  ['example', false, true],
  ['a..example', false, false],
  ['-a.example', false, false],
  ['a-.example', false, false],
  ['a.example.', false, false],
  ['.example', false, false],
  ['a_b.example', false, false],
  [`${label}a.example`, false, false],
  [[label, label, label, 'a'.repeat(62)].join('.'), false, false],
  ['', false, false],
])(
  'for the text "%s", isDomainName() returns %s, and !hasInvalidChars() returns %s',
  (text, domain, part) => {
    expect([isDomainName(text), !hasInvalidChars(text)]).toEqual([domain, part]);
  },
);

test.each([
  ['Example.COM', 'com'],
  ['a.b.c', 'b.c'],
  ['a.', undefined],
  ['a', undefined],
])('domainSuffix("%s") returns %s', (domain, ending) => {
  expect(domainSuffix(domain)).toBe(ending);
});

test.each([
  ['correct-horse', true],
  ['密码。ｗｉｄｅ，7', true],
  ['\u200Bcorrect-horse', false],
  ['correct horse', false],
  ['short', false],
])('isPassword(%j) returns %s', (password, valid) => {
  expect(isPassword(password)).toBe(valid);
});
