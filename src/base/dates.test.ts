import { expect, test } from 'vitest';
import { addDays, formatDate, parseDate, parseDayOrTime, timeAgo } from './dates';

const at = (text: string) => parseDate(text)!;

test.each([
  ['2026-03-02 12:00:30', '刚刚'],
  ['2026-03-02 11:01:00', '59分钟前'],
  ['2026-03-02 07:05:00', '07:05'],
  ['2026-03-01 23:00:00', '昨天'],
  ['2026-02-28 01:00:00', '前天'],
  ['2026-02-02 12:00:00', '02-02'],
  ['2025-12-31 23:59:59', '2025-12-31'],
])('timeAgo() shows %s as %s', (time, told) => {
  expect(timeAgo(at(time), at('2026-03-02 12:00:00'))).toBe(told);
});

test('parseDayOrTime() reads dates with or without a time', () => {
  expect(formatDate(addDays(at('2026-01-31 08:30:00'), 1), 'yyyy-MM-dd HH:mm:ss')).toBe(
    '2026-02-01 08:30:00',
  );
  expect(parseDate('2026-01-31')).toBeUndefined();
  expect(['2026-01-31', '2026-01-31 08:30:00', '--'].map(parseDayOrTime)).toEqual([
    at('2026-01-31 00:00:00'),
    at('2026-01-31 08:30:00'),
    undefined,
  ]);
});
