import type { Cookie } from 'tough-cookie';
import { isBrandHost, isOwnHost, isSandbox, isSorviHost, isTrusted, parseWebUrl } from '#/base/own_hosts';
import { decodeUrlEscapes } from '#/base/plain_text';
import { cookieDomain, settings } from '#/base/settings';
import { COOKIES } from '#/base/wire_names';
import { session } from '#/network/client';
import { deviceHeaders } from '#/network/identity';
import type { Headers, WebView } from '#/platform/host';
import { isSafeUrl } from '#/platform/launcher';
import { serviceAddress } from '#/services/customer_service';
import { user } from '#/services/user';
import { knownAccounts } from '#/storage';

// Decides what web pages may do inside the app, and which data they get. Anybody can have written these pages.

/** Where a link on a web page opens: in the same web view, as a page of the app, in another app, or nowhere. */
type Way = { readonly to: 'page' | 'app' | 'system'; readonly address: string } | { readonly to: 'nowhere' };

/**
 * Decides where an address opens. Used for every address that a web page wants to open, but not for frames inside the
 * page. `from` is the address of the web page with the link or the redirect. Links from the registrar's site to foreign
 * sites open in the system's browser: see `isForeign`.
 */
export function decide(address: string, from?: string): Way {
  if (!isSafeUrl(address) || isWrittenByUsers(address)) return { to: 'nowhere' };
  const { protocol } = new URL(address);
  if (/^https?:$/.test(protocol)) {
    const leaves = isOwnHost(parseWebUrl(from ?? '')?.hostname ?? '') && isForeign(address);
    return { to: leaves ? 'system' : 'page', address: secured(address) };
  }
  return { to: /^(?:korvan|sorvi):$/.test(protocol) ? 'app' : 'system', address };
}

/**
 * Whether the address isn't on a site of the registrar, of its customer service or of its payments. Where the user is
 * signed in, the app doesn't open foreign pages: such a page could submit a form to the registrar in the user's name.
 * The app couldn't stop it, because Android doesn't report forms that are sent with POST.
 */
export const isForeign = (address: string): boolean =>
  !isServed(address) && parseWebUrl(address)?.hostname !== settings.WECHAT_PAY_HOST;

/**
 * Whether the web page can call functions of the app. This is only allowed for the registrar's own pages and for its
 * customer service, which can be on another host.
 */
export function isServed(address: string): boolean {
  const url = parseWebUrl(address);
  if (!url) return false;
  return (
    isOwnHost(url.hostname) ||
    [settings.CHAT_URL, serviceAddress()].some((own) => parseWebUrl(own)?.origin === url.origin)
  );
}

/**
 * Whether the address shows content that sellers have written. It can contain scripts, and on the registrar's own site
 * these could do everything that the user can do.
 */
const isWrittenByUsers = (address: string): boolean =>
  /\/csy_demo\b/i.test(decodeUrlEscapes(parseWebUrl(address)?.pathname ?? ''));

/** Changes addresses of both brands to https. Only the sandbox keeps http, because it has no certificate. */
export function secured(address: string): string {
  const url = parseWebUrl(address);
  if (!url || !isBrandHost(url.hostname) || isSandbox(url)) return address;
  return address.replace(/^http:/i, 'https:');
}

/** The options of a link to a web page. See `WebviewRouteArgs`. */
interface HeaderOptions {
  readonly setheader?: boolean;
  readonly setcookie?: boolean;
}

export async function headersFor(address: string, { setheader = true }: HeaderOptions): Promise<Headers> {
  const url = new URL(address);
  // WeChat's payment page only works with a `Referer` header.
  const from =
    url.hostname === settings.WECHAT_PAY_HOST ? { Referer: `http://${settings.KORVAN_MOBILE_HOST}` } : {};
  const isPublic = isSorviHost(url.hostname) && /^\/(?:news|help)\//.test(url.pathname);
  const own = setheader && isTrusted(url) && !isPublic ? await deviceHeaders() : {};
  return Object.entries({ ...from, ...own });
}

const DAY_MS = 86_400_000;

/** Returns the cookies that sign the user in on the registrar's own pages. The sign-in is valid for one day. */
export async function cookiesFor(
  address: string,
  { setheader, setcookie = setheader === undefined }: HeaderOptions,
): Promise<WebView['cookies']> {
  const url = new URL(address);
  // While the user still has to confirm a sign-in, they aren't signed in. If another account is still signed in, its
  // cookies must not be used.
  const { isConfirming } = session;
  const account = isConfirming || !user.isSignedIn ? undefined : await knownAccounts.getCurrentAccount();
  if (!setcookie || !isTrusted(url) || !(isConfirming || account)) return [];

  // With "SameSite=Lax", the web view sends these cookies when the user follows a link from a foreign page. It doesn't
  // send them for the frames, pictures and POST forms of the foreign page.
  const safe = `${url.protocol === 'https:' ? '; Secure' : ''}; SameSite=Lax`;
  const isWide = !isSandbox(url) && `.${url.hostname}`.endsWith(cookieDomain());
  const wide = isWide ? `; Domain=${cookieDomain()}` : '';
  const expires = `; Expires=${new Date(Date.now() + DAY_MS).toUTCString()}`;
  const copies = (await session.cookiesFor(settings.API_URL)).map(
    ({ key, value, httpOnly }: Cookie) =>
      `${key}=${value}; Path=/${wide}${expires}${httpOnly ? '; HttpOnly' : ''}${safe}`,
  );
  const marks = account && [
    `${COOKIES.userId}=${account.user_id}; Path=/${wide}${safe}`,
    `${COOKIES.isApp}=0; Path=/${wide}; HttpOnly${safe}`,
  ];
  return [...copies, ...(marks && isBrandHost(url.hostname) ? marks : [])].map((cookie) => ({
    url: address,
    cookie,
  }));
}
