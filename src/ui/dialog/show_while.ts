import type { ComponentChildren } from 'preact';
import { showModal } from './dialog';

/**
 * Shows a dialog until a job is done, such as waiting for a payment that is made elsewhere. Who leaves the dialog ends the
 * job: the answer is then nothing.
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
