import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { tellHall } from '../sandbox/endpoints/messages/messages';
import { addressIn, appAndBrowser, drag, openPhonePage, settle } from './browser';

const running = appAndBrowser({ built: true });

const seen = (page: Page) => page.locator('main > section:not([hidden])');

/** Presses a part of the page until its menu opens, and lifts the finger. */
async function pressLong(page: Page, part: ReturnType<Page['locator']>): Promise<void> {
  await part.waitFor();
  await settle(page); // the page may still slide in
  const { x, y, height } = (await part.boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  const touchPoints = [{ x: x + 20, y: y + height / 2 }];
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  await page.getByRole('menu').waitFor();
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

test('a long press on a domain name opens its menu, and does not open the card around it', async () => {
  const { app, browser } = running;
  const [auction] = app.sandbox.world.auctions.values();
  const page = await openPhonePage(browser);
  await page.addInitScript('delete Navigator.prototype.vibrate'); // as in Firefox
  for (const path of [
    '/app/user/domain/my_bought',
    '/app/user/domain_price/kanjia/list/recv',
    `/app/domain_bidding/detail?data=${auction!.id}`,
  ]) {
    await page.goto(`${app.url}#${path}`);
    await expect.poll(() => addressIn(page), { timeout: 30_000 }).toBe(path);
    const name = seen(page).locator('b[title]').first();
    await pressLong(page, name);
    const menu = (await page.getByRole('menu').boundingBox())!;
    const { y } = (await name.boundingBox())!;
    expect(Math.abs(y - menu.y - menu.height - 8), path).toBeLessThan(3);
    expect(addressIn(page)).toBe(path);
  }
});

test('a long press also copies in older web views, which refuse `navigator.clipboard`, and the toast tells the truth', async () => {
  const page = await openPhonePage(running.browser);
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.addInitScript('Clipboard.prototype.writeText = () => Promise.reject(new DOMException())');
  await page.goto(`${running.app.url}#/app/user/domain/my_bought`);
  const names = seen(page).locator('b[title]');
  const toast = page.getByRole('status').getByText('复制成功');
  await pressLong(page, names.first());
  await toast.waitFor();
  const copied = await page.evaluate('navigator.clipboard.readText()');
  expect(copied).toBe(await names.first().getAttribute('title'));

  await toast.waitFor({ state: 'hidden' });
  await page.evaluate('document.execCommand = () => false');
  await pressLong(page, names.nth(1));
  await settle(page);
  expect(await toast.isVisible()).toBe(false);
});

/** Returns a function that puts down, moves or lifts one finger. The other fingers stay where they are. */
async function fingersOn(page: Page) {
  const session = await page.context().newCDPSession(page);
  return (
    type: 'touchStart' | 'touchMove' | 'touchEnd',
    id: number,
    x: number,
    y: number,
    timestamp?: number,
  ) => session.send('Input.dispatchTouchEvent', { type, touchPoints: [{ id, x, y }], timestamp });
}

test('dragging the left handle of a selected name selects a part of it, and a swipe beside another name goes back', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  await page.goto(app.url);
  await page.getByText('我的域名').first().waitFor();
  const touch = await fingersOn(page);
  const path = '/app/user/domain/my_bought';
  await page.evaluate((hash) => (location.hash = hash), path);
  const name = seen(page).locator('b[title]').first();
  await name.waitFor();
  await settle(page); // the page is still sliding in
  /** Moves a finger quickly to the right. Sets the time of each event, because a busy page may get the events late. */
  const swipe = async (x: number, y: number) => {
    const start = Date.now() / 1000;
    await touch('touchStart', 0, x, y, start);
    for (const way of [15, 30, 45, 60]) await touch('touchMove', 0, x + way, y, start + way / 1000);
    await touch('touchEnd', 0, x + 60, y, start + 0.07);
    await settle(page);
  };
  await pressLong(page, name);
  const marked = page.locator('[role=menu]').locator('..').locator('i').first();
  const { x, y, width, height } = (await marked.boundingBox())!;
  await swipe(x - 8, y + height + 14);
  expect(addressIn(page)).toBe(path);
  expect((await marked.boundingBox())!.width).toBeLessThan(width - 40);

  await swipe(5, (await seen(page).locator('b[title]').nth(2).boundingBox())!.y);
  await expect.poll(() => addressIn(page)).not.toBe(path);
});

/** Opens the sheet that adds a group, and types a name. */
async function openSheet() {
  const page = await openPhonePage(running.browser);
  await page.goto(`${running.app.url}#/app/user/domain/group_manage`);
  await seen(page).getByRole('button', { name: '添加' }).tap();
  const sheet = page.getByRole('dialog');
  const field = sheet.getByRole('textbox').first();
  await field.fill('短域名');
  await settle(page); // the sheet is still sliding in
  return { page, sheet, field };
}

test('typing with two thumbs does not pull a sheet down, and one finger still closes it', async () => {
  const { page, sheet } = await openSheet();
  const { y, height } = (await sheet.boundingBox())!;
  const touch = await fingersOn(page);
  const [low, high] = [y + height - 20, y + 20];
  await touch('touchStart', 0, 60, low);
  await touch('touchStart', 1, 300, high);
  await touch('touchMove', 0, 60, low - 1);
  await settle(page);
  expect((await sheet.boundingBox())!.y).toBe(y);
  await touch('touchEnd', 0, 60, low - 1);
  await touch('touchEnd', 1, 300, high);
  await settle(page);
  expect(await sheet.count()).toBe(1);
  await drag(page, y + 20, y + 220);
  await expect.poll(() => sheet.count()).toBe(0);
});

test('selecting text with the mouse does not pull the sheet around it', async () => {
  const { page, sheet, field } = await openSheet();
  const { x, y, width } = (await field.boundingBox())!;
  await page.mouse.move(x + width - 5, y + 20);
  await page.mouse.down();
  await page.mouse.move(x, y + 170, { steps: 5 });
  expect((await field.boundingBox())!.y).toBe(y);
  await page.mouse.up();
  await settle(page);
  expect(await sheet.count()).toBe(1);
});

test('during pull-to-refresh, a second finger changes nothing, and lifting the first one ends the pull', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  await page.goto(`${app.url}#/app/user/domain/my_bought`);
  const row = seen(page).locator('article').first();
  await row.waitFor();
  await settle(page);
  const top = async () => (await row.boundingBox())!.y;
  const place = await top();
  const touch = await fingersOn(page);
  await touch('touchStart', 0, 100, 300);
  for (const y of [310, 340, 370, 400]) await touch('touchMove', 0, 100, y);
  await settle(page);
  const pulled = await top();
  expect(pulled).toBeGreaterThan(place + 20);
  for (const last of ['touchEnd', 'touchMove'] as const) {
    await touch('touchStart', 1, 300, 600);
    await touch('touchMove', 1, 300, 640);
    await touch(last, 1, 300, 640);
    await settle(page);
    expect(await top()).toBe(pulled);
  }
  await touch('touchEnd', 0, 100, 400);
  await expect.poll(top).toBe(place);
  await touch('touchMove', 1, 300, 700);
  await settle(page);
  expect(await top()).toBe(place);
});

