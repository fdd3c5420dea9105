import { expect, test } from 'vitest';
import { appAndBrowser, openPhonePage, settle } from './browser';

const running = appAndBrowser();

async function open(scene: string) {
  const page = await openPhonePage(running.browser);
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(error.message));
  await page.goto(new URL(`/gallery.html?scene=${scene}`, running.app.url).href);
  await page.locator('main > section').first().waitFor();
  return { page, faults };
}

test('HTML from the server keeps only the allowed tags and styles, and its links run no script', async () => {
  const { page, faults } = await open('text/Texts');
  await page.getByRole('link', { name: '认证' }).tap();
  await page.getByRole('status').getByText("javascript:document.title = 'broken' sm").waitFor();
  await settle(page);
  expect(await page.title()).not.toBe('broken');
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

  const plain = page.getByText('没有标签');
  expect(await plain.textContent(), 'a text without tags keeps its line breaks and "<"').toBe(
    '2<3>1 a<b & “c”\u00a0?d=1&region=cn\n没有标签',
  );
});

test('while the user is still composing Chinese characters, a text that is too long is not cut', async () => {
  const { page } = await open('dialog/Typing');
  const keyboard = await page.context().newCDPSession(page);
  const text = page.locator('textarea');
  await text.fill('一'.repeat(498));
  await keyboard.send('Input.imeSetComposition', { text: 'wo men', selectionStart: 6, selectionEnd: 6 });
  await page.getByText('500/500字').waitFor();
  expect((await text.inputValue()).slice(-6)).toBe('wo men');
  await keyboard.send('Input.insertText', { text: '我们的' });
  await expect.poll(async () => (await text.inputValue()).slice(-3)).toBe('一我们');

  await text.fill('😀'.repeat(500));
  await text.press('End');
  await text.pressSequentially('多');
  await settle(page);
  expect([...(await text.inputValue())], 'each emoji counts as one character').toHaveLength(500);
});

test('if a text field is full, typing changes nothing; after one character is deleted, only one new character can be typed', async () => {
  const { page } = await open('dialog/Typing');
  const text = page.locator('textarea');
  const full = `ab${'。'.repeat(497)}z`;
  await text.fill(full);
  await text.press('Control+Home');
  await text.press('ArrowRight');
  await text.pressSequentially('xy');
  await settle(page);
  expect(await text.inputValue()).toBe(full);
  await text.press('Delete');
  await text.pressSequentially('xy');
  await settle(page);
  expect((await text.inputValue()).replaceAll('。', '')).toBe('axz');
});

test('an amount field ignores decimals and refuses numbers that are too long', async () => {
  const { page } = await open('form/Inputs');
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  const [field, meant] = [page.getByLabel('金额').first(), page.getByLabel('金额').last()];
  const paste = async (text: string) => {
    await page.evaluate((copied) => navigator.clipboard.writeText(copied), text);
    await field.selectText();
    await page.keyboard.press('ControlOrMeta+V');
  };
  const shows = async (shown: string, value = shown) => {
    await expect.poll(() => field.inputValue()).toBe(shown);
    expect(await meant.inputValue()).toBe(value);
  };
  await field.fill('');
  await field.pressSequentially('289.00');
  await shows('289.', '289');
  await paste('¥1,200.00');
  await shows('1200');
  await paste('12345678');
  await field.press('Home');
  await field.pressSequentially('00');
  await shows('12345678');
  await field.press('End');
  await field.press('.');
  await shows('12345678.', '12345678');
  await field.press('Backspace');
  await field.press('9');
  await shows('12345678');
  await paste('123456789');
  await page.getByText('最多输入8位').waitFor();
  await paste('1.5万');
  await page.getByText('请输入正确的数字').waitFor();
  await shows('12345678');

  // The "+" button can make a number longer than the field allows. After that, the field accepts numbers of the same
  // length.
  await paste('99999999');
  await page.getByRole('button', { name: '增加' }).first().tap();
  await shows('100000099');
  await field.press('End');
  await field.press('Backspace');
  await field.pressSequentially('57');
  await shows('100000095');
});

test('tapping the text of an agreement checks its box, even if a link is on the next line', async () => {
  const { page } = await open('query/Rows');
  // Makes the window so narrow that the second link is on the next line.
  await page.setViewportSize({ width: 260, height: 780 });
  await page.getByText('我已阅读并同意').tap();
  await page.getByRole('checkbox', { name: '我已阅读并同意', checked: true }).waitFor();
});
