import { Cancelled, isTransient } from '#/base/failure';
import { sleep } from '#/base/sleep';
import type { Interceptor } from './request';

/**
 * How often a request is tried, including the first time. Tests set this to 1: when they simulate a failure, the
 * request must fail at once.
 */
export const retryPolicy = { attempts: 3 };
const BACKOFF_MS = 500;
/** After this time, the failure is reported without another attempt. */
const MAX_TOTAL_MS = 15_000;

/**
 * Sends a request with `canRetry` again if the connection fails. If a page sends many requests over a bad connection,
 * one of them nearly always fails.
 */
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
