import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { hashPassword } from '#/base/crypto';
import { open, stack } from '#/navigation';
import { session } from '#/network/client';
import { ForgotPasswordLogic } from '#/pages/sign_in/forgot_password_page';
import { signIn as signInPage } from '#/pages/sign_in/routes';
import { resolveForgotPasswordEmailFromInput, SignInLogic } from '#/pages/sign_in/sign_in_logic';
import { SignUpLogic } from '#/pages/sign_in/sign_up_page';
import { signInVerify, webview } from '#/pages/web/routes';
import { signIn, signInByLink, signInMethods } from '#/services/sign_in';
import { user } from '#/services/user';
import { knownAccounts, rememberedCredential } from '#/storage';
import * as dialog from '#/ui/dialog/dialog';
import { openSignedInDevice } from './device';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { payForAll } from './pay_for_all';
import { stubPages } from './stub_pages';

let device: Awaited<ReturnType<typeof openSignedInDevice>>;
beforeEach(async () => {
  stubPages();
  device = await openSignedInDevice();
  payForAll(device.sandbox.world);
});
afterEach(() => {
  device.sandbox.stop();
  stack.close(() => true);
  vi.restoreAllMocks();
});

const byPassword = (account: string) =>
  signIn(signInMethods.password, { account, passwordHash: hashPassword('sandbox'), remember: true });
const attempts = () => device.sandbox.formsOf('user_zh/p_login').length;
const whoIsIn = async () => (await knownAccounts.getCurrentAccount())?.user_id;

/** Changes the replies of the server to sign-in requests. */
function answerWith(change: (json: object) => object): void {
  const http = device.host.http.bind(device.host);
  device.host.http = async (request, signal) => {
    const reply = await http(request, signal);
    if (!request.url.endsWith('p_login')) return reply;
    const json = change(JSON.parse(new TextDecoder().decode(reply.body)) as object);
    return { ...reply, body: new TextEncoder().encode(JSON.stringify(json)) };
  };
}

/**
 * Returns the parameters of the link that opens the app again after the user has confirmed the last sign-in on the web.
 */
const confirmation = (more = '') => {
  const [token] = [...device.sandbox.world.heldSignIns.keys()].slice(-1);
  return new URLSearchParams(`dltoken=${token}${more}`);
};

test('a link completes an unconfirmed sign-in without a question only if the link belongs to this sign-in', async () => {
  const said = mockDialogs(false);
  // The alert stays open, as if the user was still confirming the sign-in.
  vi.spyOn(dialog as Record<string, unknown>, 'showAlert', 'get').mockReturnValue(
    () => new Promise(() => undefined),
  );
  const { trader } = device.sandbox.world;
  await byPassword('trader_shop');
  trader.confirmsSignIn = true;
  await expect(byPassword('trader')).rejects.toThrow();
  expect(await whoIsIn()).toBe('100517');

  // The unconfirmed sign-in has its own session cookie, which only the page for the confirmation gets.
  const ticket = async () =>
    (await session.cookiesFor(device.sandbox.url)).find(({ key }) => key === 'session');
  const own = await ticket();
  let waits = own;
  await session.whileConfirming(async () => (waits = await ticket()));
  expect([own?.value, waits?.value]).toEqual([expect.any(String), expect.any(String)]);
  expect(waits?.value).not.toBe(own?.value);

  await signInByLink(confirmation('&kv_app_name=stranger&time=1'));
  expect([await whoIsIn(), await rememberedCredential('100168')]).toEqual([
    '100168',
    hashPassword('sandbox'),
  ]);

  // Another sign-in has replaced the unconfirmed one, so the next link needs the user's consent.
  const before = attempts();
  await expect(byPassword('trader')).rejects.toThrow();
  await byPassword('trader_old');
  await signInByLink(confirmation());
  expect([said.at(-1), await whoIsIn(), attempts() - before]).toEqual([
    '有链接请求在此设备上登录账户，若非您本人操作请取消。',
    '103942',
    2,
  ]);
});

test('before the app opens the web page that confirms a sign-in, it closes all other web pages', async () => {
  mockDialogs();
  await byPassword('trader_shop');
  device.sandbox.world.trader.confirmsSignIn = true;
  vi.spyOn(dialog as Record<string, unknown>, 'showAlert', 'get').mockReturnValue(
    async (_: unknown, { onLink }: { onLink: (link: string) => void }) => onLink('/confirm'),
  );
  void open(webview, { url: device.sandbox.url });
  await expect(byPassword('trader')).rejects.toThrow();
  expect(stack.entries.map(({ path }) => path)).toEqual(['/app/tab', signInVerify.path]);
});

