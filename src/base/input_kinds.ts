// The kinds of text fields. The kind decides which keyboard a field opens, and how the text that the user types or
// pastes is cleaned and checked. The columns of a line with several values have kinds too.

import { removeInvisible } from './formats';
import { t } from './i18n';
import { isAtLeast, parseAmount, removeGrouping, withoutRoundingErrors } from './money';
import { isValidPhoneWithPrefix } from './phone_areas';

interface Kind {
  /** The on-screen keyboard. `url` shows Latin letters first, even if the user normally types Chinese. */
  readonly keyboard: 'text' | 'numeric' | 'decimal' | 'tel' | 'email' | 'url';
  /** Cleans the text while the user types: see `normalizeInput`. By default, the field shows exactly what was typed. */
  readonly normalize?: (text: string, before: string, area: string) => string | undefined;
  /** Converts the text in the field to the value that is sent: see `inputToValue`. By default, both are equal. */
  readonly toValue?: (shown: string) => string;
  /** Converts a value from the server to the text in the field: see `valueToInput`. By default, both are equal. */
  readonly toInput?: (value: string) => string;
  /** Whether input that is too long is refused: see `isNeverCut`. By default it is cut. */
  readonly isNeverCut?: true;
  /** Returns the message for a refused text. By default "请输入正确的数字". */
  readonly refusal?: (text: string) => string | false;
}

const trim = (text: string): string => text.trim();

/**
 * The digits, grouped by commas or not, and the decimals. Both can be missing, because the user types one character
 * after another.
 */
const DIGITS = String.raw`([1-9]\d{0,2}(?:,\d{3})+|\d*)(\.\d{0,2})?`;
const CURRENCY = '[¥￥]|CNY|RMB|人民[币幣]';
/**
 * A text that is an amount, such as "1200", "¥1,200.00" or "RMB 1200元". All other texts are refused, because their
 * digits can mean another amount: "1.2万", "$300", "-5", "2026.12.31".
 */
const AMOUNT = new RegExp(`^(?:${CURRENCY})? ?${DIGITS} ?(?:元|${CURRENCY})?$`, 'i');
/** A text that is a percentage, such as "50" or "12.5%". */
const PERCENTAGE = new RegExp(`^${DIGITS} ?%?$`);

/**
 * Returns the number in a value of the server, in a form that the user can edit. Returns an empty text if the server has
 * no number and sends "--" or "-1" instead.
 */
function numberToInput(value: string): string {
  const number = parseAmount(value);
  return isAtLeast(number, 0) ? String(number) : '';
}

/** A number with at most two decimals. `pattern` is `AMOUNT` or `PERCENTAGE`. */
const decimalNumber = (pattern: RegExp) =>
  ({
    keyboard: 'decimal',
    normalize: (text, before) => numberIn(pattern, text, before),
    toValue: (shown) => withoutPoint(shown),
    toInput: numberToInput,
    isNeverCut: true,
    refusal: (text) => hasDecimals(pattern, text) && '最多输入两位小数',
  }) as const satisfies Kind;

/** A whole number. Its only decimals can be ".0" and ".00", which are removed from the value. */
const wholeNumber = (pattern: RegExp) =>
  ({
    ...decimalNumber(pattern),
    keyboard: 'numeric',
    normalize: (text: string, before: string) => wholeIn(pattern, text, before),
    refusal: (text: string) => hasDecimals(pattern, text) && '请输入整数',
  }) as const satisfies Kind;

/** A code from an email. It can contain letters. */
const emailCode = {
  keyboard: 'text',
  normalize: (text, before) => emailCodeIn(toNarrow(text), before),
  toValue: trim,
  isNeverCut: true,
  refusal: () => '请输入正确的验证码',
} as const satisfies Kind;

const KINDS = {
  /** Text that people read: remarks, questions, messages, TXT records. It stays exactly as typed. */
  text: { keyboard: 'text' },
  /** A password. It stays exactly as typed, because the user types the same characters at the next sign-in. */
  password: { keyboard: 'url' },
  /** Codes and identifiers: account names, transfer codes, keys, wallet addresses, identity numbers. */
  code: { keyboard: 'url', normalize: (text) => normalizeCode(text), toValue: trim },
  email: { keyboard: 'email', normalize: (text) => toNarrow(text), toValue: trim },
  /** A single domain, a host name or an IP address, also as the value of a DNS record. */
  domain: { keyboard: 'url', normalize: (text) => normalizeDomains(text), toValue: trim },
  /** Many domains, one on each line. The columns behind a "|" or a tab stay as they are: see `DomainLines`. */
  domains: {
    keyboard: 'text',
    normalize: (text) => text.replace(/^[^|｜\t\n]+/gm, normalizeDomains),
  },
  /** A number that only identifies something, such as an SMS code or an account ID. It keeps its leading zeros. */
  digits: {
    keyboard: 'numeric',
    normalize: (text, before) => digitsIn(toNarrow(text), before),
    isNeverCut: true,
  },
  emailCode,
  /** Like `emailCode`, but with a number keyboard. The user can still paste letters. */
  numericEmailCode: { ...emailCode, keyboard: 'numeric' },
  /**
   * A phone number. If it comes from an address book, it may contain spaces, invisible characters and words before it.
   */
  phone: {
    keyboard: 'tel',
    normalize: (text, _, area) => normalizePhone(text, area),
    isNeverCut: true,
  },
  /** An amount in whole yuan. */
  yuan: wholeNumber(AMOUNT),
  /** An amount in yuan with at most two decimals. */
  amount: decimalNumber(AMOUNT),
  /** A whole percentage. */
  percent: wholeNumber(PERCENTAGE),
  /** A percentage with at most two decimals. */
  exactPercent: decimalNumber(PERCENTAGE),
} as const satisfies Readonly<Record<string, Kind>>;

