import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { hashForSignIn, hashPassword } from '#/base/crypto';
import { rememberedCredential } from '#/storage';
import { queryRows, sql } from '#/storage/database';
import { CODE } from '../sandbox/world';
import { type AppUser, openAppAsUser } from './app_user';
import { appAndBrowser } from './browser';
import { newFolder } from './desk';

const PASSWORD = 'correct-horse-9';
export const [TRADER, SHOP, OLD] = [100168, 100517, 103942] as const;

/** Signs in, beginning on the sign-in page. Returns the id of the account that is signed in at the end. */
type Way = (person: AppUser) => Promise<number>;
/** Returns the id of the current account from the database of the device, which the tests share with the app. */
const whoIsIn = async () => Number((await queryRows(sql`select uid from login_uid`))[0]?.uid);

const byPassword: Way = async ({ field, type, tap, tapText, hears, goTo }) => {
  await type('请输入账号', 'trader_shop');
  await type('请输入密码', 'correct-horse-8');
  await tap('登录');
  await tap('拒绝');
  await tap('登录');
  await tap('同意');
  await hears('账号或密码错误');
  expect(await whoIsIn(), 'a failed sign-in keeps the current account').toBe(TRADER);
  await tapText('记住用户名和密码');
  await type('请输入密码', PASSWORD);
  await tap('登录');
  await hears('财务中心');

  // The form shows that a password is stored, but doesn't know its characters. Typing one character replaces it.
  await goTo('sign_in');
  await expect.poll(() => field('请输入账号').inputValue()).toBe('trader_shop');
  const password = field('请输入密码');
  await expect.poll(() => password.inputValue()).toMatch(/^•+$/);
  await password.press('End');
  await password.press('x');
  expect(await password.inputValue()).toBe('x');
  await type('请输入账号', 'Trader_S');
  await tapText(`${SHOP}`);
  await expect.poll(() => password.inputValue()).toMatch(/^•+$/);
  await tapText('我已阅读并同意');
  await tap('登录');
  return SHOP;
};

/** Signs up, then resets the password of the new account and signs in. */
const byNewAccount: Way = async ({ world, field, type, tap, tapText, hears, slide }) => {
  const email = 'new@sandbox.example';
  await tapText('立即注册');
  await type('输入您的真实邮箱（注册后无法更换）', email);
  await type('设置密码（8-32位数字、字母组合）', 'short 9');
  await type('请再次输入密码', 'first-horse-7');
  await tap('注册');
  await hears('密码格式为8-32位字母数字组合！');
  await type('设置密码（8-32位数字、字母组合）', 'first-horse-7');
  await slide();
  await tap('注册');
  await hears('请先同意相关协议！');
  await tapText('我已阅读并同意');
  await tap('注册');
  await hears('注册成功');

  await expect.poll(() => field('请输入账号').inputValue()).toBe(email);
  await tap('忘记密码？');
  await expect.poll(() => field('请输入邮箱').inputValue()).toBe(email);
  await type('请输入图形验证码', '0000');
  await tap('下一步');
  await hears('图形验证码错误');
  await type('请输入图形验证码', world.pictures.shown);
  await tap('下一步');
  await type('请输入邮箱收到的验证码', CODE);
  await type('设置密码（8-32位数字、字母组合）', PASSWORD);
  await type('请再次输入密码', PASSWORD);
  await type('请输入图形验证码', world.pictures.shown);
  await tap('下一步');
  await hears('密码已重置');

  await type('请输入密码', PASSWORD);
  await tapText('我已阅读并同意');
  await tap('登录');
  return [...world.accounts.keys()].at(-1)!;
};

const byAuthenticator: Way = async ({ upper, type, tap, tapText, hears }) => {
  await type('请输入账号', 'trader');
  await tapText('欢迎登录'); // closes the list of stored accounts, which covers the next fields
  await upper.getByRole('switch').tap();
  await type('请输入MFA动态码', '654321');
  await tapText('我已阅读并同意');
  await tap('登录');
  await hears('验证失败，请重试');
  await type('请输入MFA动态码', CODE);
  await tap('登录');
  return TRADER;
};

