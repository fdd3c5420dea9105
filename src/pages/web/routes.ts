import { keys, type Key, link, maybe, text } from '#/navigation';

export interface WebviewRouteArgs {
  readonly url: string;
  /** In place of the document's own. */
  readonly title?: string | undefined;
  /** Whether the app proves itself to the site, and whether the user is signed in there: only ever on the registrar's own. */
  readonly setheader?: boolean | undefined;
  readonly setcookie?: boolean | undefined;
  /** Anything but nothing hides the button that loads again. */
  readonly noreload?: string | undefined;
  /** "1" closes the page when WeChat doesn't open. */
  readonly handlewechatopenfail?: string | undefined;
}

/** Without a clear word the page decides. */
const yesOrNo: Key<boolean | undefined> = {
  read: (found) => {
    if (/^(?:1|true)$/i.test(found ?? '')) return true;
    return /^(?:0|false)$/i.test(found ?? '') ? false : undefined;
  },
  write: (value) => (value === undefined ? null : String(Number(value))),
};

/** A page of the web inside the app. It hands back true when WeChat should open but isn't there. */
export const webview = link<WebviewRouteArgs, boolean>(
  '/app/webview',
  () => import('./webview_page'),
  keys({
    url: text,
    title: maybe,
    setheader: yesOrNo,
    setcookie: yesOrNo,
    noreload: maybe,
    handlewechatopenfail: maybe,
  }),
);
