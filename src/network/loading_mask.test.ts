/*
 * Passes an open and an aborted page signal through the mask and records which reach the screen.
 */
import { expect, test } from 'vitest';
import { showLoadingMask } from './loading_mask';

test('a request whose page was closed covers no other page', async () => {
  const covered: unknown[] = [];
  const showLoading = (_: string, { signal }: { readonly signal?: AbortSignal }) => {
    covered.push(signal);
    return () => undefined;
  };
  const { signal } = new AbortController();
  // If the aborted signal weren't skipped, `covered` would hold two entries instead of one.
  for (const page of [signal, AbortSignal.abort()])
    await showLoadingMask({ showLoading })({ loading: '', signal: page } as never, async () => ({}) as never);
  expect(covered).toEqual([signal]);
});
