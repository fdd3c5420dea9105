import { expect, test } from 'vitest';
import { recordsOf } from '../sandbox/endpoints/dns/records';
import { appAndBrowser, openPhonePage, waitPastDoubleTap } from './browser';

const running = appAndBrowser({ built: true });

test('a trader changes the name servers of 300 domains and adds DNS records to ten domains', async () => {
  const { app, browser } = running;
  const { world } = app.sandbox;
  const names = Array.from({ length: 300 }, (_, i) => `shop${i}.com`);
  const domains = names.map((name) => world.add({ name }));
  const third = domains[3]!;
  const parked = 'https://park.example/?from=dns&region=cn';
  recordsOf(third).unshift({ ...recordsOf(third)[0]!, id: 'old', host: '*', type: 'URL', value: parked });

  const page = await openPhonePage(browser);
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(error.message));
  const upper = () => page.locator('main > section:not([hidden])').last();
  const tap = (name: string) => upper().getByRole('button', { name, exact: true }).last().tap();
  const tapText = (text: string) => upper().getByText(text, { exact: true }).last().tap();
  const sees = (text: string) => page.getByText(text).last().waitFor();
  const path = '/app/user/domain';

  await page.goto(`${app.url}#${path}/dns_update?data=${names.join(',')}`);
  await tapText('添加');
  await upper().getByPlaceholder('请输入增加的DNS').first().fill('ns1.new.example');
  await tap('确定');
  await sees('请输入DNS2');
  await upper().getByPlaceholder('请输入增加的DNS').last().fill('ns2.new.example');
  await upper().getByPlaceholder('方便以后查询').fill('新服务器');
  await waitPastDoubleTap(page);
  await tap('确定');
  await sees('ns1.new.example | ns2.new.example');
  await page.goBack();
  await tap('选择DNS');
  await tap('[新服务器]');
  await tap('确定');
  await sees('ns1.new.example,ns2.new.example？');
  await tap('确定');
  await sees('共操作300个域名');
  expect(new Set(domains.map(({ dns }) => dns.join()))).toEqual(new Set(['ns1.new.example,ns2.new.example']));

  await page.goto(`${app.url}#${path}/analysis?data=${names.slice(0, 10).join(',')}`);
  await page.getByRole('tab', { name: '方式四' }).tap();
  await tap('选择模板');
  await tap('停放');
  await expect.poll(() => page.locator('textarea').last().inputValue()).toBe(`*|URL|${parked}|默认`);
  await tap('提交');
  await tap('确定');
  await sees('解析记录*已存在');

  // Renames the old record that conflicts with the new one, and sends the new record again.
  await page.evaluate(
    (address) => {
      location.hash = address;
    },
    `${path}/domain_detail_dns?data=${encodeURIComponent('{"ym":"shop3.com","index":0}')}`,
  );
  await sees('主机记录：*');
  await upper().getByRole('button', { name: '修改', exact: true }).first().tap();
  await upper().getByRole('textbox', { name: '主机记录' }).fill('old');
  await tap('确定');
  await sees('主机记录：old');
  await page.goBack();
  await upper().getByRole('button', { name: '重试', exact: true }).first().tap();
  const without = () => domains.slice(0, 10).filter((each) => recordsOf(each)[0]!.value !== parked);
  await expect.poll(without).toEqual([]);

  await page.goto(`${app.url}#${path}/domain_detail?data=${encodeURIComponent('{"ym":"shop3.com"}')}`);
  await tapText('开启保护');
  await tap('确定');
  await sees('关闭保护');
  await page.evaluate((address) => {
    location.hash = address;
  }, `${path}/abandon_renew?data=shop3.com`);
  await tap('确定');
  await sees('操作成功');
  await expect.poll(() => third.abandoned).toBe(true); // the toast may be that of the previous operation
  await page.goBack();
  await upper().getByText('取消放弃续费').waitFor();
  expect([third.protected, faults]).toEqual([true, []]);
});
