import { cpSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { getAccountSettings, getAccountSummary } from '#/api/account/account';
import { buyListing } from '#/api/market/buying';
import { ListingDetail } from '#/api/market/details';
import { getChallenge } from '#/api/sign_in/fingerprint';
import { registerAccount, resetPassword, sendSignInEmailCode, sendSmsCode } from '#/api/sign_in/sign_up';
import { hashPassword } from '#/base/crypto';
import { Cancelled } from '#/base/failure';
import { loadSettings } from '#/base/settings';
import { open, openAddress, stack } from '#/navigation';
import { session } from '#/network/client';
import { retryPolicy } from '#/network/retry';
import { silentSignIn } from '#/network/silent_sign_in';
import { socketClient } from '#/network/socket';
import { ListingDetailLogic } from '#/pages/market/listing_detail_logic';
import { listingDetail } from '#/pages/market/routes';
import { BatchSetRemarkLogic } from '#/pages/portfolio/batch_set_remark_page';
import { batchSetRemark, myDomains } from '#/pages/portfolio/routes';
import { signIn as signInPage } from '#/pages/sign_in/routes';
import { SignInBiometryLogic } from '#/pages/sign_in/sign_in_biometry_logic';
import { SignInLogic } from '#/pages/sign_in/sign_in_logic';
import { splash } from '#/pages/start/routes';
import { signInVerify } from '#/pages/web/routes';
import { taps } from '#/platform/device';
import { host, setHost } from '#/platform/host';
import { accountPopups } from '#/services/account_popups';
import { startAfterConsent } from '#/services/after_consent';
import { decideAppMode, type PrivacyUi, showPrivacyDialog } from '#/services/privacy_consent';
import { signOut } from '#/services/session';
import { signIn, signInByLink, signInMethods } from '#/services/sign_in';
import { prepareStart } from '#/services/start';
import { requireSignIn, user } from '#/services/user';
import { Resource } from '#/state';
import {
  appState,
  currentAccount,
  knownAccounts,
  preferences,
  rememberedCredential,
  storedPurchaseList,
} from '#/storage';
import { runTransaction, sql } from '#/storage/database';
import * as captcha from '#/ui/form/slide_captcha';
import { readSettings, withSandboxServers } from '../host/settings';
import type { Fault } from '../sandbox/faults';
import { Sandbox } from '../sandbox/sandbox';
import { deskHost, fillStorage, flushTasks, newFolder, refuse } from './desk';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { payForAll } from './pay_for_all';
import { stubPages } from './stub_pages';

const deployment = readSettings('korvan');
let sandbox: Sandbox;
let folder: string;
beforeEach(async () => {
  sandbox = await new Sandbox(deployment).start();
  payForAll(sandbox.world);
  folder = newFolder();
});
afterEach(async () => {
  sandbox.stop();
  // What the app goes on with by itself ends now; else it would reach the next test's server.
  await flushTasks();
  accountPopups.reset();
  stack.close(() => true);
  vi.restoreAllMocks();
});

/** Starts the app, again if it has run before, but for what its pages do by themselves. */
async function start(screen: Partial<PrivacyUi> = {}) {
  stubPages(splash);
  const settings = withSandboxServers(deployment, sandbox.url);
  setHost(deskHost(settings, folder));
  loadSettings(settings);
  await prepareStart({
    askForConsent: async () => true,
    askForUpdate: async () => true,
    ...screen,
  });
}

const byPassword = (account: string, password = 'sandbox', signal?: AbortSignal) =>
  signIn(signInMethods.password, { account, passwordHash: hashPassword(password), remember: true }, signal);
const pages = () => stack.entries.map(({ path }) => path.replace('/app/', ''));
const sent = (path: string) => sandbox.formsOf(path).length;

test('whoever signs in, is forgotten, comes back or leaves: no late answer brings another state', async () => {
  await start();
  await appState.setAppMode('normal');
  const [trader, shop] = sandbox.world.accounts.values();
  const funds = () => user.overview?.zqian;

  await expect(byPassword('trader', 'wrong')).rejects.toThrow('账号或密码错误');
  expect([user.isSignedIn, pages()]).toEqual([false, []]);
  await byPassword('trader');
  expect([user.isSignedIn, pages()]).toEqual([true, ['tab']]);
  await expect.poll(funds).toBe('12864.50');

  // The first question is answered last.
  const first = sandbox.holdReply('user_main/app_index');
  const early = user.refreshOverview();
  await first.done;
  trader!.balance = 100;
  await user.refreshOverview();
  first.release();
  await early;
  expect(funds()).toBe('1.00');

  sandbox.injectFaults('user_zh/islogin', { loseRequest: true }, { status: 502 });
  expect([await user.checkSignedIn(), await user.checkSignedIn(), user.isSignedIn]).toEqual([
    false,
    false,
    true,
  ]);

  // The server forgets the session. Of two requests that say so, one does after the app has signed in again.
  void open(myDomains, 0);
  sandbox.log.length = 0;
  sandbox.endSessions();
  const forgotten = sandbox.holdReply('user_main/index_data');
  const late = user.refreshSummary();
  await forgotten.done;
  const again = sandbox.holdReply('user_zh/p_login');
  await user.refreshOverview();
  await again.done;
  expect(user.isSignedIn).toBe(false);
  again.release();
  await expect.poll(funds).toBe('1.00');
  forgotten.release();
  await late;
  await flushTasks();
  expect([user.isSignedIn, sent('user_zh/p_login'), pages()]).toEqual([
    true,
    1,
    ['tab', 'user/domain/my_domains'],
  ]);

  // Another account, while the first one's data are on their way.
  const others = sandbox.holdReply('user_main/app_index');
  const old = user.refreshOverview();
  await others.done;
  await byPassword('trader_shop');
  expect(user.overview?.uid).not.toBe(trader!.uid);
  others.release();
  await old;
  await expect.poll(() => user.overview?.uid).toBe(shop!.uid);
  expect(pages()).toEqual(['tab']);

  // The app is started anew.
  await start();
  expect(user.isSignedIn).toBe(true);
  await user.refreshOverview();
  expect(user.overview?.uid).toBe(shop!.uid);

  void open(myDomains, 0);
  const theirs = sandbox.holdReply('user_main/app_index');
  const last = user.refreshOverview();
  await theirs.done;
  await signOut({ isManual: true });
  theirs.release();
  await last;
  expect([user.isSignedIn, user.overview, preferences.getBool('is_login')]).toEqual([
    false,
    undefined,
    false,
  ]);
  expect(await session.cookiesFor(sandbox.url)).toEqual([]);
  expect(pages()).toEqual(['tab', 'sign_in']);
  expect(await rememberedCredential(String(shop!.uid)), 'for the next time').toBe(hashPassword('sandbox'));
});

test.each<[string, () => Promise<unknown>, Fault, readonly string[]]>([
  ['a page of the account', () => open(myDomains, 0), {}, ['tab', 'user/domain/my_domains']],
  ['the way to the sign-in', () => open(signInPage), {}, ['tab']],
  ['what asks for a user', () => requireSignIn(), {}, ['tab']],
  ['a page that then stays closed', () => open(myDomains, 0), { status: 502 }, ['tab', 'sign_in']],
])('while the app signs in again by itself, %s waits', async (_, tap, fault, then) => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  sandbox.endSessions();
  const again = sandbox.holdReply('user_zh/p_login', fault);
  await user.refreshOverview();
  await again.done;

  void tap();
  await flushTasks();
  expect(pages()).toEqual(['tab']);
  again.release();
  await expect.poll(() => user.pendingSignIn).toBeUndefined();
  await flushTasks();
  expect(pages()).toEqual(then);
});

