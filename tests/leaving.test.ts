import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { appAndBrowser, captchaOf, openPhonePage, solveCaptcha, waitForAnswerable } from './browser';

const running = appAndBrowser();

/**
 * Opens the app. `faults` collects its uncaught errors. `act` runs code inside the page; there, `frames(count)` waits
 * for animation frames.
 */
async function openApp() {
  const page = await openPhonePage(running.browser);
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(String(error.stack)));
  await page.goto(running.app.url);
  await page.getByText('财务中心').waitFor();
  await page.evaluate(`import('/inside.js').then((app) => {
    Object.assign(window, app, {
      frames: async (count) => {
        for (; count > 0; count--) await new Promise(requestAnimationFrame);
      },
      all: (what) =>
        [...document.querySelectorAll('main > section')].slice(1).flatMap((own) => [...own.querySelectorAll(what)]),
      leave: () => stack.close((_, place) => place > 0),
    });
  })`);
  const act = <Answer>(what: string) => page.evaluate<Answer>(`(async () => { ${what} })()`);
  return { page, faults, act };
}

/**
 * Functions that open one view each: every page that has an address, and the dialogs and sheets that lie over pages.
 */
const places = `[
  ...[...routes.values()]
    .filter(({ path, params, kind, load }) => path !== '*' && params && !kind && load !== routes.get('*').load)
    .map(({ path }) => () => openAddress(path)),
  () => openWebPage('/'),
  () => askDateRange(),
  () => askAddress(),
  () => showActionSheet({ one: 1, two: 2 }),
]`;

test('if a view is closed right after a tap or while it scrolls, no error occurs', async () => {
  const { page, faults, act } = await openApp();
  await page.setViewportSize({ width: 390, height: 500 }); // a small screen, so that most views scroll
  const taps = await act<number>(`
    let taps = 0;
    for (const open of ${places}) {
      for (let at = 0; ; at++) {
        void open();
        // Waits until the page shows some buttons. Some pages never stop changing.
        for (let tries = 0; tries < 15 && !all('button')[1]; tries++) await frames(1);
        const others = all('[role=option], [aria-haspopup], [aria-label=刷新]');
        const targets = [...all('[role=tab]').slice(1, 3), ...others.slice(0, 3)];
        targets[at]?.click();
        if (targets[at]) taps++;
        for (const part of all('div, ul')) part.scrollBy({ top: 50, left: 50, behavior: at % 2 ? 'smooth' : 'instant' });
        await frames(at % 3);
        leave();
        await frames(2);
        if (at >= targets.length - 1) break;
      }
    }
    await frames(30);
    return taps;
  `);
  expect(faults).toEqual([]);
  expect(taps).toBeGreaterThan(10);
});

test('if a page with tabs is closed, it still shows the selected tab while it slides out', async () => {
  const { act } = await openApp();
  const seen = await act(`
    const panels = () => all('[role=tabpanel]')[0]?.parentElement;
    const at = ({ scrollLeft, clientWidth } = {}) => scrollLeft / clientWidth;
    let leaving;
    // On a busy machine, the page may be closed before the next frame. Then it is opened again.
    while (!leaving?.isConnected) {
      void open(myDomains, 2);
      while (at(panels()) !== 2) await frames(1);
      leaving = panels();
      leave();
      await frames(2);
    }
    return [leaving.closest('main'), at(leaving)];
  `);
  expect(seen).toEqual([null, 2]);
});

test('a loading cover is visible only while its own page is visible', async () => {
  const { page, act } = await openApp();
  const cover = page.getByText('请稍候');
  await act(`void open(myDomains, 0); showLoading('请稍候');`);
  await cover.waitFor();
  await act(`void open(myDomains, 1);`);
  await cover.waitFor({ state: 'detached' });
  await act(`stack.back();`);
  await cover.waitFor();
  await act(`stack.back();`);
  await cover.waitFor({ state: 'detached' });
});

test('after a tap, a loading cover lies over the page until the required data has arrived', async () => {
  const { page, act } = await openApp();
  const { sandbox } = running.app;
  await act(`void openAddress('/app/domain/reserve_formatted')`);
  await page.getByRole('textbox').first().fill('abc.com|1');
  const held = sandbox.holdReply('qiang/app_get_td');
  await page.getByRole('button', { name: '下一步' }).tap();
  await held.done;
  await page.getByRole('checkbox').last().tap();
  await page.getByRole('button', { name: '确定', exact: true }).tap();
  await page.getByText('加载中...').waitFor();
  held.release();
  await page.getByText('您是否确定批量提交预订？').waitFor();
  expect(await page.getByText('加载中...').count()).toBe(0);

  await act(`void openAddress('/app/user/domain/analysis_template_record_edit')`);
  const lines = sandbox.holdReply('user_ym/dns_info');
  await page.getByRole('button', { name: '线路类型' }).tap();
  await lines.done;
  await page.getByText('加载中...').waitFor();
  lines.release();
  await page.getByText('加载中...').waitFor({ state: 'detached' });
});

