import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { standingOf } from '../sandbox/endpoints/registration';
import { appAndBrowser, drag, openPhonePage, settle, waitForTabs, waitPastDoubleTap } from './browser';

const running = appAndBrowser();

/** Opens a phone page with a clock that `stopClock` can stop. */
async function openPageWithClock(): Promise<Page> {
  const page = await openPhonePage(running.browser);
  await page.clock.install();
  return page;
}

/**
 * Stops the clock of the page, so that touches are quick on any machine. `page.clock.runFor` then moves the clock on.
 * Frames and timeouts also wait for this clock.
 */
const stopClock = (page: Page): Promise<void> => page.clock.pauseAt(Date.now() + 60_000);

/** How long the protection against accidental touches can last after the last touch. */
const PAUSE_MS = 2000;

/**
 * Tries to register domains with a high price. Opens the tab with the domains whose price the user still has to
 * confirm. Returns:
 *
 * - `count`: the number of these domains.
 * - `bought`: returns how many prices were confirmed.
 * - `failed`: finds the tab by the number of its domains.
 * - `buy`: the buttons that confirm a price.
 */
async function openExpensiveDomains(page: Page) {
  const { app } = running;
  const bought = () => app.sandbox.formsOf('reg/p_reg').filter(({ qr }) => qr).length;
  const free = (names: readonly string[]) =>
    names.filter((name) => standingOf(app.sandbox.world, name).zt === 1);
  const expensive = free([...'abcdefghijklmnopqrstuvwxyz'].map((letter) => `dear${letter}.vip`));
  const usual = free(['ordinary1.vip', 'ordinary2.vip', 'ordinary3.vip', 'ordinary4.vip'])[0]!;
  await page.goto(`${app.url}#/app/user/domain/batch_register`);
  await page
    .getByRole('textbox')
    .first()
    .fill([usual, ...expensive].join('\n'));
  await page.getByRole('checkbox').last().tap();
  const submit = page.getByRole('button', { name: /注册$/ }).last();
  await submit.tap();
  await page.getByRole('button', { name: '确定', exact: true }).tap();

  const failed = (count: number) => page.getByRole('tab', { name: `失败(${count})` });
  await failed(expensive.length).tap();
  await waitForTabs(page);
  const buy = page.locator('[role=tabpanel]:not([inert])').getByRole('button', { name: '确认购买' });
  return { count: expensive.length, bought, failed, buy };
}

