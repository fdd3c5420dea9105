import { settings } from '#/base/settings';
import { SCHEMES } from '#/base/wire_names';

/** Whether an address opens a page of the app, the system's browser, or nothing. */
type Destination =
  | { readonly to: 'page'; readonly address: string }
  /** The address opens outside the app, in the system's browser. */
  | { readonly to: 'system'; readonly address: string }
  | { readonly to: 'nowhere' };

export const SIGN_IN = '/app/sign_in';
export const WEB_PAGE = '/app/webview';

/** The old addresses of pages that are now a tab of another page, with their new addresses. */
const OLD_ADDRESSES: Readonly<Record<string, string>> = {
  '/app/user/operate_protect': '/app/user/setting/safe_center?type=operate',
  '/app/user/setting/certification_center': '/app/user/setting/safe_center?type=identify',
};

/** Returns the address without its query. */
export const pathOf = (address: string): string => address.split('?', 1)[0]!;

export const isMovedAddress = (address: string): boolean => Object.hasOwn(OLD_ADDRESSES, pathOf(address));

export const isWebAddress = (address: string): boolean => /^https?:/.test(address);

/**
 * Finds out what an address leads to. Addresses come from menus of the server, messages, scanned codes and web pages.
 * Before the user has accepted the privacy agreement, web pages open outside the app.
 */
export function resolveAddress(address: string, consented: boolean): Destination {
  if (!address || address === '/') return { to: 'nowhere' }; // a link without a path only brings the app to the front
  if (isMovedAddress(address)) return { to: 'page', address: OLD_ADDRESSES[pathOf(address)]! };
  if (isWebAddress(address)) {
    if (!consented) return { to: 'system', address };
    return { to: 'page', address: `${WEB_PAGE}?url=${encodeURIComponent(address)}` };
  }
  const own = ownLinks().find((start) => `${address}/`.startsWith(`${start}/`));
  if (own) return resolveAddress(address.slice(own.length), consented);
  return { to: 'page', address };
}

/** The beginnings of links to this app, for both brands. */
const ownLinks = (): readonly string[] => [
  `${SCHEMES.korvan}://${settings.KORVAN_MOBILE_HOST}`,
  `${SCHEMES.sorvi}://${settings.SORVI_MOBILE_HOST}`,
];
