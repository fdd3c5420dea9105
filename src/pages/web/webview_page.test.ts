/*
 * Tests what the app does when a web page loads, follows links, sends messages or asks for
 * devices. Some functions of the host are replaced: they write each call to `done`, and `happen`
 * delivers events as if they came from the web view. A test usually calls `opened`, sends events
 * through `after` and compares the record. `opened` resets the pages and the record, but not the
 * sign-in or the host. The last test makes `openWeb` fail for good, so it must stay last.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { loadSettings, settings } from '#/base/settings';
import { stack } from '#/navigation';
import { type Host, HostError, type HostEvent, type WebEvent } from '#/platform/host';
import { user } from '#/services/user';
import { readSettings } from '../../../host/settings';
import type { Sandbox } from '../../../sandbox/sandbox';
import { openSignedInDevice } from '../../../tests/device';
import { mockDialogs } from '../../../tests/mock_dialogs';
import { openPage, PAGE, waitForPage } from '../../../tests/open_page';
import { rememberSignIn } from '../../../tests/remember_sign_in';
import { SettlementAccount } from '../settlement/settlement_account';
import { tab } from '../start/routes';
import type { WebviewRouteArgs } from './routes';
import { WebviewLogic } from './webview_page';

const PLACE = { left: 0, top: 56, width: 390, height: 700 };
const OWN = 'https://m.korvan.example';
const CHAT = 'https://chat.example';
const FOREIGN = 'https://evil.example';

let host: Host;
let sandbox: Sandbox;
let done: string[] = [];
/**
 * Set when the app calls `host.listen`. No event can be sent before that.
 */
let happen: (event: HostEvent) => void;
/**
 * A timer fires only after the queued promise callbacks, including those they add. So chains of
 * promises are finished by then, as long as nothing in them waits for a timer itself.
 */
const settled = () => new Promise((over) => setTimeout(over));

beforeAll(async () => {
  ({ host, sandbox } = await openSignedInDevice());
  loadSettings({ ...readSettings('korvan'), API_URL: 'https://api.korvan.example/', CHAT_URL: `${CHAT}/` });
  Object.assign(host, {
    listen: (take) => (happen = take),
    // `push` returns the new length, which is at least 1, so the result is 7, the number of the
    // web view. `after` sends its events with the same number. Pages that are open together all
    // get 7.
    openWeb: async () => done.push('shown') && 7,
    loadWeb: async ({ page }) => void done.push(`load ${'url' in page ? page.url : ''}`),
    closeWeb: async () => void done.push('taken away'),
    runInWeb: async ({ script }) => void done.push(script.startsWith('history') ? script : 'bridge'),
    allowInWeb: async ({ devices }) => void done.push(`allowed ${devices.join()}`),
    // Returns false for WeChat links, like a device on which WeChat can't be opened.
    openUrl: async ({ url }) => !!done.push(`system ${url}`) && !url.startsWith('weixin:'),
  } satisfies Partial<Host>);
});
afterAll(() => sandbox.stop());

/** Opens a web page in the app. From then on, `done` lists what the app does. */
async function opened(args: Partial<WebviewRouteArgs> = {}) {
  stack.close(() => true);
  // Closing the old pages also writes to `done`. Without this wait, their entries would end up in
  // the record of the new page.
  await settled();
  done = [];
  const { logic, left } = openPage(WebviewLogic, { url: `${OWN}/a`, ...args });
  void left.then((result) => done.push(`left with ${String(result)}`));
  await logic.web.setBounds(PLACE);
  return logic;
}

/** Sends an event of the web page to the app, and returns what the app does. */
async function after(event: Omit<WebEvent, 'web'>): Promise<string> {
  done = [];
  happen({ ...event, web: 7 } as WebEvent);
  await settled();
  return done.join(', ');
}

