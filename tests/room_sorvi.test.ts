import { expect, test } from 'vitest';
import { appAndBrowser, openPhonePage, settle } from './browser';
import { findOverflows } from './overflow';

const running = appAndBrowser({ brand: 'sorvi' });

test('on a narrow phone, there is enough room for the controls that only gold members of Sorvi can see', async () => {
  const { app, browser } = running;
  const { world } = app.sandbox;
  world.isHard = true;
  world.trader.isAgent = true;
  const page = await openPhonePage(browser);
  await page.setViewportSize({ width: 360, height: 780 });
  await page.goto(app.url);
  await page.getByText('我的域名').first().waitFor();
  for (const [path, control] of [
    ['account/sv_settlement_records', '设置备注'],
    ['domain_my_bidding', '离线竞价设置'],
  ]) {
    await page.evaluate((hash) => (location.hash = hash), `#/app/user/${path}`);
    await page.getByRole('button', { name: control }).first().waitFor();
    await settle(page);
    expect(await page.evaluate(findOverflows), path).toEqual([]);
  }
});