test('what waits for the sign-in goes on after it, over the main page; who leaves it ends that', async () => {
  await start();
  await appState.setAppMode('normal');
  void open(listingDetail, { data: '7' });
  const { logic } = openPage(ListingDetailLogic, { data: '7' }, '/app/domain_price/detail');
  logic.listing.value = ListingDetail.parse({ ym: 'a.cn', id: 7 });

  const left = logic.showAside();
  stack.back();
  await expect(left).rejects.toThrow(Cancelled);

  const added = logic.toggleAside();
  void logic.showAside();
  expect(pages().at(-1)).toBe('sign_in');
  await byPassword('trader');
  await added;
  await expect.poll(pages).toEqual(['tab', 'user/domain_price/buy_list']);
  expect(await storedPurchaseList.getCount()).toBe(1);
});

test('a sign-in by hand holds, whether the app tries by itself before it or the old session ends meanwhile', async () => {
  await start();
  await appState.setAppMode('normal');
  const [trader, shop] = sandbox.world.accounts.values();
  const signedIn = async () => {
    await flushTasks();
    await user.refreshOverview();
    return user.overview?.uid;
  };
  await byPassword('trader');

  sandbox.endSessions();
  const [byItself, byHand] = [sandbox.holdReply('user_zh/p_login'), sandbox.holdReply('user_zh/p_login')];
  await user.refreshOverview();
  await byItself.done;
  const other = byPassword('trader_shop');
  await byHand.done;
  byItself.release();
  await flushTasks();
  byHand.release();
  await other;
  expect(await signedIn()).toBe(shop!.uid);

  sandbox.endSessions();
  const again = sandbox.holdReply('user_zh/p_login');
  const back = byPassword('trader');
  await again.done;
  await user.refreshSummary();
  again.release();
  await back;
  expect([await signedIn(), sent('user_zh/p_login')]).toEqual([trader!.uid, 4]);

  retryPolicy.attempts = 3;
  onTestFinished(() => void (retryPolicy.attempts = 1));
  sandbox.endSessions();
  const lost = sandbox.holdReply('user_zh/p_login', { status: 502 });
  await user.refreshSummary();
  await lost.done;
  lost.release();
  await flushTasks();
  await byPassword('trader_shop'); // before the next try
  await user.pendingSignIn;
  expect(await signedIn()).toBe(shop!.uid);
});

