import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import {
  appAndBrowser,
  captchaOf,
  drag,
  openPhonePage,
  settle,
  solveCaptcha,
  waitForAnswerable,
  waitPastDoubleTap,
} from './browser';

const running = appAndBrowser();

async function openScene(scene: string): Promise<Page> {
  const page = await openPhonePage(running.browser);
  await page.goto(new URL(`/gallery.html?scene=dialog/${scene}`, running.app.url).href);
  return page;
}
/** Opens a scene that shows a dialog at once. */
async function open(scene: string): Promise<Page> {
  const page = await openScene(scene);
  await waitForAnswerable(page);
  return page;
}

const option = (page: Page, wheel: string, name: string) =>
  page.getByRole('listbox', { name: wheel, exact: true }).getByRole('option', { name, exact: true });

/** Taps a row of a wheel, and waits until the row has moved to the middle. */
async function turn(page: Page, wheel: string, to: string): Promise<void> {
  await option(page, wheel, to).tap();
  await inMiddle(option(page, wheel, to));
}

/** Waits until the wheel has stopped with this row in the middle. */
const inMiddle = (row: Locator) =>
  expect
    .poll(() =>
      row.evaluate(async (own) => {
        const way = () => {
          const [rowAt, wheelAt] = [own, own.parentElement!].map((each) => {
            const { top, height } = each.getBoundingClientRect();
            return top + height / 2;
          });
          return rowAt! - wheelAt!;
        };
        const before = way();
        await new Promise(requestAnimationFrame);
        return way() === before && Math.round(before);
      }),
    )
    .toBe(0);

const confirm = (page: Page) => page.getByRole('button', { name: '确定' }).tap();
/** The result of the dialog, which the page shows. */
const answer = async (page: Page): Promise<unknown> =>
  JSON.parse((await page.locator('section').first().locator('span').last().textContent())!);

test('if the user selects another province, its first city and the first district of this city are selected', async () => {
  const page = await open('Address');
  await turn(page, '省', '河北省');
  await turn(page, '市', '唐山市');
  await turn(page, '省', '山西省');
  await confirm(page);
  expect(await answer(page)).toMatchObject({
    province: { province: '山西省' },
    city: { city: '太原市' },
    district: { area: '小店区' },
  });
});

test('if the user drags the wheel of a picker, the row in its middle is selected', async () => {
  const page = await open('Dates');
  const before = await option(page, '月', '3月').getAttribute('aria-selected');
  // While the sheet is still moving up, the finger would miss the wheel.
  await page
    .getByRole('dialog')
    .evaluate((sheet) => Promise.all(sheet.getAnimations().map(({ finished }) => finished)));
  await drag(page, 640, 520);
  await settle(page);
  const chosen = page.getByRole('listbox', { name: '月' }).getByRole('option', { selected: true });
  await inMiddle(chosen);
  const month = await chosen.textContent();
  const box = page.getByRole('button', { name: '开始时间' });
  expect(before).toBe('true');
  expect(month).not.toBe('3月');
  expect(await box.textContent()).toContain(`-${month!.slice(0, -1).padStart(2, '0')}-`);
});

test('"确定" never accepts an item that comes to the middle of a turning wheel after the touch', async () => {
  const page = await open('Address');
  await settle(page); // the picker may still slide in
  const wheel = (await page.getByRole('listbox', { name: '省' }).boundingBox())!;
  const ok = (await page.getByRole('button', { name: '确定' }).boundingBox())!;
  await page.evaluate(`addEventListener('pointerdown', () => {
    const { scrollTop, children } = document.querySelector('[role=listbox]');
    window.seen = children[Math.round(scrollTop / 38)].textContent;
  }, true)`);
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x: number, y: number, at?: number) =>
    finger.send('Input.dispatchTouchEvent', {
      type,
      timestamp: at,
      touchPoints: type === 'touchEnd' ? [] : [{ x, y }],
    });
  const [x, y, start] = [wheel.x + 50, wheel.y + wheel.height - 20, Date.now() / 1000];
  await Promise.all([
    touch('touchStart', x, y, start),
    ...[1, 2, 3, 4, 5].map((part) => touch('touchMove', x, y - 40 * part, start + part / 100)),
    touch('touchEnd', x, y, start + 0.055),
  ]);
  while (await page.getByRole('dialog').count()) {
    await page.waitForTimeout(100);
    await touch('touchStart', ok.x + 20, ok.y + 20);
    await page.waitForTimeout(100);
    await touch('touchEnd', 0, 0);
    await settle(page);
  }
  expect(await answer(page)).toMatchObject({ province: { province: await page.evaluate('seen') } });
});

