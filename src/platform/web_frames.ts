import type { NodeHost } from './browser_calls';
import { type Host, HostError, type HostEvent, type WebPage, type WebView } from './host';

type WebCalls = Pick<Host, 'openWeb' | 'loadWeb' | 'placeWeb' | 'runInWeb' | 'allowInWeb' | 'closeWeb'>;

/** Never "allow-top-navigation": a page that takes the whole window could look like the app. */
const MAY = 'allow-scripts allow-forms allow-popups';
/** What has no address would share the app's own origin, and reach into the app. */
const SITES_MAY = 'allow-same-origin allow-modals allow-downloads allow-popups-to-escape-sandbox';

/**
 * A frame is what a browser has for a web view, for the sites that allow it. It sends no headers of its own, its links go
 * where they lead, and no script reaches into a foreign page; pages made for the app still talk to it, with `parent` in
 * place of `appPort`, and send it `{ link }` or `{ title }` where a web view would have seen it.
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
      frame.srcdoc = `<base href="${encodeURI(page.baseUrl)}">${page.html}`;
    } else {
      // The browser asks for the whole app, so whoever has let it scan a code would be filmed by any site. Only to the
      // registrar's own does the app make itself known by headers.
      frame.allow = page.headers.length > 1 ? 'camera; microphone' : '';
      frame.src = page.url;
      emit({ type: 'web-title', web, title: new URL(page.url).host }); // its own can't be read
    }
  };

  const given = new Set<string>();
  /**
   * The sandbox has the same host as this page, so it gets its cookies. Those of an earlier page go, for somebody else may
   * be signed in by now; and only those, for other programs of the desk have this host too.
   */
  const giveCookies = (cookies: WebView['cookies']) => {
    for (const name of given) document.cookie = `${name}=; Path=/; Max-Age=0`;
    given.clear();
    for (const { url, cookie } of cookies) {
      if (new URL(url).hostname !== location.hostname) continue;
      document.cookie = cookie.replace(/;\s*(?:httponly|secure|domain=[^;]*|samesite=[^;]*)/gi, '');
      given.add(cookie.split('=', 1)[0]!);
    }
  };

  addEventListener('message', ({ source, origin, data }: MessageEvent<unknown>) => {
    const [web] = [...frames].find(([, frame]) => source === frame.contentWindow) ?? [];
    const { link, title } = Object(data) as { readonly link?: unknown; readonly title?: unknown };
    if (!web) return;
    if (typeof data === 'string') emit({ type: 'web-message', web, origin, text: data });
    // A page leads to others of the web by itself. The host must not: it reaches what the browser keeps foreign pages from.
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
      // Over dialogs too, as on a phone.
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
    // No frame asks the app.
    allowInWeb: async () => undefined,
    closeWeb: async ({ web }) => {
      frames.get(web)?.remove();
      frames.delete(web);
      if (frames.size === 0) giveCookies([]);
    },
  };
}

const isOfTheWeb = (link: string): boolean => URL.canParse(link) && /^https?:$/.test(new URL(link).protocol);

function put(frame: HTMLIFrameElement, place: Parameters<Host['placeWeb']>[0]['place']): void {
  frame.hidden = !place;
  for (const [side, pixels] of Object.entries(place ?? {})) frame.style.setProperty(side, `${pixels}px`);
}
