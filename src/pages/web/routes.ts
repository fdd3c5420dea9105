import { internalRoute, linkRoute, namedParams, optionalText, type ParamCodec, text } from '#/navigation';

export interface WebviewRouteArgs {
  readonly url: string;
  /** In place of the document's own. */
  readonly title?: string;
  /** Whether the app proves itself to the site, and whether the user is signed in there: only ever on the registrar's own. */
  readonly setheader?: boolean;
  readonly setcookie?: boolean;
  /** Anything but nothing hides the button that loads again. */
  readonly noreload?: string;
  /** "1" closes the page when WeChat doesn't open. */
  readonly handlewechatopenfail?: string;
}

/** Without a clear word the page decides. */
const yesOrNo: ParamCodec<boolean | undefined> = {
  read: (found) => {
    if (/^(?:1|true)$/i.test(found ?? '')) return true;
    return /^(?:0|false)$/i.test(found ?? '') ? false : undefined;
  },
  write: (value) => (value === undefined ? null : String(Number(value))),
};

const load = () => import('./webview_page');

/** A page of the web inside the app. It hands back true when WeChat should open but isn't there. */
export const webview = linkRoute<WebviewRouteArgs, boolean>(
  '/app/webview',
  load,
  namedParams({
    url: text,
    title: optionalText,
    setheader: yesOrNo,
    setcookie: yesOrNo,
    noreload: optionalText,
    handlewechatopenfail: optionalText,
  }),
);

/**
 * The one on which the user confirms a sign-in. Its own address would do in a stranger's hands, so it stands in none of
 * ours; the link under this path that it ends with comes back to the app.
 */
export const signInVerify = internalRoute<WebviewRouteArgs, boolean>('/javascript/login_by_verify', load);
