import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getDatesInRange, getDeletionDays, getReleaseDays, monthStart } from './day_choices';

beforeEach(() => vi.useFakeTimers({ now: new Date('2026-03-02T23:30+08:00') }));
afterEach(() => vi.useRealTimers());

test('getReleaseDays() starts 4 days after today, and getDeletionDays() 6 days before today', () => {
  expect(monthStart()).toBe('2026-03-01');
  expect(getDatesInRange(-2)).toEqual(['2026-02-28', '2026-03-01', '2026-03-02']);
  expect(getDatesInRange(0)).toEqual(['2026-03-02']);
  const release = getReleaseDays();
  expect([release.length, release[0], release.at(-1)]).toEqual([26, '2026-03-06', '2026-03-31']);
  const deletion = getDeletionDays().map(({ value }) => value);
  expect([deletion.length, deletion[1], deletion.at(-1)]).toEqual([12, '2026-02-24', '2026-03-06']);
  expect(new Set(deletion).size).toBe(12);
});