export type InputKind = keyof typeof KINDS;
const kindOf = (kind: InputKind): Kind => KINDS[kind];

export const keyboardOf = (kind: InputKind): Kind['keyboard'] => kindOf(kind).keyboard;

/**
 * Whether a field of this kind contains a number or a verification code. These are never cut to the maximum length,
 * because the rest would be another number or code.
 */
export const isNeverCut = (kind: InputKind): boolean => !!kindOf(kind).isNeverCut;

/** Returns the message for a text that a field of this kind has refused. */
export const refusalOf = (kind: InputKind, text: string): string =>
  t(kindOf(kind).refusal?.(text) || '请输入正确的数字');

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
  const isOnlySigns = !/[\da-z]/i.test(toNarrow(text));
  if (isNeverCut(kind) && isOnlySigns) return normalizeCode(text).trim() === '' ? '' : undefined;
  const shown = normalizeInput(kind, text, '');
  return shown === undefined ? undefined : inputToValue(kind, shown);
}

/**
 * Matches numbers that identify something. Long numbers are often written in groups: "6222 0212 345", "41-00120004",
 * "12,345".
 */
const GROUPED =
  /(?<!\d)\d{2,4}(?: \d{2,4})* \d{1,4}(?!\d)|(?<![\d,])[1-9]\d{0,2}(?:,\d{3})+(?!,?\d)|\d+(?:-\d+)*/g;
/**
 * Matches masked phone numbers ("138****1234"), dates, times and durations. They are ignored in the search for a code.
 */
const IGNORED =
  /\d*\*+\d*|(?<![\d-])\d{4}[-/年]\d\d?[-/月]\d\d?(?![\d-])|(?<![a-z\d])(?:\d\d?(?::\d\d){1,2}(?!\d)|\d{1,3} ?(?:分[钟鐘]|秒|小[时時]|天|(?:s|min(?:utes?)?)\b))/gi;
/** Matches the code behind "验证码", "验证码：" or "验证码是【". */
const NAMED_CODE = /[证證][码碼](?:[是为為:][^\p{L}\d]*)?([a-z\d]{4,})/iu;
/** Matches two different numbers without a word between them: "1 2000", "12/345", "1O2345". */
const NEIGHBOURS = /(?<!\d)(\d+)(?:[^\p{L}\d]+|[a-z]+)(?!\1(?!\d))\d/iu;
/**
 * If a text contains a code and a second number with fewer digits than this, the second number is ignored. Such a short
 * number is usually an hour or a level.
 */
const SHORTEST_OTHER = 5;
const MAINLAND_MOBILE = /^1[3-9]\d{9}$/;
/** Removes invisible characters, and replaces the full-width forms of letters, digits and signs. */
export const normalizeCode = (text: string): string =>
  removeInvisible(text).replace(/[\uFF01-\uFF5E]/g, (wide) => wide.normalize('NFKC'));

/** Like `normalizeCode`, but also replaces the full stops and wide blanks of a Chinese keyboard. */
const toNarrow = (text: string): string =>
  normalizeCode(text)
    .replace(/[。｡]/g, '.')
    .replace(/\p{Zs}/gu, ' ');

/** Replaces the dots, commas and full-width characters of a Chinese keyboard, and removes invisible characters. */
export const normalizeDomains = (text: string): string =>
  removeInvisible(text)
    .replace(/[０-９Ａ-Ｚａ-ｚ，－．：＠＊＿]/g, (wide) => wide.normalize('NFKC'))
    .replace(/[。｡]/g, '.');

/**
 * Removes the chosen area code, for example "+86". A number with any other area code keeps it, so that it is refused as
 * invalid. Also removes hyphens and brackets, but not from a landline number in mainland China: "0571-8800-0168".
 */
