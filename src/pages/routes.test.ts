import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { loadSettings } from '#/base/settings';
import { addressOf, open, openAddress, openWebPage, type Route, routes, setGuard, stack } from '#/navigation';
import { type Host, setHost } from '#/platform/host';
import { readSettings } from '../../host/settings';
import { stubPages } from '../../tests/stub_pages';

const tables = import.meta.glob<Record<string, Route<unknown>>>('./*/routes.ts', { eager: true });
const pages = Object.assign({}, ...Object.values(tables)) as { readonly [name: string]: Route<unknown> };

/**
 * Each line has the name of a route, an address of this route as servers and older web pages write it, and the arguments
 * that the page gets from the address, as JSON. If the only argument is the text after `data=`, it isn't repeated.
 */
const lines = readFileSync('src/pages/addresses.txt', 'utf8').trim().split('\n');

const readable = (address: string) => decodeURIComponent(address).replaceAll('\n', String.raw`\n`);
const queryOf = (address: string) =>
  new URLSearchParams(
    [...address.matchAll(/[?&](\w+)=((?:(?!&\w+=).)*)/g)].map(([, key, value]) => [
      key!,
      value!.replaceAll(String.raw`\n`, '\n'),
    ]),
  );

test('every address in addresses.txt gives its page the expected arguments, and these arguments give the same address again', async () => {
  const opened = lines.map(async (line) => {
    const [name, address = ''] = line.split(' ', 2);
    const route = pages[name!]!;
    if (route.path !== address.split('?', 1)[0]) return `${name} is not at ${address}`;
    if (!route.params) return `${name} ${address} only from within the app`;
    const args = await route.params.read(queryOf(address));
    const told = JSON.stringify(args);
    const shown = [name, readable(addressOf(route, args)), told === queryOf(address).get('data') ? '' : told];
    return shown.filter(Boolean).join(' ');
  });
  expect(await Promise.all(opened)).toEqual(lines);
  const named = new Set(['*', ...lines.map((line) => line.split(/[ ?]/)[1])]);
  expect(
    [...routes.keys()].filter((path) => !named.has(path)),
    'paths that are missing in addresses.txt',
  ).toEqual([]);
});

const ODD = [
  '',
  ' ',
  '%',
  '%E0%A4%A',
  'null',
  '-1',
  '1e999',
  '9'.repeat(40),
  '\0',
  '<img src=x onerror=alert(1)>',
  ',,\n,',
  '[]',
  '[[1]]',
  '{}',
  '{broken',
  '%7B%22ym%22%3A%22a.cn%22%7D',
  '{"list":{"0":"x"},"data":[null],"domains":"x","params":"{","returnParams":7,"mode":[],"index":"x"}',
  '{"__proto__":{"ym":"x"},"constructor":1,"account":{},"password":"secret","hhlx":"9"}',
];

test('page addresses are safe: malformed data causes no error, and the app never puts a password or a transfer code into them', async () => {
  const wrong: string[] = [];
  for (const route of routes.values()) {
    for (const odd of ODD) {
      const query = { get: () => odd } as unknown as URLSearchParams;
      const args = await route.params?.read(query);
      const address = route.params ? addressOf(route, args) : '';
      const again = await route.params?.read(new URLSearchParams(address.split('?')[1]));
      if (JSON.stringify(again) !== JSON.stringify(args)) wrong.push(`${address} from ${odd}`);
    }
  }
  expect(wrong).toEqual([]);

  const withPassword = new URLSearchParams({ data: '{"account":"trader","password":"secret"}' });
  expect(JSON.stringify(await pages.signIn!.params!.read(withPassword))).not.toContain('secret');
  const withCode = new URLSearchParams({ data: '{"domains":["a.cn | x1","b.cn"]}' });
  const lines = await pages.transferIn!.params!.read(withCode);
  expect(JSON.stringify(lines)).toContain('x1');
  expect(decodeURIComponent(addressOf(pages.transferIn!, lines))).toMatch(
    /=\{"domains":\["a.cn","b.cn"\]\}$/,
  );
});

/**
 * Each line has a user, the address that this user opens, and the result. A visitor hasn't accepted the privacy policy,
 * a guest isn't signed in, and a member is signed in.
 */