test('the back button closes a page that waits for data, but not a page that sends an order', async () => {
  const { page, act } = await openApp();
  await act(`void openAddress('/app/user/domain/analysis_template_record_edit')`);
  const back = page.getByRole('button', { name: '返回' });
  const lines = running.app.sandbox.holdReply('user_ym/dns_info');
  const choose = page.getByRole('button', { name: '线路类型' });
  await choose.tap();
  await lines.done;
  const cover = page.getByText('加载中...');
  await cover.waitFor();

  await act(`window.endOrder = showLoading('提交中');`);
  await page.getByText('提交中').waitFor();
  await back.tap({ force: true });
  await act(`endOrder();`);
  await cover.waitFor();
  expect(await choose.count()).toBe(1);

  await back.tap({ force: true });
  await choose.waitFor({ state: 'detached' });
  expect(await cover.count()).toBe(0);
  lines.release();
  await act(`await frames(9);`);
  expect(await page.getByRole('dialog').count()).toBe(0);
});

test.each([
  ['push', ['带价PUSH', '支付宝收款'], 'user_zfb/is_bdzfb', { code: 1 }, '立即签约'],
  [
    'analysis',
    ['方式四', '选择模板'],
    'user_ym/jxmb_list',
    { code: 1, data: [{ id: 1, name: 'mail' }] },
    'mail',
  ],
])(
  'on the page %s, a tap that first loads data shows a loading cover until its dialog opens',
  async (path, taps, call, reply, answer) => {
    const { page, act } = await openApp();
    const held = running.app.sandbox.holdReply(call, { body: JSON.stringify(reply) });
    await act(`void openAddress('/app/user/domain/${path}')`);
    for (const tap of taps) await page.getByText(tap, { exact: true }).last().tap({ force: true });
    await held.done;
    await page.getByText('加载中...').waitFor();
    held.release();
    await page.getByRole('dialog').getByText(answer).waitFor();
    expect(await page.getByText('加载中...').count()).toBe(0);
  },
);

test.each([
  ['account/sv_settlement_crypto_bind', '请输入您的钱包地址', 'TSandbox168168168168', 'user_main/set_jsqb'],
  ['account/sub_account/invite', '请输入账户ID', '100517', 'user_zu/yaoqing'],
])(
  'after a lost reply, the page %s closes, and the alert about the unknown result stays until the user has closed it',
  async (path, hint, text, call) => {
    const { page, act } = await openApp();
    running.app.sandbox.injectFaults(call, { loseReply: true });
    await act(`void openAddress('/app/user/${path}')`);
    const field = page.getByPlaceholder(hint);
    await field.fill(text);
    for (const consent of await page.getByRole('checkbox').all()) await consent.tap();
    const agree = async () => {
      await waitForAnswerable(page);
      await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap();
    };
    await page.getByRole('button', { name: '确定' }).tap();
    await page.getByText(/您是否确定操作|是否确定？/).waitFor();
    await agree();
    await field.waitFor({ state: 'detached' });
    await page.getByText('操作结果未知').waitFor();
    await agree();
    await page.getByText('操作结果未知').waitFor({ state: 'detached' });
  },
);

const answerable = (page: Page, text: string) =>
  page.getByRole('dialog').filter({ hasText: text }).and(page.locator(':not([inert] *)'));

test('a captcha stays above a page that a notification opens, and the next captcha follows', async () => {
  const { page, act } = await openApp();
  const { sandbox } = running.app;
  for (const path of ['user_main/ymbz_list', 'user_ym/fenzu_list']) sandbox.demand(path, -113);
  await act(`void open(remarkManage)`);
  const slider = captchaOf(page).getByRole('slider', { disabled: false });
  await slider.evaluate((own) => (own.ownerDocument.title = 'the same captcha'));
  await act(`void openAddress('/app/user/domain/group_manage')`);
  await page.locator('main > section').nth(3).waitFor();
  await answerable(page, '安全验证').waitFor();
  expect(await slider.evaluate((own) => own.ownerDocument.title)).toBe('the same captcha');
  await slider.fill('100');
  await expect.poll(() => slider.evaluate((own) => own.ownerDocument.title)).not.toBe('the same captcha');
  await slider.fill('100');
  await page.getByText('安全验证').waitFor({ state: 'detached' });
  await act(`leave()`);
});

