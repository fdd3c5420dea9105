import { Cancelled } from '#/base/failure';
import { log } from '#/base/log';
import { parseWebUrl } from '#/base/own_hosts';
import { type Headers, host, HostError, type Rect, type WebEvent, type WebView } from '#/platform/host';
import { openUrl } from '#/platform/launcher';
import { state } from '#/state';
import { escapeHtml } from '#/ui';

/** All events of the web page, except its loading progress. */
export type EmbeddedPageEvent = Exclude<WebEvent, { readonly type: 'web-progress' }>;

interface EmbeddedPageSpec {
  readonly address: string;
  /**
   * HTML that a user has written, which is shown instead of the page at `address`. Its scripts run, but it gets no
   * cookies. Relative links in it refer to `address`.
   */
  readonly html?: string;
  /** Returns the headers and cookies for the web page. If it throws, the page doesn't open. */
  readonly access?: () => Promise<{ readonly headers: Headers; readonly cookies: WebView['cookies'] }>;
  readonly onEvent: (news: EmbeddedPageEvent) => unknown;
  /**
   * Called if the app can't show the page. If the host has refused the page, it is already open in the system's
   * browser.
   */
  readonly onRefused: () => void;
  readonly signal: AbortSignal;
}

/** A web page that the host shows on top of a `WebArea`. It opens as soon as the area has a position. */
export class EmbeddedPage {
  /** How much of the page has loaded, from 0 to 1. */
  @state accessor progress = 0;
  /** The number by which the host knows this web page. Undefined until the page opens, or if it can't be opened. */
  private web: Promise<number | undefined> | undefined;

  constructor(private readonly spec: EmbeddedPageSpec) {
    const { onEvent, signal } = spec;
    const hear = async (event: WebEvent) => {
      if (event.web !== (await this.web)) return;
      if (event.type === 'web-progress') this.progress = event.percent / 100;
      else await onEvent(event);
    };
    host.listen((event) => {
      if ('web' in event) void hear(event);
    }, signal);
    signal.addEventListener('abort', () => this.callHost((web) => host.closeWeb({ web })), { once: true });
  }

  async setBounds(place: Rect | null): Promise<void> {
    if (this.spec.signal.aborted) return;
    if (place) this.web ??= this.open(place);
    await this.callHost((web) => host.placeWeb({ web, place }));
  }

  load(url: string, headers: Headers): Promise<unknown> {
    return this.callHost((web) => host.loadWeb({ web, page: { url, headers } }));
  }

  /** Runs a script in the page and returns its result. Undefined if the host can't run scripts in pages. */
  run(script: string): Promise<unknown> {
    return this.callHost((web) => host.runInWeb({ web, script }));
  }

  /** Calls the host for this web page. Returns undefined if there is no page, or if it closes during the call. */
  async callHost<Answer>(job: (web: number) => Promise<Answer>): Promise<Answer | undefined> {
    const web = await this.web;
    if (web === undefined) return undefined;
    try {
      return await job(web);
    } catch (error) {
      if (this.spec.signal.aborted) return undefined;
      throw error;
    }
  }

  private async open(place: Rect): Promise<number | undefined> {
    const { address: url, html, access, onRefused } = this.spec;
    try {
      if (html !== undefined)
        return await host.openWeb({ page: { html: sandboxed(html, url) }, place, cookies: [] });
      if (parseWebUrl(url)) {
        const { headers = [], cookies = [] } = (await access?.()) ?? {};
        return await host.openWeb({ page: { url, headers }, place, cookies });
      }
    } catch (error) {
      // The desktop host refuses pages that forbid other pages to show them in a frame. They open in the system's
      // browser.
      if (error instanceof HostError && error.fault === 'refused') await openUrl(url);
      else if (!(error instanceof Cancelled)) log(error, 'error');
    }
    onRefused();
    return undefined;
  }
}

/**
 * Puts HTML into a sandboxed frame. Without the sandbox, a form in the HTML could open a page of the registrar's site,
 * and that page could use the user's session. In the sandbox, no page can do that.
 *
 * Relative links in the HTML refer to `baseUrl`. Without `<base>`, they would refer to the app's own address, and
 * scripts in the frame could read this address. On a computer, it contains the key with which the app calls its host.
 */
export const sandboxed = (html: string, baseUrl: string): string =>
  `<!doctype html>
    <base href="${escapeHtml(baseUrl)}">
    <meta name="viewport" content="width=device-width">
    <style>body { margin: 0 } iframe { position: fixed; width: 100%; height: 100%; border: 0 }</style>
    <iframe sandbox="allow-scripts allow-forms" srcdoc="${escapeHtml(html)}"></iframe>`;
