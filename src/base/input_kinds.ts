// The kinds of text fields. The kind decides which keyboard a field opens, and how the text that the user types or
// pastes is cleaned and checked. The columns of a line with several values have kinds too.

import { removeGrouping } from './money';

interface Kind {
  /** The on-screen keyboard. `url` shows Latin letters first, even if the user normally types Chinese. */
  readonly keyboard: 'text' | 'numeric' | 'decimal' | 'tel' | 'email' | 'url';
  /** Cleans the text while the user types: see `normalizeInput`. By default, the field shows exactly what was typed. */
  readonly normalize?: (text: string, before: string, area: string) => string | undefined;
  /** Converts the text in the field to the value that is sent: see `inputToValue`. By default, both are equal. */
  readonly toValue?: (shown: string) => string;
  /** Converts a value from the server to the text in the field: see `valueToInput`. By default, both are equal. */
  readonly toInput?: (value: string) => string;
  /** Whether the field contains a number: see `isNumberKind`. By default false. */
  readonly isNumber?: true;
}

const trim = (text: string): string => text.trim();

const KINDS = {
  /** Text that people read: remarks, questions, messages, TXT records. It stays exactly as typed. */
  text: { keyboard: 'text' },
  /** A password. It stays exactly as typed, because the user types the same characters at the next sign-in. */
  password: { keyboard: 'url' },
  /** Codes and identifiers: account names, transfer codes, keys, wallet addresses, identity numbers. */
  code: { keyboard: 'url', normalize: (text) => normalizeCode(text), toValue: trim },
  email: {
    keyboard: 'email',
    normalize: (text) => normalizeCode(text).replace(/[。｡]/g, '.'),
    toValue: trim,
  },
  /** A single domain, a host name or an IP address, also as the value of a DNS record. */
  domain: { keyboard: 'url', normalize: (text) => normalizeDomains(text), toValue: trim },
  /** Many domains, one on each line. The columns behind a "|" or a tab stay as they are: see `DomainLines`. */
  domains: {
    keyboard: 'text',
    normalize: (text) => text.replace(/^[^|｜\t\n]+/gm, normalizeDomains),
  },
  /**
   * A number that only identifies something, such as a verification code or an account ID. It keeps its leading zeros.
   */
  digits: {
    keyboard: 'numeric',
    normalize: (text, before) => codeIn(toNarrow(text), before),
    isNumber: true,
  },
  /**
   * A phone number. If it comes from an address book, it may contain spaces, invisible characters and words before it.
   */
  phone: {
    keyboard: 'tel',
    normalize: (text, _, area) => normalizePhone(text, area),
    isNumber: true,
  },
  /**
   * A whole number, also for percentages. If the user types decimals, the field drops them and keeps only the point:
   * "12.5" becomes "12.".
   */
  yuan: {
    keyboard: 'numeric',
    normalize: (text, before) => yuanIn(toNarrow(text), before),
    toValue: (shown) => withoutPoint(shown),
    toInput: (value) => removeGrouping(value).replace(/\.0*$/, ''),
    isNumber: true,
  },
  /** A number with at most two decimals, and with at least one digit before the point. */
  amount: {
    keyboard: 'decimal',
    normalize: (text, before) => amountIn(toNarrow(text), before),
    toValue: (shown) => withoutPoint(shown),
    toInput: removeGrouping,
    isNumber: true,
  },
} as const satisfies Readonly<Record<string, Kind>>;

export type InputKind = keyof typeof KINDS;
const kindOf = (kind: InputKind): Kind => KINDS[kind];

export const keyboardOf = (kind: InputKind): Kind['keyboard'] => kindOf(kind).keyboard;

/**
 * Whether a field of this kind contains a number. A number is never cut to the maximum length, because the rest would
 * be another number.
 */
export const isNumberKind = (kind: InputKind): boolean => !!kindOf(kind).isNumber;

/**
 * Returns the new text of a field after the user has typed or pasted `text`. `before` is the previous text of the
 * field. Returns undefined if the input is refused.
 *
 * `area` is the area code that is chosen beside a phone number. It is removed from the number. `area` is empty if no
 * area code is chosen yet.
 */
export function normalizeInput(
  kind: InputKind,
  text: string,
  before: string,
  area = '+86',
): string | undefined {
  const { normalize } = kindOf(kind);
  return normalize && text ? normalize(text, before, area) : text;
}

/** Returns the value that the shown text stands for. Removes leading zeros and a final ".00" from amounts. */
export const inputToValue = (kind: InputKind, shown: string): string =>
  kindOf(kind).toValue?.(shown) ?? shown;

/** Returns what a field shows for a value. The server may have written the value as "1,000.00". */
export const valueToInput = (kind: InputKind, value: string): string =>
  kindOf(kind).toInput?.(value) ?? value;

/**
 * Converts a complete text, such as one value of a pasted line, to the value that is sent. Returns undefined if a field
 * of this kind refuses the text.
 */
export function valueIn(kind: InputKind, text: string): string | undefined {
  if (isNumberKind(kind) && text.trim() === '') return '';
  const shown = normalizeInput(kind, text, '');
  return shown === undefined ? undefined : inputToValue(kind, shown);
}

/**
 * A text with a single number. Its digits may be grouped by commas, and a sign or a unit may stand around it. Two
 * numbers with a space between them don't match: they come from two cells of a table.
 */
