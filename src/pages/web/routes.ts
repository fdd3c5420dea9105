import { internalRoute, linkRoute, namedParams, optionalText, type ParamCodec, text } from '#/navigation';

export interface WebviewRouteArgs {
  readonly url: string;
  /** Replaces the title of the web page. */
  readonly title?: string;
  /**
   * Whether requests contain data about the device (`setheader`), and whether the user is signed in on the web page
   * (`setcookie`). Both only work on the registrar's own sites.
   */
  readonly setheader?: boolean;
  readonly setcookie?: boolean;
  /** If this text isn't empty, the page has no reload button. */
  readonly noreload?: string;
  /**
   * "1" for payments with WeChat. If a link can't open the WeChat app, the page then closes with the result true. By
   * default, the page stays open.
   */
  readonly handlewechatopenfail?: string;
}

/** Reads "1" and "true" as true, "0" and "false" as false. Any other text is undefined: the page uses its defaults. */
const yesOrNo: ParamCodec<boolean | undefined> = {
  read: (found) => {
    if (/^(?:1|true)$/i.test(found ?? '')) return true;
    return /^(?:0|false)$/i.test(found ?? '') ? false : undefined;
  },
  write: (value) => (value === undefined ? null : String(Number(value))),
};

const load = () => import('./webview_page');

/**
 * Shows a web page inside the app. The page closes with true only in the case that `handlewechatopenfail` describes.
 */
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
 * Opens the web page on which the user confirms a sign-in. The address of this web page is secret, because anybody who
 * knows it could confirm the sign-in. So it is never a part of the app's own address.
 * When the user has confirmed, the web page returns to the app with a link to this path.
 */
export const signInVerify = internalRoute<WebviewRouteArgs, boolean>('/javascript/login_by_verify', load);
