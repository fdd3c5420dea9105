// The server sends times without a time zone, and means the time in China. A `Date` of this file has the same date and
// time of day as the server's text, but in the time zone of the device. So compare it only with `nowInChina()`, never
// with `new Date()`.

/** Formats a date by a layout: `formatDate(date, 'MM-dd HH:mm')`. */
export function formatDate(date: Date, layout = 'yyyy-MM-dd'): string {
  const parts: Readonly<Record<string, number>> = {
    yyyy: date.getFullYear(),
    MM: date.getMonth() + 1,
    dd: date.getDate(),
    HH: date.getHours(),
    mm: date.getMinutes(),
    ss: date.getSeconds(),
  };
  return layout.replace(/yyyy|MM|dd|HH|mm|ss/g, (part) => String(parts[part]).padStart(2, '0'));
}

/** Reads a time in the server's format, "2026-03-05 12:30:00". Returns undefined for any other text. */
export function parseDate(text: string): Date | undefined {
  const [year, month, ...rest] = (/^(\d{4})-(\d\d?)-(\d\d?) (\d\d?):(\d\d?):(\d\d?)$/.exec(text) ?? [])
    .slice(1)
    .map(Number);
  return year === undefined ? undefined : new Date(year, month! - 1, ...rest);
}

/**
 * Like `parseDate`, but also reads a date without a time, as the start of that day. Some server fields can have either
 * form.
 */
export const parseDayOrTime = (text: string): Date | undefined =>
  parseDate(text.trim()) ?? parseDate(`${text.trim()} 00:00:00`);

/** Returns the current time in China, in the form of `parseDate`. */
export const nowInChina = (): Date =>
  parseDate(new Date(Date.now() + 8 * HOUR_MS).toISOString().replace('T', ' ').slice(0, 19))!;

const HOUR_MS = 3_600_000;
const DAY_MS = 24 * HOUR_MS;

/**
 * Returns the number of calendar days until a date from the server, with or without a time. Negative if the date has
 * passed, undefined if the text is not a date.
 */
export function daysUntil(text: string): number | undefined {
  const [, year, month, day] = /^([1-9]\d{3})-(\d\d?)-(\d\d?)/.exec(text.trim()) ?? [];
  if (!year) return undefined;
  const now = nowInChina();
  const today = Date.UTC(now.getFullYear(), now.getMonth(), now.getDate());
  return (Date.UTC(Number(year), Number(month) - 1, Number(day)) - today) / DAY_MS;
}

/** Adds calendar days. So the time of day stays the same, even if daylight saving time starts or ends in between. */
export function addDays(date: Date, days: number): Date {
  const moved = new Date(date);
  moved.setDate(date.getDate() + days);
  return moved;
}

/** Returns how long ago the date was, for lists of messages. The text is the same in every language. */
export function timeAgo(date: Date, now = nowInChina()): string {
  if (date.getFullYear() !== now.getFullYear()) return formatDate(date);
  const minutes = Math.floor(Math.abs(now.getTime() - date.getTime()) / 60_000);
  if (minutes < 1) return '刚刚';
  if (minutes < 60) return `${minutes}分钟前`;
  const day = formatDate(date);
  if (day === formatDate(now)) return formatDate(date, 'HH:mm');
  if (day === formatDate(addDays(now, -1))) return '昨天';
  if (day === formatDate(addDays(now, -2))) return '前天';
  return formatDate(date, 'MM-dd');
}
