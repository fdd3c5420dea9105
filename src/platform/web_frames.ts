import type { NodeHost } from './browser_calls';
import { type Host, HostError, type HostEvent, type WebPage, type WebView } from './host';

type WebCalls = Pick<Host, 'openWeb' | 'loadWeb' | 'placeWeb' | 'runInWeb' | 'allowInWeb' | 'closeWeb'>;

/**
 * The permissions of all framed pages. Don't add "allow-top-navigation": a page that replaces the whole window could
 * imitate the app.
 */
const MAY = 'allow-scripts allow-forms allow-popups';
/**
 * Additional permissions for pages that are loaded from an address. Pages that are passed as HTML text must not get
 * them. With "allow-same-origin", such a page would have the origin of the app and could control the app.
 */
const SITES_MAY = 'allow-same-origin allow-modals allow-downloads allow-popups-to-escape-sandbox';

/**
 * Replaces a phone's web view with an iframe. This only works for sites that allow frames, and with these limits:
 * - No request headers can be added.
 * - The app can't stop a link from being opened.
 * - The app can't run scripts in the page.
 * Pages made for the app can still send messages, with `parent.postMessage` instead of `appPort.postMessage`. A phone's
 * web view reports links and titles by itself. In an iframe, the page must send them as an object with `link` or
 * `title`.
 */
export function webFrames(emit: (event: HostEvent) => void, mayFrame: NodeHost['mayFrame']): WebCalls {
  const frames = new Map<number, HTMLIFrameElement>();
  let lastNumber = 0;

  const frameOf = (web: number) => {
    const frame = frames.get(web);
    if (!frame) throw new HostError('refused', 'the web view is closed');
    return frame;
  };
  const check = async (page: WebPage) => {
    if ('url' in page && !(await mayFrame({ url: page.url })))
      throw new HostError('refused', 'the site shows itself in no frame');
  };
  const show = (web: number, page: WebPage) => {
    const frame = frameOf(web);
    if ('html' in page) {
      frame.srcdoc = page.html;
    } else {
      // The browser asks for the camera permission once for the whole app. After the user has scanned a code, any
      // framed site could use the camera. So only the registrar's own pages get this permission. They are recognised by
      // their request headers: the app adds several headers for them, and at most one for other sites.
      frame.allow = page.headers.length > 1 ? 'camera; microphone' : '';
      frame.src = page.url;
      emit({ type: 'web-title', web, title: new URL(page.url).host }); // the app can't read the page's real title
    }
  };

  const given = new Set<string>();
  /**
   * Stores the cookies for the sandbox server as cookies of this page. The browser also sends them to the sandbox
   * server, because both have the same host name.
   */
  const giveCookies = (cookies: WebView['cookies']) => {
    for (const { url, cookie } of cookies) {
      if (new URL(url).hostname !== location.hostname) continue;
      document.cookie = cookie.replace(/;\s*(?:httponly|secure|domain=[^;]*)/gi, '');
      given.add(cookie.split('=', 1)[0]!);
    }
  };
  /**
   * Deletes only the cookies that `giveCookies` has stored: other programs on this computer may use the same host name.
   */
  const deleteGivenCookies = () => {
    for (const name of given) document.cookie = `${name}=; Path=/; Max-Age=0`;
    given.clear();
  };

  addEventListener('message', ({ source, origin, data }: MessageEvent<unknown>) => {
    const [web] = [...frames].find(([, frame]) => source === frame.contentWindow) ?? [];
    const { link, title } = Object(data) as { readonly link?: unknown; readonly title?: unknown };
    if (!web) return;
    if (typeof data === 'string') emit({ type: 'web-message', web, origin, text: data });
    // The frame opens http and https links itself, so they are ignored here. The host must not open them for the page:
    // the host can reach addresses that the browser blocks for foreign pages.
    if (typeof link === 'string' && !isOfTheWeb(link)) emit({ type: 'web-link', web, url: link });
    if (typeof title === 'string') emit({ type: 'web-title', web, title });
  });

  return {
    openWeb: async ({ page, place, cookies }) => {
      await check(page);
      const web = ++lastNumber;
      const frame = document.createElement('iframe');
      frames.set(web, frame);
      frame.setAttribute('sandbox', 'html' in page ? MAY : `${MAY} ${SITES_MAY}`);
      giveCookies(cookies);
      frame.onload = () => {
        emit({ type: 'web-progress', web, percent: 100 });
        emit({ type: 'web-loaded', web, url: frame.src, canGoBack: false });
      };
      // The frame also covers dialogs of the app, like the web view on a phone.
      frame.style.cssText = 'position: fixed; z-index: 2; border: 0; background: #fff';
      put(frame, place);
      show(web, page);
      document.body.append(frame);
      return web;
    },
    loadWeb: async ({ web, page }) => {
      await check(page);
      show(web, page);
    },
    placeWeb: async ({ web, place }) => put(frameOf(web), place),
    runInWeb: async () => null,
    // Frames never send `web-permission`: the browser asks the user itself.
    allowInWeb: async () => undefined,
    closeWeb: async ({ web }) => {
      frames.get(web)?.remove();
      frames.delete(web);
      if (frames.size === 0) deleteGivenCookies();
    },
  };
}

const isOfTheWeb = (link: string): boolean => URL.canParse(link) && /^https?:$/.test(new URL(link).protocol);

function put(frame: HTMLIFrameElement, place: Parameters<Host['placeWeb']>[0]['place']): void {
  frame.hidden = !place;
  for (const [side, pixels] of Object.entries(place ?? {})) frame.style.setProperty(side, `${pixels}px`);
}
