export const DAY = 86_400_000;

export const inDays = (days: number): number => Date.now() + days * DAY;

/** Formats a time as the time in China, such as "2026-03-05 08:30:00". */
export const formatTime = (at = Date.now()): string =>
  new Date(at + DAY / 3).toISOString().slice(0, 19).replace('T', ' ');

export const formatDay = (at = Date.now()): string => formatTime(at).slice(0, 10);