const breakages: Readonly<Record<string, () => void>> = {
  'a full storage': () => fillStorage(host),
  'a broken keystore': () => (host.readSecret = host.writeSecret = refuse),
  'a damaged database': () => (host.sql = refuse),
};

test.each(Object.keys(breakages))('%s keeps nobody out, and is told', async (breakage) => {
  const said = mockDialogs(false);
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader_shop');
  breakages[breakage]!();
  await byPassword('trader');
  expect([user.isSignedIn, pages()]).toEqual([true, ['tab']]);
  expect(said).toEqual(['此设备无法保存登录信息，下次可能需要重新登录']);
  expect(await knownAccounts.getCurrentAccount()).toMatchObject({ user_id: '100168', is_remember: '0' });
  expect(await currentAccount.uid()).toBe('100168');

  // Nor does the app come back as who was here before.
  sandbox.endSessions();
  await user.refreshOverview();
  await expect.poll(() => said.at(-1)).toBe('请先登录');
  expect(sent('user_zh/p_login')).toBe(2);
});

test('who signs out while the device can’t store that is told', async () => {
  const said = mockDialogs();
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  fillStorage(host);
  await signOut({ isManual: true });
  expect([user.isSignedIn, said]).toEqual([false, ['此设备无法保存退出状态，下次打开时可能仍是登录状态']]);
});

