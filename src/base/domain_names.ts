import { decode, toASCII } from 'punycode/';

// The server names international domains in ASCII ("xn--…"); people read and write them in their own script.

/** The domain as people read it. What cannot be decoded stays as it is. */
export function toDisplayDomain(domain: string): string {
  const name = domain.trim().replace(/[。．｡]/g, '.');
  try {
    return name.split('.').map(displayLabel).join('.');
  } catch {
    return name;
  }
}

function displayLabel(label: string): string {
  if (!/^xn--/i.test(label)) return label;
  if (label.length === 4) throw new RangeError('nothing behind the prefix');
  return decode(label.slice(4));
}

/** The domain as the server names it, also where it has come as people read it. */
export const toAsciiDomain = (domain: string): string => toASCII(domain.trim());

/** Equal for every spelling of one domain. */
export const toCompareKey = (domain: string): string => toDisplayDomain(domain).toLowerCase();

export const isSameDomain = (a: string, b: string): boolean =>
  toCompareKey(a) !== '' && toCompareKey(a) === toCompareKey(b);

/** "a***.com": the server doesn't say which one it is, and shows others so too. */
export const isHiddenName = (domain: string): boolean => domain.includes('*');

/** For records that carry the server's own display form beside the domain. */
export const resolveDisplayDomain = (domain: string, display: string): string =>
  display.trim() || toDisplayDomain(domain);

export const displayIdnDomain = (domain: string, fallback: string): string =>
  toDisplayDomain(domain.trim() || fallback);

/** Shows the domains of a message as people read them; they are named, as one or as a list. */
export function displayIdnDomainInText(text: string, domains: string): string {
  const named = new Set([domains, ...domains.split(/[\s,，;；|]+/)].map((domain) => domain.trim()));
  // A longer one may contain a shorter one.
  const longestFirst = [...named].filter(Boolean).sort((a, b) => b.length - a.length);
  return longestFirst.reduce(
    (shown, domain) => shown.replaceAll(domain, () => toDisplayDomain(domain)),
    text,
  );
}
