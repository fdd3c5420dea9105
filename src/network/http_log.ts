import { logTitled, maskedRequest } from '#/base/log';
import type { Interceptor } from './request';
import { urlOf } from './transport';

/** Tells developers what goes out and what comes back. The log hides what is secret; nobody else reads it. */
export const httpLog: Interceptor = async (request, next) => {
  if (import.meta.env.MODE !== 'development') return next(request);
  const method = request.method ?? 'POST';
  const address = `${urlOf(request)} [${method}]`;
  const title = `${method} ${urlOf(request)}`;
  const sent = { HEADER: request.headers, PARAMS: maskedRequest(request.fields) };
  const start = Date.now();
  const duration = () => `${Date.now() - start}ms`;

  logTitled({ request: address, ...sent }, title);
  try {
    const reply = await next(request);
    const RESULT = request.responseType === 'bytes' ? undefined : reply.json;
    logTitled({ response: address, HEADER: reply.headers, RESULT, DURATION: duration() }, title);
    return reply;
  } catch (error) {
    logTitled({ failure: address, ...sent, RESULT: String(error), DURATION: duration() }, title, 'error');
    throw error;
  }
};