test('only the registrar’s web pages can call functions of the app', async () => {
  // The answers are used in order: yes to the camera, no to the microphone. The third would be a
  // yes for the origin "null", so the empty result at the end shows that nobody was asked.
  const said = mockDialogs(true, false, true);
  await opened();
  const ask = (origin: string, method: string, url?: string) =>
    after({ type: 'web-message', origin, text: JSON.stringify({ method, data: { url } }) } as WebEvent);
  expect(await ask(OWN, 'download', 'https://a.cn/b.zip')).toBe('system https://a.cn/b.zip');
  expect(await ask(CHAT, 'download', 'https://a.cn/b.zip')).toBe('system https://a.cn/b.zip');
  expect(await ask(FOREIGN, 'download', 'https://a.cn/b.zip')).toBe('');
  expect(await ask('null', 'download', 'https://a.cn/b.zip')).toBe('');
  expect(await ask(OWN, 'download', 'file:///etc/hosts')).toBe('');
  expect(await after({ type: 'web-message', origin: OWN, text: '{broken' } as WebEvent)).toBe('');

  const loaded = (url: string) => after({ type: 'web-loaded', url, canGoBack: false } as WebEvent);
  expect(await loaded(`${OWN}/a`)).toBe('bridge');
  expect(await loaded(`${FOREIGN}/a`)).toBe('');
  expect(await after({ type: 'web-download', url: 'intent://x' } as WebEvent)).toBe('');

  const devices = ['camera', 'microphone'];
  const wish = { type: 'web-permission', question: 1, origin: FOREIGN, devices } as unknown as WebEvent;
  expect(await after(wish), 'the user is asked about each device').toBe('allowed camera');
  expect(said[0]).toContain('evil.example');
  // The host still gets an answer, with an empty list of devices. That leaves the space at the end
  // of the text.
  expect(await after({ ...wish, origin: 'null' } as WebEvent)).toBe('allowed ');
});

test('a link on a web page opens in the web view or in another app, but never runs a script', async () => {
  const follow = (url: string) => after({ type: 'web-link', url } as WebEvent);
  await opened({ handlewechatopenfail: '1' });
  expect(await follow('http://www.korvan.example/?a=http://b.cn')).toBe(
    'load https://www.korvan.example/?a=http://b.cn',
  );
  expect(await follow('tel:10086')).toBe('system tel:10086');
  expect(await follow('javascript:alert(1)')).toBe('');
  expect(await follow('weixin://pay')).toBe('system weixin://pay, taken away, left with true');
  await opened();
  expect(await follow('weixin://pay'), 'without handlewechatopenfail the page stays open').toBe(
    'system weixin://pay',
  );
});

test("a link from the registrar's site to a foreign site opens in the system's browser, except for payments and the customer service", async () => {
  const follow = (url: string, isRedirect = false) =>
    after({ type: 'web-link', url, isRedirect } as WebEvent);
  const show = (url: string) => after({ type: 'web-loaded', url, canGoBack: false } as WebEvent);
  const PAYMENT = `https://${settings.WECHAT_PAY_HOST}`;
  const BANK = 'https://bank.example';

  const logic = await opened();
  await show(`${OWN}/a`);
  expect(await follow(`${FOREIGN}/`)).toBe(`system ${FOREIGN}/`);
  expect(await follow(`${CHAT}/`)).toBe(`load ${CHAT}/`);
  // The chat page is loading but not shown yet, so this redirect doesn't count as one from a form.
  // It stays in the web view because it comes from the chat's address, which isn't the registrar's
  // own site.
  expect(await follow(`${BANK}/chat`, true), 'the customer service redirects').toBe(`load ${BANK}/chat`);
  await show(`${OWN}/a`);
  expect(await follow(`${OWN}/away`)).toBe(`load ${OWN}/away`);
  expect(await follow(`${FOREIGN}/`, true), 'a redirect').toBe(`system ${FOREIGN}/`);
  // `/away` was loading when it redirected. Opening the browser sets the address back to the shown
  // page; otherwise a reload would follow the redirect again.
  await logic.load();
  expect(done.at(-1), 'the reload button loads the visible page').toBe(`load ${OWN}/a`);
  await show(`${OWN}/a`);
  // Here the loading and the shown address are the same, so the redirect must come from a form.
  expect(await follow(`${BANK}/pay`, true), 'a bank redirects after a form').toBe(`load ${BANK}/pay`);

  for (const url of [`${PAYMENT}/`, `${BANK}/a`, `${BANK}/b`, `${OWN}/paid`]) {
    expect(await follow(url), 'payment pages lead to each other and back').toBe(`load ${url}`);
    await show(url);
  }

  await opened();
  const closed = `system ${FOREIGN}/, taken away, left with undefined`;
  // This isn't a web address, so the page still counts as having shown nothing. It closes once the
  // link is open in the browser, because it would stay empty.
  await show('about:blank');
  expect(await follow(`${FOREIGN}/`), 'a page that redirects before it has loaded').toBe(closed);
  await opened({ handlewechatopenfail: '1' });
  expect(await follow(`${BANK}/`), 'a payment').toBe(`load ${BANK}/`);
  stack.close(() => true);
  void new SettlementAccount(PAGE).settleAtHanlo();
  await (await waitForPage(WebviewLogic)).web.setBounds(PLACE);
  expect(await follow(`${BANK}/`, true), 'a payout').toBe(`load ${BANK}/`);
});

