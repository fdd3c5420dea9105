import type { Step } from './request';

/** So many times in a row a server may lead elsewhere. */
const MOST = 5;

/** Goes to where the answer of a GET is. That address has all that is asked in it. */
export const followRedirect: Step = async (request, next) => {
  let reply = await next(request);
  for (let hop = 0; reply.movedTo && hop < MOST; hop++)
    reply = await next({ ...request, fields: {}, movedTo: reply.movedTo });
  return reply;
};
