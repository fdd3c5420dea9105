import { hasFile } from './multipart';
import type { Interceptor, Reply } from './request';

/** Joins equal requests of the same millisecond: only one is sent, and all callers get its reply. */
export function dedupe(): Interceptor {
  const running = new Map<string, { readonly signal?: AbortSignal; readonly reply: Promise<Reply> }>();

  return (request, next) => {
    const { server, path, method, signal, fields } = request;
    if (hasFile(fields)) return next(request);
    const key = JSON.stringify([server, path, method, { time: Date.now(), ...fields }]);
    const equal = running.get(key);
    // Joins only requests with the same `signal`. Otherwise, cancelling one of them would cancel the others too.
    if (equal && equal.signal === signal) return equal.reply;

    const reply = next(request).finally(() => running.delete(key));
    running.set(key, { signal, reply });
    return reply;
  };
}
