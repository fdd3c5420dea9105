/*
 * Runs `retry` against a scripted `next` and checks both the outcome and the number of calls. An
 * answer that is a `Failure` is thrown, while `lost` is returned as a reply that carries a
 * failure, so both ways in which an attempt can fail are covered. Errors are caught as values, so
 * one `toEqual` serves replies and errors alike.
 */
import { expect, onTestFinished, test } from 'vitest';
import { Cancelled, Failure, NoResponse } from '#/base/failure';
import { Tap } from '#/state';
import type { ApiRequest, Reply } from './request';
import { retry, retryPolicy } from './retry';

const lost = { code: 0, msg: '', json: {}, headers: [], failure: new NoResponse('lost') };
const here = { code: 1, msg: '', json: {}, headers: [] };
const never = new Failure('offline');

test.each<[string, Partial<ApiRequest>, readonly (Reply | Failure)[], unknown, number]>([
  ['a request is repeated until a reply comes', { canRetry: true }, [lost, never, here], here, 3],
  [
    'after several failed attempts, the request is not repeated again',
    { canRetry: true },
    [never, never, never, here],
    never,
    3,
  ],
  [
    'if the page is closed before the first attempt, no request is sent',
    { canRetry: true, signal: AbortSignal.abort() },
    [here],
    expect.any(Failure),
    0,
  ],
  [
    'if `canRetry()` returns false, the request is not repeated',
    { canRetry: () => false },
    [lost, here],
    new Cancelled(),
    1,
  ],
  [
    'a request that has an `idempotencyKey` is never repeated',
    { canRetry: true, idempotencyKey: [] },
    [never, here],
    never,
    1,
  ],
])('`retry()`: %s', async (_, options, answers, expected, times) => {
  // The policy is shared, so 1 is put back when the test ends, even if it fails. With three
  // attempts, `retry` sleeps 500 ms and then 1,000 ms.
  retryPolicy.attempts = 3;
  onTestFinished(() => void (retryPolicy.attempts = 1));
  let sent = 0;
  const next = async () => {
    const answer = answers[sent++]!;
    if (answer instanceof Failure) throw answer;
    return answer;
  };
  const request = { path: 'x', fields: {}, headers: {}, tap: new Tap(), session: 0, ...options };
  expect(await retry(request, next).catch((error: unknown) => error)).toEqual(expected);
  expect(sent).toBe(times);
});
