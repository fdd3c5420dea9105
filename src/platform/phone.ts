import { connectHost } from './bridge';
import type { Host } from './host';

declare global {
  interface Window {
    /** The Android app puts it into its own page, whose address holds the key to it. `next` answers a message, if any. */
    nativeHost?: { post(key: string, message: string): void; next(key: string): string | null | undefined };
    /** The Android app calls it when there are messages. */
    hostReply?: () => void;
  }
}

/** As the web's own, which web views have had since the end of 2023 only. */
function canParse(address: string | URL, base?: string | URL): boolean {
  try {
    return !!new URL(address, base);
  } catch {
    return false;
  }
}

/** The host around this page in the Android app; none in a browser. Both go down together. */
export function phoneHost(): Host | undefined {
  const { nativeHost } = window;
  if (!nativeHost) return undefined;
  URL.canParse = canParse;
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
