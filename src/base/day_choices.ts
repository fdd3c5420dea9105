import { addDays, formatDate, nowInChina } from './dates';
import { t } from './i18n';
import type { Choice } from './record';

// Dates to choose from, in the server's format: "2026-03-05".

export const monthStart = (): string => formatDate(nowInChina(), 'yyyy-MM-01');

/** Returns the dates from today to `days` days ahead. If `days` is negative: from that many days ago to today. */
export function getDatesInRange(days: number): readonly string[] {
  const today = nowInChina();
  return Array.from({ length: Math.abs(days) + 1 }, (_, i) =>
    formatDate(addDays(today, Math.min(days, 0) + i)),
  );
}

/** Returns the dates on which a domain can be released. */
export const getReleaseDays = (): readonly string[] => getDatesInRange(29).slice(4);

/**
 * Returns the dates on which backordered domains are or were deleted. The first choice, with an empty value, means any
 * date.
 */
export const getDeletionDays = (): readonly Choice[] => [
  { value: '', label: t('删除时间') },
  ...[...getDatesInRange(-6), ...getDatesInRange(4).slice(1)].map((day) => ({ value: day, label: day })),
];