test('who could not be stored is nobody else at the next start, though there is room again', async () => {
  mockDialogs();
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader_shop');
  fillStorage(host);
  await byPassword('trader');
  for (const name of ['sql', 'writeFile', 'writeSecret']) Reflect.deleteProperty(host, name);
  await session.add(sandbox.url, ['news=1']);

  await start();
  await user.refreshOverview();
  await expect.poll(() => user.overview?.uid).toBe(100517);
  expect(await knownAccounts.getCurrentAccount()).toMatchObject({ user_id: '100517' });
});

test.each([
  ['trader', ['tab', batchSetRemark.path.replace('/app/', '')]],
  ['trader_shop', ['tab']],
])(
  'whom the app cannot sign in again is led there once, and %s finds what stood there',
  async (account, then) => {
    await start();
    await appState.setAppMode('normal');
    await signIn(signInMethods.password, {
      account: 'trader',
      passwordHash: hashPassword('sandbox'),
      remember: false,
    });
    await flushTasks();
    const { logic } = openPage(BatchSetRemarkLogic, ['alpha.example'], batchSetRemark.path);
    logic.remark = '一个';
    const said = mockDialogs(true, false, true, true);
    sandbox.endSessions();
    await expect(logic.submit()).rejects.toThrow(Cancelled);
    await expect.poll(() => said).toEqual(['您是否确定操作？', '登录已过期，本次操作未提交！']);
    await user.refreshOverview();
    await flushTasks();
    expect(said, 'what pages do by themselves asks nobody again').toHaveLength(2);
    taps.count++;
    await expect(logic.submit()).rejects.toThrow(Cancelled);
    await expect.poll(() => pages().at(-1)).toBe('sign_in');

    await byPassword(account);
    expect(pages()).toEqual(then);
    expect([logic.closeSignal.aborted, logic.remark]).toEqual([then.length === 1, '一个']);
  },
);

test.each<[string, boolean | undefined, () => unknown]>([
  ['as the app is about to ask for the sign-in', false, () => undefined],
  ['while it asks', undefined, flushTasks],
  ['once the user has turned away', false, flushTasks],
  ['on the way to the sign-in', true, flushTasks],
])(
  'who pays hears that the session has ended, though another request has told the app: %s',
  async (_, answer, wait) => {
    await start();
    await appState.setAppMode('normal');
    await signIn(signInMethods.password, {
      account: 'trader',
      passwordHash: hashPassword('sandbox'),
      remember: false,
    });
    await flushTasks();
    let turnAway: (answer: boolean) => void = () => undefined;
    const said = mockDialogs(answer ?? new Promise((done) => (turnAway = done)), false, false);
    const timesTold = () => said.filter((text) => text === '登录已过期，本次操作未提交！').length;
    const buy = () => expect(buyListing.with({ quiet: false })('7', '100')).rejects.toThrow(Cancelled);
    const held = sandbox.holdReply('ykj/buy', { refuse: '请先登录', code: -100 });
    const paid = buy();
    await held.done;
    sandbox.endSessions();
    await user.refreshSummary();
    await wait();
    held.release();
    await paid;
    await expect.poll(timesTold).toBe(1);
    await buy();
    await expect.poll(timesTold, { message: 'of one that is tapped then' }).toBe(2);
    turnAway(false);
  },
);

test('a form stands there alone once the user has confirmed who the app signs in again', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  const { logic } = openPage(BatchSetRemarkLogic, ['alpha.example'], batchSetRemark.path);
  const { accounts, heldSignIns } = sandbox.world;
  for (const account of accounts.values()) account.confirmsSignIn = true;
  sandbox.endSessions();
  await user.refreshOverview();
  await flushTasks();
  const form = ['tab', batchSetRemark.path.replace('/app/', '')];
  expect(pages(), 'one question at a time').toEqual([...form, '']);
  void open(signInVerify, { url: sandbox.url });

  const [token] = heldSignIns.keys();
  await signInByLink([['dltoken', token!]]);
  expect([pages(), user.isSignedIn, logic.closeSignal.aborted]).toEqual([form, true, false]);
});

