import { Cancelled, isTransient } from '#/base/failure';
import { sleep } from '#/base/sleep';
import type { Interceptor } from './request';

/** Tests play a bad line themselves: there, one failure is enough. */
export const retryPolicy = { attempts: 3 };
const BACKOFF_MS = 500;
/** Who has waited so long already learns of the failure. */
const MAX_TOTAL_MS = 15_000;

/** What does no harm twice goes again when the line has lost it: of many requests on a bad line, one always fails. */
export const retry: Interceptor = async (request, next) => {
  const { canRetry, idempotencyKey, signal } = request;
  if (!canRetry || idempotencyKey) return next(request);
  const begun = performance.now();
  for (let tries = 1; ; tries++) {
    if (signal?.aborted) throw new Cancelled();
    try {
      const reply = await next(request);
      if (!reply.failure) return reply;
      throw reply.failure;
    } catch (error) {
      if (!isTransient(error) || tries >= retryPolicy.attempts || performance.now() - begun > MAX_TOTAL_MS)
        throw error;
    }
    await sleep(BACKOFF_MS * tries, signal);
    if (canRetry !== true && !canRetry()) throw new Cancelled();
  }
};
