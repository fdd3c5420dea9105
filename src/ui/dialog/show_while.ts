import type { ComponentChildren } from 'preact';
import { showModal } from './dialog';

/**
 * Shows a dialog while a job runs, for example while the app waits for a payment in another app. If the user closes the
 * dialog, the job is aborted and the result is undefined.
 */
export async function showWhile<Result>(
  view: ComponentChildren,
  job: (signal: AbortSignal) => Promise<Result | undefined>,
): Promise<Result | undefined> {
  const [left, done] = [new AbortController(), new AbortController()];
  const shown = showModal<undefined>('dialog', () => view, { signal: done.signal });
  void shown.then(() => left.abort());
  try {
    return await Promise.race([job(left.signal), shown]);
  } finally {
    done.abort();
  }
}
