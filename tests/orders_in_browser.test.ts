import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { addressIn, appAndBrowser, openPhonePage, settle } from './browser';
import { newFolder } from './desk';

// An order must be sent only once. These tests reload its page, open the page again with the forward key, or end the app
// in the middle of a batch.

const folder = newFolder();
const running = appAndBrowser({ folder });
const FORM = '/app/user/domain/renew_domain';
const PATH = 'user_ym/xufei_add';

const seen = (page: Page) => page.locator('main > section:not([hidden])');
const tap = (page: Page, name: string, role: 'button' | 'checkbox' = 'button') =>
  seen(page).getByRole(role, { name, exact: true }).first().tap();
const dialog = (page: Page) => page.locator('[data-kind=dialog]');
const answer = (page: Page, name: string) => dialog(page).getByRole('button', { name, exact: true }).tap();
const lines = (page: Page) => seen(page).locator('textarea').inputValue();

/** How often each domain was paid for. */
function payments(): Readonly<Record<string, number>> {
  const paid: Record<string, number> = {};
  for (const form of running.app.sandbox.formsOf(PATH))
    for (const [key, name] of Object.entries(form)) if (/^ym\b/.test(key)) paid[name] = (paid[name] ?? 0) + 1;
  return paid;
}

async function openForm(page: Page, ...names: readonly string[]): Promise<void> {
  for (const name of names) running.app.sandbox.world.add({ name });
  await page.goto(`${running.app.url}#${FORM}?data=${names.join(',')}`);
  await expect.poll(() => lines(page)).toBe(names.join('\n'));
}

/** Submits the open form and confirms the fee. */
async function renewAll(page: Page): Promise<void> {
  await tap(page, '确认');
  await renewAllFromCheck(page);
}

async function renewAllFromCheck(page: Page): Promise<void> {
  await tap(page, '全选', 'checkbox');
  await tap(page, '提交');
  await answer(page, '确定');
}

test('after a renewal, a reload does not bring the renewed domains back into the form', async () => {
  const page = await openPhonePage(running.browser);
  await openForm(page, 'once1.com', 'once2.com');
  await renewAll(page);
  await seen(page).getByText('域名续费结果').waitFor();
  await settle(page);
  await page.goBack();
  await expect.poll(() => addressIn(page)).toBe(FORM);
  expect(await lines(page)).toBe('');
  await page.reload();
  await seen(page).locator('textarea').waitFor();
  expect([addressIn(page), await lines(page)]).toEqual([FORM, '']);
  expect(payments()).toEqual({ 'once1.com': 1, 'once2.com': 1 });
});

test('if the user goes back while the code of the page that sends a renewal is loading, the app says that it was not sent', async () => {
  const page = await openPhonePage(running.browser);
  let goOn!: () => void;
  const waiting = new Promise<void>((done) => (goOn = done));
  await page.route(/renew_result_page/, async (route) => {
    await waiting;
    await route.continue();
  });
  await openForm(page, 'early.com');
  await renewAll(page);
  await expect.poll(() => addressIn(page)).toContain('renew/result');
  await page.goBack();
  goOn();
  await page.getByText('未提交').waitFor();
  expect([addressIn(page).split('?')[0], payments()['early.com']]).toEqual([FORM, undefined]);
});

test("after a renewal, the browser's forward key opens the renewal form without the renewed domain", async () => {
  const page = await openPhonePage(running.browser);
  await page.goto(`${running.app.url}#/app/user/domain/renew_list`);
  await expect.poll(() => page.locator('main > section').count()).toBe(2);
  await settle(page);
  const { sandbox } = running.app;
  sandbox.world.add({ name: 'next.com' });
  await openForm(page, 'next.com');
  await settle(page);
  await tap(page, '确认');
  await seen(page).getByRole('checkbox', { name: 'next.com' }).waitFor();
  await settle(page);
  await page.goBack();
  await expect.poll(() => addressIn(page)).toContain(FORM);

  // The user hasn't ordered anything yet, so the browser's forward key opens the page with the checked domains again.
  await page.goForward();
  await seen(page).getByRole('checkbox', { name: 'next.com' }).waitFor();
  await renewAllFromCheck(page);
  await seen(page).getByText('域名续费结果').waitFor();
  await settle(page);
  await page.goBack();
  await expect.poll(() => addressIn(page)).toBe(FORM);
  await settle(page);
  await page.goBack();
  await expect.poll(() => addressIn(page)).toContain('renew_list');
  await settle(page);
  await page.goForward();
  await expect.poll(() => addressIn(page)).toBe(FORM);
  await expect.poll(() => lines(page)).toBe('');
});

