import { expect, test, vi } from 'vitest';
import { Debounce } from './debounce';

test('if several actions follow quickly, Debounce runs only the last one', () => {
  vi.useFakeTimers();
  const page = new AbortController();
  const debounce = new Debounce(300, page.signal);
  const ran: number[] = [];
  for (const n of [1, 2, 3]) {
    debounce.run(() => ran.push(n));
    vi.advanceTimersByTime(100);
  }
  vi.advanceTimersByTime(200);
  expect(ran).toEqual([3]);

  debounce.run(() => ran.push(4));
  page.abort();
  debounce.run(() => ran.push(5));
  vi.runAllTimers();
  expect(ran).toEqual([3]);
  vi.useRealTimers();
});
