import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { appAndBrowser, openPhonePage, settle } from './browser';
import { findOverflows } from './overflow';

const running = appAndBrowser();

const seen = (page: Page) => page.locator('main > section:not([hidden])').last();

/** Waits until nothing on the page is loading, then 20 frames more for its animations. */
const isHere = async (page: Page) => {
  await expect.poll(() => seen(page).locator('[role=status], [aria-busy=true]').count()).toBe(0);
  await settle(page);
};

test('names, amounts and controls fit on a narrow phone, even with very long data', async () => {
  const { app, browser } = running;
  const { world } = app.sandbox;
  world.isHard = true;
  const { trader } = world;
  const listing = [...world.listings.values()].find(
    (each) => each.state === 'on sale' && each.seller !== trader.uid,
  )!;
  const auction = [...world.auctions.values()].find(({ ends }) => ends > Date.now() + 1e7)!;
  const domain = world
    .domainsOf(trader)
    .find(({ name, state }) => state === 0 && !name.startsWith('xn--'))!.name;

  const page = await openPhonePage(browser);
  await page.goto(app.url);
  await page.getByText('我的域名').first().waitFor();
  const faults: Record<string, readonly string[]> = {};
  const look = async (what: string) => {
    await isHere(page);
    const found = await page.evaluate(findOverflows);
    if (found.length > 0) faults[what] = found;
  };

  for (const path of [
    'app/tab',
    'app/search',
    'app/domain_price/all_domains',
    'app/domain_price/main_list',
    `app/domain_price/detail?data=${listing.id}`,
    'app/domain_bidding/all_domains',
    `app/domain_bidding/detail?data=${auction.id}`,
    'app/domain_rush/all_domains',
    'app/domain_rush/reserve_list',
    `app/shop?dpid=${trader.uid}`,
    'app/user/rankingList',
    'app/user/domain/my_domains',
    `app/user/domain/domain_detail?data={"ym":"${domain}"}`,
    'app/user/domain/query?data=sunshine',
    'app/user/domain/renew_list',
    'app/user/domain/my_bought',
    'app/user/domain/my_collect',
    'app/user/domain/follow',
    'app/user/domain/exchange_list',
    'app/user/domain/into_list',
    'app/user/domain/out_list',
    'app/user/domain/remark_manage',
    'app/user/domain/remind_list',
    'app/user/domain/broker_entrusted_or_received',
    'app/user/domain/my_order',
    'app/user/domain/want_recommend',
    'app/user/domain/auction/release/process',
    'app/user/domain_my_bidding',
    'app/user/domain_my_sale',
    'app/user/domain_price/buy_list',
    'app/user/domain_price/kanjia/list/recv',
    'app/user/domain_price/kanjia/list/send',
    'app/user/account/settlement_list',
    'app/user/account/sv_settlement_bank_accounts',
    'app/user/message',
    'app/user/domain/push_list',
  ]) {
    // The times of auctions wrap only on a very narrow screen.
    await page.setViewportSize({ width: path === 'app/domain_bidding/all_domains' ? 320 : 360, height: 780 });
    await page.evaluate((hash) => (location.hash = hash), `#/${path}`);
    await expect.poll(() => page.url()).toContain(`#/${path.split('?')[0]}`);
    await look(path);
  }

  // The last page shows a push (a transfer to another account) of 300 domains. The test now opens the remark of this
  // push, and then the list of its domains.
  const inSight = (name: string) => seen(page).getByRole('button', { name }).last();
  await seen(page).getByRole('button', { name: '设置备注' }).first().tap();
  await look('remark');
  await inSight('关闭').tap();
  await seen(page).locator('dd').getByRole('link').first().tap();
  await inSight('一键复制').tap();
  await look('pack');
  expect(faults).toEqual({});
});
