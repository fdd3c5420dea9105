import { settings } from '#/base/settings';
import { host } from '#/platform/host';

let openPath: (path: string) => unknown = () => false;

/** Takes what opens the app's own pages by their path: they stand above this layer. */
export function usePaths(open: (path: string) => unknown): void {
  openPath = open;
}

/** Opens what a text leads to: a page of the app, or one of the web. */
export function followLink(address: string): void {
  if (address.startsWith('/app/')) {
    openPath(address);
    return;
  }
  const { protocol, href } = new URL(address, settings.API_URL);
  if (/^https?:$/.test(protocol)) void host.openUrl({ url: href, mode: 'inAppBrowserView' });
}