test("a foreign page is never open together with a web page that has the user's session", async () => {
  // `cookiesFor` must return cookies here, because only a page that gets some closes the foreign
  // pages.
  await rememberSignIn(sandbox);
  user.isSignedIn = true;
  await opened({ url: `${FOREIGN}/a` });
  expect(done).toEqual(['shown']);
  // Unlike `opened`, this leaves the other pages open and doesn't record when its own page closes.
  const open = async (args: WebviewRouteArgs) => {
    const { logic } = openPage(WebviewLogic, args);
    await logic.web.setBounds(PLACE);
    await settled();
  };
  await open({ url: `${OWN}/a` });
  expect(done, 'the foreign page closes first').toEqual([
    'shown',
    'taken away',
    'left with undefined',
    'shown',
  ]);
  expect(stack.entries).toHaveLength(1);

  done = [];
  // The registrar's page is already open, so the foreign one goes to the browser, and its own
  // entry leaves the stack.
  await open({ url: `${FOREIGN}/a` });
  expect(done).toEqual([`system ${FOREIGN}/a`]);
  expect(stack.entries).toHaveLength(1);
  for (const url of [`${CHAT}/`, `${OWN}/b`]) await open({ url });
  await open({ url: 'https://bank.example/', handlewechatopenfail: '1' });
  expect(stack.entries).toHaveLength(4);
});

test('before the app opens a link that signs the user in on a computer, it asks the user for permission', async () => {
  // The first answer refuses the link and the second accepts it. The reload uses none, because the
  // page's address already signs in. The last two answers are for pages that open directly with
  // such an address.
  const said = mockDialogs(false, true, false, true);
  const url = `${OWN}/user_zh/smlogin_sao?token=7`;
  await opened({ url: `${FOREIGN}/a` });
  const signIn = () => after({ type: 'web-link', url } as WebEvent);
  expect(await signIn()).toBe('');
  expect(await signIn()).toBe(`load ${url}`);
  expect(await signIn(), 'the page that signs in can reload without another question').toBe(`load ${url}`);
  expect(said).toHaveLength(2);

  await opened({ url: `${OWN}/?s=/user_zh/smlogin%5Fsao&token=7&a=%ff` });
  expect(done, 'also with escaped characters in the address').toEqual(['left with undefined']);
  await opened({ url });
  expect(done).toEqual(['shown']);
  expect(said).toHaveLength(4);
});

test('a web page that is covered by another page can’t open or close pages or start other apps', async () => {
  await opened();
  let above = 'open';
  // The promise resolves when the covering page closes, so waiting for it here would block the
  // test.
  void stack.show('page', () => undefined, tab.path).then(() => (above = 'closed'));
  for (const url of ['korvan://app/javascript/close_page', 'korvan://app/app/shop', 'tel:10086'])
    expect(await after({ type: 'web-link', url } as WebEvent)).toBe('');
  expect(await after({ type: 'web-download', url: `${FOREIGN}/a.apk` } as WebEvent)).toBe('');
  expect([above, stack.page!.path]).toEqual(['open', tab.path]);
  // A web page can open links in its own web view even while another page covers it.
  expect(await after({ type: 'web-link', url: `${OWN}/b` } as WebEvent)).toBe(`load ${OWN}/b`);
});

test('the back gesture first goes back in the history of the web page', async () => {
  const logic = await opened();
  expect(logic.canLeave()).toBe(true);
  await after({ type: 'web-loaded', url: `${FOREIGN}/b`, canGoBack: true } as WebEvent);
  expect(logic.canLeave()).toBe(false);
  await settled();
  expect(done).toEqual(['history.back()']);
  await logic.load();
  expect(done.at(-1)).toBe(`load ${FOREIGN}/b`);
  await logic.load(`${FOREIGN}/broken`);
  // The error page has no web address, so it doesn't replace the address that failed.
  await after({ type: 'web-loaded', url: 'chrome-error://chromewebdata/', canGoBack: true } as WebEvent);
  await logic.load();
  expect(done, 'the reload button tries the failed page again').toEqual([`load ${FOREIGN}/broken`]);
});

test("if the app can't open its web view, the web page opens in the browser of the device instead", async () => {
  // Replaces the function on the shared host and is never undone.
  host.openWeb = async () => {
    throw new HostError('refused');
  };
  await opened({ url: FOREIGN });
  await settled();
  expect(done).toEqual([`system ${FOREIGN}`, 'left with undefined']);
  // `first` returns an empty address for a local file, so there is nothing to hand to the browser
  // and the page just closes.
  await opened({ url: 'file:///etc/hosts' });
  await settled();
  expect(done).toEqual(['left with undefined']);
});
