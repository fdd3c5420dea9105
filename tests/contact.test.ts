import { expect, test } from 'vitest';
import { appAndBrowser, openPhonePage } from './browser';

const running = appAndBrowser();

test('if a user has no personal contact at the customer service, the app shows the default contact', async () => {
  const { app, browser } = running;
  const page = await openPhonePage(browser);
  await page.goto(app.url);
  await page.getByRole('tab', { name: '首页' }).waitFor(); // the splash page closes all dialogs when it ends
  const data = { sj: '', qq: '', mrdh: '13800138000', mrqq: '10001' };
  app.sandbox.injectFaults('user_zh/kefu', { body: JSON.stringify({ code: -1, msg: '暂无专属客服', data }) });
  await page.evaluate(`import('/inside.js').then((app) => void app.showCustomerService())`);

  const contact = page.getByRole('dialog', { name: '客服联系方式' });
  await contact.getByText('联系电话：138 0013 8000').waitFor();
  await contact.getByText('QQ:10001').waitFor();
  const saved = page.waitForEvent('download');
  await contact.getByRole('img').first().hover();
  await page.mouse.down();
  const picture = await saved;
  await page.mouse.up();
  expect(picture.suggestedFilename()).toMatch(/\.png$/);
  await page.getByText('图片保存成功！').waitFor();
  expect(await contact.count(), 'the dialog stays open').toBe(1);
});
