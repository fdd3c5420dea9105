/*
 * Plays scripted answers to `askAgain` and checks both the outcome and how often the request went
 * out. In each row, a `Failure` among the answers is thrown, and anything else is returned as a
 * reply. The limit on tries is shared module state, so each run sets it first and puts it back to
 * 1 afterwards.
 */
import { expect, onTestFinished, test } from 'vitest';
import { Failure, Interrupted, Unanswered } from '#/base/failure';
import { askAgain, insistence } from './ask_again';
import type { ApiRequest, Reply } from './request';

/**
 * This failure arrives inside a reply, whereas `never` is thrown; `askAgain` must treat both
 * alike.
 */
const lost = { code: 0, msg: '', json: {}, headers: [], failure: new Unanswered('lost') };
const here = { code: 1, msg: '', json: {}, headers: [] };
const never = new Failure('offline');

test.each<[string, Partial<ApiRequest>, readonly (Reply | Failure)[], unknown, number]>([
  ['what is shown gets through', { mayRepeat: true }, [lost, never, here], here, 3],
  ['but is given up in the end', { mayRepeat: true }, [never, never, never, here], never, 3],
  [
    'or when the page is left',
    { mayRepeat: true, signal: AbortSignal.abort() },
    [here],
    expect.any(Failure),
    0,
  ],
  ['or when nobody wants it any more', { mayRepeat: () => false }, [lost, here], new Interrupted(), 1],
  ['a payment is never sent again', { mayRepeat: true, binding: true }, [never, here], never, 1],
])('on a bad line, %s', async (_, manner, answers, expected, times) => {
  insistence.tries = 3;
  onTestFinished(() => void (insistence.tries = 1));
  let sent = 0;
  const next = async () => {
    const answer = answers[sent++]!;
    if (answer instanceof Failure) throw answer;
    return answer;
  };
  const request = { path: 'x', fields: {}, headers: {}, ...manner };
  // A rejection becomes a plain value here, so one comparison covers replies and failures.
  expect(await askAgain(request, next).catch((error: unknown) => error)).toEqual(expected);
  expect(sent).toBe(times);
});
