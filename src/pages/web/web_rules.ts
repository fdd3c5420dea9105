import type { Cookie } from 'tough-cookie';
import { isBrandHost, isSandbox, isSorviHost, isTrusted, parseWebUrl } from '#/base/own_hosts';
import { decodeUrlEscapes } from '#/base/plain_text';
import { cookieDomain, settings } from '#/base/settings';
import { COOKIES } from '#/base/wire_names';
import { session } from '#/network/client';
import { deviceHeaders } from '#/network/identity';
import type { Headers, WebView } from '#/platform/host';
import { isSafeUrl } from '#/platform/launcher';
import { user } from '#/services/user';
import { knownAccounts } from '#/storage';

// What pages of the web may do inside the app, and what they get of it. Anybody may have written them.

/** Where a page may lead. */
type Way = { readonly to: 'page' | 'app' | 'system'; readonly address: string } | { readonly to: 'nowhere' };

/** Decides about every address that a page itself wants to open; frames in it go by themselves. */
export function decide(address: string): Way {
  if (!isSafeUrl(address) || isWrittenByUsers(address)) return { to: 'nowhere' };
  const { protocol } = new URL(address);
  if (/^https?:$/.test(protocol)) return { to: 'page', address: secured(address) };
  return { to: /^(?:korvan|sorvi):$/.test(protocol) ? 'app' : 'system', address };
}

/** There the registrar shows what any seller has written, scripts and all: they could do whatever the user may. */
const isWrittenByUsers = (address: string): boolean =>
  /\/csy_demo\b/i.test(decodeUrlEscapes(parseWebUrl(address)?.pathname ?? ''));

/** Pages of both brands are loaded by https, whatever a link says; only the sandbox has no certificate. */
export function secured(address: string): string {
  const url = parseWebUrl(address);
  if (!url || !isBrandHost(url.hostname) || isSandbox(url)) return address;
  return address.replace(/^http:/i, 'https:');
}

/** What a link may ask for. */
interface Wishes {
  readonly setheader?: boolean;
  readonly setcookie?: boolean;
}

export async function headersFor(address: string, { setheader = true }: Wishes): Promise<Headers> {
  const url = new URL(address);
  // WeChat's payment page asks where the user comes from.
  const from =
    url.hostname === settings.WECHAT_PAY_HOST ? { Referer: `http://${settings.KORVAN_MOBILE_HOST}` } : {};
  const isPublic = isSorviHost(url.hostname) && /^\/(?:news|help)\//.test(url.pathname);
  const own = setheader && isTrusted(url) && !isPublic ? await deviceHeaders() : {};
  return Object.entries({ ...from, ...own });
}

const DAY_MS = 86_400_000;

/** Signs the user in on the registrar's own pages, for a day. */
export async function cookiesFor(
  address: string,
  { setheader, setcookie = setheader === undefined }: Wishes,
): Promise<WebView['cookies']> {
  const url = new URL(address);
  // Who confirms a sign-in on a page isn't in yet, whoever else is.
  const { isConfirming } = session;
  const account = isConfirming || !user.isSignedIn ? undefined : await knownAccounts.getCurrentAccount();
  if (!setcookie || !isTrusted(url) || !(isConfirming || account)) return [];

  const safe = url.protocol === 'https:' ? '; Secure; SameSite=None' : '';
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
