import { expect, test } from 'vitest';
import { displayIdnDomainInText, isSameDomain, toAsciiDomain, toDisplayDomain } from './domain_names';

test.each([
  ['toDisplayDomain() removes spaces, and replaces a Chinese full stop by a dot', ' Abc。com ', 'Abc.com'],
  [
    'toDisplayDomain() decodes a Punycode label of a domain, and keeps the case of the other labels',
    'XN--fiq228c.Com',
    '中文.Com',
  ],
  [
    'if one label of a domain is only "xn--", toDisplayDomain() returns the domain unchanged',
    'xn--.xn--fiq228c',
    'xn--.xn--fiq228c',
  ],
  [
    'if one label of a domain is not valid Punycode, toDisplayDomain() returns the domain unchanged',
    'xn--中.com',
    'xn--中.com',
  ],
])('domains as the user sees them: %s', (_, domain, shown) => {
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
