import { signal } from '@preact/signals-core';
import { expect, test } from 'vitest';
import { watch } from './state';

test('`watch()` reports changes until its signal is aborted, and reports nothing if the signal was already aborted', () => {
  const value = signal(1);
  const seen: string[] = [];
  const page = new AbortController();
  const begin = (name: string) =>
    watch(
      () => value.value,
      (now) => void seen.push(name + now),
      page.signal,
    );
  begin('a');
  value.value = 2;
  page.abort();
  begin('b');
  value.value = 3;
  expect(seen).toEqual(['a1', 'a2']);
});