test('a captcha closes with the page that has sent its request, and the next request shows a new captcha', async () => {
  const { page, act } = await openApp();
  running.app.sandbox.demand('user_main/ymbz_list', -113);
  for (const _ of ['first', 'second']) {
    await act(`void open(remarkManage)`);
    await answerable(page, '安全验证').waitFor();
    await act(`void open(myDomains, 0); stack.entries[1].close()`);
    await page.getByText('安全验证').waitFor({ state: 'detached' });
    expect(await page.getByText('验证失败').count()).toBe(0);
    await act(`leave()`);
  }
});

test('a link in an alert opens its page above the alert, and the back key shows the alert again', async () => {
  const { page, act } = await openApp();
  await act(`void showAlert('请查看<a href="/app/user/domain/remark_manage">备注</a>')`);
  await waitForAnswerable(page);
  await page.getByRole('dialog').getByText('备注').press('Enter');
  await expect
    .poll(() => act('return stack.entries.map(({ kind, hidden }) => kind + hidden)'))
    .toEqual(['pagetrue', 'dialogtrue', 'pagefalse']);
  await page.goBack();
  await answerable(page, '请查看').waitFor();
  expect(await act('return document.querySelector("section[data-kind=page]").inert')).toBe(true);
  await page.locator('[role=dialog] [role=link]:focus').waitFor();
  // The user taps a notification, and then closes the alert.
  await act(`void open(myDomains, 0)`);
  await answerable(page, '请查看').getByRole('button', { name: '确定' }).tap();
  await expect.poll(() => act('return stack.page.path')).toBe('/app/user/domain/my_domains');
  await expect
    .poll(() => act('return !!document.activeElement.closest("section[data-kind=page]")'))
    .toBe(true);
});

test('after a captcha, the loading cover lies over the page that has sent the request', async () => {
  const { page, act } = await openApp();
  const { sandbox } = running.app;
  sandbox.injectFaults('user_main/set_jsqb', { refuse: '', code: -113 });
  await act(`void openAddress('/app/user/account/sv_settlement_crypto_bind')`);
  await page.getByPlaceholder('请输入您的钱包地址').fill('TSandbox168168168168');
  for (const consent of await page.getByRole('checkbox').all()) await consent.tap();
  await page.getByRole('button', { name: '确定' }).tap();
  await waitForAnswerable(page);
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap();
  await answerable(page, '安全验证').waitFor();
  await act(`void open(myDomains, 0)`);
  const held = sandbox.holdReply('user_main/set_jsqb');
  await solveCaptcha(page);
  await held.done;
  const cover = page.locator('[data-can-leave]');
  expect(await cover.count()).toBe(0);
  await act(`stack.back()`);
  await cover.waitFor();
  held.release();
});

test('the alert about a lost reply names the page that has sent the request, even after this page was closed', async () => {
  const { page, act } = await openApp();
  const held = running.app.sandbox.holdReply('user_zu/yaoqing', { loseReply: true });
  await act(`void openAddress('/app/user/account/sub_account/invite')`);
  await page.getByPlaceholder('请输入账户ID').fill('100517');
  for (const consent of await page.getByRole('checkbox').all()) await consent.tap();
  await page.getByRole('button', { name: '确定' }).tap();
  await waitForAnswerable(page);
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap();
  await held.done;
  await act('stack.back()');
  held.release();
  const alert = page.getByRole('dialog').filter({ hasText: '操作结果未知' });
  expect(await alert.textContent()).toContain('邀请账户');
});

// This test is the last one, because it signs the user out.
test('if the session ends while the unlock form is open, the sign-in page opens in its place', async () => {
  const { page, act } = await openApp();
  const { sandbox } = running.app;
  sandbox.injectFaults('user_ym/fenzu_list', { refuse: '', code: -102 });
  await act(`void openAddress('/app/user/domain/group_manage')`);
  await answerable(page, '快捷解除').getByRole('button', { name: '不了' }).tap();
  await answerable(page, '操作保护解除').waitFor();
  sandbox.injectFaults('user_main/ymbz_list', { refuse: '', code: -100 });
  await act(`void open(remarkManage)`);
  await answerable(page, '请先登录').getByRole('button', { name: '去登录' }).tap();
  await expect
    .poll(() => act('return [stack.entries.at(-1).path, stack.entries.length]'))
    .toEqual(['/app/sign_in', 4]);
});