test("a date range without an end can't be confirmed", async () => {
  const page = await open('Dates');
  await confirm(page);
  await page.getByText('请选择结束时间').waitFor();
  await page.getByRole('button', { name: '重置' }).tap();
  await waitPastDoubleTap(page);
  await confirm(page);
  expect(await answer(page)).toEqual({});
});

test('opening a panel closes the previous panel', async () => {
  const page = await openScene('Panels');
  const panel = page.getByRole('dialog');
  const trigger = (name: string) => page.locator('button[aria-haspopup=dialog]', { hasText: name });

  await trigger('全部').tap();
  await panel.getByText('即将到期').waitFor();
  await trigger('到期时间').tap({ force: true });
  await panel.getByText('注册时间').waitFor();
  expect(await panel.count()).toBe(1);

  await panel.getByText('注册时间').tap();
  await expect.poll(() => panel.count()).toBe(0);
  expect(await trigger('注册时间').getAttribute('aria-expanded')).toBe('false');
  await trigger('加载').tap();
  await page.getByText('数据加载中，请稍后再试').waitFor();
  expect(await panel.count()).toBe(0);

  await page.getByText('筛选').tap();
  await page.getByRole('button', { name: '登录' }).tap();
  await page.getByRole('heading', { name: '登录' }).waitFor();
  expect(await panel.isVisible()).toBe(false);
  await page.getByRole('button', { name: '返回' }).last().tap();
  await panel.waitFor();
  await page.mouse.click(200, 700);
  await expect.poll(() => panel.count()).toBe(0);
});

test('a request that needs a captcha continues only after the user has solved the captcha', async () => {
  const sandbox = running.app.sandbox!;
  sandbox.demand('user_main/ymbz_list', -113);
  sandbox.injectFaults('captcha.html', { body: '<h1>Another page' });
  const page = await openPhonePage(running.browser);
  await page.goto(running.app.url);
  await page.getByText('备注管理').tap();
  await page.getByText('加载失败').waitFor();
  await page.getByText('重新加载').last().tap();
  await solveCaptcha(page);
  await page
    .getByText(/^备注：/)
    .first()
    .waitFor();
  await page.getByText('安全验证').waitFor({ state: 'detached' });

  // This captcha page reloads itself with another query.
  const body = `<script>
    if (location.search) initConfig = () => document.body.append('ready');
    else onload = () => (location.search = '?again');
  </script>`;
  sandbox.injectFaults('captcha.html', { body });
  await page.getByRole('button', { name: '返回' }).last().tap();
  await page.getByText('备注管理').tap();
  await captchaOf(page).getByText('ready').waitFor();
  await waitForAnswerable(page);
  await page.mouse.click(20, 20);
  await page.getByText('验证失败', { exact: true }).waitFor();
  await page.getByRole('button', { name: '重新加载' }).waitFor();
});

test('a dialog keeps the focus inside, and returns it to the button that opened the dialog', async () => {
  const page = await open('Amount');
  const button = page.getByRole('button', { name: '再次打开' });
  const focused = (name: string) =>
    page.locator(':focus').and(page.getByLabel(name).or(page.getByText(name)));
  await page.keyboard.press('Escape');
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0);
  await button.focus();
  await page.keyboard.press('Enter');
  await focused('最高预算').waitFor();
  for (let key = 0; key < 4; key++) await page.keyboard.press('Tab');
  expect(await button.evaluate((own) => own === document.activeElement)).toBe(false);
  await page.mouse.click(20, 20);
  await page.keyboard.press('Escape');
  await focused('再次打开').waitFor();
});

test('a double tap on a button does not answer the question that the first tap opens', async () => {
  const page = await open('Question');
  await confirm(page);
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  const takesTaps = await page
    .getByRole('button', { name: '再次打开' })
    .evaluate(async (button: HTMLElement) => {
      button.click();
      const answer = () => document.querySelector('main [role=dialog] footer > :last-child');
      while (!answer()) await new Promise(requestAnimationFrame);
      const { left, top } = answer()!.getBoundingClientRect();
      return answer() === document.elementFromPoint(left + 20, top + 20);
    });
  expect(takesTaps).toBe(false);
  await waitPastDoubleTap(page);
  await confirm(page);
  await page.getByRole('dialog').waitFor({ state: 'detached' });
});
