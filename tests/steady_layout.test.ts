import type { Locator, Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import { type Fault, HeldReply } from '../sandbox/faults';
import { appAndBrowser, openPhonePage, settle } from './browser';

const running = appAndBrowser();

/** Returns the distance from the top of the screen for each text that appears once on the visible page. */
const textTops = (page: Page): Promise<Record<string, number>> =>
  page.evaluate(() => {
    const layer = [...document.querySelectorAll('main > section:not([hidden])')].at(-1)!;
    const tops: Record<string, number> = {};
    const walker = document.createTreeWalker(layer, NodeFilter.SHOW_TEXT);
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
      const text = node.textContent!.trim();
      const range = new Range();
      range.selectNodeContents(node);
      const { top, height } = range.getBoundingClientRect();
      if (text && height > 0) tops[text] = text in tops ? Number.NaN : top;
    }
    return tops;
  });

const json = (value: unknown) => encodeURIComponent(JSON.stringify(value));

/** The addresses of the pages, each with the request that loads a part of the page. */
const PAGES: readonly (readonly [address: string, call: string])[] = [
  [`/app/user/domain/renew/check?data=${json({ domains: ['a.cn', 'b.cn'] })}`, 'user_ym/xufei_yz'],
  ['/app/user/account/recharge', 'user_main/v_chong'],
  ['/app/user/domain/want_recommend', 'user_ym/ztj_list'],
  ['/app/user/domain/template_transfer?data=a.cn', 'app/get_pagejson'],
  [`/app/user/domain/buy_bargain_submit?data=${json({ list: ['a.cn'], key: 'ym', mode: '' })}`, 'ykj/pl_kj'],
  ['/app/user/domain/bid_domain_setting', 'user_main/v_jj'],
  ['/app/user/domain/template_detail?data=3', 'user_ym/mb_xq'],
  ['/app/user/account/credit_limit_request', 'user_main/v_xinyong'],
  ['/app/user/setting/upgrade_membership', 'user_main/v_vip'],
  ['/app/shop?dpid=100168', 'ykj/get_dpinfo'],
];

test('no text moves by more than 4 px when a part of the page has loaded', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  await page.goto(app.url);
  await page.getByText('我的域名').first().waitFor();
  const moved: Record<string, readonly string[]> = {};
  for (const [address, call] of PAGES) {
    const held = app.sandbox.holdReply(call);
    await page.evaluate((hash) => (location.hash = hash), `#${address}`);
    await held.done;
    await settle(page);
    const before = await textTops(page);
    held.release();
    await expect.poll(() => page.locator('main > section:not([hidden]) [role=status]').count()).toBe(0);
    await settle(page);
    const after = await textTops(page);
    const common = Object.keys(before).filter((text) => after[text]! >= 0 && before[text]! >= 0);
    expect(common.length, address).toBeGreaterThan(2);
    const found = common.filter((text) => Math.abs(before[text]! - after[text]!) > 4);
    if (found.length > 0) moved[address] = found;
  }
  expect(moved).toEqual({});
});

test('the results of a search with a long name do not move when their states arrive', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  const held = new HeldReply();
  app.sandbox.injectFaults('reg/cha', ...Array<Fault>(50).fill({ held }));
  await page.goto(`${app.url}#/app/user/domain/query?data=international-business`);
  const rows = page.locator('[role=tabpanel]:not([inert]) article');
  /** Returns the position and the height of each row, for several widths of the screen. */
  const places = async () => {
    const found: Record<number, unknown> = {};
    for (const width of [390, 360, 320]) {
      await page.setViewportSize({ width, height: 780 });
      await settle(page);
      found[width] = await rows.evaluateAll((all) =>
        all.map((row) => {
          const { top, height } = row.getBoundingClientRect();
          return [row.querySelector('[title]')!.getAttribute('title'), top, height];
        }),
      );
    }
    return found;
  };
  await held.done;
  await rows.first().waitFor();
  const before = await places();
  held.release();
  await rows.getByRole('button', { name: '委托购买' }).first().waitFor();
  await expect.poll(() => rows.getByRole('status').count()).toBe(0);
  expect(await places()).toEqual(before);
});

