import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { resolve } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Host, HostEvent } from '#/platform/host';
import { appAndBrowser, openPhonePage, settle } from './browser';

const running = appAndBrowser();

/** Opens the app, and returns functions that call its host and read the host's events. */
async function hostOf(page: Page, address = '') {
  await page.goto(running.app.url + address);
  await page.locator('main').waitFor();
  await page.evaluate(`import('/inside.js').then(({ host }) => {
    window.host = host;
    window.events = [];
    host.listen((event) => events.push(event));
  })`);
  return {
    call: <Name extends keyof Host>(name: Name, input: unknown) =>
      page.evaluate(`host.${name}(${JSON.stringify(input)}).then(
        (answer) => answer?.bytes ? { ...answer, bytes: [...answer.bytes] } : answer,
        (error) => error.message,
      )`),
    events: () => page.evaluate<HostEvent[]>('events'),
  };
}

test('the browser host can pick and save files and open web pages', async () => {
  const page = await openPhonePage(running.browser);
  const host = await hostOf(page);

  const chooser = page.waitForEvent('filechooser');
  const picked = host.call('pickFile', { extensions: ['pdf'] });
  await (await chooser).setFiles({ name: 'a.pdf', mimeType: '', buffer: Buffer.from([1, 2]) });
  expect(await picked).toEqual({ name: 'a.pdf', bytes: [1, 2] });

  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.evaluate(`host.saveFile({ name: 'b.txt', bytes: new Uint8Array([104, 105]) })`),
  ]);
  expect(download.suggestedFilename()).toBe('b.txt');

  const url = 'https://help.example/';
  await page.context().route(url, (route) => route.fulfill({ body: '' }));
  const [tab] = await Promise.all([
    page.context().waitForEvent('page'),
    host.call('openUrl', { url, mode: 'platformDefault' }),
  ]);
  expect([tab.url(), await tab.evaluate('opener')]).toEqual([url, null]);
  expect(await host.call('openUrl', { url: 'weixin://', mode: 'platformDefault' })).toBe(false);
  // The last tap was too long ago, so the browser would block a new window.
  await page.evaluate("Object.defineProperty(navigator, 'userActivation', { value: { isActive: false } })");
  const opened = host.call('openUrl', { url, mode: 'platformDefault' });
  const [second] = await Promise.all([
    page.context().waitForEvent('page'),
    page.getByRole('button', { name: '打开网页' }).tap(),
  ]);
  expect([second.url(), await opened]).toEqual([url, true]);

  expect(await host.call('badge', { count: 0 })).toBeUndefined();
  await page.evaluate('delete Navigator.prototype.setAppBadge'); // as in Firefox
  expect(await host.call('badge', { count: 0 })).toBeUndefined();

  page.once('dialog', (dialog) => void dialog.dismiss());
  const prompt = { title: '请验证身份', cancel: '取消' };
  expect(await host.call('createKey', { alias: 'a', prompt })).toEqual({ fault: 'userCanceled' });

  expect(await host.call('plugin', { channel: 'somebody', method: 'pay' })).toMatch(/not installed/);
});

test('pickFile() fails if the file can’t be read', async () => {
  const page = await openPhonePage(running.browser);
  const host = await hostOf(page);
  await page.evaluate('File.prototype.arrayBuffer = () => Promise.reject(new Error("gone"))');
  const chooser = page.waitForEvent('filechooser');
  const picked = host.call('pickFile', { extensions: ['pdf'] });
  await (await chooser).setFiles({ name: 'a.pdf', mimeType: '', buffer: Buffer.from([1, 2]) });
  expect(await picked).toBe('Error: gone');
});

test('pickFile() returns the file even if a garbage collection runs while the file chooser is open', async () => {
  const page = await openPhonePage(running.browser);
  const host = await hostOf(page);
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Page.enable');
  await devtools.send('Page.setInterceptFileChooserDialog', { enabled: true });
  const opened = new Promise<{ backendNodeId?: number }>((tell) =>
    devtools.once('Page.fileChooserOpened', tell),
  );
  const picked = host.call('pickFile', { extensions: ['json'] });
  const { backendNodeId } = await opened;
  await devtools.send('HeapProfiler.collectGarbage');
  await devtools.send('DOM.setFileInputFiles', { files: [resolve('package.json')], backendNodeId });
  expect(await picked).toMatchObject({ name: 'package.json' });
});

test('in the browser, a dialog simulates the app for the national identity check: the user can agree or close it', async () => {
  const page = await openPhonePage(running.browser);
  const host = await hostOf(page);
  const ask = () => host.call('plugin', { channel: 'authentication_national', method: 'authentication' });

  const agreed = ask();
  await page.getByRole('button', { name: '同意' }).tap();
  expect(await agreed).toMatchObject({ resultCode: 'C0000000' });
  const left = ask();
  await page.getByRole('dialog', { name: '国家网络身份认证' }).waitFor();
  await page.keyboard.press('Escape');
  expect(await left).toBe('国家网络身份认证失败');
});

