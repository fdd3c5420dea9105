import { Cancelled } from '#/base/failure';
import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { parseWebUrl } from '#/base/own_hosts';
import { orEmpty, record, text } from '#/base/record';
import { payoutLink } from '#/base/web_links';
import { page, PageLogic } from '#/navigation';
import { playAlert } from '#/platform/alert';
import { host, type WebDevice } from '#/platform/host';
import { openUrl } from '#/platform/launcher';
import { handleDeepLink, signsInOnWeb } from '#/services/deep_links';
import { EmbeddedPage, type EmbeddedPageEvent } from '#/services/embedded_page';
import { requestCameraPermission, requestMicrophonePermission } from '#/services/permissions';
import { state } from '#/state';
import { Button, Icon, Page, showConfirm, WebArea, WebTitle } from '#/ui';
import { iconReload } from '#/ui/pictures';
import { APP_BRIDGE } from './app_bridge';
import type { WebviewRouteArgs } from './routes';
import { cookiesFor, decide, headersFor, isForeign, isServed } from './web_rules';

/** Returns the address to load first. Empty if the web view may not show it. */
function first(url: string): string {
  const way = decide(url);
  return way.to === 'page' ? way.address : '';
}

/**
 * Asks the user before a page signs them in on another device, which could belong to a stranger. It asks every time,
 * whether a link, a message or a scanned code has opened the page.
 */
const agreesToSignIn = (): Promise<boolean> =>
  showConfirm(t('有链接请求在网站上登录您的账户，若非您本人操作请取消。'), { ok: t('继续登录') });

/**
 * The open web pages. They share their cookies. So a foreign page is never open together with a page that has the
 * user's session: see `isForeign`.
 */
const openPages = new Set<WebviewLogic>();

/** Shows a web page. The host displays it, and this class decides what the page may do. */
export class WebviewLogic extends PageLogic<WebviewRouteArgs, boolean> {
  @state accessor title = this.args.title ?? '';
  /** The address of the web page that is shown or loading. */
  private address = first(this.args.url);
  /** The address of the web page that is shown. Empty until the first one has loaded. */
  private shownAddress = '';
  private canGoBack = false;
  /** Whether links to foreign sites stay in the web view, because a payment or a payout continues there. */
  private readonly isPayment = this.args.handlewechatopenfail === '1' || this.args.url === payoutLink();
  private readonly isForeign = !this.isPayment && isForeign(this.address);
  readonly web = new EmbeddedPage({
    address: this.address,
    access: async () => {
      if (signsInOnWeb(this.address) && !(await this.whileOpen(agreesToSignIn)())) throw new Cancelled();
      if (this.isForeign && openPages.size > 1) {
        await this.whileOpen(openUrl)(this.address);
        throw new Cancelled();
      }
      const [headers, cookies] = await Promise.all([
        headersFor(this.address, this.args),
        cookiesFor(this.address, this.args),
      ]);
      if (cookies.length > 0) for (const page of openPages) if (page.isForeign) page.close();
      return { headers, cookies };
    },
    onEvent: (event) => this.take(event),
    onRefused: () => this.close(),
    signal: this.closeSignal,
  });

  override onOpen(): void {
    openPages.add(this);
    this.closeSignal.addEventListener('abort', () => openPages.delete(this));
  }

  /** Goes back in the history of the web page before the page itself closes. */
  override canLeave(): boolean {
    if (!this.canGoBack) return true;
    void this.web.run('history.back()');
    return false;
  }

  async load(address = this.address): Promise<void> {
    this.address = address;
    await this.web.load(address, await headersFor(address, this.args));
  }