test('who comes back from the sign-in without it is asked again only by what they tap then', async () => {
  await start();
  await appState.setAppMode('normal');
  await signIn(signInMethods.password, {
    account: 'trader',
    passwordHash: hashPassword('sandbox'),
    remember: false,
  });
  await flushTasks();
  const said = mockDialogs(true, false);
  sandbox.endSessions();
  await expect(getAccountSummary()).rejects.toThrow(Cancelled);
  await expect.poll(() => pages().at(-1)).toBe('sign_in');
  taps.count++; // on the arrow
  stack.back();
  await expect(getAccountSummary()).rejects.toThrow(Cancelled);
  await flushTasks();
  expect(said).toEqual(['请先登录']);
  taps.count++;
  await expect(getAccountSummary()).rejects.toThrow(Cancelled);
  await expect.poll(() => said).toEqual(['请先登录', '请先登录']);
});

test('whoever was signed in when the app was killed is who comes back, also as far as the device knows', async () => {
  mockDialogs();
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader_shop');
  const before = newFolder();
  cpSync(join(folder, 'databases'), before, { recursive: true });
  await byPassword('trader');
  // The session was stored, and no more.
  cpSync(before, join(folder, 'databases'), { recursive: true });

  await start();
  expect(await knownAccounts.getCurrentAccount()).toMatchObject({ user_id: '100517' });
  await user.refreshOverview();
  await expect.poll(() => user.overview?.uid).toBe(100168);
  await expect.poll(knownAccounts.getCurrentAccount).toMatchObject({ user_id: '100168' });
  expect(await storedPurchaseList.currentUid()).toBe('100168');
});

test('a page comes back with its own account, whoever has signed in on another page of the browser', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader_shop');
  await byPassword('trader');
  void open(myDomains, 0);
  await runTransaction(sql`update login_uid set uid = '100517'`);
  sandbox.endSessions();
  await expect(getAccountSummary()).rejects.toThrow(Cancelled);
  await expect.poll(() => user.overview?.uid).toBe(100168);
  expect(pages()).toEqual(['tab', 'user/domain/my_domains']);
});

test('who takes the tick off is no longer remembered, without signing in once more', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  await signOut({ isManual: true });
  const { logic, opened } = openPage(SignInLogic, undefined);
  await opened;
  expect([logic.account, logic.isRememberOn]).toEqual(['trader', true]);
  await logic.switchRemember();
  expect(await rememberedCredential('100168')).toBe('');
  await logic.choose(logic.suggestions[0]!);
  expect(logic.isRememberOn, 'chosen again').toBe(false);
  const again = openPage(SignInLogic, undefined);
  await again.opened;
  expect([again.logic.account, again.logic.passwordHash, again.logic.isRememberOn]).toEqual([
    'trader',
    '',
    false,
  ]);
});

test('a code by SMS leaves the session alone, whoever it is for', async () => {
  await start();
  await appState.setAppMode('normal');
  await sendSmsCode('13800000168');
  await byPassword('trader');
  await sendSmsCode('13800000168');
  await user.refreshOverview();
  await flushTasks();
  expect([user.isSignedIn, user.overview?.uid, sent('user_zh/p_login')]).toEqual([true, 100168, 1]);
});

test('the app does not sign in on and on at a server that forgets it at once', async () => {
  await start();
  await appState.setAppMode('normal');
  const http = host.http.bind(host);
  host.http = async (request, signal) => ({ ...(await http(request, signal)), headers: [] });
  await byPassword('trader');
  await expect.poll(() => sent('user_zh/p_login')).toBe(2);
  await user.refreshSummary();
  await flushTasks();
  expect([sent('user_zh/p_login'), user.isSignedIn]).toEqual([2, false]);
});

