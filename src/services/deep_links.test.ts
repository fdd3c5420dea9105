import { beforeEach, expect, test, vi } from 'vitest';
import { loadSettings } from '#/base/settings';
import { type LayerKind, routes, setGuard, stack } from '#/navigation';
import { type Host, type HostEvent, setHost } from '#/platform/host';
import { readSettings } from '../../host/settings';
import { mockDialogs } from '../../tests/mock_dialogs';
import { stubPages } from '../../tests/stub_pages';
import { handleDeepLink } from './deep_links';
import { handleExternalEvents } from './external_events';
import { user } from './user';

// Registers the routes of all pages, so that links can open them.
import.meta.glob('../pages/*/routes.ts', { eager: true });

/**
 * Each line contains a user, a link, and what the link opens. A member is signed in, a guest isn't, and a visitor
 * hasn't accepted the privacy policy. "system" means the system's browser, and "asked" means that the app asks the user
 * first.
 */
const LINKS = `
  member  korvan://app/app/user/domain/my_domains?data=2       /app/user/domain/my_domains?data=2
  guest   korvan://app/app/user/domain/my_domains?data=2       /app/sign_in
  visitor korvan://app/app/user/domain/my_domains?data=2       consent
  member  SORVI://m.sorvi.example/app/shop?dpid=7              /app/shop?dpid=7
  member  https://m.korvan.example/one_price/detail?id=7       /app/domain_price/detail?data=7
  member  https://www.sorvi.example/auction/details            /app/domain_bidding/detail?data=
  guest   korvan://app/app/tab/app/mine                        /app/tab/app/mine
  guest   korvan://app/app/tab/app/user/message                /app/sign_in

  member  korvan://app/mine/domain/renew?ym=a.cn%26x%3D1%23    /app/user/domain/renew_domain?data=a.cn%26x%3D1%23
  member  korvan://app/mine/domain/into?ym="],"x":["           /app/user/domain/into?data=%7B%22domains%22%3A%5B%22%5C%22%5D%2C%5C%22x%5C%22%3A%5B%5C%22%22%5D%2C%22isBatch%22%3Afalse%7D
  member  korvan://app/mine/domain/into_batch?ym=a.cn          /app/user/domain/into?data=%7B%22domains%22%3A%5B%22a.cn%22%5D%2C%22isBatch%22%3Atrue%7D
  member  korvan://app/one_price/shop?dpid=7%26dpurl%3Dx       /app/shop?dpid=7%26dpurl%3Dx&dpurl=
  member  korvan://app/javascript/copy?id=%3Cb%3E              copied <b>
  member  korvan://app/app/user/wapLogin?token=a%26b           /app/webview?url=https://api.korvan.example/user_zh/smlogin_sao?token=a%26b&setheader=1&setcookie=1
  visitor korvan://app/app/user/wapLogin?token=a               consent

  member  korvan://app/app/webview?url=https://evil.example/&setheader=1&setcookie=1      system https://evil.example/
  member  korvan://app/app/webview?url=https://korvan.example@evil.example/               system https://korvan.example@evil.example/
  member  korvan://app/app/webview?url=https://korvan.example.evil.example/               system https://korvan.example.evil.example/
  member  korvan://app/app/webview?url=https://m.korvan.example/a&setcookie=1             /app/webview?url=https://m.korvan.example/a
  member  korvan://app/app/webview?url=javascript:alert(1)                                nothing
  member  korvan://app/app/webview?url=file:///etc/hosts                                  nothing
  member  korvan://app/app/webview                                                        nothing
  member  https://evil.example/app/user/domain/my_domains                                 system https://evil.example/app/user/domain/my_domains
  member  https://m.korvan.example.evil.example/app/shop                                  system https://m.korvan.example.evil.example/app/shop

  member  korvan://app/javascript/login_by_verify?uid=7&token=x      asked
  guest   korvan://app/javascript/login_by_verify                    asked
  member  korvan://app/javascript/close_page                         nothing
  member  korvan://app/app/user/operate_protect/remove/../../shop    404
  member  korvan://app/app/domain/register/result?data=["a.cn"]      nothing
  member  korvan://app/app/splash                                    nothing
  member  korvan://app//app/shop                                     404
  member  korvan://app/https://evil.example                          404
  member  korvan://app/constructor                                   404
  member  korvan://app/%E0%A4%A                                      404
  member  korvan://                                                  nothing
  member  korvan://app                                               nothing
  member  korvan://app/?from=sms                                     nothing
  member  https://m.korvan.example                                   nothing
  member  korvan:///app/shop?dpid=7                                  /app/shop?dpid=7
  member  korvan:app/shop                                            nothing
  member  javascript:alert(1)                                        nothing
  member  intent://app/#Intent;end                                   nothing
  member  %                                                          nothing
`;