test('if the rows of a list load while the user pulls the list down, it moves back when the finger is lifted', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  const reply = app.sandbox.holdReply('user_ym/ykj_oklist');
  await page.goto(`${app.url}#/app/user/domain/my_bought`);
  await seen(page).getByRole('status', { name: '加载中...' }).waitFor();
  await settle(page);
  const touch = await fingersOn(page);
  await touch('touchStart', 0, 200, 300);
  for (const y of [310, 340, 370, 400]) await touch('touchMove', 0, 200, y);
  reply.release();
  const row = seen(page).locator('article').first();
  await row.waitFor();
  const pulled = (await row.boundingBox())!.y;
  await touch('touchEnd', 0, 200, 400);
  await expect.poll(async () => (await row.boundingBox())!.y).toBeLessThan(pulled - 20);
});

test('a tap on the text field of a card starts typing, and a tap beside it opens the card', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  const path = '/app/user/domain_bidding/offline_bid/check';
  await page.goto(`${app.url}#/app/user/domain_my_bidding`);
  const domain = await seen(page).locator('b[title]').first().getAttribute('title');
  const data = JSON.stringify({ lxjjys: [{ ym: domain!.toLowerCase(), ys: '100' }], isOpen: true });
  await page.goto(`${app.url}#${path}?data=${encodeURIComponent(data)}`);
  const budget = seen(page).locator('article').getByRole('textbox');
  await budget.tap();
  await page.keyboard.type('0');
  expect(await budget.inputValue()).toBe('1000');
  await seen(page).locator('article').getByText('结束时间').tap();
  await expect.poll(() => page.url()).toContain('#/app/domain_bidding/detail');
});

