import { expect, onTestFinished, test, vi } from 'vitest';
import { Cancelled, Failure } from '#/base/failure';
import { isForeground, isOnline } from '#/platform/device';
import { poll } from './poll';

test('`poll()` sends one request at a time, repeats a failed request, and stops when its signal is aborted', async () => {
  const left = new AbortController();
  const answers = ['', new Failure('offline'), 'paid'];
  let together = 0;
  const ask = async () => {
    expect(++together).toBe(1);
    await new Promise((over) => setTimeout(over, 2));
    together--;
    const answer = answers.shift()!;
    if (answer instanceof Failure) throw answer;
    return answer;
  };
  const spec = {
    request: ask,
    isDone: (answer: string) => answer === 'paid',
    intervalMs: 1,
    signal: left.signal,
  };
  expect(await poll(spec)).toBe('paid');

  answers.push('', 'paid');
  const second = poll(spec);
  left.abort();
  expect([await second, answers]).toEqual([undefined, ['paid']]);
});

test('`poll()` pauses while the app is in the background', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const request = vi.fn(async () => isForeground.value);
  isForeground.value = false;
  const paid = poll({ request, isDone: Boolean, intervalMs: 2000, signal: new AbortController().signal });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(request).toHaveBeenCalledOnce();
  isForeground.value = true;
  expect(await paid).toBe(true);
});

test('`poll()` repeats a request that was running when the network was lost', async () => {
  const hangs = (signal: AbortSignal) =>
    new Promise<string>((_, fail) => signal.addEventListener('abort', () => fail(new Cancelled())));
  const answers = [hangs, async () => 'paid'];
  const paid = poll({
    request: (signal) => answers.shift()!(signal),
    isDone: (answer) => answer === 'paid',
    intervalMs: 1,
    signal: new AbortController().signal,
  });
  isOnline.value = false;
  isOnline.value = true;
  expect(await paid).toBe('paid');
});
