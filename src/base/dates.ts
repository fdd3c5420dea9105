// The server names its times without a zone; they are read in the device's own.

/** In the layout given: `formatDate(date, 'MM-dd HH:mm')`. */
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

/** Reads "2026-03-05 12:30:00", as the server writes its times. */
export function parseDate(text: string): Date | undefined {
  const [year, month, ...rest] = (/^(\d{4})-(\d\d?)-(\d\d?) (\d\d?):(\d\d?):(\d\d?)$/.exec(text) ?? [])
    .slice(1)
    .map(Number);
  return year === undefined ? undefined : new Date(year, month! - 1, ...rest);
}

/** Reads a day alone as well, as its start: some fields of the server come either way. */
export const parseDayOrTime = (text: string): Date | undefined =>
  parseDate(text.trim()) ?? parseDate(`${text.trim()} 00:00:00`);

const DAY_MS = 86_400_000;

/** How many days of the calendar are left until a date of the server, with a time or without; below 0 once it is over. */
export function daysUntil(text: string, now = new Date()): number | undefined {
  const [, year, month, day] = /^([1-9]\d{3})-(\d\d?)-(\d\d?)/.exec(text.trim()) ?? [];
  if (!year) return undefined;
  const today = Date.UTC(now.getFullYear(), now.getMonth(), now.getDate());
  return (Date.UTC(Number(year), Number(month) - 1, Number(day)) - today) / DAY_MS;
}

/** The same time of day, also over a change of the clocks. */
export function addDays(date: Date, days: number): Date {
  const moved = new Date(date);
  moved.setDate(date.getDate() + days);
  return moved;
}

/** How long ago, for lists of messages; the words are the same in every language. */
export function timeAgo(date: Date, now = new Date()): string {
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