test('a tap on a message in the auction hall opens its auction, even if a new message arrives meanwhile', async () => {
  const { app, browser } = running;
  const { world } = app.sandbox;
  const [auction] = world.auctions.values();
  const domain = auction!.domain;
  world.hall.splice(0, Infinity, { uid: 7, name: 'A', text: '', domain, price: 100 });
  const page = await openPhonePage(browser);
  await page.goto(`${app.url}#/app/user/rankingList`);
  const { x, y, height } = (await seen(page).getByText('参与出价').boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  const touchPoints = [{ x: x + 20, y: y + height / 2 }];
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  tellHall(world, { uid: world.trader.uid, name: 'B', text: '大家好' });
  await settle(page);
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await expect.poll(() => page.url()).toContain(`#/app/domain_bidding/detail?data=${domain}`);
  await page.goBack();
  await seen(page).getByText('大家好').waitFor();
});

test("in the list of auctions, a tap to the right of a domain's description opens the auction", async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  await page.goto(`${app.url}#/app/domain_bidding/all_domains`);
  const meaning = (await seen(page).getByText('双拼').first().boundingBox())!;
  // Taps to the right of the text, which is about 80 px wide.
  await page.touchscreen.tap(meaning.x + 150, meaning.y + meaning.height / 2);
  await expect.poll(() => page.url()).toContain('#/app/domain_bidding/detail');
});

test('a tap on the right edge of "砍价" starts an offer, and does not open the help beside it', async () => {
  const { app, browser } = running;
  const { listings, trader } = app.sandbox.world;
  const listing = [...listings.values()].find(
    ({ state, seller, price }) => state === 'on sale' && seller !== trader.uid && price > 100,
  )!;
  const page = await openPhonePage(browser);
  await page.goto(`${app.url}#/app/domain_price/detail?data=${listing.id}`);
  const link = seen(page).getByRole('link', { name: '砍价' });
  await link.waitFor();
  await settle(page); // the page is still sliding in
  const { x, y, width, height } = (await link.boundingBox())!;
  await page.touchscreen.tap(x + width - 3, y + height / 2);
  await expect.poll(() => addressIn(page)).toBe('/app/user/domain_price/kanjia/submit');
});

test.each([640, 720])(
  'on a screen of %d px, the chat of the auction hall does not cover the link below a ranking',
  async (height) => {
    const { app, browser } = running;
    const page = await openPhonePage(browser);
    await page.goto(app.url);
    await page.getByText('我的域名').first().waitFor();
    await page.evaluate(() => document.documentElement.style.setProperty('--inset-top', '30px'));
    await page.evaluate(() => (location.hash = '#/app/user/rankingList'));
    await seen(page).getByText('查看完整榜单').first().waitFor();
    await page.setViewportSize({ width: 360, height }); // afterwards, as on a foldable phone
    await settle(page);
    const link = (await seen(page).getByText('查看完整榜单').first().boundingBox())!;
    const chat = (await seen(page).getByRole('button', { name: '展开' }).boundingBox())!;
    expect(link.y + link.height).toBeLessThanOrEqual(chat.y);
  },
);

test('for screen readers, pages, controls and errors have names, and going back returns the focus', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  await page.goto(`${app.url}#/app/user/domain/my_bought`);
  const bought = seen(page).locator('article').getByRole('heading').first();
  const name = (await bought.textContent())!;
  const card = seen(page).getByRole('link', { name, exact: true }).first();
  await card.focus();
  await page.keyboard.press('Enter');
  await expect.poll(() => page.url()).toContain('my_domains_search_result');
  await page.goBack();
  await expect.poll(() => card.evaluate((own) => own === document.activeElement)).toBe(true);

  await page.evaluate(() => (location.hash = '#/app/user/domain/renew_domain'));
  await seen(page).getByRole('button', { name: '选择期限' }).waitFor();
  await expect.poll(() => page.title()).toBe('批量续费域名');
  await expect.poll(() => page.evaluate(() => document.activeElement?.ariaLabel)).toBe('批量续费域名');
  await seen(page).getByRole('button', { name: '确认', exact: true }).tap();
  const described = () =>
    seen(page)
      .getByRole('textbox')
      .evaluate(
        (field) => document.getElementById(field.getAttribute('aria-describedby') ?? '')?.textContent,
      );
  await expect.poll(described).toContain('请输入您要操作的域名');
});