  private async take(event: EmbeddedPageEvent): Promise<void> {
    switch (event.type) {
      case 'web-title':
        this.title = this.args.title || event.title;
        break;
      case 'web-loaded':
        this.canGoBack = event.canGoBack;
        // On an error page, the reload button loads the address that has failed.
        if (parseWebUrl(event.url)) this.address = this.shownAddress = event.url;
        if (isServed(event.url)) await this.web.run(APP_BRIDGE);
        break;
      case 'web-failed':
        log(`加载报错: ${placeOf(event.url)}, 状态码=${event.status ?? ''}, 描述=${event.message}`, 'error');
        break;
      case 'web-link':
        await this.follow(event.url, event.isRedirect);
        break;
      case 'web-download':
        if (!this.hidden && parseWebUrl(event.url)) await this.whileOpen(openUrl)(event.url);
        break;
      case 'web-message':
        if (isServed(event.origin)) await this.whileOpen(serve)(event.text);
        break;
      case 'web-permission': {
        const { question, origin } = event;
        const devices = await this.whileOpen(allowed)(origin, event.devices);
        await this.web.callHost((web) => host.allowInWeb({ web, question, devices }));
      }
    }
  }

  private async follow(link: string, isRedirect = false): Promise<void> {
    // If no page is loading, the redirect comes from a form. The registrar's pages send forms to banks. A bank's page
    // doesn't work in another browser, because its cookies are in this web view.
    const isFromForm = isRedirect && this.address === this.shownAddress;
    const way = decide(link, this.isPayment || isFromForm ? undefined : this.address);
    if (way.to === 'page') {
      const isNew = signsInOnWeb(way.address) && !signsInOnWeb(this.address);
      if (!isNew || (!this.hidden && (await this.whileOpen(agreesToSignIn)()))) await this.load(way.address);
    }
    // If another page covers this web page, the web page can still load pages in its own web view. But it can't open or
    // close anything else. Otherwise, it could close the page above it, or open a page just when the user taps.
    if (this.hidden) return;
    if (way.to === 'app') await handleDeepLink(way.address);
    if (way.to !== 'system') return;
    // The link can be a redirect. Then the reload button must not follow it again.
    if (this.shownAddress) this.address = this.shownAddress;
    const opened = await this.whileOpen(openUrl)(way.address);
    if (/^weixin:/i.test(way.address)) {
      if (opened) this.close();
      else if (this.args.handlewechatopenfail === '1') this.close(true);
    } else if (!this.shownAddress && parseWebUrl(way.address)) this.close();
  }
}

/** Returns the part of an address that may be logged: without the query, which can contain secrets. */
const placeOf = (address: string): string => {
  const { host: site = '', pathname = '' } = parseWebUrl(address) ?? {};
  return site + pathname;
};

const Call = record({ method: text, data: orEmpty(record({ url: text })) });

async function serve(message: string): Promise<void> {
  const { method, data } = orEmpty(Call)(message);
  log(`AppBridge: ${method}`);
  if (method === 'new_message') return playAlert();
  if (method === 'download' && parseWebUrl(data.url)) await openUrl(data.url, 'externalApplication');
}

const DEVICES = { camera: requestCameraPermission, microphone: requestMicrophonePermission };

/**
 * Asks the user about each device that a web page wants to use, such as the camera. Returns the devices that the user
 * has allowed.
 */
async function allowed(origin: string, devices: readonly WebDevice[]): Promise<readonly WebDevice[]> {
  const site = parseWebUrl(origin)?.host ?? '';
  const granted: WebDevice[] = [];
  for (const device of site ? devices : []) {
    const question =
      device === 'camera'
        ? t('{site}请求使用您的相机，是否允许？', { site })
        : t('{site}请求使用您的麦克风，是否允许？', { site });
    if ((await showConfirm(question, { ok: t('允许') })) && (await DEVICES[device]())) granted.push(device);
  }
  return granted;
}

export default page(WebviewLogic, function WebviewPage({ logic }) {
  return (
    <Page
      title={<WebTitle title={logic.title} onClose={() => logic.close()} />}
      end={
        !logic.args.noreload && (
          <Button variant="bare" onTap={() => logic.load()} label={t('刷新')}>
            <Icon of={iconReload} color="var(--primary)" />
          </Button>
        )
      }
    >
      <WebArea progress={logic.web.progress} onPlace={(place) => logic.web.setBounds(place)} />
    </Page>
  );
});