test('a bought domain stays in its tab, so that the next domain does not move under the finger', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  const { count, bought, failed, buy } = await openExpensiveDomains(page);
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
  await waitPastDoubleTap(page);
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

test('after a touch, a scroll can start at the same place, and two quick touches on the back button go back twice', async () => {
  const page = await openPhonePage(running.browser);
  const { count, failed, buy: buttons } = await openExpensiveDomains(page);
  const buy = buttons.first();
  const top = async () => (await buy.boundingBox())!.y;
  await buy.tap();
  await failed(count - 1).waitFor();
  const { x, y } = (await buy.boundingBox())!;
  await drag(page, y + 12, y - 80, x + 12);
  await expect.poll(top).toBeLessThan(y - 40);
  // While the list is still scrolling, a touch would only stop it.
  const scrolled = async () => {
    const before = await top();
    await settle(page);
    return (await top()) - before;
  };
  await expect.poll(scrolled).toBe(0);
  for (let touch = 0; touch < 2; touch++) {
    await page.touchscreen.tap(25, 28);
    await page.waitForTimeout(250);
  }
  await page.getByRole('tab', { name: '首页' }).waitFor();
});

test('two touches at the same place remove two filters, but two very quick touches remove only one', async () => {
  const page = await openPageWithClock();
  const keys = 'ymhz ymgc ymcd ymfz dqsj ymzt'.split(' ');
  const params = {
    returnParams: {
      map: Object.fromEntries(keys.map((key) => [key, ''])),
      list: keys.map((key) => ({ key, value: '1', text1: key, text2: '1' })),
    },
    isFilter: true,
  };
  const search = encodeURIComponent(JSON.stringify({ type: 'myDomain', status: '0', params }));
  await page.goto(`${running.app.url}#/app/user/domain/my_domains_search_result?data=${search}`);
  const results = page.locator('main > section').nth(1);
  await results.getByRole('button', { name: '展开' }).tap();
  await settle(page);
  await stopClock(page);
  const filters = results.getByRole('button', { name: /:1$/ }).and(page.locator(':not([inert] *)'));
  /** Touches the first filter, and then the same place again. Returns how many filters were removed. */
  const twice = async (apart: number) => {
    await page.clock.runFor(PAUSE_MS);
    const [before, place] = [await filters.count(), await filters.first().boundingBox()];
    const touch = () => page.touchscreen.tap(place!.x + 20, place!.y + 15);
    await touch();
    await expect.poll(() => filters.count()).toBe(before - 1);
    await page.clock.runFor(apart);
    await touch();
    await page.clock.runFor(PAUSE_MS);
    return before - (await filters.count());
  };
  expect(await twice(400)).toBe(2);
  expect(await twice(100)).toBe(1);
});

test('a quick second touch on a switch does not undo the first one', async () => {
  const { app } = running;
  const page = await openPageWithClock();
  await page.goto(`${app.url}#/app/user/domain/remind_list`);
  const mail = page.getByRole('switch', { name: '不提醒邮件' });
  const state = await mail.getAttribute('aria-checked');
  await settle(page);
  await stopClock(page);
  const { x, y } = (await mail.boundingBox())!;
  await page.touchscreen.tap(x + 9, y + 9);
  await expect.poll(() => mail.getAttribute('aria-checked')).not.toBe(state);
  await page.touchscreen.tap(x + 9, y + 9);
  await page.clock.resume();
  await settle(page);
  expect(app.sandbox.formsOf('user_main/set_ydtxpc')).toHaveLength(1);
});

/**
 * Opens a page that is covered by one button. Its action is the JavaScript function `onTap`, which can use the exports
 * of `inside.ts` as `app`.
 */
async function openButton(onTap: string): Promise<Page> {
  const page = await openPageWithClock();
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

test('quick taps do not confirm a question that has just opened, but an impatient user can confirm it', async () => {
  const page = await openButton(`async () => { if (await app.showConfirm('¥2,240')) window.confirmed++; }`);
  const ok = page.getByRole('button', { name: '确定', exact: true });
  await page.touchscreen.tap(200, 300);
  await settle(page);
  const { x, y } = (await ok.boundingBox())!;
  await stopClock(page);
  const confirm = [x + 70, y + 20] as const;
  const elsewhere = [100, 700] as const;
  /** Taps every `apart` milliseconds. Returns how many questions were confirmed. */
  const tapEvery = async (apart: number, ...places: (readonly [number, number])[]) => {
    if (await ok.count()) await page.keyboard.press('Escape');
    await ok.waitFor({ state: 'detached' });
    await page.clock.runFor(PAUSE_MS);
    await page.evaluate('window.confirmed = 0');
    for (const place of places) {
      await page.touchscreen.tap(...place);
      await page.clock.runFor(apart);
    }
    return page.evaluate('confirmed');
  };
  expect(await tapEvery(430, confirm, confirm, confirm, confirm)).toBe(0);
  expect(await tapEvery(320, elsewhere, confirm, confirm, confirm)).toBe(1);
  expect(await tapEvery(650, confirm, confirm, confirm)).toBe(1);
});

test('the second of two quick taps on an answer does not reach the page below the dialog', async () => {
  const page = await openButton(`() => app.showConfirm('')`);
  await stopClock(page);
  const ok = page.getByRole('button', { name: '确定', exact: true });
  await page.touchscreen.tap(200, 300);
  await page.clock.runFor(PAUSE_MS);
  const { x, y } = (await ok.boundingBox())!;
  for (let tap = 0; tap < 2; tap++) {
    await page.touchscreen.tap(x + 70, y + 20);
    await page.clock.runFor(100);
  }
  expect(await ok.count()).toBe(0);
});

test('a tap on a button counts, even if a number in its text changes while the finger is down', async () => {
  const page = await openButton(`() => { window.tapped = true; }`);
  const setText = (text: string) =>
    page
      .getByRole('button')
      .last()
      .evaluate((button, own) => (button.textContent = own), text);
  const finger = await page.context().newCDPSession(page);
  await setText('待续费 -');
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 200, y: 300 }] });
  await setText('待续费 12');
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await expect.poll(() => page.evaluate('tapped')).toBe(true);
});

