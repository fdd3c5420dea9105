import { hasFile } from './multipart';
import type { Interceptor, Reply } from './request';

/** Equal requests at the same moment are one: the server does it once, and each caller gets the reply. */
export function dedupe(): Interceptor {
  const running = new Map<string, { readonly signal?: AbortSignal; readonly reply: Promise<Reply> }>();

  return (request, next) => {
    const { server, path, method, signal, fields } = request;
    if (hasFile(fields)) return next(request);
    const key = JSON.stringify([server, path, method, { time: Date.now(), ...fields }]);
    const equal = running.get(key);
    // One that may be ended early would take the others with it.
    if (equal && equal.signal === signal) return equal.reply;

    const reply = next(request).finally(() => running.delete(key));
    running.set(key, { signal, reply });
    return reply;
  };
}
