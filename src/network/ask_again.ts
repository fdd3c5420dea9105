import { Interrupted, mayPass } from '#/base/failure';
import { pause } from '#/base/pause';
import type { Step } from './request';

/** Tests play a bad line themselves: there, one failure is enough. */
export const insistence = { tries: 3 };
const RETRY_MS = 500;
/** Who has waited so long already learns of the failure. */
const LONG_MS = 15_000;

/** What does no harm twice goes again when the line has lost it: of many requests on a bad line, one always fails. */
export const askAgain: Step = async (request, next) => {
  const { mayRepeat, binding, changes, signal } = request;
  if (!mayRepeat || binding || changes) return next(request);
  const begun = performance.now();
  for (let tries = 1; ; tries++) {
    if (signal?.aborted) throw new Interrupted();
    try {
      const reply = await next(request);
      if (!reply.failure) return reply;
      throw reply.failure;
    } catch (error) {
      if (!mayPass(error) || tries >= insistence.tries || performance.now() - begun > LONG_MS) throw error;
    }
    await pause(RETRY_MS * tries, signal);
    if (mayRepeat !== true && !mayRepeat()) throw new Interrupted();
  }
};
