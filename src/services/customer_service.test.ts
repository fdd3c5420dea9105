import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { AccountOverview } from '#/api/account/account';
import { loadLanguage } from '#/base/i18n';
import { loadSettings, settings } from '#/base/settings';
import { accountChanged } from '#/base/topics';
import { stack } from '#/navigation';
import { currentAccount, knownAccounts } from '#/storage';
import { openSignedInDevice } from '../../tests/device';
import { mockDialogs } from '../../tests/mock_dialogs';
import { stubPages } from '../../tests/stub_pages';
import { openServicePage, serviceAddress, showCustomerService } from './customer_service';
import { user } from './user';

let device: Awaited<ReturnType<typeof openSignedInDevice>>;
beforeAll(async () => (device = await openSignedInDevice()));
afterAll(() => device.sandbox.stop());

const brand = (name: 'KoRvan' | 'SoRvi') => loadSettings({ ...settings, APP_FLAVOR: name });
beforeEach(async () => {
  stubPages();
  stack.close(() => true);
  await loadLanguage('zh-CN');
  user.isSignedIn = true;
  accountChanged.publish();
});

/**
 * Signs in an account. `kefudz` is the address of its customer service; `suid` and `kfappid` are its ids in the chat.
 */
async function account(userId: string, kefudz: string, suid = '', kfappid = '') {
  await knownAccounts.add({ userId, email: '', appMsgToken: '', suid, kfappid });
  await currentAccount.update(userId);
  user.overview = AccountOverview.parse({ kefudz });
}

/** Returns the address of the web page that was opened. Null if there is none. */
const opened = () => new URLSearchParams(stack.entries.at(-1)?.address.split('?')[1]).get('url');

test.each([
  ['KoRvan', 'zh-HK', 'https://kf.example/a', 'https://kf.example/a'],
  ['SoRvi', 'zh-HK', 'https://kf.example/a', 'https://kf.example/a?lang=zh-tw'],
  ['SoRvi', 'zh-CN', 'https://kf.example/a?b=1', 'https://kf.example/a?b=1&lang=zh-cn'],
] as const)(
  'in the brand %s with the language %s, the address %s of the customer service is opened as %s',
  async (name, own, kefudz, expected) => {
    brand(name);
    await loadLanguage(own);
    await account('1', kefudz);
    await openServicePage();
    expect(opened()).toBe(expected);
  },
);

test('openServicePage() waits until the account has loaded', async () => {
  brand('KoRvan');
  const data = { kefudz: 'https://kf.example/b' };
  device.sandbox.injectFaults('user_main/app_index', { body: JSON.stringify({ code: 1, data }) });
  await openServicePage();
  expect([opened(), serviceAddress()]).toEqual([data.kefudz, data.kefudz]);
});

test('the chat gets the ids of the current account, not those of the previous one', async () => {
  brand('SoRvi');
  await account('1', '', 'a b&c', 'app');
  await openServicePage();
  expect(opened()).toBe(
    `${settings.CHAT_URL}fk?lang=zh-cn&isMobile=1&fs=fk&appid=app&suid=a%20b%26c&referer=`,
  );
  stack.close(() => true);

  await account('2', '');
  const said = mockDialogs();
  await openServicePage();
  expect([opened(), said]).toEqual([null, ['客服初始化失败，请退出登录重试！']]);
});

test('openServicePage() opens the sign-in page if the user is not signed in', async () => {
  brand('KoRvan');
  user.isSignedIn = false;
  await expect(openServicePage()).rejects.toThrow();
  expect(stack.entries.map(({ path }) => path)).toEqual(['/app/sign_in']);
});

test('the contact of the customer service is loaded once for each account, and loaded again only after a failure', async () => {
  brand('KoRvan');
  const said = mockDialogs();
  const asked = () => device.sandbox.formsOf('user_zh/kefu').length;
  const show = async () => {
    void showCustomerService().catch(() => undefined);
    await expect.poll(() => stack.entries.length + said.length).toBe(1);
    stack.close(() => true);
  };
  device.sandbox.injectFaults('user_zh/kefu', { loseRequest: true });
  await show();
  expect(said.splice(0)).toEqual(['未知异常']);
  await show();
  await show();
  expect(asked()).toBe(1);
  accountChanged.publish();
  await show();
  expect(asked()).toBe(2);
});
