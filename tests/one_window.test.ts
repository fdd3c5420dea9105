import { createServer } from 'node:http';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { WebSocketServer } from 'ws';
import { start } from '../host/start';
import { appAndBrowser, openPhonePage, settle } from './browser';
import { newFolder } from './desk';

const running = appAndBrowser();

const notice = (page: Page) => page.getByText('应用已在其他窗口打开');
const isOpen = (page: Page) => page.locator('main > section').first().waitFor();

test('the app runs in only one window, which can be any window', async () => {
  const first = await openPhonePage(running.browser);
  const address = `${running.app.url}#/app/user/domain/renew_list`;
  await first.goto(address);
  await isOpen(first);
  for (let reload = 0; reload < 5; reload++) {
    await first.reload();
    await isOpen(first);
  }

  // `openPhonePage` opens each page in a new context, like a private window. `localhost` is another site for the browser.
  const second = await openPhonePage(running.browser);
  await second.goto(address.replace('127.0.0.1', 'localhost'));
  await notice(second).waitFor();
  expect(await notice(first).count()).toBe(0);
  await second.getByRole('button', { name: '在此使用' }).tap();
  await isOpen(second);
  await notice(first).waitFor();
  expect(await first.locator('main').count()).toBe(0);
  await expect.poll(() => second.url()).toContain('#/app/user/domain/renew_list');

  await first.getByRole('button', { name: '在此使用' }).tap();
  await isOpen(first);
  await notice(second).waitFor();
  await settle(first);
  expect(await notice(first).count()).toBe(0);
});

test('an embedded web page does not cover the notice that the app is open in another window', async () => {
  const first = await openPhonePage(running.browser);
  const { url, sandbox } = running.app;
  await first.goto(`${url}#/app/webview?url=${sandbox.url}captcha.html`);
  await first.locator('iframe').waitFor();
  const second = await openPhonePage(running.browser);
  await second.goto(url);
  await second.getByRole('button', { name: '在此使用' }).tap();
  await first.getByRole('button', { name: '在此使用' }).tap();
  await first.locator('iframe').waitFor();
});

test('the app works after the user has gone to another website, and has come back by the back key or by the address', async () => {
  const page = await openPhonePage(running.browser);
  const settings = async () => page.evaluate("import('/inside.js').then(({ host }) => host.settings())");
  const address = `${running.app.url}#/app/user/domain/renew_list`;
  await page.goto(address);
  const comeBack = [() => page.goBack({ waitUntil: 'commit' }), () => page.goto(address)];
  for (const come of comeBack) {
    await expect.poll(() => page.locator('main > section').count()).toBe(2);
    await settle(page);
    await page.goto(`${running.app.sandbox.url}captcha.html`);
    await come();
    await expect.poll(() => settings().catch(() => undefined)).toBeTruthy();
  }
});

/** Starts a program that replies to all requests and web-sockets. Returns the addresses and headers that it has got. */
async function startOtherProgram(port: number) {
  const got: string[] = [];
  const server = createServer(({ url, headers }, response) => {
    got.push(`${url} ${JSON.stringify(headers)}`);
    const cached = { 'content-type': 'text/html', 'cache-control': 'max-age=3600' };
    response.writeHead(200, cached).end('<h1>other program');
  });
  new WebSocketServer({ server }).on('connection', (_, { url }) => void got.push(url!));
  await new Promise<void>((done) => server.listen(port, '127.0.0.1', done));
  const stop = () => {
    server.close();
    server.closeAllConnections();
  };
  return { got, stop };
}

test.each([
  ['the built app', true],
  ['the app in development mode', false],
])(
  'if the host ends, the page says so, and opens again when the host is back; another program at its port never gets its key: %s',
  async (_, built) => {
    const folder = newFolder();
    const before = await start({ folder, built, port: 0 });
    const page = await openPhonePage(running.browser);
    page.setDefaultTimeout(80_000); // in development mode, the app loads slowly
    await page.goto(before.url, { waitUntil: 'commit' });
    await isOpen(page);
    await before.stop();
    await page.getByText('应用已停止运行').waitFor();

    const { port, searchParams } = new URL(before.url);
    const other = await startOtherProgram(Number(port));
    await expect.poll(() => other.got.length).toBeGreaterThan(3);
    other.stop();
    expect(other.got.join('\n')).not.toContain(searchParams.get('key'));

    const dist = built ? join(folder, 'dist') : undefined;
    const after = await start({ folder, built, dist, port: Number(port) });
    expect(after.url).toBe(before.url);
    await isOpen(page);
    await after.stop();

    const withNewKey = await start({ folder: newFolder(), built, dist, port: Number(port) });
    await page.getByText('open the address that it printed').waitFor();
    await withNewKey.stop();
  },
  240_000,
);
