import { decode, toASCII } from 'punycode/';
import { isJsonObject, text } from './record';

// The server writes international domains in Punycode ("xn--…"). Users read and type them in their own script.

/** Returns the domain in its own script. If it can't be decoded, its labels don't change. */
export function toDisplayDomain(domain: string): string {
  const name = domain.trim().replace(/[。．｡]/g, '.');
  if (!/xn--/i.test(name)) return name; // most domains need no decoding: this keeps long lists fast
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

/** Returns the domain in Punycode, as the server writes it. `domain` can be in Punycode already. */
export const toAsciiDomain = (domain: string): string => toASCII(domain.trim());

/** Returns the same key for every spelling of a domain. */
export const toCompareKey = (domain: string): string => toDisplayDomain(domain).toLowerCase();

/** Splits a line at "|" or "｜". A line without these signs may come from a spreadsheet, so it is split at tabs. */
export const splitLine = (line: string): readonly string[] => line.split(/[|｜]/.test(line) ? /[|｜]/ : '\t');

/** Returns the key of the domain that a line begins with: see `toCompareKey`. */
export const domainKeyOf = (line: string): string => toCompareKey(splitLine(line)[0]!);

/**
 * Returns the ids and domains that can identify an item in a request, converted with `toCompareKey`. The item is a row,
 * or a line that begins with a domain.
 */
export const targetsOfItem = (item: unknown): readonly string[] =>
  (isJsonObject(item) ? [item.id, item.ym, item.domain] : [item])
    .map((name) => domainKeyOf(text(name)))
    .filter(Boolean);

/**
 * Returns which of the wanted domains aren't among the rows. `wanted` can also contain lines that begin with a domain, or
 * the ids of the rows.
 */
export function missingFrom(rows: readonly object[], wanted: readonly string[]): readonly string[] {
  const found = new Set(rows.flatMap(targetsOfItem));
  return [...new Set(wanted.map(domainKeyOf))].filter((each) => each && !found.has(each));
}

export const isSameDomain = (a: string, b: string): boolean =>
  toCompareKey(a) !== '' && toCompareKey(a) === toCompareKey(b);

/** Whether the server hides the full name: "a***.com". Several domains can be shown under the same hidden name. */
export const isHiddenName = (domain: string): boolean => domain.includes('*');

/**
 * Returns the domain in its own script. Some records of the server contain this form as `display`. If `display` is
 * empty, `domain` is decoded.
 */
export const resolveDisplayDomain = (domain: string, display: string): string =>
  display.trim() || toDisplayDomain(domain);

export const displayIdnDomain = (domain: string, fallback: string): string =>
  toDisplayDomain(domain.trim() || fallback);

/**
 * Decodes Punycode domains in a message. `domains` contains the domains to decode: one domain, or several domains with
 * a separator.
 */
export function displayIdnDomainInText(text: string, domains: string): string {
  const named = new Set([domains, ...domains.split(/[\s,，;；|]+/)].map((domain) => domain.trim()));
  // Longer domains first: a long domain can contain a shorter one.
  const longestFirst = [...named].filter(Boolean).sort((a, b) => b.length - a.length);
  return longestFirst.reduce(
    (shown, domain) => shown.replaceAll(domain, () => toDisplayDomain(domain)),
    text,
  );
}
