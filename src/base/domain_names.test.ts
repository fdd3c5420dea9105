import { expect, test } from 'vitest';
import { displayIdnDomainInText, isSameDomain, toAsciiDomain, toDisplayDomain } from './domain_names';

test.each([
  ['ASCII, with a dot of a Chinese keyboard', ' Abc。com ', 'Abc.com'],
  ['one label in another script', 'XN--fiq228c.Com', '中文.Com'],
  ['nothing behind the prefix', 'xn--.xn--fiq228c', 'xn--.xn--fiq228c'],
  ['no Punycode behind the prefix', 'xn--中.com', 'xn--中.com'],
])('%s', (_, domain, shown) => {
  expect(toDisplayDomain(domain)).toBe(shown);
});

test('spellings of one domain are the same domain', () => {
  expect(isSameDomain('xn--fiq228c.COM', '中文。com')).toBe(true);
  expect(isSameDomain('', ' ')).toBe(false);
  expect(['中文。com', 'xn--fiq228c.com'].map(toAsciiDomain)).toEqual(['xn--fiq228c.com', 'xn--fiq228c.com']);
});

test('a message shows the domains that it names', () => {
  const text = 'a.xn--fiq228c.com和xn--fiq228c.com已续费';
  expect(displayIdnDomainInText(text, 'xn--fiq228c.com，a.xn--fiq228c.com')).toBe(
    'a.中文.com和中文.com已续费',
  );
  expect(displayIdnDomainInText(text, ' ')).toBe(text);
});
