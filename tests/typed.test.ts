import { expect, test } from 'vitest';
import { hashForSignIn, hashPassword } from '#/base/crypto';
import { loadLanguage, t, tServer } from '#/base/i18n';
import { openAppAsUser } from './app_user';
import { appAndBrowser, openPhonePage } from './browser';

const running = appAndBrowser({ brand: 'sorvi' });

test('invisible and full-width characters in a pasted e-mail or wallet address are cleaned up', async () => {
  const { sandbox } = running.app;
  const { field, type, tap, tapText, hears, slide, goTo } = await openAppAsUser(running);
  const last = (path: string) => sandbox.formsOf(path).at(-1);

  await goTo(`sign_in?data=${encodeURIComponent('{"account":""}')}`);
  await tapText('立即注册');
  await type('输入您的真实邮箱（注册后无法更换）', '\u200B\u202Anew＠sandbox。example ');
  const twice = async (password: string) => {
    await type('设置密码（8-32位数字、字母组合）', password);
    await type('请再次输入密码', password);
  };
  await twice('horse，7。\u200B');
  await slide();
  await tapText('我已阅读并同意');
  await tap('注册');
  await hears('密码格式为8-32位字母数字组合！');
  await twice('horse，7。!');
  await type('请输入手机号(非必填)', '+86 138-0000-0168');
  await tap('注册');
  await hears('注册成功');
  await expect.poll(() => field('请输入账号').inputValue()).toBe('new@sandbox.example');

  await type('请输入账号', ' new＠sandbox。example\u200B');
  await type('请输入密码', 'horse，7。!');
  await tapText('我已阅读并同意');
  await tap('登录');
  await hears('财务中心');
  expect(last('user_zh/p_login')).toMatchObject({
    re_yx: 'new@sandbox.example',
    re_mm: hashForSignIn(hashPassword('horse，7。!')),
  });

  await goTo('user/account/sv_settlement_crypto_bind');
  await type('请输入您的钱包地址', '\u2068TSandbox168168168168\u2069 ');
  await tap('确定');
  await hears('您是否确定操作?');
  await tap('确定');
  await expect.poll(() => last('user_main/set_jsqb')?.qbdz).toBe('TSandbox168168168168');
});

test('in traditional Chinese, the home search finds functions by their displayed names', async () => {
  const { app, browser } = running;
  await loadLanguage('zh-HK');
  const page = await openPhonePage(browser, 'zh-HK');
  await page.goto(`${app.url}#/app/search`);
  const box = page.getByRole('textbox');
  const name = '域名转入';
  expect(tServer(name)).not.toBe(name);
  for (const typed of [name, tServer(name)]) {
    await box.fill(typed);
    await page.getByText(tServer(name), { exact: true }).waitFor();
  }
  await box.fill('harborledge。xyz');
  await page.getByText(t('查询 {text} 是否可注册', { text: 'harborledge.xyz' })).tap();
  await expect.poll(() => page.url()).toContain('harborledge.xyz');

  await page.evaluate("location.hash = '#/app/user/account/sv/apply_invoice'");
  const phone = page.getByPlaceholder(t('请输入联系电话'));
  await phone.fill('+86 138 0000 0168');
  expect(await phone.inputValue()).toBe('13800000168');
});
