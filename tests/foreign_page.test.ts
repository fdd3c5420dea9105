import { execSync } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { type BrowserContext, chromium } from 'playwright-core';
import { expect, test } from 'vitest';
import { loadSettings } from '#/base/settings';
import { session } from '#/network/client';
import { cookiesFor } from '#/pages/web/web_rules';
import { sandboxed } from '#/services/embedded_page';
import { user } from '#/services/user';
import { currentAccount, knownAccounts } from '#/storage';
import { readSettings } from '../host/settings';
import { newFolder } from './desk';
import { openDevice } from './device';

// Chromium finds all names below "localhost" on this machine, and accepts secure cookies from them without a
// certificate. The names count as different sites.
const OWN = 'm.korvan.localhost';
const FOREIGN = 'evil.localhost';

/** Signs a user in, and returns the cookies that the registrar's own page gets in the app. */
async function cookiesOfUser(): Promise<readonly string[]> {
  const settings = { ...readSettings('korvan'), API_URL: 'https://api.korvan.localhost/' };
  await openDevice(settings);
  loadSettings({ ...settings, KORVAN_DOMAIN: 'korvan.localhost' });
  await session.add(settings.API_URL, ['session=7; Path=/; HttpOnly']);
  await knownAccounts.add({ userId: '7', email: '', appMsgToken: '', suid: '', kfappid: '' });
  await currentAccount.update('7');
  user.isSignedIn = true;
  return (await cookiesFor(`https://${OWN}/`, {})).map(({ cookie }) => cookie);
}

/**
 * Starts a browser that accepts cookies in frames of other sites, like a phone's web view. By default, Debian's Chromium
 * accepts none.
 */
function startLikePhone(): Promise<BrowserContext> {
  const folder = newFolder();
  mkdirSync(join(folder, 'Default'));
  const preferences = { profile: { block_third_party_cookies: false, cookie_controls_mode: 0 } };
  writeFileSync(join(folder, 'Default', 'Preferences'), JSON.stringify(preferences));
  const executablePath = execSync('command -v chromium', { encoding: 'utf8' }).trim();
  // The second flag lets pages without an origin show pages of this machine in a frame.
  return chromium.launchPersistentContext(folder, {
    executablePath,
    args: ['--no-sandbox', '--disable-features=LocalNetworkAccessChecks'],
  });
}

test("a request from a foreign web page contains the user's session cookie only if the user has tapped a link", async () => {
  const cookies = await cookiesOfUser();
  const withSession: Record<string, boolean> = {};
  const server = createServer(({ url = '', headers }, response) => {
    const path = url.slice(1);
    const own = `http://${OWN}:${(server.address() as AddressInfo).port}`;
    response.setHeader('content-type', 'text/html');
    if (path === 'first') response.setHeader('set-cookie', cookies);
    else if (headers.host?.startsWith(OWN)) withSession[path] = /\bsession=7\b/.test(headers.cookie ?? '');
    response.end(
      headers.host?.startsWith(OWN)
        ? '<link rel="icon" href="data:,"><a href="/link-after-form">next</a>'
        : `<iframe src="${own}/frame"></iframe>
          <img src="${own}/picture">
          <script>fetch('${own}/script', { mode: 'no-cors', credentials: 'include' })</script>
          <form method="post" action="${own}/form"><button>send</button></form>
          <a href="${own}/link">open</a>`,
    );
  });
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  const { port } = server.address() as AddressInfo;
  const browser = await startLikePhone();
  const page = await browser.newPage();

  await page.goto(`http://${OWN}:${port}/first`);
  for (const tap of ['open', 'send']) {
    await page.goto(`http://${FOREIGN}:${port}/`, { waitUntil: 'networkidle' });
    await page.getByText(tap).click();
    await page.getByText('next').waitFor();
  }
  // A payment page can submit a form to the registrar, and so return to it. The request for this page contains no
  // session cookie. But if the user then taps a link on the page, the next request contains the cookie.
  await page.getByText('next').click();
  await expect.poll(() => withSession).toHaveProperty('link-after-form');
  expect(withSession).toEqual({
    frame: false,
    picture: false,
    script: false,
    form: false,
    link: true,
    'link-after-form': true,
  });
  await browser.close();
  server.close();
  server.closeAllConnections();
}, 60_000);

test('the preview of a sale page runs its scripts and loads its pictures, but never reaches the user’s session', async () => {
  const cookies = await cookiesOfUser();
  const withSession: Record<string, boolean> = {};
  const server = createServer(({ url = '', headers }, response) => {
    const path = url.slice(1);
    response.setHeader('content-type', 'text/html');
    if (path === 'first') response.setHeader('set-cookie', cookies);
    else withSession[path] = /\bsession=7\b/.test(headers.cookie ?? '');
    response.end(
      path === 'form'
        ? `<link rel="icon" href="data:,"><h1>sent</h1><script>fetch('/script-after-form', { mode: 'no-cors', credentials: 'include' })</script>`
        : '<link rel="icon" href="data:,">',
    );
  });
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  const own = `http://${OWN}:${(server.address() as AddressInfo).port}/`;
  const browser = await startLikePhone();
  const page = await browser.newPage();
  await page.goto(`${own}first`);

  await page.goto('about:blank');
  const html = `<!doctype html><title>"a" &amp; b</title><img src="picture"><h1></h1>
    <script>document.querySelector('h1').textContent = document.title</script>
    <form method="post" action="form" target="_top"><button>replace</button></form>
    <form method="post" action="form"><button>send</button></form>`;
  await page.setContent(sandboxed(html, own));
  const frame = page.frameLocator('iframe');
  await frame.getByRole('heading', { name: '"a" & b' }).waitFor();
  const base = 'document.querySelector("base")?.remove(), document.baseURI';
  expect(await frame.locator('html').evaluate(base), 'not the address of the app').toBe(own);
  await frame.getByText('replace').click();
  await frame.getByText('send').click();
  await frame.getByText('sent').waitFor();
  await expect.poll(() => withSession).toHaveProperty('script-after-form');
  expect(withSession).toEqual({ picture: false, form: false, 'script-after-form': false });
  expect(page.url()).toBe('about:blank');
  await browser.close();
  server.close();
  server.closeAllConnections();
}, 60_000);