const byLink: Way = async ({ world, page, type, tap, tapText }) => {
  world.trader.confirmsSignIn = true;
  await type('请输入账号', 'trader');
  await type('请输入密码', PASSWORD);
  await tapText('记住用户名和密码');
  await tapText('我已阅读并同意');
  await tap('登录');
  await tapText('点此完成验证');
  await page.frameLocator('iframe').getByText('验证通过，返回应用').tap();
  world.trader.confirmsSignIn = false;
  return TRADER;
};

/** Sets up the biometric sign-in, then opens the sign-in page and uses it. */
const byFinger: Way = async ({ page, upper, tap, hears, goTo }) => {
  await goTo('user/setting/safe_center?type=login');
  await upper.getByRole('switch', { name: '生物认证登录' }).tap();
  await hears('绑定成功');
  await goTo('sign_in');
  await hears('您可通过本功能进行开通');
  await tap('确认');
  await hears('生物识别认证登录成功');
  expect(new URL(page.url()).hash).toBe('#/app/tab');
  return TRADER;
};

/** Tests the sign-in methods that both brands have, and the brand's `own` ones, one after another in the same app. */
export function testSignInMethods(brand: string, own: Readonly<Record<string, Way>>): void {
  const folder = newFolder();
  const running = appAndBrowser({ brand, folder, built: false }); // only the development build writes a log

  test('the development server sends the source code of the app, but not the settings file `deployment.env`', async () => {
    const get = async (path: string) => (await fetch(new URL(path, running.app.url))).status;
    expect(await get('src/main.tsx')).toBe(200);
    expect(await get(`brands/${brand}/deployment.env`)).toBe(403);

    const { host, origin } = new URL(running.app.url);
    const knock = (from: string) =>
      new Promise((done) => {
        const socket = new WebSocket(`ws://${host}/`, 'vite-ping', { origin: from });
        for (const event of ['open', 'error']) socket.on(event, () => done(event));
      });
    expect(await knock(origin)).toBe('open');
    expect(await knock('http://localhost:8080'), 'a web-socket from another origin').toBe('error');
  });

  test('every sign-in method works, also after a wrong password or code, and leaks no secret', async () => {
    const { sandbox } = running.app;
    const { accounts } = sandbox.world;
    for (const account of accounts.values()) account.password = sandbox.world.digest(PASSWORD);
    const person = await openAppAsUser(running);

    for (const [name, way] of Object.entries({
      byPassword,
      byNewAccount,
      byAuthenticator,
      ...own,
      byLink,
      byFinger,
    })) {
      await person.goTo(`sign_in?data=${encodeURIComponent('{"account":""}')}`);
      const uid = await way(person);
      await expect.poll(whoIsIn, { message: name }).toBe(uid);
      await person.hears('财务中心');
    }

    // The device stores a separate password for each account, or none.
    const remembered = await Promise.all([TRADER, SHOP, OLD].map((uid) => rememberedCredential(String(uid))));
    expect(remembered).toEqual([hashPassword(PASSWORD), hashPassword(PASSWORD), '']);

    const proofs = sandbox.log
      .filter(({ path }) => /p_login|swsb|yzm/.test(path))
      .flatMap(({ form }) => SECRET_FIELDS.flatMap((name) => form[name] ?? []));
    const stages = [PASSWORD, hashPassword(PASSWORD), hashForSignIn(hashPassword(PASSWORD))];
    const secrets = [...new Set([...stages, ...proofs, 'app-100168', 'app-100517'])].filter(Boolean);
    expect(secrets.length).toBeGreaterThan(8);
    const tells = (text: string) =>
      secrets.filter((secret) => new RegExp(`(?<!\\w)${escaped(secret)}(?!\\w)`).test(text));
    expect(person.told.filter((text) => text.includes('user_zh/p_login')).length).toBeGreaterThan(8);
    expect(person.told.flatMap(tells)).toEqual([]);
    expect(filesIn(folder).filter((file) => tells(file).some((secret) => stages.includes(secret)))).toEqual(
      [],
    );
  });
}

const SECRET_FIELDS = ['re_mm', 'yzm', 'mfacode', 'token', 'signature', 'sfpz', 'rzsj', 'dltoken'];
const escaped = (text: string) => text.replace(/[^\w]/g, String.raw`\$&`);

const filesIn = (folder: string): string[] =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && !entry.parentPath.includes('/vite'))
    .map((entry) => readFileSync(join(entry.parentPath, entry.name), 'latin1'));
