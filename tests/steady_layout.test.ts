import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Fault } from '../sandbox/faults';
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

test('a tap on "朋友代充" (recharge for a friend) shows more fields, and no payment method moves under the finger', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  await page.setViewportSize({ width: 360, height: 640 });
  await page.goto(`${app.url}#/app/user/account/recharge`);
  await page.getByText('花呗').waitFor();
  const row = page.getByRole('checkbox', { name: '朋友代充' });
  await row.scrollIntoViewIfNeeded();
  const { x, y } = (await row.boundingBox())!;
  await row.tap();
  const email = page.getByLabel('账户邮箱');
  const footer = (await page.getByRole('button', { name: '充值', exact: true }).boundingBox())!.y;
  await expect.poll(async () => (await email.boundingBox())!.y).toBeLessThan(footer);
  const isWayToPay = ([left, top]: readonly number[]) =>
    !!document.elementFromPoint(left!, top!)?.closest('[role=radio]');
  expect(await page.evaluate(isWayToPay, [x + 5, y + 5])).toBe(false);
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
