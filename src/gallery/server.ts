/*
 * Replaces the platform host and starts the network client on top of it, so that requests are
 * answered from memory. Calling it again installs a new set of replies.
 */
import { startClient } from '#/network/client';
import { type Host, setHost } from '#/platform/host';
import { showAlert, showConfirm, showLoading, toast } from '#/ui';
import { nothing } from './nothing';

/**
 * Simulates the server, for scenes whose components send requests. `data` holds the reply for each path: an object, or
 * the bytes of a file.
 */
export function answerWith(data: Readonly<Record<string, unknown>>): void {
  const http = async ({ url }: { readonly url: string }) => {
    // The delay leaves time for loading states to be seen.
    await new Promise((done) => setTimeout(done, 200));
    // Drops the leading slash, so '/ykj/add_gz' is looked up as 'ykj/add_gz'. The query string is
    // not part of the path.
    const path = new URL(url).pathname.slice(1);
    const own = data[path];
    // Tests with `in` because null is a valid reply. An unlisted path fails with its own name as
    // the message.
    const answer = path in data ? { code: 1, msg: '', data: own } : { code: -1, msg: path };
    const body = own instanceof Uint8Array ? own : new TextEncoder().encode(JSON.stringify(answer));
    return { status: 200, reason: '', headers: [], body };
  };
  const device = {
    http,
    readFile: async () => null,
    writeFile: nothing,
    showAtApi: async ({ html }: { readonly html: string }) =>
      URL.createObjectURL(new Blob([html], { type: 'text/html' })),
    app: async () => ({ buildNumber: '1' }),
  };
  // The cast hides that only the members above exist.
  setHost(device as unknown as Host);
  startClient({
    showConfirm,
    showLoading,
    showAlert: (text) => void showAlert(text),
    toast,
    openAddress: nothing,
    showCaptcha: async () => undefined,
    showPrivacyDialog: nothing,
    onSessionExpired: async () => true,
    verifyIdentity: nothing,
    canUnlockByFinger: async () => true,
    unlock: async () => undefined,
  });
}