const NUMBER = /^[^\d.]*(\d{1,3}(?:,\d{3})+|\d*)((?:\.\d*)*)[^\d.]*$/;
/** Units that change the value, as in "1.5万" and "1.5M". Such a text is refused. */
const MANY = /[\d.]\s*[十百千万亿萬億kwmb]/i;
const DECIMALS = 2;
/**
 * Matches codes, such as account numbers and verification codes. Long codes are often written in groups: "6222 0212
 * 345", "41-00120004".
 */
const CODES = /(?<!\d)\d{2,4}(?: \d{2,4})* \d{1,4}(?!\d)|\d+(?:-\d+)*/g;
/** Dates and durations, such as how long a verification code is valid. They are ignored in the search for a code. */
const TIMES = /(?<![\d-])\d{4}-\d\d?-\d\d?(?![\d-])|(?<!\d)\d{1,3} ?(?:分钟|秒|小时|天)/g;
/**
 * If a text contains a code and a second number with fewer digits than this, the second number is ignored. Such a short
 * number is usually an hour or a level.
 */
const SHORTEST_OTHER = 5;
/** A Chinese mobile number with dashes, which are removed. Other phone numbers keep the dash after the area code. */
const MOBILE = /^(1\d\d)-(\d{4})-(\d{4})$/;
/** Characters that nobody sees. Chat programs and web pages add them to copied text. */
const INVISIBLE = /[\p{Cf}\p{Default_Ignorable_Code_Point}]/gu;

/** Whether the text contains characters that nobody sees, so that the user can't type the text again. */
export const hasInvisible = (text: string): boolean => text.search(INVISIBLE) >= 0;

/** Replaces the full-width characters of a Chinese keyboard. */
const toNarrow = (text: string): string => text.normalize('NFKC').replaceAll('。', '.');

/** Removes invisible characters, and replaces the full-width forms of letters, digits and signs. */
export const normalizeCode = (text: string): string =>
  text.replace(INVISIBLE, '').replace(/[\uFF01-\uFF5E]/g, (wide) => wide.normalize('NFKC'));

/** Replaces the dots, commas and full-width characters of a Chinese keyboard, and removes invisible characters. */
export const normalizeDomains = (text: string): string =>
  text
    .replace(INVISIBLE, '')
    .replace(/[０-９Ａ-Ｚａ-ｚ，－．：＠＊＿]/g, (wide) => wide.normalize('NFKC'))
    .replace(/[。｡]/g, '.');

/**
 * Removes the chosen area code, for example "+86". A number with any other area code keeps it, so that it is refused as
 * invalid.
 */
export function normalizePhone(text: string, area: string): string {
  const number = toNarrow(text).replace(/^[^\d+(*]+|[\s\p{Cf}]/gu, '');
  const code = area && new RegExp(String.raw`^\(?(?:\+|00)${area.slice(1)}\)?[-.]?`);
  return number.replace(code, '').replace(MOBILE, '$1$2$3');
}

/**
 * Returns the whole yuan of an amount with up to two decimals. An amount such as "12.800" is refused, because it can
 * mean 12800.
 */
function yuanIn(text: string, before: string): string | undefined {
  const amount = movesDigits(text, before) ? undefined : amountIn(text, before);
  const [whole, decimals, ...more] = amount?.split('.') ?? [];
  if (more.length > 0) return undefined;
  return decimals === undefined ? whole : `${whole}.`;
}

function amountIn(text: string, before: string): string | undefined {
  const [, digits = '', behind = ''] = NUMBER.exec(text) ?? [];
  if (!(digits || behind) || MANY.test(text)) return undefined;
  const whole = withoutZeros(digits.replace(/\D/g, ''), before);
  if (!behind) return whole;
  const [, decimals = '', ...more] = behind.split('.');
  // A text with several points is not refused here: the server reports it as invalid.
  const fits = more.length > 0 || decimals.length <= DECIMALS;
  return fits ? (whole || '0') + behind : undefined;
}

/**
 * Returns the only code in a text. From "账户100517，等级3" it takes 100517, not 1005173. Returns undefined if there are
 * several codes.
 */
function codeIn(text: string, before: string): string | undefined {
  const digits = text.replace(/\D/g, '');
  if (digits === before || isOneKey(text, before)) return digits;
  const found = text.replace(TIMES, '、').match(CODES) ?? [];
  const codes = new Set(found.map((code) => code.replace(/\D/g, '')));
  const [code = '', next = ''] = [...codes].sort((a, b) => b.length - a.length);
  return !code || next.length < Math.min(code.length, SHORTEST_OTHER) ? code : undefined;
}

/**
 * Whether a single key press can change `before` to `text`: it types one character, or deletes or replaces the selected
 * characters.
 */
function isOneKey(text: string, before: string): boolean {
  let start = 0;
  while (start < text.length && text[start] === before[start]) start++;
  return before.endsWith(text.slice(start + 1));
}

const withoutPoint = (shown: string): string => shown.replace(/^0+(?=\d)/, '').replace(/^(\d+)\.0*$/, '$1');

/**
 * Whether only a decimal point was added or removed between the digits. A `yuan` field refuses that: 2.89 would become
 * 2, and 70.50 would become 7050.
 */
const movesDigits = (now: string, before: string) =>
  now !== before && now.replace('.', '') === before.replace('.', '') && /\.\d*[1-9]/.test(`${now} ${before}`);

/**
 * Removes leading zeros if digits were added, but not if digits were deleted. For example, the user deletes the 1 of
 * 1050 to type a 2 there. If 050 became 50, the result would be 250 instead of 2050.
 */
const withoutZeros = (digits: string, before: string) =>
  digits.length > before.split('.')[0]!.length ? digits.replace(/^0+(?=\d)/, '') : digits;
