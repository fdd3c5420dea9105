import { expect, test } from 'vitest';
import { Cancelled, Failure } from '#/base/failure';
import { isOnline } from '#/platform/device';
import { poll } from './poll';

test('it asks one question at a time, once more after a failure, and none when nobody waits any more', async () => {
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

test('what hangs as the network goes is asked again once it is back', async () => {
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