test('what the app tries by itself takes nothing from a sign-in that the user is to confirm', async () => {
  await start();
  await appState.setAppMode('normal');
  const { accounts, heldSignIns } = sandbox.world;
  await byPassword('trader_shop');
  for (const account of accounts.values()) account.confirmsSignIn = true;

  sandbox.endSessions();
  const byItself = sandbox.holdReply('user_zh/p_login');
  await user.refreshOverview();
  await byItself.done;
  await expect(byPassword('trader')).rejects.toThrow();
  byItself.release();
  await flushTasks();
  // Another page asks for what only its user may see.
  await user.refreshOverview();

  const [, token] = heldSignIns.keys();
  await signInByLink([['dltoken', token!]]);
  const { user_id: userId, account } = (await knownAccounts.getCurrentAccount())!;
  expect([userId, account]).toEqual(['100168', 'trader']);
});

test('an attempt that fails or is left changes nothing for who is signed in, also when the server forgets them', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  void open(myDomains, 0);

  const left = new AbortController();
  const held = sandbox.holdReply('user_zh/p_login');
  const attempt = byPassword('trader_shop', 'sandbox', left.signal);
  await held.done;
  left.abort();
  await expect(attempt).rejects.toThrow();
  await expect(byPassword('trader_shop', 'wrong')).rejects.toThrow('账号或密码错误');

  sandbox.endSessions();
  await user.refreshOverview();
  await expect.poll(() => user.isSignedIn).toBe(true);
  expect([await user.getOverview(), pages()]).toMatchObject([
    { uid: 100168 },
    ['tab', 'user/domain/my_domains'],
  ]);
});

test('what fails to load as the session has expired loads again once the app has signed in, but not on and on', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  await flushTasks();
  const profile = new Resource({ load: getAccountSettings });
  sandbox.endSessions();
  const leave = profile.observe(() => true);
  await expect.poll(() => profile.value).toBeDefined();
  sandbox.endSessions();
  const late = sandbox.holdReply('user_main/u_info', { refuse: '请先登录', code: -100 });
  void profile.refresh();
  await late.done;
  await user.refreshOverview();
  await expect.poll(() => user.isSignedIn).toBe(true);
  late.release();
  await expect.poll(() => [profile.failed, profile.loading]).toEqual([undefined, undefined]);

  sandbox.injectFaults('user_main/u_info', ...Array<Fault>(99).fill({ refuse: '请先登录', code: -100 }));
  await profile.refresh();
  await expect.poll(() => sent('user_main/u_info')).toBe(6);
  await expect.poll(() => sent('user_zh/p_login')).toBe(5);
  await flushTasks();
  expect([sent('user_main/u_info'), profile.failed]).toEqual([6, 'all']);
  leave();
});

test('an old password is sent once, however often the app starts: the server would lock the account', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  sandbox.world.trader.password = sandbox.world.digest('changed');
  sandbox.endSessions();
  await user.refreshOverview();
  await expect.poll(() => sent('user_zh/p_login')).toBe(2);
  vi.spyOn(socketClient, 'initialize').mockReturnValue();
  for (const checks of [2, 3]) {
    await flushTasks();
    stack.close(() => true);
    silentSignIn.reset(); // a new process knows nothing
    await start();
    startAfterConsent({ isFirstLaunch: false });
    await expect.poll(() => sent('user_zh/islogin')).toBe(checks);
  }
  await flushTasks();
  expect(sent('user_zh/p_login')).toBe(2);
  await byPassword('trader', 'changed');
  expect(preferences.getBool('is_manual_logout')).toBe(false);
});

test('whom the app could not sign in again comes back with its next start', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  sandbox.endSessions();
  sandbox.injectFaults('user_zh/p_login', { status: 502 });
  await user.refreshOverview();
  await expect.poll(() => sent('user_zh/p_login')).toBe(2);
  await flushTasks();
  stack.close(() => true);

  await start();
  expect(user.isSignedIn).toBe(false);
  vi.spyOn(socketClient, 'initialize').mockReturnValue();
  startAfterConsent({ isFirstLaunch: false });
  await expect.poll(() => user.isSignedIn).toBe(true);
});

