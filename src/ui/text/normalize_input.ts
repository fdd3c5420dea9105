// Normalizes the text that the user types or pastes into a field.

const isAmount = (kind: string): boolean => kind === 'yuan' || kind === 'amount';
/**
 * Whether a field of this kind contains a number. A number is never cut to the maximum length, because the rest would
 * be another number.
 */
export const isNumberKind = (kind: string): boolean =>
  kind === 'digits' || kind === 'phone' || isAmount(kind);

/**
 * A text with a single number. Its digits may be grouped by commas, and a sign or a unit may stand around it. Two
 * numbers with a space between them don't match: they come from two cells of a table.
 */
const NUMBER = /^[^\d.]*(\d{1,3}(?:,\d{3})+|\d*)((?:\.\d*)*)[^\d.]*$/;
/** Units that change the value, as in "1.5万" and "1.5M". Such a text is refused. */
const MANY = /[\d.]\s*[十百千万亿萬億kwmb]/i;
const DECIMALS = 2;
/** Matches codes. Long codes are often written in groups: "6222 0212 345", "41-00120004". */
const CODES = /(?<!\d)\d{2,4}(?: \d{2,4})* \d{1,4}(?!\d)|\d+(?:-\d+)*/g;
/** Dates and durations, such as how long a verification code is valid. They are ignored in the search for a code. */
const TIMES = /(?<![\d-])\d{4}-\d\d?-\d\d?(?![\d-])|(?<!\d)\d{1,3} ?(?:分钟|秒|小时|天)/g;
/**
 * If a text contains a code and a second number with fewer digits than this, the second number is ignored. It is an
 * hour or a level.
 */
const SHORTEST_OTHER = 5;
/** A Chinese mobile number with dashes, which are removed. Other phone numbers keep the dash after the area code. */
const MOBILE = /^(\+?86)?-?(1\d\d)-(\d{4})-(\d{4})$/;

/** Replaces the dots, commas and full-width characters of a Chinese keyboard, and removes invisible characters. */
export const normalizeDomains = (text: string): string =>
  text
    .replace(/\p{Cf}/gu, '')
    .replace(/[０-９Ａ-Ｚａ-ｚ，－．]/g, (wide) => wide.normalize('NFKC'))
    .replace(/[。｡]/g, '.');

/**
 * Returns what a field shows after the user has typed or pasted `text`. `before` is what it showed until then. Returns
 * undefined if the input is refused. Full-width characters of a Chinese keyboard are accepted too.
 *
 * - `domains`: one domain on each line. Text after a "|" is not a domain and stays as it is.
 * - `address`: a single domain, or another value without full-width characters.
 * - `digits`: a code, which keeps its leading zeros. From a pasted text, the only long number is taken.
 * - `phone`: a number from an address book may contain spaces, invisible characters and words before it.
 * - `yuan`: a whole number, also for percentages. A typed point stays visible, and the digits after it are dropped.
 * - `amount`: a number with at most two decimals, and with at least one digit before the point.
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
  if (digits === before || text.length <= before.length + 1) return digits;
  const found = text.replace(TIMES, '、').match(CODES) ?? [];
  const codes = new Set(found.map((code) => code.replace(/\D/g, '')));
  const [code = '', next = ''] = [...codes].sort((a, b) => b.length - a.length);
  return !code || next.length < Math.min(code.length, SHORTEST_OTHER) ? code : undefined;
}

/** Returns the value that the shown text stands for. In an amount, a point at the end and leading zeros don't count. */
export const inputToValue = (kind: string, shown: string): string =>
  isAmount(kind) ? shown.replace(/^0+(?=\d)/, '').replace(/^(\d+)\.$/, '$1') : shown;

/** Returns what a field shows for a value. The server may have written the value as "1,000.00". */
export function valueToInput(kind: string, value: string): string {
  if (!isAmount(kind)) return value;
  const plain = value.replace(/[,\s]/g, '');
  return kind === 'yuan' ? plain.replace(/\.0*$/, '') : plain;
}

/**
 * Whether only a decimal point was added or removed between the digits. A `yuan` field refuses that: 2.89 would become
 * 2, and 70.50 would become 7050.
 */
const movesDigits = (now: string, before: string) =>
  now !== before && now.replace('.', '') === before.replace('.', '') && /\.\d*[1-9]/.test(`${now} ${before}`);

/**
 * Removes leading zeros if digits were added, but not if digits were deleted. Otherwise, replacing the 1 of 1050 by a 2
 * would give 250.
 */
const withoutZeros = (digits: string, before: string) =>
  digits.length > before.split('.')[0]!.length ? digits.replace(/^0+(?=\d)/, '') : digits;
