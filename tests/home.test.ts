import { readdirSync, readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { png } from '../sandbox/png';
import { appAndBrowser, drag, openPhonePage } from './browser';
import { codeLoaded } from './used_app';

const running = appAndBrowser({ built: true });

async function openHome(): Promise<Page> {
  const page = await openPhonePage(running.browser);
  await page.goto(running.app.url);
  await page.getByText('更多/管理').waitFor();
  return page;
}

test('less than 100 KB of zipped code is loaded before the home page appears', async () => {
  const page = await openPhonePage(running.browser);
  await page.goto(running.app.url);
  const drawn = await page.waitForFunction(
    () => document.body.textContent.includes('更多/管理') && performance.now(),
  );
  expect((await codeLoaded(page, Number(await drawn.jsonValue()))) / 1024).toBeLessThan(100);
});

test('the build contains the scripts of all pages, and all files that its scripts load', async () => {
  const { url } = running.app;
  const found = new Set(['index.js']);
  const missing: string[] = [];
  for (const file of found) {
    const reply = await fetch(new URL(`assets/${file}`, url));
    // The host replies to a missing file with `index.html`.
    if (reply.headers.get('content-type')!.startsWith('text/html')) missing.push(file);
    const code = await reply.text();
    for (const [, name] of code.matchAll(/\b(?:(?:from|import)\(?[`"]\.\/|new URL\(`)([\w.-]+\.\w+)[`"]/g))
      found.add(name!);
  }
  // These two are in `home.js`, and the last one exists only in development.
  const elsewhere = ['home_page', 'tab_page', 'app_test_page'];
  for (const area of readdirSync('src/pages', { withFileTypes: true }).filter((each) => each.isDirectory()))
    for (const [, page] of readFileSync(`src/pages/${area.name}/routes.ts`, 'utf8').matchAll(
      /import\('\.\/(\w+)'\)/g,
    ))
      if (!elsewhere.includes(page!) && !found.has(`${page}.js`)) missing.push(`${page}.js`);
  expect(missing).toEqual([]);
});

test('a tap on a picture in a ticket shows it on the whole screen', async () => {
  const page = await openPhonePage(running.browser);
  await page.goto(`${running.app.url}#/app/user/ticket_add_comment?data=1`);
  await page.getByRole('button', { name: '上传截图' }).tap();
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('button', { name: '相册' }).tap(),
  ]);
  const buffer = png(390, 200, () => [200, 0, 0, 255]);
  await chooser.setFiles({ name: 'photo.png', mimeType: 'image/png', buffer });
  await page.getByRole('button', { name: 'photo.png', exact: true }).tap();
  const picture = page.getByRole('dialog', { name: '图片' }).locator('img');
  await expect.poll(() => picture.boundingBox()).toMatchObject({ x: 0, width: 390, height: 200 });
});

test('the search box moves up beside the icons while the page scrolls, and is never covered', async () => {
  const page = await openHome();
  await page.setViewportSize({ width: 390, height: 500 });
  const search = page.getByRole('button', { name: '查交易' });
  const at = async (scrolled: number) => {
    await search.evaluate((box, top) => box.parentElement!.parentElement!.scrollTo({ top }), scrolled);
    await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn))));
    const { x, y, width, height } = (await search.boundingBox())!;

    const icon = (await page.getByRole('button', { name: '客服', exact: true }).boundingBox())!;
    return [x, y, width, height, icon.y];
  };
  expect(await at(0)).toEqual([16, 46, 358, 40, 10]);
  expect(await at(22)).toEqual([16, 26, 298.5, 36, 10]);
  for (const scrolled of [44, 45, 300]) expect(await at(scrolled)).toEqual([16, 6, 288, 32, 10]);
  expect(await at(0)).toEqual([16, 46, 358, 40, 10]);

  const covered = await search.evaluate((box) => {
    const seen = new Set<string>();
    for (let top = 0; top < 300; top += 6) {
      box.parentElement!.parentElement!.scrollTo({ top });
      const { x, y, width, height } = box.getBoundingClientRect();
      const there = document.elementFromPoint(x + width * 0.6, y + height / 2)!;
      if (!box.contains(there)) seen.add(there.ariaLabel ?? there.textContent);
    }
    return [...seen];
  });
  expect(covered, 'elements that cover the search box while it moves').toEqual([]);
});

test('a pull on the home page shows hidden buttons, such as "正在出售" (on sale)', async () => {
  const page = await openHome();
  const last = page.getByRole('button', { name: '正在出售' });
  expect(await last.isVisible()).toBe(false);
  await drag(page, 120, 260);
  await last.waitFor();
  await page.getByRole('button', { name: '收起' }).tap();
  await last.waitFor({ state: 'hidden' });
});

test('the home menu keeps the functions that the user has selected until the user resets the menu', async () => {
  const page = await openHome();
  const seen = page.locator('main > section:not([hidden])');
  const menu = () => seen.locator('nav:has(img)').first().getByRole('button').allInnerTexts();
  const tap = (name: string) => seen.getByRole('button', { name, exact: true }).first().tap();

  await tap('更多/管理');
  await tap('编辑');
  await tap('域名查询');
  await tap('优惠券');
  await tap('域名转出');
  // Closing the page asks whether to save the selection, and the test agrees.
  await page.getByRole('button', { name: '关闭' }).tap();
  await page.getByRole('button', { name: '确定' }).tap();
  const chosen = '批量解析,域名续费,域名转入,委托购买,备注管理,签约设置,优惠券,域名转出,更多/管理';
  await expect.poll(async () => String(await menu())).toBe(chosen);
  const { sandbox } = running.app;
  const loading = sandbox.holdReply('app/get_appjson');
  // Also holds a second reply, because the old page may send the same request before the reload.
  sandbox.injectFaults('app/get_appjson', { held: loading });
  await page.reload();
  // While the menu loads, it shows one placeholder for each entry, so that the cards below don't move.
  await expect.poll(() => seen.locator('nav > i').count()).toBe(9);
  loading.release();
  await expect.poll(async () => String(await menu())).toBe(chosen);

  await tap('更多/管理');
  await tap('恢复默认');
  await page.getByRole('button', { name: '确认' }).tap();
  await page.getByRole('button', { name: '返回' }).tap();
  await expect.poll(async () => (await menu())[0]).toBe('域名查询');
});

test('the home search finds actions for a domain and functions of the app', async () => {
  const page = await openHome();
  await page.getByRole('button', { name: '查交易' }).tap();
  const box = page.getByPlaceholder('请输入您要查询的域名/功能');
  const suggestions = async () =>
    (await page.getByRole('button', { name: /^(查询|管理) |管理$/ }).allTextContents()).join();
  await box.fill(' ');
  await page.getByText('No items found!').waitFor();
  await box.fill('A b');
  await expect
    .poll(suggestions)
    .toBe('查询 A b 综合信息,查询 A b 是否可注册,查询 A b 的whois信息,管理 A b 域名');
  await page.getByText('是否可注册').tap();
  await page.getByText('域名格式不正确').waitFor();

  await box.fill('备注');
  await page.getByRole('button', { name: '备注管理' }).last().tap();
  await page
    .getByPlaceholder('请输入你要查询的域名备注')
    .or(page.getByText('请输入你要查询的域名备注'))
    .waitFor();
  await page.goBack();
  // The search box offers earlier texts again, but only those that have opened a page.
  await page.getByText('最近浏览').waitFor();
  await box.fill('');
  await page.getByRole('button', { name: '备注', exact: true }).tap();
  expect(await box.inputValue()).toBe('备注');
  expect(await box.evaluate((field) => field === document.activeElement)).toBe(true);
});
