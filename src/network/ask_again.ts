import { Interrupted } from '#/base/failure';
import { insist } from '#/base/insist';
import type { Step } from './request';

/** What does no harm twice goes again when the line has lost it: of many requests on a bad line, one always fails. */
export const askAgain: Step = (request, next) =>
  request.mayRepeat && !request.binding && !request.changes
    ? insist(async () => {
        if (request.signal?.aborted) throw new Interrupted();
        const reply = await next(request);
        if (reply.failure) throw reply.failure;
        return reply;
      })
    : next(request);