/**
 * Opens a long list with a button in each row, and the button "batch" below the list. A tap on the button of a row
 * disables it until `finish` removes the row. Returns:
 *
 * - `tap`: taps a fixed place in the list.
 * - `touch`: moves a finger there. The time `at` is in seconds.
 * - `flick`: lets the list scroll on by itself.
 * - `tapped`: returns the numbers of the tapped rows, and "batch" for the button below.
 * - `rowThere`: returns the number of the row at this place.
 */
async function openRows() {
  const page = await openPageWithClock();
  await page.goto(running.app.url);
  await page.getByText('我的域名').waitFor();
  await page.evaluate(`(async () => {
    const app = await import('/inside.js');
    window.tapped = [];
    const rows = Array.from({ length: 3000 }, (_, id) => ({ id }));
    class Logic extends app.PageLogic {
      list = new app.PagedList({ rows, key: ({ id }) => String(id) });
    }
    const view = ({ logic: { list } }) => {
      const row = ({ id }) => {
        const onClick = ({ currentTarget }) => {
          tapped.push(id);
          currentTarget.disabled = true;
          window.finish = () => list.remove(String(id));
        };
        return app.h('button', { style: { width: '100%', height: 60 }, onClick }, id);
      };
      const batch = { text: 'batch', emptyText: false, onTap: () => tapped.push('batch') };
      return app.h(app.List, { of: list, row, batch });
    };
    app.stack.show('page', (entry) => { entry.view = app.page(Logic, view)(undefined, entry); });
  })()`);
  await page.getByRole('button', { name: '5', exact: true }).waitFor();
  await settle(page); // the page is still sliding in
  await stopClock(page);
  const [x, y] = [200, 400];
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', by = 0, at?: number) =>
    finger.send('Input.dispatchTouchEvent', {
      type,
      timestamp: at,
      touchPoints: type === 'touchEnd' ? [] : [{ x, y: y - by }],
    });
  const rowThere = () => page.evaluate<number>(`Number(document.elementFromPoint(${x}, ${y}).textContent)`);
  const flick = async () => {
    const [row, start] = [await rowThere(), Date.now() / 1000];
    await Promise.all([
      touch('touchStart', 0, start),
      ...[1, 2, 3, 4, 5, 6].map((part) => touch('touchMove', 50 * part, start + part / 100)),
      touch('touchEnd', 0, start + 0.065),
    ]);
    await expect.poll(rowThere, { interval: 20 }).not.toBe(row);
  };
  const tapped = () => page.evaluate<unknown[]>('tapped');
  return { page, tap: () => page.touchscreen.tap(x, y), touch, flick, tapped, rowThere };
}

test('if a row disappears before a further tap on its busy button, or during this tap, the next row is not tapped', async () => {
  const { page, tap, touch, tapped, rowThere } = await openRows();
  const first = await rowThere();
  await tap();
  await page.clock.runFor(1000);
  await page.evaluate('finish()');
  await tap();
  expect(await tapped()).toEqual([first]);

  await page.clock.runFor(PAUSE_MS);
  const second = await rowThere();
  await tap();
  await page.clock.runFor(1000);
  await touch('touchStart');
  await page.evaluate('finish()');
  await touch('touchEnd');
  await tap();
  expect(await rowThere()).not.toBe(second);
  expect(await tapped()).toEqual([first, second]);
});