let seen: string;
let happen: (event: HostEvent) => void;

beforeEach(() => {
  stubPages();
  loadSettings({ ...readSettings('korvan'), API_URL: 'https://api.korvan.example/' });
  setHost({
    openUrl: async ({ url }) => !!(seen = `system ${url}`),
    listen: (take) => (happen = take),
  } as Partial<Host> as Host);
  vi.stubGlobal('navigator', {
    clipboard: { writeText: async (text: string) => void (seen = `copied ${text}`) },
  });
  stack.close(() => true);
});

test('a link opens only pages that the current user may open', async () => {
  const said = mockDialogs(...Array.from({ length: 9 }, () => false));
  const found: string[] = [];
  const wanted = LINKS.split('\n').flatMap((line) => line.trim().replace(/ +/g, ' ') || []);
  for (const line of wanted) {
    const [who, link] = line.split(' ') as [string, string];
    seen = 'nothing';
    said.length = 0;
    user.isSignedIn = who === 'member';
    setGuard({
      hasConsent: () => who !== 'visitor',
      isSignedIn: () => user.isSignedIn,
      showPrivacyDialog: () => (seen = 'consent'),
    });
    void stack.show('page', () => undefined, '/app/tab');
    let over = false;
    void handleDeepLink(link).finally(() => (over = true));
    const done = () => over || said.length > 0 || seen !== 'nothing' || stack.page!.address !== '/app/tab';
    await vi.waitUntil(done, { interval: 1, timeout: 30_000 });
    const { path, address } = stack.page!;
    if (said.length > 0 && seen === 'nothing') seen = 'asked';
    if (address !== '/app/tab') seen = routes.has(path) ? shown(address) : '404';
    stack.close(() => true);
    found.push(`${who} ${link} ${seen}`);
  }
  expect(found).toEqual(wanted);
});

/** Decodes the address of a web page, to make it readable. */
const shown = (address: string) =>
  address.startsWith('/app/webview') ? decodeURIComponent(address) : address;

test('if several links arrive before the main page is open, only the last link is opened later', async () => {
  handleExternalEvents();
  setGuard({ hasConsent: () => true, isSignedIn: () => true, showPrivacyDialog: () => undefined });
  void stack.show('page', () => undefined, '/app/splash');
  for (const id of [1, 2]) happen({ type: 'link', url: `korvan://app/one_price/detail?id=${id}` });
  await new Promise((settled) => setTimeout(settled));
  expect(stack.entries).toHaveLength(1);

  void stack.show('page', () => undefined, '/app/tab');
  await expect.poll(() => stack.page!.address).toBe('/app/domain_price/detail?data=2');
  expect(stack.entries).toHaveLength(3);
});

test('the link "close_page" closes a web page, but no dialog and no other page', async () => {
  const closes = async (kind: LayerKind, path = '') => {
    stack.close(() => true);
    void stack.show('page', () => undefined, '/app/tab');
    void stack.show('page', () => undefined, path);
    if (kind === 'dialog') void stack.show(kind, () => undefined);
    const before = stack.entries.length;
    await handleDeepLink('korvan://app/javascript/close_page');
    return stack.entries.length < before;
  };
  expect(await closes('page', '/app/webview?url=x')).toBe(true);
  expect(await closes('dialog', '/app/webview?url=x'), 'a dialog stays open').toBe(false);
  expect(await closes('page', '/app/user/domain/operate_result')).toBe(false);
});
