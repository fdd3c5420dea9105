import { settings } from '#/base/settings';
import { SCHEMES } from '#/base/wire_names';

/** Where an address leads. */
type Target =
  | { readonly to: 'page'; readonly address: string }
  /** To the system, which has a browser. */
  | { readonly to: 'system'; readonly address: string }
  | { readonly to: 'nowhere' };

export const SIGN_IN = '/app/sign_in';
export const WEB_PAGE = '/app/webview';

/** Pages that became tabs of another one. */
const OLD_ADDRESSES: Readonly<Record<string, string>> = {
  '/app/user/operate_protect': '/app/user/setting/safe_center?type=operate',
  '/app/user/setting/certification_center': '/app/user/setting/safe_center?type=identify',
};

/** An address without its query. */
export const pathOf = (address: string): string => address.split('?', 1)[0]!;

export const isOldAddress = (address: string): boolean => Object.hasOwn(OLD_ADDRESSES, pathOf(address));

export const isWebAddress = (address: string): boolean => /^https?:/.test(address);

/**
 * What an address means: a menu of the server, a message, a scanned code or a page may name it. Before the user has
 * accepted the privacy agreement, the app shows no page of the web itself.
 */
export function resolveAddress(address: string, consented: boolean): Target {
  if (!address || address === '/') return { to: 'nowhere' }; // or only to the app, which is here
  if (isOldAddress(address)) return { to: 'page', address: OLD_ADDRESSES[pathOf(address)]! };
  if (isWebAddress(address)) {
    if (!consented) return { to: 'system', address };
    return { to: 'page', address: `${WEB_PAGE}?url=${encodeURIComponent(address)}` };
  }
  const own = ownLinks().find((start) => `${address}/`.startsWith(`${start}/`));
  if (own) return resolveAddress(address.slice(own.length), consented);
  return { to: 'page', address };
}

/** How links begin that are meant for the app, of either brand. */
const ownLinks = (): readonly string[] => [
  `${SCHEMES.korvan}://${settings.KORVAN_MOBILE_HOST}`,
  `${SCHEMES.sorvi}://${settings.SORVI_MOBILE_HOST}`,
];
