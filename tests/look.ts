// Takes screenshots of pages in the size of a phone, and of scenes of the gallery. Options after the addresses:
//
// - `sorvi` or `both`: the brand. By default `korvan`.
// - `<path>=silent`, `lost` or `empty`: the sandbox never replies to this request, loses its reply or sends an empty
//   list. With any other text, it refuses the request with this message.
// - `tap=<text>`: taps this text or label before the screenshot. Can be repeated.
// - `hard`: names, texts and amounts are as long as the longest ones of real traders.
//
//     npm run look -- /app/user/domain/renew_list both
//     npm run look -- /app/user/domain/renew_list user_ym/xufei_list=silent
//     npm run look -- /app/user/domain/my_domains hard
//     npm run look -- gallery/form/Form sorvi
//     npm run look -- /app/user/setting/certification_list tap=我要更新
import { mkdirSync } from 'node:fs';
import type { Page } from 'playwright-core';
import type { stack } from '#/navigation';
import type { Fault } from '../sandbox/faults';
import { startUsedApp, WITH_TESTS } from './used_app';

const FOLDER = 'dist/look';
const EMPTY = JSON.stringify({ code: 1, msg: '', count: '0', data: [] });
const FAULTS: Readonly<Record<string, Fault>> = {
  silent: { silent: true },
  lost: { loseReply: true },
  empty: { body: EMPTY },
};
/** How often a fault is injected: more often than any page sends the request. */
const MANY = 50;

const args = process.argv.slice(2);
const addresses = args.filter((arg) => /^(?:\/|gallery\/)/.test(arg));
const faults = args.flatMap((arg) => {
  const [, path, fault] = /^(\w+\/[\w/]+)=(.+)$/.exec(arg) ?? [];
  return path ? [[path, FAULTS[fault!] ?? { refuse: fault! }] as const] : [];
});
const taps = args.flatMap((arg) => /^tap=(.+)$/.exec(arg)?.[1] ?? []);
const brands = args.includes('both') ? ['korvan', 'sorvi'] : [args.includes('sorvi') ? 'sorvi' : 'korvan'];

mkdirSync(FOLDER, { recursive: true });
for (const brand of brands) await look(brand);

async function look(brand: string): Promise<void> {
  const { app, browser, stop } = await startUsedApp({ ...WITH_TESTS, brand });
  app.sandbox.world.isHard = args.includes('hard');
  try {
    const phone = { viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, hasTouch: true };
    const page = await (
      await browser.newContext({ ...phone, locale: process.env.LANGUAGE_TAG ?? 'zh-CN' })
    ).newPage();
    page.on('pageerror', (error) => console.error(error.message));
    for (const address of addresses) {
      for (const [path, fault] of faults) app.sandbox.injectFaults(path, ...Array<Fault>(MANY).fill(fault));
      const [, scene] = /^gallery\/(.+)/.exec(address) ?? [];
      const place = scene
        ? `gallery.html?scene=${scene}&brand=${brand}`
        : `${new URL(app.url).search}#${address}`;
      await page.goto('about:blank');
      await page.goto(new URL(place, app.url).href);
      await page.locator('main > section').last().waitFor({ timeout: 60_000 });
      if (!scene) await waitUntilOpen(page, address.split('?')[0]!);
      await comeToRest(page);
      for (const text of taps) {
        const place = page.locator('main > section').last();
        await place.locator(`text=${text}`).or(place.getByLabel(text)).first().click({ force: true });
        await comeToRest(page);
      }
      const name = [address, ...taps]
        .join('-')
        .replace(/[^\p{L}\d_]+/gu, '-')
        .replace(/^-/, '')
        .slice(0, 80);
      const path = `${FOLDER}/${[brand, name, ...faults.map(([, fault]) => Object.keys(fault)[0])].join('-')}.png`;
      await page.screenshot({ path });
      console.log(path, await page.title());
    }
  } finally {
    await stop();
  }
}

/**
 * Waits until the app has started, and has opened the page or tab with this path. If the app doesn't allow the page, it
 * opens another one, such as the sign-in page.
 */
async function waitUntilOpen(page: Page, path: string): Promise<void> {
  const opened = await page.evaluateHandle<typeof stack>(`import('/inside.js').then(({ stack }) => stack)`);
  await page.waitForFunction(
    ([{ entries, page: top }, wanted]) => {
      const isOpen = top?.path === wanted || entries.filter(({ kind }) => kind === 'page').length > 1;
      return isOpen && !!document.querySelector('main > [data-kind=page]:not([hidden]) > *');
    },
    [opened, path] as const,
  );
}

/**
 * Waits until the page is idle twice in a row, for about five seconds at most. Loaded content may request more, such as
 * a font, and some pages never become idle.
 */
async function comeToRest(page: Page): Promise<void> {
  for (let calm = 0, tries = 0; calm < 2 && tries < 12; tries++) {
    await page.waitForTimeout(400);
    calm = (await page.evaluate(isAtRest)) ? calm + 1 : 0;
  }
}

/** Whether nothing is loading and no animation is running. Endless animations don't count. */
async function isAtRest(): Promise<boolean> {
  await document.fonts.ready;
  const moves = document
    .getAnimations()
    .filter(({ playState, effect }) => playState === 'running' && effect?.getTiming().iterations === 1);
  return moves.length === 0 && !document.querySelector('[role=status], [aria-busy=true]');
}
