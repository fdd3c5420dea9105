import { expect, test } from 'vitest';
import { displayIdnDomainInText, isSameDomain, toAsciiDomain, toDisplayDomain } from './domain_names';

test.each([
  ['removes spaces, and replaces a Chinese full stop by a dot', ' Abc。com ', 'Abc.com'],
  [
    'decodes a Punycode label of a domain, and keeps the case of the other labels',
    'XN--fiq228c.Com',
    '中文.Com',
  ],
  ['doesn\'t change a domain if one label is only the prefix "xn--"', 'xn--.xn--fiq228c', 'xn--.xn--fiq228c'],
  ["doesn't change a domain if one label is not valid Punycode", 'xn--中.com', 'xn--中.com'],
])('toDisplayDomain(): %s', (_, domain, shown) => {
  expect(toDisplayDomain(domain)).toBe(shown);
});

test('isSameDomain() and toAsciiDomain() accept every spelling of a domain', () => {
  expect(isSameDomain('xn--fiq228c.COM', '中文。com')).toBe(true);
  expect(isSameDomain('', ' ')).toBe(false);
  expect(['中文。com', 'xn--fiq228c.com'].map(toAsciiDomain)).toEqual(['xn--fiq228c.com', 'xn--fiq228c.com']);
});

test('displayIdnDomainInText() replaces the given Punycode domains in a message by their Chinese names', () => {
  const text = 'a.xn--fiq228c.com和xn--fiq228c.com已续费';
  expect(displayIdnDomainInText(text, 'xn--fiq228c.com，a.xn--fiq228c.com')).toBe(
    'a.中文.com和中文.com已续费',
  );
  expect(displayIdnDomainInText(text, ' ')).toBe(text);
});
