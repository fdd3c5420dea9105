import { Cancelled } from '#/base/failure';
import { log } from '#/base/log';
import { parseWebUrl } from '#/base/own_hosts';
import { type Headers, host, HostError, type Rect, type WebEvent, type WebView } from '#/platform/host';
import { openUrl } from '#/platform/launcher';
import { state } from '#/state';

/** All that happens in it but its coming. */
export type EmbeddedPageEvent = Exclude<WebEvent, { readonly type: 'web-progress' }>;

interface EmbeddedPageSpec {
  readonly address: string;
  /** What goes along to the site, when it is known. Who fails here shows nothing. */
  readonly access?: () => Promise<{ readonly headers: Headers; readonly cookies: WebView['cookies'] }>;
  readonly onEvent: (news: EmbeddedPageEvent) => unknown;
  /** The host can't show it: the system's browser may have it instead. */
  readonly onRefused: () => void;
  readonly signal: AbortSignal;
}

/** A page of the web that the host lays over a `WebArea`, as soon as that has a place. */
export class EmbeddedPage {
  /** How much of the page has come, from 0 to 1. */
  @state accessor progress = 0;
  /** The host's number for it. */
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

  /** Answers what the script gives; nothing where no script reaches into pages. */
  run(script: string): Promise<unknown> {
    return this.callHost((web) => host.runInWeb({ web, script }));
  }

  /** Asks the host to do something with the page, if there is one. It may go while the host is at it. */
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
    const { address: url, access, onRefused } = this.spec;
    try {
      if (parseWebUrl(url)) {
        const { headers = [], cookies = [] } = (await access?.()) ?? {};
        return await host.openWeb({ page: { url, headers }, place, cookies });
      }
    } catch (error) {
      // A desk shows only what lets itself be framed.
      if (error instanceof HostError && error.fault === 'refused') await openUrl(url);
      else if (!(error instanceof Cancelled)) log(error, 'error');
    }
    onRefused();
    return undefined;
  }
}
