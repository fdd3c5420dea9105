import { connectHost } from './bridge';
import type { Host } from './host';

declare global {
  interface Window {
    /**
     * The Android app adds this object to its own page. `key` is in the query of the page's address. `next` returns the
     * next message, or null if there is none.
     */
    nativeHost?: { post(key: string, message: string): void; next(key: string): string | null | undefined };
    /** The Android app calls this function when new messages are waiting. */
    hostReply?: () => void;
  }
}

/**
 * The host inside the Android app. Undefined in a browser. The page can't exist without this host, so `onClose` does
 * nothing.
 */
export function phoneHost(): Host | undefined {
  const { nativeHost } = window;
  if (!nativeHost) return undefined;
  const key = new URLSearchParams(location.search).get('key') ?? '';
  return connectHost({
    send: (message) => nativeHost.post(key, message),
    onMessage: (take) => {
      window.hostReply = () => {
        for (let message = nativeHost.next(key); message; message = nativeHost.next(key)) take(message);
      };
    },
    onClose: () => undefined,
  });
}
