import { expect, test } from 'vitest';
import { appAndBrowser, phone, settle } from './browser';

const running = appAndBrowser();

async function open(scene: string) {
  const page = await phone(running.browser);
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(error.message));
  await page.goto(new URL(`/gallery.html?scene=${scene}`, running.app.url).href);
  await page.locator('main > section').first().waitFor();
  return { page, faults };
}

test('of the HTML of a server, only its short list of tags is shown, and links do nothing by themselves', async () => {
  const { page, faults } = await open('text/Texts');
  await page.getByRole('link', { name: '认证' }).tap();
  await page.getByRole('status').getByText("javascript:document.title = 'broken' sm").waitFor();
  await settle(page);
  expect(await page.title()).toBe('Gallery');
  expect(faults).toEqual([]);

  const shown = page.locator('section div:has(> ul)');
  const tags = await shown.evaluate((text) => [...text.querySelectorAll('*')].map((each) => each.localName));
  expect(new Set(tags)).toEqual(new Set(['p', 'span', 'ul', 'li', 'img', 'b']));
  const styles = await shown
    .locator('[style]')
    .evaluateAll((all) => all.map((each) => each.getAttribute('style')));
  expect(new Set(styles)).toEqual(
    new Set(['color: red;', 'color: rgb(24, 180, 91);', 'color: var(--link);']),
  );
});

test('what a keyboard composes counts at once, and is cut to what fits when it is done', async () => {
  const { page } = await open('dialog/Typing');
  const keyboard = await page.context().newCDPSession(page);
  const text = page.locator('textarea');
  await text.fill('一'.repeat(498));
  await keyboard.send('Input.imeSetComposition', { text: 'wo men', selectionStart: 6, selectionEnd: 6 });
  await page.getByText('500/500字').waitFor();
  expect((await text.inputValue()).slice(-6)).toBe('wo men');
  await keyboard.send('Input.insertText', { text: '我们的' });
  await expect.poll(async () => (await text.inputValue()).slice(-3)).toBe('一我们');
});

test('a link on the next line takes no taps from the words of an agreement', async () => {
  const { page } = await open('query/Rows');
  await page.setViewportSize({ width: 260, height: 780 }); // so that the second link stands below the words
  await page.getByText('我已阅读并同意').tap();
  await page.getByRole('checkbox', { name: '我已阅读并同意', checked: true }).waitFor();
});