const OPENINGS = `
  member   /app/user/domain/my_domains?data=2         /app/user/domain/my_domains?data=2
  guest    /app/user/domain/my_domains?data=2         /app/sign_in
  visitor  /app/user/domain/my_domains?data=2         consent
  visitor  /app/domain_price/detail?data=7            /app/domain_price/detail?data=7
  visitor  /app/sign_in                               consent
  visitor  /app/sign_in?data={}                       consent
  visitor  korvan://m.korvan.example/app/sign_in      consent
  guest    sorvi://m.sorvi.example/app/shop?dpid=7    /app/shop?dpid=7
  guest    sorvi://m.sorvi.example/app/user/shop/log  /app/sign_in
  member   korvan://m.korvan.example/https://a.cn     404
  member   korvan://m.korvan.example/                 nothing
  member   sorvi://m.sorvi.example                    nothing
  member   korvan://m.korvan.example.a.cn/app/shop    404
  member   https://a.cn/?b=1&c=%20                    /app/webview?url=https%3A%2F%2Fa.cn%2F%3Fb%3D1%26c%3D%2520
  visitor  https://a.cn/?b=1&c=%20                    system https://a.cn/?b=1&c=%20
  visitor  httpx://a.cn                               404
  member   HTTPS://a.cn                               404
  member   javascript:alert(1)                        404
  member   //a.cn/app/shop                            404
  member   /app/user/operate_protect                  /app/user/setting/safe_center?type=operate
  member   /app/user/operate_protect?x                /app/user/setting/safe_center?type=operate
  guest    /app/user/operate_protect/remove           /app/sign_in
  guest    /app/user/account_safe                     404
  guest    /app/shop/../user/shop/log                 404
  guest    /app/shop#/app/user/shop/log               404
  member   /app/domain/register/result?data=["a.cn"]  nothing
  member   /app/user/domain_price/buy_result?data={}  nothing
  guest    /javascript/login_by_verify?uid=7&token=x  nothing
  member   constructor                                404
  member   %                                          404
  member   ?data=1                                    404
`;

test('openAddress() opens a page only if the current user (a visitor, a guest or a member) may see it', async () => {
  expect(pages.appTest!.load, 'only development builds have the test page').toBe(pages.unknown!.load);
  stubPages();
  loadSettings(readSettings('korvan'));
  let seen = '';
  setHost({ openUrl: async ({ url }) => !!(seen = `system ${url}`) } as Partial<Host> as Host);
  void stack.show('page', () => undefined, '/app/tab');

  const wanted = OPENINGS.trim().split(/\n */);
  const found = wanted.map(async (line) => {
    const [who, address] = line.split(/ +/) as [string, string];
    seen = 'nothing';
    setGuard({
      hasConsent: () => who !== 'visitor',
      isSignedIn: () => who === 'member',
      showPrivacyDialog: () => (seen = 'consent'),
    });
    void openAddress(address);
    const { page } = stack;
    if (stack.entries.length > 1) seen = routes.has(page!.path) ? page!.address : '404';
    stack.close((_, place) => place > 0);
    return `${who} ${address} ${seen}`;
  });
  expect(await Promise.all(found)).toEqual(wanted.map((line) => line.replace(/ +/g, ' ')));
  await openAddress('');
  expect(stack.entries).toHaveLength(1);
});

test('if the sign-in page is already open, opening another page that needs an account returns to the sign-in page', () => {
  setGuard({ hasConsent: () => true, isSignedIn: () => false, showPrivacyDialog: () => undefined });
  void open(pages.signIn as Route<undefined>);
  void open(pages.aboutUs as Route<void>);
  void open(pages.followedListings as Route<void>);
  expect(stack.entries.map(({ path }) => path)).toEqual(['/app/tab', '/app/sign_in']);
});

test("openWebPage() uses the system's browser in only two cases: for visitors, and for documents with the option `openDocumentExternally`", async () => {
  loadSettings({ ...readSettings('korvan'), API_URL: 'https://api.example/' });
  const outside: string[] = [];
  setHost({ openUrl: async ({ url, mode }) => !!outside.push(`${mode} ${url}`) } as Partial<Host> as Host);
  const inApp = async (...args: Parameters<typeof openWebPage>) => {
    stack.close((_, place) => place > 0);
    void openWebPage(...args);
    return stack.entries.length > 1 ? decodeURIComponent(stack.page!.address) : undefined;
  };
  const member = { hasConsent: () => true, isSignedIn: () => true, showPrivacyDialog: () => undefined };

  setGuard(member);
  expect(await inApp('')).toBeUndefined();
  expect(await inApp('/help/90.htm')).toBe('/app/webview?url=https://api.example/help/90.htm');
  expect(await inApp('https://a.cn/x.PDF', { title: '&' })).toBe(
    '/app/webview?url=https://a.cn/x.PDF&title=&',
  );
  for (const page of ['https://a.cn/?f=x.pdf', 'https://a.cn/x#a.pdf'])
    expect(await inApp(page, { openDocumentExternally: true })).toContain('/app/webview');
  expect(outside).toEqual([]);
  for (const document of ['https://a.cn/x.PDF?a', 'https://a.cn/x.pdf#page=2'])
    expect(await inApp(document, { openDocumentExternally: true })).toBeUndefined();
  setGuard({ ...member, hasConsent: () => false });
  expect(await inApp('help/90.htm', { title: 'x' })).toBeUndefined();
  expect(outside).toEqual([
    'externalApplication https://a.cn/x.PDF?a',
    'externalApplication https://a.cn/x.pdf#page=2',
    'platformDefault https://api.example/help/90.htm',
  ]);
});
