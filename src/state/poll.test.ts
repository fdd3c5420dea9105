import { expect, test } from 'vitest';
import { Failure } from '#/base/failure';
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
  const spec = { ask, isDone: (answer: string) => answer === 'paid', ms: 1, until: left.signal };
  expect(await poll(spec)).toBe('paid');

  answers.push('', 'paid');
  const second = poll(spec);
  left.abort();
  expect([await second, answers]).toEqual([undefined, ['paid']]);
});
