import { hostBehind } from './bridge';
import type { Host } from './host';

declare global {
  interface Window {
    /** The Android app puts it into its own page. */
    nativeHost?: { post(message: string): void };
    hostReply?: (message: string) => void;
  }
}

/** The host around this page in the Android app; none in a browser. Both go down together. */
export function phoneHost(): Host | undefined {
  const { nativeHost } = window;
  if (!nativeHost) return undefined;
  return hostBehind({
    send: (message) => nativeHost.post(message),
    onMessage: (take) => (window.hostReply = take),
    onClose: () => undefined,
  });
}