test("after the user has hired a broker to buy a domain, the browser's history opens only an empty form", async () => {
  const page = await openPhonePage(running.browser);
  await page.goto(`${running.app.url}#/app/user/domain/broker_entrust_buy?data=wish.com`);
  const type = (hint: string, text: string) => seen(page).getByPlaceholder(hint, { exact: true }).fill(text);
  await type('100元', '500');
  await type('请输入您的姓名', '沙小盒');
  await type('请输入您的手机号码', '13800000168');
  await type('请输入您的QQ号', '168168');
  await tap(page, '我已阅读并同意', 'checkbox');
  await tap(page, '确认');
  await answer(page, '确定');
  await dialog(page).getByText('恭喜您，提交成功！').waitFor();
  await answer(page, '确定');
  await expect.poll(() => addressIn(page)).not.toContain('broker_entrust_buy');
  await settle(page);
  // The last entry of the browser's history belongs to a dialog above the form.
  await page.evaluate('void navigation.traverseTo(navigation.entries().at(-1).key)');
  await expect.poll(() => addressIn(page)).toBe('/app/user/domain/broker_entrust_buy');
  expect(await seen(page).locator('textarea, input').first().inputValue()).toBe('');
});

// Chromium ignores all changes of the history after the first 200 within 10 seconds. Chromium for tests has no such limit.
test("if 300 domains are ordered quickly, the browser's history changes fewer than 20 times per second", async () => {
  const page = await openPhonePage(running.browser);
  const names = Array.from({ length: 300 }, (_, i) => `quick${i}.com`);
  await openForm(page, ...names);
  const perSecond = await page.evaluate(`(async () => {
    const { operationsDone } = await import('/inside.js');
    const start = performance.now();
    let changes = 0;
    const replace = history.replaceState.bind(history);
    history.replaceState = (...step) => {
      changes++;
      replace(...step);
    };
    for (const name of ${JSON.stringify(names)}) {
      const targets = new Set([name]);
      operationsDone.publish({ path: '${PATH}', requested: targets, targets, fields: {} });
      await new Promise((done) => setTimeout(done));
    }
    while (location.hash !== '#${FORM}') await new Promise((done) => setTimeout(done, 10));
    return (changes * 1000) / (performance.now() - start);
  })()`);
  expect(perSecond).toBeLessThan(20);
});

test('if a renewal got no reply, repeating it after a restart of the app needs a confirmation', async () => {
  const page = await openPhonePage(running.browser);
  await openForm(page, 'lost1.com');
  running.app.sandbox.injectFaults(PATH, { refuse: '', loseReply: true });
  await renewAll(page);
  await seen(page).getByText('未知').first().waitFor();
  await page.close();

  const other = await openPhonePage(running.browser);
  await openForm(other, 'lost1.com');
  await tap(other, '确认');
  await seen(other).getByText('上次操作的结果未知，请先查看是否已成功').waitFor();
  await tap(other, 'lost1.com', 'checkbox');
  await tap(other, '提交');
  await answer(other, '确定');
  await dialog(other).getByText('上次操作的结果未知，可能已经成功。确定要重新提交吗？').waitFor();
  // The user taps a notification. The question stays above its page. Otherwise, the next order for this domain would wait
  // for the hidden question.
  await other.evaluate("import('/inside.js').then(({ open, myDomains }) => void open(myDomains, 0))");
  await seen(other).getByRole('tab').first().waitFor();
  await answer(other, '取消');
  await settle(other);
  await other.goBack();
  await seen(other).getByText('结果未知', { exact: true }).first().waitFor();
  expect(await seen(other).getByText('操作失败').count(), 'the first renewal has succeeded').toBe(0);
  expect(payments()['lost1.com']).toBe(1);
});

