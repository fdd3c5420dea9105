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
    await page.getByRole('button', { name: tServer(name), exact: true }).waitFor();
  }
  await box.fill('harborledge。xyz');
  await page.getByText(t('查询 {text} 是否可注册', { text: 'harborledge.xyz' })).tap();
  await expect.poll(() => page.url()).toContain('harborledge.xyz');

  await page.evaluate("location.hash = '#/app/user/account/sv/apply_invoice'");
  const phone = page.getByPlaceholder(t('请输入联系电话'));
  await phone.fill('+86 138 0000 0168');
  expect(await phone.inputValue()).toBe('13800000168');
});

test('a search ignores invisible characters in a pasted ID', async () => {
  const { page, tap, tapText, goTo, upper } = await openAppAsUser(running);
  const sent = (path: string) => running.app.sandbox.formsOf(path).at(-1)?.sou;
  await goTo('user/shop/collect');
  await tapText('搜索收藏的');
  await upper.getByRole('textbox').fill('\u202A１００５１７\u202C');
  await tap('搜索');
  await expect.poll(() => sent('user_ym/ykj_scdplist')).toBe('100517');

  await goTo('user/underline_user');
  const search = page.getByPlaceholder('请输入账户ID/邮箱/标记');
  await search.fill('\u202A100517');
  await search.press('Enter');
  await expect.poll(() => sent('user_agent/zyh_list')).toBe('100517');
});

test('if a line of a long list is not a domain, a tap on the main button selects this line and scrolls to it', async () => {
  const { tap, hears, goTo, upper } = await openAppAsUser(running);
  await goTo('user/domain/dns_update');
  const box = upper.getByRole('textbox').first();
  const lines = Array.from({ length: 60 }, (_, i) => (i === 40 ? 'my name.com' : `d${i}.com`));
  await box.fill(lines.join('\n'));
  /** The selected text, and whether the field shows its line. */
  const selection = () =>
    box.evaluate((field: HTMLTextAreaElement) => {
      const { value, selectionStart: start, selectionEnd: end, scrollTop, clientHeight } = field;
      const line = value.slice(0, start).split('\n').length - 1;
      const top = line * parseFloat(getComputedStyle(field).lineHeight);
      return [value.slice(start, end), top >= scrollTop && top < scrollTop + clientHeight];
    });
  for (const top of [0, 9999]) {
    await box.evaluate((field, y) => (field.scrollTop = y), top);
    await tap('确定');
    await hears('域名输入格式不正确,请删除多余换行！');
    await expect.poll(selection).toEqual(['my name.com', true]);
    await box.press('End');
  }
});

test('typing into a full list of domains changes no other line', async () => {
  const { page, field, hears, goTo, upper } = await openAppAsUser(running);
  await goTo(`user/domain/into?data=${encodeURIComponent('{"isBatch":true}')}`);
  const box = upper.getByRole('textbox').first();
  const lines = Array.from({ length: 100 }, (_, i) => `d${i}.com|C${i}`);
  const without = (at: number, ...added: readonly string[]) => lines.toSpliced(at, 1, ...added).join('\n');
  const text = () => box.inputValue();
  /** Selects the text from the start of line `at` up to `length` characters behind it. */
  const select = (at: number, length = 0) =>
    box.evaluate(
      (element: HTMLTextAreaElement, [start, end]) => element.setSelectionRange(start!, end!),
      [0, length].map((more) => lines.slice(0, at).join('\n').length + 1 + more),
    );

  await box.fill(lines.join('\n'));
  await box.press('Enter');
  await box.pressSequentially('new.com');
  await hears('只保留前100行');
  expect(await text(), 'the transfer code of the last line stays').toBe(`${lines.join('\n')}\n`);

  await box.fill(lines.join('\n'));
  await select(50);
  await box.pressSequentially('my');
  expect(await text()).toBe(without(50, `my${lines[50]!}`));
  await box.press('Backspace');
  await box.press('Backspace');
  await page.keyboard.insertText('x.com|X\ny.com|Y\n');
  expect(await text()).toBe(lines.join('\n'));

  await select(50, lines[50]!.length + 1);
  await page.keyboard.insertText('x.com|X\ny.com|Y\n');
  expect(await text(), 'only one of the pasted lines fits').toBe(without(50, 'x.com|X'));

  const selected = Array.from({ length: 400 }, (_, i) => `d${i}.com`);
  await goTo(`user/domain/dns_update?data=${selected.join(',')}`);
  await expect.poll(text).toBe(selected.join('\n'));
  await box.evaluate((element: HTMLTextAreaElement) => element.setSelectionRange(0, 'd0.com\n'.length));
  await box.press('Delete');
  expect(await text(), 'the list is still too long').toBe(selected.slice(1).join('\n'));
  await box.press('Control+z');
  expect(await text()).toBe(selected.join('\n'));

  await goTo('user/account/recharge');
  const amount = field('请输入充值金额');
  await amount.fill('3');
  const keyboard = await page.context().newCDPSession(page);
  await keyboard.send('Input.imeSetComposition', { text: 'wan', selectionStart: 3, selectionEnd: 3 });
  await keyboard.send('Input.insertText', { text: '万' });
  await hears('请输入正确的数字');
  expect(await amount.inputValue()).toBe('3');
});