test('a bad line signs nobody out whom the app can sign in again', async () => {
  retryPolicy.attempts = 3;
  onTestFinished(() => void (retryPolicy.attempts = 1));
  const said = mockDialogs();
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  sandbox.endSessions();
  sandbox.injectFaults('user_zh/p_login', { loseReply: true }, { status: 502 });
  await user.refreshOverview();
  await expect.poll(() => user.pendingSignIn).toBeUndefined();
  expect([user.isSignedIn, sent('user_zh/p_login'), said]).toEqual([true, 4, []]);
});

test('the app signs in again also when the server wants a captcha for that', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  await flushTasks();
  sandbox.endSessions();
  sandbox.demand('user_zh/p_login', -113);
  const slide = vi
    .spyOn(captcha, 'showCaptcha')
    .mockImplementation(async () => sandbox.world.captcha.solve());
  sandbox.injectFaults('user_zh/islogin', { refuse: '未登录' });
  await user.refreshOverview();
  await expect.poll(() => user.pendingSignIn).toBeUndefined();
  expect([user.isSignedIn, slide.mock.calls.length]).toEqual([true, 1]);
});

test('who isn’t signed in is told so when something needs it, not by the start of the app', async () => {
  const said = mockDialogs(false);
  await start();
  await appState.setAppMode('normal');
  vi.spyOn(socketClient, 'initialize').mockReturnValue();
  startAfterConsent({ isFirstLaunch: false });
  await expect.poll(() => sent('user_zh/islogin')).toBe(1);
  await flushTasks();
  expect([user.pendingSignIn, said]).toEqual([undefined, []]);
  await expect(getAccountSummary()).rejects.toThrow(Cancelled);
  await expect.poll(() => said).toEqual(['请先登录']);
});

test('an older purchase list is taken over, though older accounts cannot be read', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  await runTransaction(
    sql`create table tb_buy_list_legacy (id integer primary key, domain_id integer, domain_name text, data text, create_time integer, update_time integer)`,
    sql`insert into tb_buy_list_legacy (domain_id, domain_name, data) values (1, 'a.cn', '{}')`,
  );
  vi.spyOn(socketClient, 'initialize').mockReturnValue();
  vi.spyOn(host, 'hasDatabase').mockRejectedValue(new Error('damaged'));
  startAfterConsent({ isFirstLaunch: false });
  await expect.poll(() => storedPurchaseList.getCount()).toBe(1);
});

test('whoever has signed out by hand stays out with the next start too, also with a finger that could sign in', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  await knownAccounts.saveCredentialId('100168', 'finger');
  await signOut({ isManual: true });
  // The sign-in page leads here, and asks for no finger yet.
  let page!: SignInBiometryLogic;
  void stack.show('page', (entry) => (page = new SignInBiometryLogic({ userId: '100168' }, entry)));
  await page.onOpen();
  expect(sent('user_zh/swsb_challenge')).toBe(0);
  stack.close(() => true);

  silentSignIn.reset(); // another run of the app knows nothing of this one
  await start();
  vi.spyOn(socketClient, 'initialize').mockReturnValue();
  startAfterConsent({ isFirstLaunch: false });
  await expect.poll(() => sent('user_zh/islogin')).toBeGreaterThan(0);
  await flushTasks();
  expect([user.isSignedIn, sent('user_zh/p_login')]).toEqual([false, 1]);
});

