import { afterEach, expect, test, vi } from 'vitest';
import { addDays, daysUntil, formatDate, nowInChina, parseDate, parseDayOrTime, timeAgo } from './dates';

afterEach(() => vi.useRealTimers());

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

test('the time of the server is compared with the time in China, whatever the time zone of the device is', () => {
  vi.useFakeTimers({ now: new Date('2026-03-02T00:30+08:00') });
  expect(nowInChina()).toEqual(at('2026-03-02 00:30:00'));
  expect([timeAgo(at('2026-03-02 00:29:30')), daysUntil('2026-03-02')]).toEqual(['刚刚', 0]);
});