test('if the user has cancelled a sign-in, a later sign-in link needs a confirmation, because a stranger may have sent it', async () => {
  const said = mockDialogs(false);
  const { accounts, heldSignIns } = device.sandbox.world;
  await byPassword('trader_old');
  for (const account of accounts.values()) account.confirmsSignIn = true;
  await expect(byPassword('trader')).rejects.toThrow();

  heldSignIns.set('of-a-stranger', accounts.get(100517)!);
  await signInByLink([['dltoken', 'of-a-stranger']]);
  expect([said.at(-1), await whoIsIn()]).toEqual([
    '有链接请求在此设备上登录账户，若非您本人操作请取消。',
    '103942',
  ]);
});

test.each([
  ['', '/app/sign_in_biometry'],
  ['{}', '/app/sign_in'],
  ['{"account', '/app/sign_in'],
])(
  'if the account that was used last has a biometric sign-in, the address "/app/sign_in?data=%s" opens the page %s',
  async (data, path) => {
    mockDialogs(false);
    await byPassword('trader');
    await knownAccounts.saveCredentialId('100168', 'finger');
    const args = await signInPage.params!.read(new URLSearchParams({ data }));
    await openPage(SignInLogic, args, '/app/sign_in').opened;
    expect(stack.page?.path).toBe(path);
  },
);

test('an account and a password that the user has typed stay when the last account has been read', async () => {
  mockDialogs(false);
  await byPassword('trader');
  const { logic, opened } = openPage(SignInLogic, undefined);
  logic.typeAccount('trader_shop');
  logic.typePassword('typed');
  await opened;
  const shown = () => [logic.account, logic.password, logic.passwordHash];
  expect(shown()).toEqual(['trader_shop', 'typed', '']);

  // The user selects a remembered account, and changes its name before its password is read.
  const filled = logic.choose(logic.rememberedUsers[0]!);
  expect(shown()).toEqual(['100168', '', '']);
  logic.typeAccount('trader_shop');
  await filled;
  expect(shown()).toEqual(['trader_shop', '', '']);
  await logic.choose(logic.rememberedUsers[0]!);
  expect(shown()).toEqual(['100168', '', hashPassword('sandbox')]);

  const forgotten = openPage(ForgotPasswordLogic, { email: '' });
  forgotten.logic.form = { ...forgotten.logic.form, email: 'a@b.cn' };
  await forgotten.opened;
  expect(forgotten.logic.form.email).toBe('a@b.cn');
});

test('a sign-in without a user id in its reply succeeds only if the session belongs to a user', async () => {
  mockDialogs();
  answerWith((json) => ({ ...json, uid: 0 }));
  await byPassword('trader_shop');
  expect([user.isSignedIn, await whoIsIn()]).toEqual([true, '100517']);

  device.sandbox.injectFaults('user_zh/islogin', { refuse: '未登录' });
  await expect(byPassword('trader')).rejects.toThrow();
  expect(user.isSignedIn).toBe(false);
});

test.each([
  [' Ann@A.example ', 'Ann@A.example'],
  ['ANN', 'ann@a.example'],
  ['7', 'ann@a.example'],
  ['ben', ''],
  ['', ''],
])(
  'if the user has typed the account "%s", the page for a forgotten password suggests the e-mail address "%s"',
  (typed, email) => {
    const users = [
      { user_id: '7', account: 'ann', email: 'temp_7' },
      { user_id: '7', account: 'ann', email: ' ann@a.example' },
      { user_id: '8', account: 'ben', email: '' },
    ];
    expect(resolveForgotPasswordEmailFromInput(typed, users)).toBe(email);
  },
);

test('if the user closes the sign-up form before the server has replied, a message shows whether the account was created, and no page opens', async () => {
  const said = mockDialogs();
  const { logic } = openPage(SignUpLogic, { source: 'biometry' });
  logic.form = { ...logic.form, email: 'new@a.example', password: 'sandbox1', repeated: 'sandbox1' };
  logic.agreement.isGiven = true;
  logic.slider.done(device.sandbox.world.captcha.solve());
  const sent = logic.submit();
  logic.close();
  await sent;
  expect([said, stack.entries]).toEqual([['注册成功'], []]);
});

test('if the reply to a password reset is lost, an alert says that the result is unknown', async () => {
  mockDialogs();
  const { logic } = openPage(ForgotPasswordLogic, { email: 'trader@a.example' });
  logic.step = 'password';
  logic.form = { email: 'a@b.cn', captcha: '1', password: 'sandbox1', repeated: 'sandbox1', code: '1' };
  device.sandbox.injectFaults('user_zh/p_getpass', { loseReply: true });
  await expect(logic.submit()).rejects.toThrow();
  expect(device.alerts).toEqual(['操作结果未知，请先查看是否已成功，再决定是否重新操作！']);
  await expect.poll(() => logic.picture.picture).not.toBe('');
});
