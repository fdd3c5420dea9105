import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { standingOf } from '../sandbox/endpoints/registration';
import { appAndBrowser, drag, openPhonePage, settle, waitForTabs } from './browser';

const running = appAndBrowser();

/** In milliseconds. A second touch that comes later is intended, and not an accidental double touch. */
const QUICK_MS = 700;

/**
 * Tries to register domains with a high price. Opens the tab with the domains whose price the user still has to
 * confirm. Returns:
 *
 * - `count`: the number of these domains.
 * - `bought`: returns how many prices were confirmed.
 * - `failed`: finds the tab by the number of its domains.
 * - `buy`: the buttons that confirm a price.
 */
async function openDearDomains(page: Page) {
  const { app } = running;
  const bought = () => app.sandbox.formsOf('reg/p_reg').filter(({ qr }) => qr).length;
  const free = (names: readonly string[]) =>
    names.filter((name) => standingOf(app.sandbox.world, name).zt === 1);
  const dear = free([...'abcdefghijklmnopqrstuvwxyz'].map((letter) => `dear${letter}.vip`));
  const usual = free(['ordinary1.vip', 'ordinary2.vip', 'ordinary3.vip', 'ordinary4.vip'])[0]!;
  await page.goto(`${app.url}#/app/user/domain/batch_register`);
  await page
    .getByRole('textbox')
    .first()
    .fill([usual, ...dear].join('\n'));
  await page.getByRole('checkbox').last().tap();
  const submit = page.getByRole('button', { name: /注册$/ }).last();
  await submit.tap();
  await page.getByRole('button', { name: '确定', exact: true }).tap();

  const failed = (count: number) => page.getByRole('tab', { name: `失败(${count})` });
  await failed(dear.length).tap();
  await waitForTabs(page);
  const buy = page.locator('[role=tabpanel]:not([inert])').getByRole('button', { name: '确认购买' });
  return { count: dear.length, bought, failed, buy };
}

test('a bought domain stays in its tab, so that the next domain does not move under the finger', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  const { count, bought, failed, buy } = await openDearDomains(page);
  const paid = bought();
  const { x, y, width, height } = (await buy.first().boundingBox())!;
  const next = await buy.nth(1).boundingBox();
  const touch = () => page.touchscreen.tap(x + width / 2, y + height / 2);
  const reply = app.sandbox.holdReply('reg/p_reg');
  await touch();
  await reply.done;
  expect(await buy.first().boundingBox()).toEqual(next);
  reply.release();
  await failed(count - 1).waitFor();
  await page.locator('[data-guard]').waitFor({ state: 'detached' });
  expect(await buy.first().boundingBox()).toEqual(next);
  await touch();
  await settle(page);
  expect(bought() - paid).toBe(1);

  const rows = page.locator('[role=tabpanel]:not([inert]) article');
  const first = await rows.first().textContent();
  await page.getByRole('tab', { name: /^全部/ }).tap();
  await waitForTabs(page);
  await failed(count - 1).tap();
  await waitForTabs(page);
  expect(await rows.first().textContent()).not.toBe(first);
});

test('a quick second touch does not buy the domain that has just moved under the finger', async () => {
  const { browser } = running;
  const page = await openPhonePage(browser);
  const { count: all, bought, failed, buy: buttons } = await openDearDomains(page);
  const buy = buttons.first();
  let left = all;
  /** Touches the same place twice. Returns how many domains were bought, or false if the touches were too slow. */
  const twice = async () => {
    await page.locator('[data-guard]').waitFor({ state: 'detached' });
    const { x, y, width, height } = (await buy.boundingBox())!;
    const touch = () => page.touchscreen.tap(x + width / 2, y + height / 2);
    const [paid, at] = [bought(), Date.now()];
    await touch();
    await failed(left - 1).waitFor();
    await touch();
    const isQuick = Date.now() - at < QUICK_MS;
    await settle(page);
    const count = bought() - paid;
    left -= count;
    return isQuick && count;
  };
  // The test tries this again and again, because on a busy machine the second touch often comes too late.
  await expect.poll(twice, { interval: 1000, timeout: 70_000 }).toBe(1);

  // Two quick touches aren't always an accident. A scroll can start where the user has just tapped, and the user can
  // tap the back button twice.
  await twice();
  const { x, y } = (await buy.boundingBox())!;
  await drag(page, y + 12, y - 80, x + 12);
  await expect.poll(async () => (await buy.boundingBox())!.y).toBeLessThan(y - 40);
  await page.waitForTimeout(2000); // while the list is still scrolling, a touch would only stop it
  for (let touch = 0; touch < 2; touch++) {
    await page.touchscreen.tap(25, 28);
    await page.waitForTimeout(250);
  }
  await page.getByRole('tab', { name: '首页' }).waitFor();
});