test('an embedded web page can send messages to the app, but cannot replace the app’s own page', async () => {
  const site = createServer((request, response) => {
    response.setHeader('content-type', 'text/html');
    response.end(`<script>
      const mayFilm = document.featurePolicy.allowsFeature('camera');
      parent.postMessage(mayFilm ? 'films' : 'sees nothing', '*');
      for (const link of ['tel:10086', ' HTTP://192.168.0.1/restart']) parent.postMessage({ link }, '*');
      parent.postMessage('${request.headers.cookie ?? ''}', '*');
      onclick = () => {
        parent.postMessage('tapped', '*');
        top.location = '/like_the_app';
      };
    </script>`);
  });
  await new Promise<void>((done) => site.listen(0, '127.0.0.1', done));
  const url = `http://127.0.0.1:${(site.address() as AddressInfo).port}/`;
  const page = await openPhonePage(running.browser);
  const host = await hostOf(page);

  const place = { left: 0, top: 44, width: 390, height: 500 };
  const cookies = [{ url, cookie: 'session=7; Path=/; HttpOnly; Secure' }];
  const web = await host.call('openWeb', { page: { url, headers: [] }, place, cookies });
  const message = { type: 'web-message', web, origin: url.slice(0, -1), text: 'session=7' };
  await expect.poll(host.events).toContainEqual(message);
  const links = (await host.events()).filter(({ type }) => type === 'web-link');
  expect(links, 'a link on a foreign page opens no address of the local network').toEqual([
    { type: 'web-link', web, url: 'tel:10086' },
  ]);
  expect(await page.locator('iframe').boundingBox()).toEqual({ x: 0, y: 44, width: 390, height: 500 });

  // Opening and closing a second web page above the first one must not sign the user out on the first page. An example
  // of a second page is the customer service.
  const above = await host.call('openWeb', { page: { url, headers: [] }, place, cookies: [] });
  await host.call('closeWeb', { web: above });
  await host.call('loadWeb', { web, page: { url, headers: [] } });
  const replies = async () =>
    (await host.events()).flatMap((event) =>
      event.type === 'web-message' && event.web === web && /^(?:session.*)?$/.test(event.text)
        ? event.text
        : [],
    );
  await expect.poll(replies).toEqual(['session=7', 'session=7']);

  await host.call('closeWeb', { web });
  expect(await page.locator('iframe').count()).toBe(0);

  // Another user may be signed in by now, so the cookies of the closed page are removed.
  const next = await host.call('openWeb', { page: { url, headers: [] }, place, cookies: [] });
  await expect.poll(host.events).toContainEqual({ ...message, web: next, text: '' });

  // The app runs at 127.0.0.1. The browser treats `localhost` as another site.
  const foreign = url.replace('127.0.0.1', 'localhost');
  for (const [headers, text] of [
    [[], 'sees nothing'],
    [['Device', 'Proof'].map((name) => [name, '7']), 'films'],
  ]) {
    const other = await host.call('openWeb', { page: { url: foreign, headers }, place, cookies: [] });
    const origin = foreign.slice(0, -1);
    await expect.poll(host.events).toContainEqual({ type: 'web-message', web: other, origin, text });
  }

  // The browser ignores clicks on a foreign page that has just appeared under the pointer, so the test clicks
  // repeatedly.
  const tapped = async () => {
    await page.mouse.click(100, 100);
    return host.events();
  };
  await expect.poll(tapped).toContainEqual(expect.objectContaining({ text: 'tapped' }));
  await settle(page);
  expect(page.url(), 'a foreign page that was tapped cannot replace the app').toContain(running.app.url);
  site.close();
});

test('the app is offline only if the host says so, too, because the web view can be wrong', async () => {
  const page = await openPhonePage(running.browser);
  await page.addInitScript("Object.defineProperty(navigator, 'onLine', { value: false })");
  const { messages } = running.app.sandbox;
  messages.log.length = 0;
  await hostOf(page, '#/app/user/domain/my_domains?data=0');
  const offline = page.getByText('你的网络未成功连接').last();
  await offline.waitFor();
  expect(messages.log).toEqual([]);

  await page.evaluate("void (host.connections = async () => ['wifi'])");
  await page.getByText(/域名（.*\/[1-9]/).waitFor();
  await expect.poll(() => messages.log.map(({ czlx }) => czlx)).toContain('zhlogin');
  await page.evaluate("void (host.connections = async () => ['none'])");
  await offline.waitFor();
});
