import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { appAndBrowser, openPhonePage } from './browser';

const running = appAndBrowser({ built: true });

const layers = (page: Page) => page.locator('main > section');
const entries = (page: Page) => layers(page).last().locator('nav button, [data-card] button');

/** Returns the texts of the menu entries on the visible page. */
const namesOf = (page: Page): Promise<readonly string[]> =>
  entries(page).evaluateAll((buttons) =>
    buttons.map((button) => {
      const label = document.getElementById(button.getAttribute('aria-labelledby') ?? '');
      return (label ?? button).textContent.trim();
    }),
  );

/**
 * Returns the state of the page on top. A page is "usable" if it has a control below its header, or shows a web page.
 * Web pages are in frames outside of `main`.
 */
async function stateOf(page: Page): Promise<string> {
  const upper = layers(page).last();
  const has = async (selector: string) => (await upper.locator(selector).count()) > 0;
  if (await has('[role=status], [aria-busy=true]')) return 'loading';
  if (await has('text=加载失败')) return 'failed';
  const canBeUsed = await has(':is(button, input, textarea):not(:disabled, header *)');
  return canBeUsed || (await page.locator('iframe').count()) > 0 ? 'usable' : 'empty';
}

test.each([
  ['every entry in the menu of all functions opens a page that can be used', 'manage', '域名查询'],
  ['every entry in the menu of the account tab opens a page that can be used', 'mine', '我的域名'],
  ['every entry in the menu of the discover tab opens a page that can be used', 'discover', '抢注域名'],
])('all menu entries can be used: %s', async (_, path, first) => {
  const page = await openPhonePage(running.browser);
  await page.goto(running.app.url);
  await page.getByText('更多/管理').waitFor();
  await page.evaluate((hash) => (location.hash = hash), `#/app/${path}`);
  await expect.poll(() => namesOf(page)).toContain(first);

  const steps = await layers(page).count();
  for (const [at, name] of (await namesOf(page)).entries()) {
    if (name === '添加') continue; // this button doesn't open a page, but edits the menu
    await entries(page).nth(at).tap();
    await expect.poll(() => layers(page).count(), { message: name }).toBe(steps + 1);
    await expect.poll(() => stateOf(page), { message: name }).toBe('usable');
    await page.goBack();
    await expect.poll(() => layers(page).count(), { message: name }).toBe(steps);
  }
});
