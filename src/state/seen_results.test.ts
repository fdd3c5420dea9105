import { expect, test } from 'vitest';
import { beginAction, newestResult, rememberSeenResults, seenOn } from './seen_results';

const newPage = () => new AbortController().signal;

test('a page that opens by an old address shows only the results from before this address and from after it has opened', () => {
  const [list, form] = [newPage(), newPage()];
  newestResult.value = 3;
  rememberSeenResults(list, undefined, 1);
  newestResult.value = 4;
  rememberSeenResults(form, list);
  for (const page of [list, form]) {
    beginAction(page);
    const shown = [1, 2, 3, 4, 5].filter((number) => seenOn(page).has({ isDone: true, time: 0, number }));
    expect(shown).toEqual([1, 4]);
  }
});
