import { afterEach, expect, test, vi } from 'vitest';
import { Countdown } from './countdown';

afterEach(() => vi.useRealTimers());

test('`Countdown` reports each second, accepts a later end time, and ignores very small changes of the end time', () => {
  vi.useFakeTimers();
  const page = new AbortController();
  const seen: number[] = [];
  const countdown = new Countdown(page.signal, (left) => seen.push(left));
  countdown.set(3);
  vi.advanceTimersByTime(1500);
  countdown.set(2);
  vi.advanceTimersByTime(5000);
  expect(seen).toEqual([3, 2, 1, 0]);
  countdown.set(60);
  countdown.set(90);
  expect(countdown.secondsLeft).toBe(90);
  page.abort();
  vi.advanceTimersByTime(5000);
  expect(countdown.secondsLeft).toBe(90);
});
