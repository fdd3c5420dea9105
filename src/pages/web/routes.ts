import { keys, type Key, link, maybe, text } from '#/navigation';
import { soon } from '../unknown/routes';

/** Without a clear word the page decides. */
const yesOrNo: Key<boolean | undefined> = {
  read: (found) => {
    if (/^(?:1|true)$/i.test(found ?? '')) return true;
    return /^(?:0|false)$/i.test(found ?? '') ? false : undefined;
  },
  write: (value) => (value === undefined ? null : String(Number(value))),
};

/** A page of the web inside the app. It hands back true when WeChat should open but isn't there. */
export const webview = link(
  '/app/webview',
  soon<boolean>,
  keys({
    url: text,
    /** In place of the document's own. */
    title: maybe,
    /** Whether the app proves itself to the site, and whether the user is signed in there: only ever on the registrar's own. */
    setheader: yesOrNo,
    setcookie: yesOrNo,
    /** Anything but nothing hides the button that loads again. */
    noreload: maybe,
    /** "1" closes the page when WeChat doesn't open. */
    handlewechatopenfail: maybe,
  }),
);
