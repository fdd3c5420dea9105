import { expect, test } from 'vitest';
import { appAndBrowser, openPhonePage, settle } from './browser';

const running = appAndBrowser();

/** Returns the full address of a page of the app, or of a scene of the gallery. */
const addressOf = (address: string) => {
  const { url } = running.app;
  return address.startsWith('#') ? url + address : new URL(address, url).href;
};

/** The heights of the status bar and the navigation bar of a phone. */
const [ABOVE, BELOW] = [44, 48];

test.each([
  ['a dialog higher than the screen', 'gallery.html?scene=dialog/Question', 250],
  ['a sheet with choices', 'gallery.html?scene=dialog/Choice', 780],
  ['a sheet with a footer in its content', 'gallery.html?scene=dialog/SearchSheet', 780],
  ['a main tab that a link opens as a page of its own', '#/app/mine', 780],
  ['a page with artwork behind its top bar', '#/app/user/agent_manage', 780],
])(
  '%s ends directly above the navigation bar, and begins below the status bar',
  async (_, address, height) => {
    const page = await openPhonePage(running.browser);
    await page.setViewportSize({ width: 390, height });
    await page.goto(addressOf(address));
    await page.evaluate(
      ([above, below]) =>
        (document.documentElement.style.cssText += `--inset-top: ${above}px; --inset-bottom: ${below}px`),
      [ABOVE, BELOW],
    );
    const layer = page.locator('main > section:not([hidden])').last();
    const last = layer.getByRole('button').last();
    const heading = layer.getByRole('heading').first();
    await last.waitFor();
    await settle(page);
    await last.evaluate((own) => {
      for (let outer = own.parentElement; outer; outer = outer.parentElement)
        outer.scrollTop = outer.scrollHeight;
    });
    const { y, height: own } = (await last.boundingBox())!;
    expect(y + own).toBeLessThanOrEqual(height - BELOW);
    expect(y + own).toBeGreaterThan(height - 2 * BELOW); // otherwise, the space is left twice
    expect((await heading.boundingBox())!.y).toBeGreaterThanOrEqual(ABOVE);
  },
);

test.each([
  ['a dialog', 'gallery.html?scene=dialog/Phrase'],
  ['a form', '#/app/user/account/recharge'],
])('in landscape mode, the keyboard leaves room for the whole field of %s', async (_, address) => {
  const page = await openPhonePage(running.browser);
  await page.setViewportSize({ width: 732, height: 360 });
  await page.goto(addressOf(address));
  const field = page.locator('main > section:not([hidden])').last().getByRole('textbox');
  await field.focus();
  await page.setViewportSize({ width: 732, height: 160 });
  const visiblePart = () =>
    field.evaluate(async (own) => {
      own.scrollIntoView({ block: 'nearest' });
      const [seen] = await new Promise<IntersectionObserverEntry[]>((done) =>
        new IntersectionObserver(done).observe(own),
      );
      return seen!.intersectionRatio;
    });
  await expect.poll(visiblePart).toBeGreaterThan(0.95);
});
