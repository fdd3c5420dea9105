import { Interrupted } from '#/base/failure';
import { LOG } from '#/base/log';
import { webAddress } from '#/base/own_hosts';
import { type Headers, host, HostError, type Rect, type WebEvent, type WebView } from '#/platform/host';
import { openUrlString } from '#/platform/launcher';
import { state } from '#/state';

/** All that happens in it but its coming. */
export type WebNews = Exclude<WebEvent, { readonly type: 'web-progress' }>;

interface ShownWebSpec {
  readonly address: string;
  /** What goes along to the site, when it is known. Who fails here shows nothing. */
  readonly manner?: () => Promise<{ readonly headers: Headers; readonly cookies: WebView['cookies'] }>;
  readonly take: (news: WebNews) => unknown;
  /** The host can't show it: the system's browser may have it instead. */
  readonly onRefused: () => void;
  readonly until: AbortSignal;
}

/** A page of the web that the host lays over a `WebArea`, as soon as that has a place. */
export class ShownWeb {
  /** How much of the page has come, from 0 to 1. */
  @state accessor progress = 0;
  /** The host's number for it. */
  private web: Promise<number | undefined> | undefined;

  constructor(private readonly spec: ShownWebSpec) {
    const { take, until } = spec;
    const hear = async (event: WebEvent) => {
      if (event.web !== (await this.web)) return;
      if (event.type === 'web-progress') this.progress = event.percent / 100;
      else await take(event);
    };
    host.listen((event) => {
      if ('web' in event) void hear(event);
    }, until);
    until.addEventListener('abort', () => this.ask((web) => host.closeWeb({ web })), { once: true });
  }

  async put(place: Rect | null): Promise<void> {
    if (this.spec.until.aborted) return;
    if (place) this.web ??= this.open(place);
    await this.ask((web) => host.placeWeb({ web, place }));
  }

  load(url: string, headers: Headers): Promise<unknown> {
    return this.ask((web) => host.loadWeb({ web, page: { url, headers } }));
  }

  /** Answers what the script gives; nothing where no script reaches into pages. */
  run(script: string): Promise<unknown> {
    return this.ask((web) => host.runInWeb({ web, script }));
  }

  /** Asks the host to do something with the page, if there is one. It may go while the host is at it. */
  async ask<Answer>(job: (web: number) => Promise<Answer>): Promise<Answer | undefined> {
    const web = await this.web;
    if (web === undefined) return undefined;
    try {
      return await job(web);
    } catch (error) {
      if (this.spec.until.aborted) return undefined;
      throw error;
    }
  }

  private async open(place: Rect): Promise<number | undefined> {
    const { address: url, manner, onRefused } = this.spec;
    try {
      if (webAddress(url)) {
        const { headers = [], cookies = [] } = (await manner?.()) ?? {};
        return await host.openWeb({ page: { url, headers }, place, cookies });
      }
    } catch (error) {
      // A desk shows only what lets itself be framed.
      if (error instanceof HostError && error.fault === 'refused') await openUrlString(url);
      else if (!(error instanceof Interrupted)) LOG(error, 'error');
    }
    onRefused();
    return undefined;
  }
}
