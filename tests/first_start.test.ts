import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { appAndBrowser, openPhonePage } from './browser';
import { newFolder } from './desk';

const folder = newFolder();
const running = appAndBrowser({ folder });

test('a new user starts as a visitor, accepts the privacy policy, signs in, switches tabs and leaves the app', async () => {
  // Removes the data of the user that `appAndBrowser` has signed in, so that the device is new.
  for (const kept of ['documents', 'databases']) rmSync(join(folder, kept), { recursive: true });
  const page = await openPhonePage(running.browser);
  const tap = (text: string) => page.getByText(text, { exact: true }).last().tap();
  const tab = (name: string | RegExp) => page.getByRole('tab', { name });
  const expectAt = (path: string) => expect.poll(() => new URL(page.url()).hash).toBe(`#/app/${path}`);
  await page.goto(running.app.url);

  await tap('不同意仅进入游客模式');
  await tab('消息').tap();
  await tap('不同意');
  expect(await tab('首页').getAttribute('aria-selected')).toBe('true');
  await tab('消息').tap();
  await tap('同意并重新进入APP');

  await page.getByRole('button', { name: '同意并重新进入APP' }).waitFor({ state: 'detached' });
  await tab('消息').tap();
  await expectAt('sign_in');
  await page.getByPlaceholder('请输入账号').fill('trader');
  await page.getByPlaceholder('请输入密码').fill('sandbox');
  await page.getByRole('checkbox').last().tap();
  await tap('登录');
  await expectAt('tab');

  // All 8 unread messages are in conversations. Those of the customer service don't count, because this account has
  // none.
  await tab(/消息 ?8/).tap();
  await expectAt('tab/app/user/message');
  await page.evaluate("location.hash = '#/app/user/domain/remark_manage'");
  await expectAt('user/domain/remark_manage');
  await page.evaluate("location.hash = '#/app/tab/app/discover'");
  await tab('发现').and(page.locator('[aria-selected=true]')).waitFor();
  await expect.poll(() => page.locator('main > section').count()).toBe(1);

  // The app closes only if the user goes back twice within a short time. The page's clock is stopped, so a busy machine
  // can't be too slow.
  await page.evaluate(() => {
    const now = performance.now();
    performance.now = () => now;
  });
  // Starts to wait for the message before the user goes back, because the message disappears soon.
  const warned = page.waitForFunction(() => document.body.textContent!.includes('再滑一次退出应用'));
  await page.goBack();
  await warned;
  await expectAt('tab/app/discover');
  await page.goBack();
  await expect.poll(() => page.url()).toBe('about:blank');
});
