import { expect, test } from 'vitest';
import { loadLanguage, t, tServer } from '#/base/i18n';
import { appAndBrowser, openPhonePage, waitPastDoubleTap } from './browser';

const running = appAndBrowser({ built: true, brand: 'sorvi' });

test('in the traditional Chinese version of the app, a trader with 3,000 domains can filter, group, annotate and export them', async () => {
  const { app, browser } = running;
  const { world } = app.sandbox;
  await loadLanguage('zh-HK');
  const page = await openPhonePage(browser, 'zh-HK');
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(error.message));
  const seen = page.locator('main > section:not([hidden]):not([inert])');
  const tap = (name: string) => seen.getByRole('button', { name, exact: true }).first().tap();
  const chooseOperation = async (name: string) => {
    await tap(t('批量操作'));
    await tap(name);
  };

  await page.goto(`${app.url}#/app/user/domain/my_domains`);
  await page.getByText(/（50\/3\d{3}）/).waitFor();
  await tap(t('筛选'));
  await page.getByText('.vip').waitFor();
  await page.reload();
  await tap('.vip');
  await tap(t('立即筛选'));
  await page.getByText(/（50\/\d{3}）/).waitFor();
  await page.reload();
  await seen.getByText(t('到期时间')).tap();

  const wanted = world.domainsOf(world.trader).filter(({ name }) => name.endsWith('.vip'));
  wanted.sort((a, b) => a.expires - b.expires);
  await page.mouse.move(200, 400);
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 9999);
      return seen.getByText(`（${wanted.length}/${wanted.length}）`).count();
    })
    .toBe(1);
  await seen.getByRole('checkbox', { name: t('全选') }).tap();

  // The server moves the domains, but its reply is lost. The user sees that the result is unknown, and sends the
  // request again.
  app.sandbox.injectFaults('user_ym/fenzu_set', { loseReply: true });
  await chooseOperation(t('批量设置分组'));
  await tap(t('选择分组'));
  await tap(tServer('新建分组'));
  await seen.getByPlaceholder(t('请输入新的分组名称')).fill('春季');
  const move = async () => {
    await tap(t('提交'));
    await tap(t('确定'));
  };
  await move();
  await page.getByText(t('结果未知'), { exact: true }).first().waitFor();
  await page.goBack();
  await waitPastDoubleTap(page);
  await move();
  const all = t('共操作{count}个域名', { count: wanted.length });
  await page.getByText(all).waitFor();
  const groups = [...world.trader.groups.values()].filter(({ name }) => name === '春季');
  expect(groups).toHaveLength(1);
  expect(wanted.every((domain) => domain.group === groups[0]!.id)).toBe(true);
  await page.goBack();
  await page.goBack();

  // The domains are still selected.
  app.sandbox.injectFaults('user_ym/beizhu_gai', { refuse: '备注含有敏感词' });
  await chooseOperation(t('批量设置域名备注'));
  const remark = seen.getByPlaceholder(t('请输入域名备注'));
  const write = async (text: string) => {
    await remark.fill(text);
    await tap(t('设置'));
    await tap(t('确定'));
  };
  await write('敏感');
  await page.getByText(/含有敏感/).waitFor();
  await waitPastDoubleTap(page);
  await write('展会');
  await page.getByText(all).waitFor();
  expect(new Set(wanted.map((domain) => domain.remark))).toEqual(new Set(['展会']));
  await page.goBack();
  await page.goBack();

  await chooseOperation(t('批量导出'));
  await seen.getByRole('button', { name: t('一键复制') }).waitFor();
  await waitPastDoubleTap(page);
  await tap(t('一键复制'));
  const copied = await page.evaluate('navigator.clipboard.readText()');
  expect(copied).toBe(wanted.map(({ name }) => name).join('\n'));
  expect(faults).toEqual([]);
});