test.each([
  ['refuses', false, 'visitor'],
  ['leaves the question', undefined, 'visitor'],
  ['agrees', true, 'normal'],
] as const)(
  'who %s at the first start is asked no more, and gets what they agreed to',
  async (_, answer, mode) => {
    const started = vi.spyOn(socketClient, 'initialize').mockReturnValue();
    const asked: boolean[] = [];
    const askForConsent = async (isUpdate: boolean) => {
      expect([sandbox.log, started.mock.calls]).toEqual([[], []]);
      asked.push(isUpdate);
      return answer;
    };
    const launch = async () => {
      await start({ askForConsent });
      void open(splash);
      await expect.poll(pages).toEqual(['tab']);
      expect([appState.appMode, asked]).toEqual([mode, [false]]);
      stack.close(() => true);
    };
    await launch();
    await launch();
    expect(started).toHaveBeenCalledTimes(mode === 'normal' ? 2 : 0);
  },
);

test('a device that cannot read what it remembers still opens the app', async () => {
  vi.spyOn(preferences, 'open').mockRejectedValue(new Error('broken'));
  await start();
  void open(splash);
  await expect.poll(pages).toEqual(['tab']);
});

test('a visitor reaches nothing that needs consent by any path, and starts anew after agreeing', async () => {
  const answers = [false, true];
  const askForConsent = vi.fn(async () => answers.shift());
  await start({ askForConsent });
  await appState.setAppMode('visitor');
  const restarted = vi.spyOn(host, 'plugin').mockImplementation(async ({ method }) => {
    expect([method, preferences.getBool('app_granted')]).toEqual(['restartApp', true]);
  });

  void open(signInPage);
  void open(myDomains, 0);
  void openAddress('korvan://m.korvan.example/app/sign_in?data={}');
  await showPrivacyDialog();
  expect([pages(), askForConsent.mock.calls]).toEqual([[], [[true]]]);
  expect([appState.appMode, restarted.mock.calls]).toEqual(['visitor', []]);

  await showPrivacyDialog();
  expect(restarted).toHaveBeenCalledOnce();
  await start();
  expect(await decideAppMode()).toBe('normal');
});

test.each<[string, () => Promise<unknown>]>([
  ['sign in', () => byPassword('trader')],
  ['follow a sign-in link', () => signInByLink([['dltoken', 'x']])],
  ['use a finger', () => getChallenge('x')],
  ['sign up', () => registerAccount({ re_yx: 'a@b.cn' })],
  ['get a code by SMS', () => sendSmsCode('13800000168')],
  ['get a code by e-mail', () => sendSignInEmailCode('a@b.cn')],
  ['set another password', () => resetPassword({ re_yx: 'a@b.cn', step: '1' })],
])('a visitor who wants to %s is asked for consent, and nothing is sent', async (_, attempt) => {
  mockDialogs(true);
  const askForConsent = vi.fn(async () => false);
  await start({ askForConsent });
  await appState.setAppMode('visitor');
  await expect(attempt()).rejects.toThrow(Cancelled);
  expect([askForConsent.mock.calls, sandbox.log]).toEqual([[[true]], []]);
});

const agreements = (changes: object) => ({
  body: JSON.stringify({
    code: 1,
    data: { content: 'new', btn_text: 'yes', version_android: '101', ...changes },
  }),
});

test.each<[string, Fault, number]>([
  ['cannot be reached', { loseRequest: true }, 0],
  ['never answers', { silent: true }, 0],
  ['has agreements that came with the app', agreements({ version_android: '100' }), 0],
  ['has newer ones', agreements({}), 1],
  ['has newer ones without a text', agreements({ content: '' }), 0],
])('a start goes on when the server %s, and asks about agreements once', async (_, fault, times) => {
  const askForUpdate = vi.fn(async () => true);
  await start({ askForUpdate });
  await preferences.setBool('app_granted', true);
  await preferences.setBool('is_page_update_read', true);
  sandbox.injectFaults('app/get_xieyi', fault, fault);
  expect(await decideAppMode()).toBe('normal');
  expect(askForUpdate).toHaveBeenCalledTimes(times);
  if (times) await decideAppMode();
  expect(askForUpdate).toHaveBeenCalledTimes(times);
});