test('if the app was killed during renewals, "select all" skips the domains with an unknown result', async () => {
  const page = await openPhonePage(running.browser);
  const names = Array.from({ length: 25 }, (_, i) => `cut${i}.com`);
  await openForm(page, ...names);
  const { sandbox } = running.app;
  const before = sandbox.formsOf(PATH).length;
  await tap(page, '确认');
  await tap(page, '全选', 'checkbox');
  await tap(page, '提交');
  const first = sandbox.holdReply(PATH);
  await answer(page, '确定');
  await first.done;
  const second = sandbox.holdReply(PATH);
  first.release();
  await second.done;
  await page.close();
  second.release();
  expect(sandbox.formsOf(PATH).length - before).toBe(2);

  const next = await openPhonePage(running.browser);
  await openForm(next, ...names);
  await tap(next, '确认');
  await expect
    .poll(() => seen(next).getByText('上次操作的结果未知，请先查看是否已成功').count())
    .toBeGreaterThan(5); // counts only the visible rows, not all 20
  await renewAllFromCheck(next); // "select all" skips the uncertain domains
  await seen(next).getByText('域名续费结果').waitFor();
  await expect.poll(() => names.map((name) => payments()[name])).toEqual(names.map(() => 1));
});

/** Makes the app believe that the user has switched to another app, or back. */
const setHidden = (page: Page, isHidden: boolean) =>
  page.evaluate(`
    Object.defineProperty(document, 'hidden', { configurable: true, value: ${isHidden} });
    document.dispatchEvent(new Event('visibilitychange'));
  `);

test('if an order succeeds in the background, and the phone then ends the app, its restored form asks before it repeats the order', async () => {
  const page = await openPhonePage(running.browser);
  const { sandbox } = running.app;
  await openForm(page, 'saved.com');
  const saved = page.url();
  await tap(page, '确认');
  await tap(page, '全选', 'checkbox');
  await tap(page, '提交');
  // The sandbox doesn't renew the domain. So it accepts the next renewal.
  const body = '{"code":1,"ok":[{"code":1,"ym":"saved.com"}]}';
  const held = sandbox.holdReply(PATH, { refuse: '', body });
  await answer(page, '确定');
  await held.done;
  await setHidden(page, true);
  held.release();
  await seen(page).getByText('域名续费结果').waitFor();
  await settle(page);
  await page.close();

  const next = await openPhonePage(running.browser);
  await next.goto(saved);
  await expect.poll(() => lines(next).catch(() => '')).toBe('saved.com');
  await renewAll(next);
  await dialog(next).getByText('上次操作的结果未知，可能已经成功。确定要重新提交吗？').waitFor();
  await answer(next, '取消');
  expect(payments()['saved.com']).toBe(1);
});

test('after a restart, the app does not ask before it repeats an order whose success the user has read', async () => {
  const stored = () => readFileSync(join(folder, 'documents', 'doubts.json'), 'utf8');
  const page = await openPhonePage(running.browser);
  await openForm(page, 'yearly.com');
  const held = running.app.sandbox.holdReply(PATH);
  await renewAll(page);
  await held.done;
  const unclear = stored();
  held.release();
  await seen(page).getByText('域名续费结果').waitFor();
  await expect.poll(stored).not.toBe(unclear);
  await page.close();

  const next = await openPhonePage(running.browser);
  await openForm(next, 'yearly.com');
  await renewAll(next);
  await seen(next).getByText('域名续费结果').waitFor();
  await expect.poll(() => payments()['yearly.com']).toBe(2);
});

test('a toast that appears in the background stays for two seconds after the user has come back', async () => {
  const page = await openPhonePage(running.browser);
  await openForm(page, 'toast.com');
  await page.clock.install();
  await setHidden(page, true);
  await page.evaluate("import('/inside.js').then(({ toast }) => toast('转账成功'))");
  const text = page.getByText('转账成功');
  await text.waitFor();
  await page.clock.runFor(5000);
  await setHidden(page, false);
  await page.clock.runFor(1900);
  expect(await text.count()).toBe(1);
  await page.clock.runFor(200);
  expect(await text.count()).toBe(0);
});
