import { addDays, formatDate } from './dates';
import { t } from './i18n';
import type { Choice } from './record';

// Days to choose from, as the server writes them: "2026-03-05".

export const monthStart = (): string => formatDate(new Date(), 'yyyy-MM-01');

/** From today to so many days ahead, or from so many days ago to today. */
export function getDatesInRange(days: number): readonly string[] {
  const today = new Date();
  return Array.from({ length: Math.abs(days) + 1 }, (_, i) =>
    formatDate(addDays(today, Math.min(days, 0) + i)),
  );
}

/** On which a domain can be released. */
export const getReleaseDays = (): readonly string[] => getDatesInRange(29).slice(4);

/** On which ordered domains are deleted, or were. */
export const getDeletionDays = (): readonly Choice[] => [
  { value: '', label: t('删除时间') },
  ...[...getDatesInRange(-6), ...getDatesInRange(4).slice(1)].map((day) => ({ value: day, label: day })),
];