test('two touches at the same place remove two filters, but two very quick touches remove only one', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  const keys = 'ymhz ymgc ymcd ymfz dqsj ymzt ymmb ymzcs zcsj ymlx jzls'.split(' ');
  const params = {
    returnParams: {
      map: Object.fromEntries(keys.map((key) => [key, ''])),
      list: keys.map((key) => ({ key, value: '1', text1: key, text2: '1' })),
    },
    isFilter: true,
  };
  const search = encodeURIComponent(JSON.stringify({ type: 'myDomain', status: '0', params }));
  const filters = page.getByRole('button', { name: /:1$/ }).and(page.locator(':not([inert] *)'));
  /**
   * Touches the first filter, which removes it, and then the same place again, after `apart` milliseconds. Returns how
   * many filters were removed, or false if both touches together took `limit` milliseconds or longer.
   */
  const twice = async (apart: number, limit: number) => {
    if ((await filters.count()) < 3) {
      await page.goto('about:blank');
      await page.goto(`${app.url}#/app/user/domain/my_domains_search_result?data=${search}`);
      await page.getByRole('button', { name: '展开' }).tap();
      await settle(page);
    }
    await page.locator('[data-guard]').waitFor({ state: 'detached' });
    const [before, place] = [await filters.count(), await filters.first().boundingBox()];
    const touch = () => page.touchscreen.tap(place!.x + 20, place!.y + 15);
    const at = Date.now();
    await touch();
    if (apart) await page.waitForTimeout(apart);
    await touch();
    const isQuick = Date.now() - at < limit;
    await settle(page);
    return isQuick && before - (await filters.count());
  };
  await expect.poll(() => twice(400, QUICK_MS), { interval: 1000 }).toBe(2);
  await expect.poll(() => twice(0, 250), { interval: 1000 }).toBe(1);
});

test('a quick second touch on a switch does not undo the first one', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  await page.goto(`${app.url}#/app/user/domain/remind_list`);
  const mail = page.getByRole('switch', { name: '不提醒邮件' });
  const sent = () => app.sandbox.formsOf('user_main/set_ydtxpc').length;
  /** Touches the switch again after it has changed. Returns how many requests were sent, or false if it took too long. */
  const twice = async () => {
    const [count, state] = [sent(), await mail.getAttribute('aria-checked')];
    const { x, y } = (await mail.boundingBox())!;
    const at = Date.now();
    await page.touchscreen.tap(x + 9, y + 9);
    await expect.poll(() => mail.getAttribute('aria-checked'), { interval: 20 }).not.toBe(state);
    await page.touchscreen.tap(x + 9, y + 9);
    const isQuick = Date.now() - at < QUICK_MS;
    await settle(page);
    return isQuick && sent() - count;
  };
  await expect.poll(twice, { interval: 1000 }).toBe(1);
});

/**
 * Opens a page that is covered by one button. Its action is the JavaScript function `onTap`, which can use the exports
 * of `inside.ts` as `app`.
 */
async function openButton(onTap: string): Promise<Page> {
  const page = await openPhonePage(running.browser);
  await page.goto(running.app.url);
  await page.getByText('我的域名').waitFor();
  await page.evaluate(`(async () => {
    const app = await import('/inside.js');
    const style = { position: 'absolute', inset: 0, width: '100%' };
    const view = () => app.h('button', { style, onClick: ${onTap} }, 'start');
    app.stack.show('page', (entry) => { entry.view = view; });
  })()`);
  await page.getByRole('button', { name: 'start' }).waitFor();
  await settle(page); // the page is still sliding in
  return page;
}

test('quick taps do not confirm a question that has just opened', async () => {
  const page = await openButton(`async () => { if (await app.showConfirm('¥2,240')) window.confirmed++; }`);
  await page.evaluate(
    `window.taps = []; addEventListener('pointerdown', (tap) => taps.push(tap.timeStamp), true)`,
  );
  const ok = page.getByRole('button', { name: '确定', exact: true });
  await page.touchscreen.tap(200, 300);
  const { x, y } = (await ok.boundingBox())!;
  const confirm = [x + 70, y + 20] as const;
  const elsewhere = [100, 700] as const;
  /**
   * Taps every `apart` milliseconds. Returns how many questions were confirmed, or false if the time between two taps
   * was wrong by more than 40 ms.
   */
  const tapEvery = async (apart: number, ...places: (readonly [number, number])[]) => {
    while (await ok.count()) {
      await page.keyboard.press('Escape');
      await settle(page);
    }
    await page.waitForTimeout(1000);
    await page.evaluate('taps.length = window.confirmed = 0');
    const start = performance.now();
    for (const [index, place] of places.entries()) {
      await page.waitForTimeout(Math.max(0, start + index * apart - performance.now()));
      await page.touchscreen.tap(...place);
    }
    await settle(page);
    const taps = await page.evaluate<number[]>('taps');
    const isOnTime = taps.every((at, index) => !index || Math.abs(at - taps[index - 1]! - apart) < 40);
    return isOnTime && page.evaluate('confirmed');
  };
  await expect.poll(() => tapEvery(430, confirm, confirm, confirm, confirm)).toBe(0);
  await expect.poll(() => tapEvery(250, elsewhere, elsewhere, confirm)).toBe(0);
  await expect.poll(() => tapEvery(650, confirm, confirm, confirm)).toBe(1);
});

test('several taps at the same place remove one auction after another', async () => {
  const page = await openButton(`() => app.open(app.batchLateBid, {
    list: Array.from({ length: 9 }, (_, i) => ({ id: 'id' + i, ym: 'row' + i + '.com', cr_qian: '100' })),
    unuse_count: 0,
  })`);
  const start = page.getByRole('button', { name: 'start' });
  const remove = page.getByRole('button', { name: '删除域名' });
  await page.touchscreen.tap(25, 60);
  await remove.first().waitFor();
  await page.touchscreen.tap(25, 42);
  await start.waitFor();

  await page.waitForTimeout(1000);
  await page.touchscreen.tap(200, 700);
  const { x, y } = (await remove.first().boundingBox())!;
  await page.waitForTimeout(1000);
  for (let tap = 0; tap < 4; tap++) {
    await page.touchscreen.tap(x + 9, y + 9);
    await page.waitForTimeout(550);
  }
  expect(await remove.count()).toBe(5);
});