test('after a scroll, a tap counts at once, also at the place of the last tap', async () => {
  const { tap, touch, tapped, rowThere } = await openRows();
  const first = await rowThere();
  await tap();
  const start = Date.now() / 1000;
  await touch('touchStart', 0, start);
  for (let part = 1; part <= 10; part++) await touch('touchMove', 13 * part, start + part / 50);
  await touch('touchMove', 131, start + 1); // the finger rests, so that the list doesn't scroll on
  await touch('touchEnd', 0, start + 1.1);
  const second = await rowThere();
  await tap();
  expect(second).toBeGreaterThan(first);
  expect(await tapped()).toEqual([first, second]);
});

test('after a scroll with the keyboard, a click counts at once, also at the place of the last click', async () => {
  const { page, tapped, rowThere } = await openRows();
  const first = await rowThere();
  await page.mouse.click(200, 400);
  await page.keyboard.press('PageDown');
  await expect.poll(rowThere).not.toBe(first);
  const top = () => page.evaluate<number>('document.elementFromPoint(200, 400).getBoundingClientRect().top');
  const scrolled = async () => {
    const before = await top();
    await page.waitForTimeout(100);
    return (await top()) - before;
  };
  await expect.poll(scrolled).toBe(0);
  await page.mouse.click(200, 400);
  expect(await tapped()).toHaveLength(2);
});

test('a touch that stops a scrolling list taps nothing, and a tap after it counts', async () => {
  const { page, tap, flick, tapped, rowThere } = await openRows();
  /** Returns false if the list had already stopped, so that the touch was a tap. */
  const stopList = async () => {
    await flick();
    await tap();
    return (await tapped()).length === 0 || page.evaluate('tapped.length = 0');
  };
  await expect.poll(stopList).toBe(true);
  await page.clock.runFor(100);
  await tap(); // the finger trembles
  expect(await tapped()).toEqual([]);
  await page.clock.runFor(300);
  const row = await rowThere();
  await tap();
  expect(await tapped()).toEqual([row]);
});

test('a tap on the button below a list counts, even if the list is still scrolling', async () => {
  const { page, flick, tapped } = await openRows();
  const { x, y } = (await page.getByRole('button', { name: 'batch' }).boundingBox())!;
  await flick();
  await page.touchscreen.tap(x + 20, y + 20);
  await page.clock.runFor(PAUSE_MS);
  expect(await tapped()).toEqual(['batch']);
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
  await settle(page); // the page is still sliding in
  await page.touchscreen.tap(25, 42);
  await start.waitFor();

  await page.waitForTimeout(1000);
  await page.touchscreen.tap(200, 700);
  await remove.first().waitFor();
  await settle(page); // the page is still sliding in
  await stopClock(page);
  const { x, y } = (await remove.first().boundingBox())!;
  for (let left = 8; left > 4; left--) {
    await page.clock.runFor(550);
    await page.touchscreen.tap(x + 9, y + 9);
    await expect.poll(() => remove.count()).toBe(left);
  }
});

test('in the sheet of the selected rows, several taps at the same place remove one row after another', async () => {
  const page = await openPageWithClock();
  await page.goto(`${running.app.url}#/app/user/domain/my_domains`);
  await page.getByRole('checkbox', { name: '全选' }).last().tap();
  await page
    .getByRole('button', { name: /已选择/ })
    .last()
    .tap();
  const rows = page.getByRole('dialog').getByRole('checkbox');
  await rows.first().waitFor();
  await waitPastDoubleTap(page);
  await stopClock(page);
  const { x, y } = (await rows.first().boundingBox())!;
  const domain = () => rows.first().getAttribute('aria-label');
  const removed: unknown[] = [];
  for (let tap = 0; tap < 3; tap++) {
    removed.push(await domain());
    await page.touchscreen.tap(x + 10, y + 10);
    await page.clock.runFor(350);
    expect(removed).not.toContain(await domain());
  }
});
