// What fields take of what is typed or pasted into them.

const isAmount = (kind: string): boolean => kind === 'yuan' || kind === 'amount';
/** Without its last digits it would be another one. */
export const isNumberKind = (kind: string): boolean =>
  kind === 'digits' || kind === 'phone' || isAmount(kind);

/**
 * One number alone, whose digits may be grouped by commas; a sign or a unit may stand around it. Two cells of a table come
 * with a blank between them.
 */
const NUMBER = /^[^\d.]*(\d{1,3}(?:,\d{3})+|\d*)((?:\.\d*)*)[^\d.]*$/;
/** "1.5万" and "1.5M" are other numbers than 1.5. */
const MANY = /[\d.]\s*[十百千万亿萬億kwmb]/i;
const DECIMALS = 2;
/** Long codes are often written in groups: "6222 0212 345", "41-00120004". */
const CODES = /(?<!\d)\d{2,4}(?: \d{2,4})* \d{1,4}(?!\d)|\d+(?:-\d+)*/g;
/** Days, and how long a code holds, are no part of it. */
const TIMES = /(?<![\d-])\d{4}-\d\d?-\d\d?(?![\d-])|(?<!\d)\d{1,3} ?(?:分钟|秒|小时|天)/g;
/** What is shorter beside a code is an hour or a level. */
const SHORTEST_OTHER = 5;
/** Other telephone numbers keep the dash behind the area's code. */
const MOBILE = /^(\+?86)?-?(1\d\d)-(\d{4})-(\d{4})$/;

/** Domains without the dot, the comma and the wide letters of a Chinese keyboard, and without signs that nobody sees. */
export const normalizeDomains = (text: string): string =>
  text
    .replace(/\p{Cf}/gu, '')
    .replace(/[０-９Ａ-Ｚａ-ｚ，－．]/g, (wide) => wide.normalize('NFKC'))
    .replace(/[。｡]/g, '.');

/**
 * What a field shows after something was typed or pasted, when it showed `before`; nothing when that can't be taken.
 * Characters as a Chinese keyboard may write them count too.
 *
 * - `domains` stand one a line; what stands behind a bar is none.
 * - An `address` is one domain, or whatever else knows no wide letters.
 * - `digits` are codes: their zeros count. Of a pasted text, the only long number is meant.
 * - `phone` numbers come from an address book in groups, with words before them and signs that nobody sees.
 * - `yuan` are whole, as are percentages. A point may end them, and keeps the digits behind it out.
 * - `amount` has at most two decimals, and always a digit before them.
 */
export function normalizeInput(kind: string, text: string, before: string): string | undefined {
  if (kind === 'domains') return text.replace(/^[^|｜\n]+/gm, normalizeDomains);
  if (kind === 'address') return normalizeDomains(text);
  if (!isNumberKind(kind)) return text;
  const plain = text.normalize('NFKC').replaceAll('。', '.');
  if (kind === 'phone') return plain.replace(/^[^\d+(*]+|[\s\p{Cf}]/gu, '').replace(MOBILE, '$1$2$3$4');
  if (plain === '') return plain;
  if (kind === 'digits') return codeIn(plain, before);

  const [, digits = '', behind = ''] = NUMBER.exec(plain) ?? [];
  if (!(digits || behind) || MANY.test(plain)) return undefined;
  if (kind === 'yuan' && movesDigits(plain, before)) return undefined;
  const whole = withoutZeros(digits.replace(/\D/g, ''), before);
  if (!behind) return whole;
  const [, decimals = '', ...more] = behind.split('.');
  if (kind === 'yuan') return more.length > 0 ? undefined : `${whole || '0'}.`;
  // What has several points is no amount: the server says so.
  const fits = more.length > 0 || decimals.length <= DECIMALS;
  return fits ? (whole || '0') + behind : undefined;
}

/** "账户100517，等级3" doesn't name the account 1005173. */
function codeIn(text: string, before: string): string | undefined {
  const digits = text.replace(/\D/g, '');
  if (digits === before || text.length <= before.length + 1) return digits;
  const found = text.replace(TIMES, '、').match(CODES) ?? [];
  const codes = new Set(found.map((code) => code.replace(/\D/g, '')));
  const [code = '', next = ''] = [...codes].sort((a, b) => b.length - a.length);
  return !code || next.length < Math.min(code.length, SHORTEST_OTHER) ? code : undefined;
}

/** What is meant by what a field shows: a point at the end says nothing yet, and zeros in front wait for their digit. */
export const inputToValue = (kind: string, shown: string): string =>
  isAmount(kind) ? shown.replace(/^0+(?=\d)/, '').replace(/^(\d+)\.$/, '$1') : shown;

/** What a field shows of a value that the server may have written as "1,000.00". */
export function valueToInput(kind: string, value: string): string {
  if (!isAmount(kind)) return value;
  const plain = value.replace(/[,\s]/g, '');
  return kind === 'yuan' ? plain.replace(/\.0*$/, '') : plain;
}

/** A point came or went between the digits: 289 would become 2, and 70.50 would become 7050. */
const movesDigits = (now: string, before: string) =>
  now !== before && now.replace('.', '') === before.replace('.', '') && /\.\d*[1-9]/.test(`${now} ${before}`);

/**
 * Zeros in front go as soon as more is typed, but not when something was deleted: who replaces the 1 of 1050 by a 2
 * would otherwise get 250.
 */
const withoutZeros = (digits: string, before: string) =>
  digits.length > before.split('.')[0]!.length ? digits.replace(/^0+(?=\d)/, '') : digits;
