import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { isBrandHost, isOwnHost, parseWebUrl } from '#/base/own_hosts';
import { decodeUrlEscapes } from '#/base/plain_text';
import { settings } from '#/base/settings';
import { SCHEMES } from '#/base/wire_names';
import { open, openAddress, openWebPage, type Route, stack } from '#/navigation';
import { auctionDetail } from '#/pages/auctions/routes';
import { backorderDomains } from '#/pages/backorders/routes';
import { entrustBuy } from '#/pages/broker/routes';
import { ticketDetails } from '#/pages/help/routes';
import { listingDetail } from '#/pages/market/routes';
import { batchRegister } from '#/pages/registration/routes';
import { renewDomain } from '#/pages/renewal/routes';
import { shopHome, shopSign } from '#/pages/shops/routes';
import { domainEntry, transferIn } from '#/pages/transfers/routes';
import { signInVerify, webview } from '#/pages/web/routes';
import { openUrl } from '#/platform/launcher';
import { copyToClipboard } from '#/ui';
import { signInByLink } from './sign_in';
import { tabPageOpened } from './tab_page_opened';
import { ensureSignedIn } from './user';

let held: string | undefined;

/**
 * Follows a link to the app. Such links come from web pages, from other apps, and from the national identity app when
 * it returns to this app. Until the main page is open, links wait. If several links are waiting, only the last one is
 * followed.
 */
export async function handleDeepLink(link: string): Promise<void> {
  const others = held;
  held = link;
  if (others !== undefined) return;
  await tabPageOpened();
  const newest = held;
  held = undefined;
  await follow(newest);
}

type Query = URLSearchParams;

/** Anybody can write such a link. So its parameters are only used as values, and never as a part of a path. */
async function follow(link: string): Promise<void> {
  // Browsers parse unknown schemes in different ways. So the scheme is replaced with "https" first.
  const isOwnScheme = OWN_SCHEME.test(link);
  const url = parseWebUrl(link.replace(OWN_SCHEME, (_, named: string) => `https://${named || 'app'}`));
  if (!url) return log('无法识别的链接');
  const { hostname, pathname: path, searchParams: query } = url;
  log(`path = ${path}`); // the query can contain tokens

  if (hostname === settings.CN_NET_CALLBACK_HOST)
    return (await import('#/platform/authentication_national')).processAuth(link);
  if (!isOwnScheme && !isBrandHost(hostname)) return void openUrl(link);
  if (path === '/') return; // such a link only brings the app to the front
  const [route, value] = OLD_PAGES.get(path) ?? [];
  if (ACTIONS.has(path)) await ACTIONS.get(path)!(query);
  else if (route) await openAddress(`${route.path}?data=${encodeURIComponent(value!(query))}`);
  else await openAddress(path + url.search);
}

/** Matches the beginning of a link to the app: one of the app's schemes, and a host, which can be empty. */
const OWN_SCHEME = new RegExp(`^(?:${Object.values(SCHEMES).join('|')})://([^/?#]*)`, 'i');

const valueOf = (query: Query, name: string) => query.get(name) ?? '';
const id = (query: Query) => valueOf(query, 'id');
const ym = (query: Query) => valueOf(query, 'ym');
const listOfYm = (query: Query) => JSON.stringify({ domains: [ym(query)] });
const toMove = (isBatch: boolean) => (query: Query) => JSON.stringify({ domains: [ym(query)], isBatch });

/**
 * Old addresses from the registrar's web site. Each of them leads to a page of the app. The function reads the argument
 * `data` of this page from the old address.
 */
const OLD_PAGES: ReadonlyMap<string, readonly [Pick<Route, 'path'>, (query: Query) => string]> = new Map([
  ['/mine/domain/renew', [renewDomain, ym]],
  ['/mine/domain/into', [transferIn, toMove(false)]],
  ['/mine/domain/into_batch', [transferIn, toMove(true)]],
  ['/mine/domain/out/put', [domainEntry, ym]],
  ['/mine/broker/apply_delegation_buy', [entrustBuy, ym]],
  ['/rush/order', [backorderDomains, ym]],
  ['/home/registration/batch', [batchRegister, listOfYm]],
  ['/auction/details', [auctionDetail, id]],
  ['/one_price/detail', [listingDetail, id]],
  ['/mine/account/work/order/details', [ticketDetails, id]],
]);

/** Links that do more than open a page, with their actions. Any other link opens the page with its address. */
const ACTIONS: ReadonlyMap<string, (query: Query) => unknown> = new Map<string, (query: Query) => unknown>([
  [signInVerify.path, signInByLink],
  ['/mine/seller/shop/sign', () => open(shopSign)],
  // A web page uses this link to close itself. The link can only close web pages: otherwise, a stranger's link could
  // hide the result of a payment.
  [
    '/javascript/close_page',
    () => [webview.path, signInVerify.path].includes(stack.entries.at(-1)!.path) && stack.back(),
  ],
  [
    '/one_price/shop',
    (query) => open(shopHome, { dpid: valueOf(query, 'dpid'), dpurl: valueOf(query, 'dpurl') }),
  ],
  ['/javascript/copy', (query) => copyToClipboard(id(query), t('ID复制成功'))],
  ['/app/user/contact', async () => (await import('./customer_service')).openServicePage()],
  ['/app/user/wapLogin', (query) => signInOnWeb(valueOf(query, 'token'))],
  [webview.path, openOwnPage],
]);

/**
 * Opens a web page from a link. The app shows only the registrar's own pages. All other pages open in the system's
 * browser.
 */
async function openOwnPage(query: Query): Promise<void> {
  const address = parseWebUrl(valueOf(query, 'url'));
  if (!address) return;
  if (isOwnHost(address.hostname)) await openWebPage(address.href, { title: valueOf(query, 'title') });
  else await openUrl(address.href);
}

/**
 * Whether this address is the QR code with which the registrar's web site signs in users on a computer. The user scans
 * the code with the app, and is then signed in on the web site.
 */
export function signsInOnWeb(address: string): boolean {
  const url = parseWebUrl(address);
  return !!url && isOwnHost(url.hostname) && /smlogin_sao/i.test(decodeUrlEscapes(url.href));
}

async function signInOnWeb(token: string): Promise<void> {
  await ensureSignedIn();
  const path = `user_zh/smlogin_sao?token=${encodeURIComponent(token)}&setheader=1&setcookie=1`;
  await openWebPage(settings.API_URL + path);
}
