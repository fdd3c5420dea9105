import type { Interceptor } from './request';

/** The maximum number of redirects in a row. */
const MAX_REDIRECTS = 5;

/**
 * Follows the redirects of a GET request. The new address is complete, so the fields of the request aren't added to it.
 */
export const followRedirect: Interceptor = async (request, next) => {
  let reply = await next(request);
  for (let hop = 0; reply.redirectedTo && hop < MAX_REDIRECTS; hop++)
    reply = await next({ ...request, fields: {}, redirectedTo: reply.redirectedTo });
  return reply;
};