export function normalizePhone(text: string, area: string): string {
  const code = area.slice(1);
  const number = toNarrow(text)
    .replace(/^[^\d+(*]+|\s/g, '')
    .replace(code && new RegExp(String.raw`^\(?(?:\+|00)${code}\)?[-.]?`), '');
  if (number.startsWith('+')) return number.replace(/[-()]/g, '');
  const digits = number.replace(/[-().]/g, '');
  // The area code can also stand there without "+": "8613800000168".
  const rest = digits.startsWith(code) ? digits.slice(code.length) : '';
  const isRest = isValidPhoneWithPrefix(rest, area) && !isValidPhoneWithPrefix(digits, area);
  const local = isRest ? rest : digits;
  return area === '+86' && !MAINLAND_MOBILE.test(local) ? number : local;
}

/**
 * Returns the amount or the percentage in a text, without signs and commas. `pattern` matches the whole text.
 *
 * Only pasted numbers have rounding errors. If a single key press gives a number many decimals, the user has typed a
 * point in front of its digits. This number must not be rounded: 8170659 would become 0.82.
 */
function numberIn(pattern: RegExp, text: string, before: string): string | undefined {
  const narrow = toNarrow(text);
  const exact = isOneKey(text, before) ? narrow : withoutRoundingErrors(narrow);
  const [, digits = '', decimals = ''] = pattern.exec(exact.replace(/\s+/g, ' ').trim()) ?? [];
  if (!(digits || decimals)) return undefined;
  const whole = withoutZeros(removeGrouping(digits), before);
  return decimals ? (whole || '0') + decimals : whole;
}

/**
 * Like `numberIn`, but refuses decimals, except zeros, which are removed. While the user types them, the point stays:
 * otherwise, the second zero of "12.00" would make 120.
 *
 * The server may have filled in a number with decimals. The user can delete these decimals, but not only their point:
 * 70.50 would become 7050.
 */
function wholeIn(pattern: RegExp, text: string, before: string): string | undefined {
  const number = numberIn(pattern, text, before);
  const left = decimalsOf(before);
  if (number === undefined || decimalsOf(number).length > left.length) return undefined;
  if (left && number === before.replace('.', '')) return undefined;
  return number.replace(/\..*/, isOneKey(text, before) ? '.' : '');
}

/** Whether the text is a number that was refused only for its decimals. */
const hasDecimals = (pattern: RegExp, text: string): boolean =>
  /\.\d/.test(toNarrow(text)) && numberIn(pattern, toNarrow(text).replace(/\.\d+/, '.'), '') !== undefined;

/** Returns the digits after the point, without final zeros. */
const decimalsOf = (number: string): string => /\.(\d*[1-9])/.exec(number)?.[1] ?? '';

/** Replaces the `IGNORED` parts by a comma, and joins numbers that are written in groups. */
const joinGroups = (text: string): string =>
  text.replace(IGNORED, '、').replace(GROUPED, (number) => number.replace(/\D/g, ''));

/**
 * Returns the only number in a text. From "账户100517，等级3" it takes 100517, not 1005173. Returns undefined if there is
 * no number, or if several are possible.
 */
function digitsIn(text: string, before: string): string | undefined {
  const digits = text.replace(/\D/g, '');
  if (digits === before || isOneKey(text, before)) return digits;
  const joined = joinGroups(text);
  const named = NAMED_CODE.exec(joined)?.[1];
  if (named && !/\D/.test(named)) return named;
  const numbers = new Set(NEIGHBOURS.test(joined) ? [] : joined.match(/\d+/g));
  const [number, next = ''] = [...numbers].sort((a, b) => b.length - a.length);
  return number && next.length < Math.min(number.length, SHORTEST_OTHER) ? number : undefined;
}

/**
 * Returns the only code in a text, such as "A7k2Qx" in "您的验证码是A7k2Qx，5分钟内有效". If no word contains a digit, the
 * code is the only word. Returns undefined if there is no code, or if several are possible.
 */
function emailCodeIn(text: string, before: string): string | undefined {
  if (isOneKey(text, before) || /^[a-z\d]*$/i.test(text)) return text;
  const joined = joinGroups(text);
  const named = NAMED_CODE.exec(joined)?.[1];
  if (named) return named;
  const words = joined.match(/[a-z\d]{4,}/gi) ?? [];
  const codes = words.filter((word) => /\d/.test(word));
  const [code, ...others] = new Set(codes.length > 0 ? codes : words);
  return others.length > 0 ? undefined : code;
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
 * Removes leading zeros if digits were added, but not if digits were deleted. For example, the user deletes the 1 of
 * 1050 to type a 2 there. If 050 became 50, the result would be 250 instead of 2050.
 */
const withoutZeros = (digits: string, before: string) =>
  digits.length > before.split('.')[0]!.length ? digits.replace(/^0+(?=\d)/, '') : digits;