test('a tap on the checkbox "朋友代充" shows more fields, but does not move the checkbox', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  await page.setViewportSize({ width: 360, height: 640 });
  await page.goto(`${app.url}#/app/user/account/recharge`);
  await page.getByText('花呗').waitFor();
  const row = page.getByRole('checkbox', { name: '朋友代充' });
  await row.scrollIntoViewIfNeeded();
  const before = await row.boundingBox();
  await row.tap();
  await page.getByLabel('账户邮箱').waitFor();
  await settle(page);
  expect(await row.boundingBox()).toEqual(before);
  const email = (await page.getByLabel('账户邮箱').boundingBox())!;
  const footer = (await page.getByRole('button', { name: '充值', exact: true }).boundingBox())!;
  expect(email.y + email.height).toBeLessThan(footer.y);
});

test('a low screen hides the consent and the footer only while the user types', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  await page.setViewportSize({ width: 390, height: 480 });
  await page.goto(app.url);
  await page.getByText('我的域名').first().waitFor();
  const heights = await page.evaluate(async () => {
    location.hash = '/app/user/account/recharge';
    const found = new Set<number>();
    for (let frame = 0; frame < 30;) {
      await new Promise(requestAnimationFrame);
      const footer = document.querySelector('footer:has([data-consent])');
      if (!footer) continue;
      found.add(footer.clientHeight);
      frame++;
    }
    return [...found];
  });
  expect(heights).toHaveLength(1); // the consent is there from the first frame
  const consent = page.getByRole('checkbox', { name: '我已阅读并同意' });
  await page.getByLabel('充值金额').tap();
  await consent.waitFor({ state: 'hidden' });
  await page.getByRole('button', { name: '充值', exact: true }).tap();
  await consent.tap();

  await page.goto(`${app.url}#/app/sign_up`);
  const footer = page.getByText('已有账号？');
  await footer.waitFor();
  for (const field of await page.getByPlaceholder(/邮箱|密码/).all()) await field.fill('abc123456');
  await footer.waitFor({ state: 'hidden' });
  // The button is where the footer was. The tap takes the focus from the field, and must hit the button all the same.
  const submit = page.getByRole('button', { name: '注册', exact: true });
  await submit.evaluate((button) => button.scrollIntoView({ block: 'end' }));
  await settle(page);
  const { x, y, height } = (await submit.boundingBox())!;
  expect(y + height).toBeGreaterThan(440);
  await page.touchscreen.tap(x + 99, y + height - 5);
  await page.getByText('请输入正确格式的邮箱！').waitFor();
  await footer.waitFor();
});

test('if the account fails to load, the page shows it neither as uncertified nor as an ordinary member', async () => {
  const { app, browser } = running;
  app.sandbox.injectFaults('user_main/app_index', ...Array<Fault>(20).fill({ refuse: '繁忙' }));
  const page = await openPhonePage(browser);
  await page.goto(`${app.url}#/app/tab/app/mine`);
  const mine = page.locator('main > section:not([hidden])').last();
  await mine.getByText('域名管理').waitFor();
  await settle(page);
  expect(await mine.innerText()).not.toMatch(/未实名|普通会员|申请金牌会员/);
});

describe('the recharge page keeps its layout when a payment method shows its channels, such as "USDT-ERC20"', () => {
  const sorvi = appAndBrowser({ brand: 'sorvi' });

  test('a tap on a payment method does not move the list of methods', async () => {
    const page = await openPhonePage(sorvi.browser);
    await page.setViewportSize({ width: 360, height: 640 });
    await page.goto(`${sorvi.app.url}#/app/user/account/recharge`);
    const methods = page.getByRole('radio');
    const channel = page.locator('[aria-pressed=true]:visible');
    const footer = (await page.getByRole('button', { name: '充值', exact: true }).boundingBox())!;
    expect(await channel.innerText()).toBe('支付宝（大陆）');
    expect((await channel.boundingBox())!.y).toBeLessThan(footer.y - 50);

    await methods.last().evaluate((method) => method.scrollIntoView({ block: 'center' }));
    await settle(page);
    const tap = async (method: Locator) => {
      const before = (await method.boundingBox())!;
      await page.touchscreen.tap(before.x + 100, before.y + before.height / 2);
      await expect.poll(() => method.getAttribute('aria-checked')).toBe('true');
      await settle(page);
      expect(await method.boundingBox()).toEqual(before);
    };
    for (const method of await methods.all()) await tap(method);
    expect(await channel.count()).toBe(0);
  });
});
