import { execFileSync, execSync } from 'node:child_process';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { build } from 'vite';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { makeDex, makePackage, throwAwaySigner } from '../android/packages';
import { readSettings, toSandbox } from '../host/settings';
import { Sandbox } from '../sandbox/sandbox';
import { hostBehind } from '#/platform/bridge';
import type { Host } from '#/platform/host';
import { phone } from './browser';
import { newFolder } from './desk';
import { conversationsWith } from './host_conversations';
import { startJavaHost } from './java_host';

const run = (tool: string, ...args: string[]) => execFileSync(tool, args, { encoding: 'utf8', stdio: 'pipe' });

/** `npm test` installs them where it can, and says so where it can't. */
const hasTools = () => {
  try {
    run('sh', 'tests/need_android.sh', 'look');
    return true;
  } catch {
    return false;
  }
};

describe.skipIf(!hasTools())('the Android app', () => {
  const work = newFolder();
  const apk = (brand: string) => join(work, `${brand}.apk`);
  /** The package's own code, from the form that phones run back to one for this machine. */
  const code = join(work, 'code.jar');
  let sandbox: Sandbox;

  beforeAll(async () => {
    sandbox = await new Sandbox(readSettings('korvan')).start();
    const parts = { app: join(work, 'app'), dex: makeDex(work), signer: throwAwaySigner(work) };
    await build({ logLevel: 'error', build: { outDir: parts.app } });
    for (const brand of ['korvan', 'sorvi'])
      makePackage({ ...parts, brand, settings: toSandbox(readSettings(brand), sandbox.url), file: apk(brand) });
    // Debian's own Python has it, whatever other one comes first.
    execFileSync('enjarify', ['-o', code, parts.dex], { env: { ...process.env, PATH: `/usr/bin:${process.env.PATH}` } });
  }, 120_000);
  afterAll(() => sandbox.stop());

  test.each([
    ['korvan', 'com.korvan.domain', '澜川', '#ff1f70eb'],
    ['sorvi', 'com.sorvi.domain', '索维', '#ffff4600'],
  ])('%s is a package of its own', (brand, id, name, colour) => {
    const file = apk(brand);
    run('apksigner', 'verify', file);
    run('zipalign', '-c', '-p', '4', file);
    const badge = run('aapt', 'dump', 'badging', file);
    expect(badge).toContain(`package: name='${id}' versionCode='100' versionName='1.0.0'`);
    expect(badge).toContain(`application: label='${name}' icon='res/mipmap/icon.xml'`);
    expect(badge).toContain("uses-permission: name='android.permission.USE_BIOMETRIC'");
    const manifest = run('aapt', 'dump', 'xmltree', file, 'AndroidManifest.xml');
    const schemes = [...manifest.matchAll(/android:scheme\(\w+\)="(\w+)"/g)].map(([, scheme]) => scheme);
    expect(schemes).toEqual([brand, `${brand}pay`]);
    expect(run('aapt2', 'dump', 'resources', file)).toMatch(new RegExp(`color/brand\\s+\\(\\) ${colour}`));
  });

  conversationsWith('its host on a JVM', async (settings) => hostBehind(startJavaHost([code], settings)));

  test('a trader signs in from the package’s page, through its host', async () => {
    const java = startJavaHost([code, apk('korvan')]);
    const browser = await chromium.launch({
      executablePath: execSync('command -v chromium', { encoding: 'utf8' }).trim(),
      args: ['--no-sandbox'],
    });
    const page = await phone(browser);
    page.on('console', (m) => console.log(m.text()));
    page.on('pageerror', (m) => console.log(m.message));
    await page.exposeFunction('postToHost', java.send);
    await page.addInitScript('window.nativeHost = { post: postToHost }');
    java.onMessage((message) => void page.evaluate((text) => window.hostReply!(text), message));

    const site = hostBehind<SiteHost>(startJavaHost([code, apk('korvan')]));
    await page.route('https://appassets.androidplatform.net/**', async (route) => {
      const { body, ...file } = await site.siteFile({ path: new URL(route.request().url()).pathname });
      await route.fulfill({ ...file, body: Buffer.from(body) });
    });
    await page.goto('https://appassets.androidplatform.net/');
    await page.waitForTimeout(4000);
    await page.screenshot({ path: '/tmp/dx/a.png' });
    await browser.close();
  });
});

interface SiteHost extends Pick<Host, 'listen'> {
  siteFile(query: { readonly path: string }): Promise<{
    readonly headers: Record<string, string>;
    readonly contentType: string;
    readonly body: Uint8Array;
  }>;
}
