import { Cancelled, Failure } from '#/base/failure';
import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { settings } from '#/base/settings';
import { host } from '#/platform/host';

// Every captcha page defines these functions. `window` doesn't have them if the page defines them with `const`.
declare global {
  /** Configures the page. */
  function initConfig(config: object): void;
  /** Shows the unsolved captcha again. */
  function reset(): void;
}

/**
 * Runs inside the captcha page, before the page's own scripts. So it can't use anything that is defined outside this
 * function. `app` is the origin of the app.
 */
function install(app: string): void {
  const call = async (method: string, data: unknown) => {
    if (method === 'getSlideData') parent.postMessage({ getSlideData: data }, app);
  };
  Object.assign(window, { AppBridge: { call } });
  const configure = () => {
    // The page can't be configured without a width. It has none while another page of the app covers it.
    if (innerWidth === 0) return addEventListener('resize', configure, { once: true });
    // For example, `CAPTCHA_PAGE` leads to another page. The message waits, because the page may be reloading itself.
    if (typeof initConfig === 'undefined')
      return setTimeout(() => parent.postMessage({ hasFailed: true }, app), 1000);
    initConfig({
      apiEndpoint: new URL('.', location.href).href,
      width: innerWidth,
      height: 50,
      primaryColor: '#1F70EB',
      loadingColor: '#1F70EB',
    });
  };
  // The page can define `initConfig` in its own listeners for `load`, which run after this one.
  addEventListener('load', () => setTimeout(configure));
  addEventListener('message', ({ source }) => {
    if (source === parent) reset();
  });
}

/**
 * Loads the captcha page from `CAPTCHA_PAGE`. Returns its address for an iframe. The address is on the API's server, so
 * that the page can read the replies of the API.
 */
export async function loadCaptchaPage({ signal }: { readonly signal: AbortSignal }): Promise<string> {
  try {
    const headers = Object.entries({ accept: 'text/html', 'user-agent': navigator.userAgent });
    const limits = { connectMs: 30_000, silentMs: 60_000 };
    const { status, body } = await host.http(
      { method: 'GET', url: settings.CAPTCHA_PAGE, headers, ...limits },
      signal,
    );
    if (status !== 200) throw new Error(`The captcha page has the status ${status}`);
    const script = `<script>(${install.toString()})(${JSON.stringify(location.origin)})</script>`;
    // The script stands behind the doctype. Before it, the browser would ignore the doctype.
    const html = new TextDecoder()
      .decode(body)
      .replace(/^[^]*?<!doctype[^>]*>|^/i, (doctype) => doctype + script);
    return await host.showAtApi({ html });
  } catch (error) {
    if (signal.aborted) throw new Cancelled();
    log(error, 'error');
    throw new Failure(t('加载失败'));
  }
}
