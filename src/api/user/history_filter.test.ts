/*
 * Checks which conditions `historyFilter()` passes on for each list, and how it builds the date
 * range.
 */
import { expect, test } from 'vitest';
import { historyFilter } from './history_filter';

test('each list of the funds takes its own conditions, and one day stands for both ends', () => {
  const set = { sou: 'x', startTime: '', endTime: '2026-01-09', project: '3', type: '7' };
  const sj = '2026-01-09_2026-01-09';
  expect(historyFilter('detail', set)).toEqual({ lx: '3', zu: '7', sou: 'x', sj });
  expect(historyFilter('freeze', set)).toEqual({ lx: '7', sou: 'x' });
  expect(historyFilter('refund', set)).toEqual({ sj });
  // Without any date, `sj` is an empty string and not a lone "_".
  expect(historyFilter('verify', { ...set, endTime: '' })).toEqual({ sj: '' });
});
