/*
 * Writes one entry before a request goes out and another when its reply or error comes back, and
 * passes both on unchanged. In `startClient` it stands right before the transport, so it sees the
 * final fields, and every repeated attempt gets its own entries.
 */
import { logTitled, maskedRequest } from '#/base/log';
import type { Interceptor } from './request';
import { urlOf } from './transport';

/** Logs requests and replies for developers. Only runs in development mode, and hides passwords and tokens. */
export const httpLog: Interceptor = async (request, next) => {
  if (import.meta.env.MODE !== 'development') return next(request);
  const method = request.method ?? 'POST';
  const address = `${urlOf(request)} [${method}]`;
  const title = `${method} ${urlOf(request)}`;
  const sent = { HEADER: request.headers, PARAMS: maskedRequest(request.fields) };
  const start = Date.now();
  // A function, so that the time is measured when the reply or error arrives.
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
