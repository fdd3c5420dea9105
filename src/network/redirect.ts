import type { Interceptor } from './request';

/** So many times in a row a server may lead elsewhere. */
const MAX_REDIRECTS = 5;

/** Goes to where the answer of a GET is. That address has all that is asked in it. */
export const followRedirect: Interceptor = async (request, next) => {
  let reply = await next(request);
  for (let hop = 0; reply.redirectedTo && hop < MAX_REDIRECTS; hop++)
    reply = await next({ ...request, fields: {}, redirectedTo: reply.redirectedTo });
  return reply;
};
