// Opens every address at 360 px, as somebody signed in; tells errors, unknown pages and what is cut.
import { readFileSync } from 'node:fs';
import { startUsedApp, WITH_TESTS } from './used_app';
const brand = process.env.BRAND ?? 'korvan';
const { app, browser, stop } = await startUsedApp({ ...WITH_TESTS, brand });
const lines = readFileSync('src/pages/addresses.txt', 'utf8').split('\n').filter(Boolean);
const addresses = lines
  .map((l) => l.split(' '))
  .filter((p) => p[1]?.startsWith('/app'))
  .map((p) => [p[0]!, p[1]!] as const);
const context = await browser.newContext({
  viewport: { width: 360, height: 740 },
  deviceScaleFactor: 1,
  hasTouch: true,
  locale: process.env.LANGUAGE_TAG ?? 'zh-CN',
});
const page = await context.newPage();
let errors: string[] = [];
page.on('pageerror', (e) => errors.push(e.message.slice(0, 200)));
for (const [name, address] of addresses) {
  errors = [];
  try {
    await page.goto('about:blank');
    await page.goto(new URL(`${new URL(app.url).search}#${address}`, app.url).href);
    await page.locator('main > section').last().waitFor({ timeout: 30_000 });
    await page
      .waitForURL((url) => !url.hash.startsWith('#/app/splash'), { timeout: 8000 })
      .catch(() => undefined);
    await page.waitForTimeout(1200);
    const seen = await page.evaluate(() => {
      const section = [...document.querySelectorAll('main > section')].at(-1)!;
      const text = (section as HTMLElement).innerText.replace(/\s+/g, ' ').slice(0, 60);
      const cut: string[] = [];
      for (const e of section.querySelectorAll<HTMLElement>('*')) {
        const r = e.getBoundingClientRect();
        if (
          r.width > 0 &&
          r.height > 0 &&
          r.right > 361 &&
          getComputedStyle(e).position !== 'absolute' &&
          !e.closest(
            '[role=tablist],[class*=_panel_],[class*=waves],[class*=banner],[class*=carousel],svg,[hidden],[class*=rank]',
          )
        )
          cut.push(`${e.tagName}.${e.className}:${e.textContent!.slice(0, 20)}`);
      }
      return {
        text,
        cut: cut.slice(0, 2),
        undef: /undefined|NaN|\[object/.test((section as HTMLElement).innerText),
        hash: location.hash.slice(0, 60),
      };
    });
    if (
      errors.length ||
      seen.cut.length ||
      seen.undef ||
      /找不到页面/.test(seen.text) ||
      seen.text.length < 3
    )
      console.log(name, address.slice(0, 70), JSON.stringify({ ...seen, errors }));
  } catch (error) {
    console.log(name, address.slice(0, 70), 'FAILED', String(error).slice(0, 150));
  }
}
await stop();
