export const DAY = 86_400_000;

export const inDays = (days: number): number => Date.now() + days * DAY;

/** Formats a time in the local time zone, such as "2026-03-05 08:30:00". */
export function formatTime(at = Date.now()): string {
  const date = new Date(at);
  return new Date(at - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 19).replace('T', ' ');
}

export const formatDay = (at = Date.now()): string => formatTime(at).slice(0, 10);
