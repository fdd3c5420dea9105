import { cpSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { getAccountSettings, getAccountSummary } from '#/api/account/account';
import { buyListing } from '#/api/market/buying';
import { ListingDetail } from '#/api/market/details';
import { Listing } from '#/api/market/listings';
import { getChallenge } from '#/api/sign_in/fingerprint';
import { registerAccount, resetPassword, sendSignInEmailCode, sendSmsCode } from '#/api/sign_in/sign_up';
import { hashPassword } from '#/base/crypto';
import { Cancelled, ignoreFailure } from '#/base/failure';
import type { JsonObject } from '#/base/record';
import { loadSettings } from '#/base/settings';
import { open, openAddress, PageLogic, stack } from '#/navigation';
import { session } from '#/network/client';
import { retryPolicy } from '#/network/retry';
import { silentSignIn } from '#/network/silent_sign_in';
import { socketClient } from '#/network/socket';
import { AuctionDetailLogic } from '#/pages/auctions/auction_detail_logic';
import { BackorderLinesLogic } from '#/pages/backorders/backorder_lines_page';
import { BatchBackorderLogic } from '#/pages/backorders/batch_backorder_page';
import { backorderLines, batchBackorder } from '#/pages/backorders/routes';
import { AllMenusLogic } from '#/pages/home/all_menus_page';
import { ScannerLogic } from '#/pages/home/scanner_page';
import { ListingDetailLogic } from '#/pages/market/listing_detail_logic';
import { listingDetail } from '#/pages/market/routes';
import { BatchSetRemarkLogic } from '#/pages/portfolio/batch_set_remark_page';
import { batchSetRemark, myDomains } from '#/pages/portfolio/routes';
import { RenewCheckLogic } from '#/pages/renewal/renew_check_page';
import { renewResult } from '#/pages/renewal/routes';
import { signInBiometry, signIn as signInPage, signUp } from '#/pages/sign_in/routes';
import { SignInBiometryLogic } from '#/pages/sign_in/sign_in_biometry_logic';
import { SignInLogic } from '#/pages/sign_in/sign_in_logic';
import { splash } from '#/pages/start/routes';
import { signInVerify } from '#/pages/web/routes';
import { userInputs } from '#/platform/device';
import { host, HostError, setHost } from '#/platform/host';
import { accountPopups } from '#/services/account_popups';
import { startAfterConsent } from '#/services/after_consent';
import { handleDeepLink } from '#/services/deep_links';
import { socketUi } from '#/services/network_ui';
import { openMessage } from '#/services/notifications';
import { decideAppMode, type PrivacyUi, showPrivacyDialog } from '#/services/privacy_consent';
import { signOut } from '#/services/session';
import { signIn, signInByLink, signInMethods } from '#/services/sign_in';
import { prepareStart } from '#/services/start';
import { requireSignIn, user } from '#/services/user';
import { BatchRun, effect, perItem, Resource } from '#/state';
import {
  appState,
  currentAccount,
  knownAccounts,
  preferences,
  rememberedCredential,
  storedPurchaseList,
} from '#/storage';
import { runTransaction, sql } from '#/storage/database';
import * as screen from '#/ui/basic/screen';
import * as captcha from '#/ui/form/slide_captcha';
import { readSettings, withSandboxServers } from '../host/settings';
import { marksOf } from '../sandbox/endpoints/auctions';
import type { Fault } from '../sandbox/faults';
import { Sandbox } from '../sandbox/sandbox';
import { deskHost, fillStorage, flushTasks, newFolder, refuse } from './desk';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { payForAll } from './pay_for_all';
import { stubPages } from './stub_pages';

const deployment = readSettings('korvan');
let sandbox: Sandbox;
let folder: string;
beforeEach(async () => {
  sandbox = await new Sandbox(deployment).start();
  payForAll(sandbox.world);
  folder = newFolder();
  // After a sign-in, the pop-ups send requests. Most tests end earlier, so the pop-ups are switched off.
  vi.spyOn(accountPopups, 'enqueue').mockResolvedValue();
});
afterEach(async () => {
  sandbox.stop();
  // Lets the background work of the app end. Otherwise its requests would reach the server of the next test.
  await flushTasks();
  accountPopups.reset();
  stack.close(() => true);
  vi.restoreAllMocks();
});

/** Starts or restarts the app. No page loads its code, except for the splash page. */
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
/** Starts the app and signs in. The device stores no password, so the app can't sign in again by itself. */
async function startWithoutPassword() {
  await start();
  await appState.setAppMode('normal');
  await signIn(signInMethods.password, {
    account: 'trader',
    passwordHash: hashPassword('sandbox'),
    remember: false,
  });
  await flushTasks();
}

const pages = () => stack.entries.map(({ path }) => path.replace('/app/', ''));
const sent = (path: string) => sandbox.formsOf(path).length;

test('a late reply never changes the signed-in account', async () => {
  await start();
  await appState.setAppMode('normal');
  const [trader, shop] = sandbox.world.accounts.values();
  const funds = () => user.overview?.zqian;

  await expect(byPassword('trader', 'wrong')).rejects.toThrow('账号或密码错误');
  expect([user.isSignedIn, pages()]).toEqual([false, []]);
  await byPassword('trader');
  expect([user.isSignedIn, pages()]).toEqual([true, ['tab']]);
  await expect.poll(funds).toBe('12864.50');

  // The reply to the first request arrives after the reply to the second request.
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

  // The session expires on the server. Two requests report this, one of them after the app has signed in again.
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

  // Another account signs in while a request of the first account is running.
  const others = sandbox.holdReply('user_main/app_index');
  const old = user.refreshOverview();
  await others.done;
  await byPassword('trader_shop');
  expect(user.overview?.uid).not.toBe(trader!.uid);
  others.release();
  await old;
  await expect.poll(() => user.overview?.uid).toBe(shop!.uid);
  expect(pages()).toEqual(['tab']);

  // The app restarts.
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
  expect(await rememberedCredential(String(shop!.uid)), 'the password is still stored').toBe(
    hashPassword('sandbox'),
  );
});

test.each<[string, () => Promise<unknown>, Fault, readonly string[]]>([
  [
    'a tap that opens a page of the account waits until the automatic sign-in has ended',
    () => open(myDomains, 0),
    {},
    ['tab', 'user/domain/my_domains'],
  ],
  [
    'if an automatic sign-in succeeds after the user has tapped "sign in", the sign-in page does not open',
    () => open(signInPage),
    {},
    ['tab'],
  ],
  [
    'an action that needs a signed-in user waits until the automatic sign-in has ended',
    () => requireSignIn(),
    {},
    ['tab'],
  ],
  [
    'if the user taps "my domains" and the automatic sign-in then fails, the sign-in page opens',
    () => open(myDomains, 0),
    { status: 502 },
    ['tab', 'sign_in'],
  ],
  [
    'if the user taps "my domains" or "purchase list" or a link for a sign-in on the web site, and then leaves the page, nothing opens',
    async () => {
      const { logic } = openPage(ListingDetailLogic, { data: '7' });
      void open(myDomains, 0);
      void ignoreFailure(logic.showAside());
      void ignoreFailure(handleDeepLink('korvan://app/app/user/wapLogin?token=a'));
      await flushTasks(); // the user leaves later than the tap
      stack.back();
    },
    {},
    ['tab'],
  ],
])(
  'the app reacts to a tap during an automatic sign-in only after this sign-in has ended: %s',
  async (_, tap, fault, then) => {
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
  },
);

test.each<[string, Fault, boolean, readonly string[]]>([
  ['the sign-in succeeds, the result page replaces the form', {}, false, ['tab', 'user/domain/renew/result']],
  ['the sign-in fails, the form stays open', { status: 502 }, false, ['tab', 'form', 'sign_in']],
  ['the user goes back before it has ended, the result page does not open', {}, true, ['tab']],
])('the user sends a form during an automatic sign-in: if %s', async (_, fault, goesBack, then) => {
  class Form extends PageLogic {
    send = () => this.replace(renewResult, { list: [], terms: { fzid: '', nian: '1', jk: '' } });
  }
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  const { logic } = openPage(Form, undefined, '/app/form');
  sandbox.endSessions();
  const again = sandbox.holdReply('user_zh/p_login', fault);
  await user.refreshOverview();
  await again.done;
  logic.send();
  expect(pages()).toEqual(['tab', 'form']);
  if (goesBack) stack.back();
  again.release();
  await expect.poll(() => user.pendingSignIn).toBeUndefined();
  await flushTasks();
  expect(pages()).toEqual(then);
});

test('if the user scans a text during an automatic sign-in, the page below shows a loading message, and then the text appears', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  const { logic } = openPage(ScannerLogic, undefined);
  sandbox.endSessions();
  const again = sandbox.holdReply('user_zh/p_login');
  await user.refreshOverview();
  await again.done;
  const { withLoading } = screen;
  const covered: unknown[] = [];
  vi.spyOn(screen as Record<string, unknown>, 'withLoading', 'get').mockReturnValue(
    (...args: Parameters<typeof withLoading>) => {
      covered.push(stack.page);
      return withLoading(...args);
    },
  );
  await logic.take('a text');
  expect(covered).toEqual([stack.page]);
  again.release();
  await expect.poll(pages).toEqual(['tab', 'user/scan_result']);
});

test('if the automatic sign-in gets no reply, a tap waits for it only a few seconds, and then the sign-in page opens', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  sandbox.endSessions();
  const http = host.http.bind(host);
  let waitedMs = 0;
  host.http = async (request, signal) => {
    if (!request.url.endsWith('p_login')) return http(request, signal);
    await flushTasks();
    expect(pages()).toEqual(['tab']);
    waitedMs += request.silentMs;
    throw new HostError('reply-timeout');
  };
  await user.refreshOverview();
  await open(myDomains, 0);
  expect([user.pendingSignIn, pages()]).toEqual([undefined, ['tab', 'sign_in']]);
  expect(waitedMs).toBeLessThan(20_000);
});

test('an action that needs a signed-in user continues after the sign-in', async () => {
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
  expect(await storedPurchaseList.getList(Listing)).toHaveLength(1);
});

test('a sign-in by the user replaces an automatic sign-in that is still running', async () => {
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
  await byPassword('trader_shop'); // the user signs in before the automatic sign-in is retried
  await user.pendingSignIn;
  expect(await signedIn()).toBe(shop!.uid);
});

const breakages: Readonly<Record<string, () => void>> = {
  'a full storage': () => fillStorage(host),
  'a broken keystore': () => (host.readSecret = host.writeSecret = refuse),
  'a damaged database': () => (host.sql = refuse),
};

test.each(Object.keys(breakages))(
  'on a device with %s, the user can sign in, and a warning appears',
  async (breakage) => {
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

    // The app must not sign in the previous account automatically.
    sandbox.endSessions();
    await user.refreshOverview();
    await expect.poll(() => said.at(-1)).toBe('请先登录');
    expect(sent('user_zh/p_login')).toBe(2);
  },
);

test.each<[string, () => Promise<void>]>([
  [
    'after a sign-out on a device with a full storage, a restart of the app does not sign in the account again',
    () => signOut({ isManual: true }),
  ],
  [
    'after the user has switched to another account, a restart of the app does not sign in the previous account',
    () => byPassword('trader'),
  ],
])(
  'after a sign-out or a change of account, an app restart does not sign in the old account, even if the storage is full: %s',
  async (_, leave) => {
    const said = mockDialogs(false, false);
    await start();
    await appState.setAppMode('normal');
    await byPassword('trader_shop');
    fillStorage(host);
    await leave();
    expect(said).not.toContain('此设备无法保存退出状态，下次打开时可能仍是登录状态');

    const attempts = sent('user_zh/p_login');
    for (let times = 0; times < 2; times++) {
      await flushTasks();
      stack.close(() => true);
      silentSignIn.reset(); // a real restart clears the memory of the app
      await start();
      await user.refreshOverview();
      await flushTasks();
      expect([user.isSignedIn, sent('user_zh/p_login')]).toEqual([false, attempts]);
    }
  },
);

test("if the device can't store that the user has signed out, a warning appears", async () => {
  const said = mockDialogs();
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  fillStorage(host);
  host.deleteFile = refuse;
  await signOut({ isManual: true });
  expect([user.isSignedIn, said]).toEqual([false, ['此设备无法保存退出状态，下次打开时可能仍是登录状态']]);
});

test.each([
  ['trader', ['tab', batchSetRemark.path.replace('/app/', '')]],
  ['trader_shop', ['tab']],
])(
  'if the session has expired and the user signs in as %s, these pages are open: %j',
  async (account, then) => {
    await startWithoutPassword();
    const { logic } = openPage(BatchSetRemarkLogic, ['alpha.example'], batchSetRemark.path);
    logic.remark = '一个';
    const said = mockDialogs(true, false, true, true);
    sandbox.endSessions();
    await expect(logic.submit()).rejects.toThrow(Cancelled);
    await expect.poll(() => said).toEqual(['您是否确定操作？', '登录已过期，本次操作未提交！']);
    await user.refreshOverview();
    await flushTasks();
    expect(said, 'background requests do not ask again').toHaveLength(2);
    userInputs.count++;
    await expect(logic.submit()).rejects.toThrow(Cancelled);
    await expect.poll(() => pages().at(-1)).toBe('sign_in');

    await byPassword(account);
    expect(pages()).toEqual(then);
    expect([logic.closeSignal.aborted, logic.remark]).toEqual([then.length === 1, '一个']);
  },
);

test('if a visitor sends the backorder form, the orders open after the sign-in, which closes the form', async () => {
  await start();
  await appState.setAppMode('normal');
  const { logic } = openPage(BackorderLinesLogic, undefined, backorderLines.path);
  logic.domains.setText('abc.example');
  void logic.submit();
  await expect.poll(() => pages().at(-1)).toBe('sign_in');
  await byPassword('trader');
  await expect.poll(pages).toEqual(['tab', batchBackorder.path.replace('/app/', '')]);
});

test('if an agent types backorders with a budget, and another account signs in that is no agent, only the budget is lost', async () => {
  sandbox.world.trader.isAgent = true;
  await startWithoutPassword();
  await user.getOverview();
  const { logic } = openPage(BackorderLinesLogic, undefined, backorderLines.path);
  logic.domains.setText('abc.example|3|||1000');
  await signOut(); // the session has expired
  void logic.submit();
  await expect.poll(() => pages().at(-1)).toBe('sign_in');
  vi.mocked(batchBackorder.load).mockRestore();
  await byPassword('trader_shop');
  const { list } = (await waitForPage(BatchBackorderLogic)).args;
  expect(list).toMatchObject([{ domain: 'abc.example', budget: '' }]);
});

test.each<[string, boolean | undefined, () => unknown]>([
  [
    'if a payment fails because the session has expired, a message says so, even before the app asks the user to sign in',
    false,
    () => undefined,
  ],
  [
    'if a payment fails because the session has expired, a message says so, even while the app is asking the user to sign in',
    undefined,
    flushTasks,
  ],
  [
    'if a payment fails because the session has expired, a message says so, even after the user has declined to sign in again',
    false,
    flushTasks,
  ],
  [
    'if a payment fails because the session has expired, a message says so, even after the user has agreed to sign in again',
    true,
    flushTasks,
  ],
])('the session expires during a payment: %s', async (_, answer, wait) => {
  await startWithoutPassword();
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
  await expect.poll(timesTold, { message: 'the payment that the user taps afterwards' }).toBe(2);
  turnAway(false);
});

test('if the session expires during a batch of payments, only one message says that they were not sent', async () => {
  await startWithoutPassword();
  const items = [...'12345'];
  const said = mockDialogs(...items.map(() => false));
  const replies = items.map(() => sandbox.holdReply('ykj/buy', { refuse: '请先登录', code: -100 }));
  const run = new BatchRun({
    items,
    concurrency: items.length,
    send: perItem((id: string, options) => buyListing.with(options)(id, '100')),
  });
  const sending = run.send();
  for (const reply of replies) await reply.done;
  for (const reply of replies) {
    reply.release();
    await flushTasks();
  }
  await sending;
  await flushTasks();
  expect(said).toEqual(['登录已过期，本次操作未提交！']);
});

test('if the session expires after the first payment of a batch, no message says that the whole batch was not sent', async () => {
  await startWithoutPassword();
  const said = mockDialogs(false);
  sandbox.injectFaults('ykj/buy', {}, { refuse: '请先登录', code: -100 });
  const run = new BatchRun({
    items: ['1', '2'],
    send: perItem((id: string, options) => buyListing.with(options)(id, '100')),
  });
  await run.send();
  await flushTasks();
  expect([said, run.isIncomplete]).toEqual([['请先登录'], true]);
});

test('if the user confirms an automatic sign-in, the page for the confirmation closes, and the form below stays open', async () => {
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
  expect(pages(), 'only one dialog is open').toEqual([...form, '']);
  void open(signInVerify, { url: sandbox.url });

  const [token] = heldSignIns.keys();
  await signInByLink([['dltoken', token!]]);
  expect([pages(), user.isSignedIn, logic.closeSignal.aborted]).toEqual([form, true, false]);
});

test('if the user leaves the sign-in page, the app asks for a sign-in again only after the next tap', async () => {
  await startWithoutPassword();
  const said = mockDialogs(true, false);
  sandbox.endSessions();
  await expect(getAccountSummary()).rejects.toThrow(Cancelled);
  await expect.poll(() => pages().at(-1)).toBe('sign_in');
  userInputs.count++; // the user taps the back button
  stack.back();
  await expect(getAccountSummary()).rejects.toThrow(Cancelled);
  await flushTasks();
  expect(said).toEqual(['请先登录']);
  userInputs.count++;
  await expect(getAccountSummary()).rejects.toThrow(Cancelled);
  await expect.poll(() => said).toEqual(['请先登录', '请先登录']);
});

test("if the app is killed after it has stored a new account's session, the next start of the app uses the new account", async () => {
  mockDialogs();
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader_shop');
  const before = newFolder();
  cpSync(join(folder, 'databases'), before, { recursive: true });
  await byPassword('trader');
  // Only the new session was stored before the app was killed, not the new account.
  cpSync(before, join(folder, 'databases'), { recursive: true });

  await start();
  expect(await knownAccounts.getCurrentAccount()).toMatchObject({ user_id: '100517' });
  await user.refreshOverview();
  await expect.poll(() => user.overview?.uid).toBe(100168);
  await expect.poll(knownAccounts.getCurrentAccount).toMatchObject({ user_id: '100168' });
  expect(await storedPurchaseList.currentUid()).toBe('100168');
});

test('if the app is killed while the user signs out, the user stays signed out', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  await flushTasks();
  const cookies = join(folder, 'documents/.cookies');
  const before = newFolder();
  cpSync(cookies, before, { recursive: true });
  await signOut({ isManual: true });
  // The cookies were still stored when the app was killed.
  cpSync(before, cookies, { recursive: true });

  await start();
  expect(await user.checkSignedIn()).toBe(false);
  await byPassword('trader');
  await flushTasks();
  await start();
  expect(await user.checkSignedIn()).toBe(true);
});

test('after an automatic sign-in, the reminder to pay appears only when the user is back on the main page', async () => {
  vi.restoreAllMocks(); // switches the pop-ups on
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  await flushTasks();
  const [domain] = sandbox.world.domains.values();
  Object.assign(domain!, { owner: sandbox.world.trader.uid, state: 100 }); // won since the last sign-in, but not yet paid
  const said = mockDialogs(false);
  void open(myDomains, 0);
  sandbox.endSessions();
  await user.refreshSummary();
  await expect.poll(() => user.overview?.ymsl?.dfk).toBe(1);
  await flushTasks();
  expect([pages(), said]).toEqual([['tab', 'user/domain/my_domains'], []]);
  stack.back();
  await user.refresh(); // as the main page does when it becomes visible
  await expect.poll(() => said).toEqual([expect.stringContaining('请尽快补款')]);
});

test('if the user signs out while a reminder is open, the next reminder is never shown', async () => {
  vi.restoreAllMocks(); // switches the pop-ups on
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  void accountPopups.enqueue(() => stack.show('dialog', () => undefined), 'chargeVerify');
  await expect.poll(() => stack.entries).toHaveLength(2);
  const show = vi.fn<() => Promise<void>>();
  const next = accountPopups.enqueue(show, 'waitPay');
  await signOut({ isManual: true });
  await next;
  expect(show).not.toHaveBeenCalled();
});

test('if the user switches off "remember the password", the stored password is deleted at the next sign-in', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  await signOut({ isManual: true });
  const { logic, opened } = openPage(SignInLogic, undefined);
  await opened;
  expect([logic.account, logic.isRememberOn]).toEqual(['trader', true]);
  logic.isRememberOn = false;
  expect(await rememberedCredential('100168')).toBe(hashPassword('sandbox'));
  logic.agreement.isGiven = true;
  await logic.submit();
  expect(await rememberedCredential('100168')).toBe('');
});

test('if the user requests a sign-in code by SMS, the current session stays the same', async () => {
  await start();
  await appState.setAppMode('normal');
  const sendCode = () => sendSmsCode.with({ captchaProof: sandbox.world.captcha.solve() })('13800000168');
  await sendCode();
  await byPassword('trader');
  await sendCode();
  await user.refreshOverview();
  await flushTasks();
  expect([user.isSignedIn, user.overview?.uid, sent('user_zh/p_login')]).toEqual([true, 100168, 1]);
});

test('if every new session ends immediately, the app signs in automatically only once', async () => {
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

test('an automatic sign-in does not replace a sign-in that the user still has to confirm', async () => {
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
  // Another page sends a request that needs a signed-in user.
  await user.refreshOverview();

  const [, token] = heldSignIns.keys();
  await signInByLink([['dltoken', token!]]);
  const { user_id: userId, account } = (await knownAccounts.getCurrentAccount())!;
  expect([userId, account]).toEqual(['100168', 'trader']);
});

test("if a sign-in to another account fails or is cancelled, the app can still renew the current account's session when it expires", async () => {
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

test('if the user cancels the confirmation of a sign-in, only a signed-in user is later signed in automatically', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  const [trader, shop] = sandbox.world.accounts.values();
  shop!.confirmsSignIn = true;
  await expect(byPassword('trader_shop')).rejects.toThrow();
  stack.back();
  await flushTasks();
  sandbox.endSessions();
  await user.refreshOverview();
  await expect.poll(() => user.overview?.uid).toBe(trader!.uid);

  trader!.confirmsSignIn = true;
  sandbox.endSessions();
  await user.refreshOverview();
  await expect.poll(() => pages()).toEqual(['tab', '']);
  const attempts = sent('user_zh/p_login');
  stack.back();
  await flushTasks();
  await expect(getAccountSummary()).rejects.toThrow(Cancelled);
  await flushTasks();
  expect([user.isSignedIn, sent('user_zh/p_login')]).toEqual([false, attempts]);
});

test.each<[string, () => Promise<unknown>]>([
  ['a notification', () => openMessage(JSON.stringify({ hhid: '7' }))],
  ['a link to the customer service', () => handleDeepLink('korvan://app/app/user/contact')],
  ['a request that needs a signed-in user', getAccountSummary],
])(
  'if the page for a sign-in by fingerprint is open, %s neither opens another one nor asks for a sign-in',
  async (_, act) => {
    await startWithoutPassword();
    await signOut();
    void open(signInBiometry, { userId: '' });
    const said = mockDialogs(false);
    await act().catch(() => undefined);
    await flushTasks();
    expect([pages(), said]).toEqual([['tab', 'sign_in_biometry'], []]);
  },
);

test('if a visitor asks for the customer service while they sign up, the form stays open below the sign-in page', async () => {
  await start();
  await appState.setAppMode('normal');
  void open(signInPage);
  void open(signUp, { source: '' });
  await expect(requireSignIn()).rejects.toThrow(Cancelled);
  expect(pages()).toEqual(['sign_in', 'sign_up', 'sign_in']);
});

test('the notifications of an account are removed when another account signs in, but not when the session expires', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  const clear = vi.spyOn(host, 'clearNotifications');
  sandbox.endSessions();
  await user.refreshOverview();
  await expect.poll(() => user.overview).toBeDefined();
  expect(clear).not.toHaveBeenCalled();
  await byPassword('trader_shop');
  expect(clear).toHaveBeenCalledOnce();
});

test('if the session has expired, an auction signs in again and then loads again, but not endlessly', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  await flushTasks();
  const [id] = sandbox.world.auctions.keys();
  const { auction, records } = openPage(AuctionDetailLogic, String(id)).logic;
  sandbox.endSessions();
  const leave = [auction, records].map((each) => each.observe(() => true));
  await expect.poll(() => Number(auction.value?.yue)).toBeGreaterThan(0); // a visitor has a balance of 0

  sandbox.injectFaults('p/get_cjjl', ...Array<Fault>(99).fill({ refuse: '请先登录', code: -100 }));
  await auction.refresh();
  let signIns: number;
  do {
    signIns = sent('user_zh/p_login');
    await flushTasks();
    await flushTasks();
  } while (signIns < sent('user_zh/p_login') && signIns < 10);
  expect(signIns).toBeLessThan(6);
  for (const end of leave) end();
});

test('while the app signs in again, an auction keeps the kind of bid and the budget that the user has chosen', async () => {
  await start();
  await appState.setAppMode('normal');
  sandbox.world.trader.isAgent = true;
  await byPassword('trader');
  await user.getOverview();
  // In this auction, visitors and other users need to buy the right to bid.
  const id = [...sandbox.world.auctions.keys()].find((each) => each % 6 === 0)!;
  marksOf(sandbox.world.auctions.get(id)!).entered.add(sandbox.world.trader.uid);
  const { logic } = openPage(AuctionDetailLogic, String(id));
  const { auction, records, ownBid } = logic;
  const leave = [auction, records].map((each) => each.observe(() => true));
  await expect.poll(() => ownBid.canSwitch).toBe(true);
  ownBid.turnTo('actual_paid');
  ownBid.type('1200');

  const chosen = new Set<string>();
  const end = effect(() => void chosen.add(`${user.isAgent} ${ownBid.mode} ${ownBid.amount}`));
  sandbox.endSessions();
  await auction.refresh(); // the server replies as to a visitor
  const reloaded = sandbox.holdReply('p/get_xq');
  await reloaded.done;
  expect([user.isSignedIn, auction.value?.yd]).toEqual([true, 0]);
  const said = mockDialogs(false);
  const bidding = logic.bid();
  await flushTasks();
  reloaded.release();
  await bidding;
  expect(said).toEqual([expect.stringContaining('最高预算')]);
  await expect.poll(() => user.overview?.isdl).toBe(1);
  expect([...chosen]).toEqual(['true actual_paid 1200']);
  for (const each of [end, ...leave]) each();

  const unknown = sandbox.holdReply('user_main/app_index');
  await byPassword('trader_shop');
  expect([user.overview, user.isAgent], 'another account has its own rights').toEqual([undefined, false]);
  unknown.release();
});

test('if the user saves or resets their home menu while the app signs in again, this changes the menu of their account', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  const { logic } = openPage(AllMenusLogic, undefined);
  const { menus } = logic;
  await menus.server.refresh();
  await logic.edit();
  const [first, ...others] = menus.prefs.map(({ name }) => name);
  menus.delete(menus.prefs[0]!);

  mockDialogs(true);
  for (const [change, names] of [
    [() => logic.save(), others],
    [() => logic.restore(), [first, ...others]],
  ] as const) {
    sandbox.endSessions();
    const again = sandbox.holdReply('user_zh/p_login');
    await user.refreshOverview();
    await again.done;
    const changed = change();
    await flushTasks();
    again.release();
    await changed;
    await expect.poll(() => user.overview).toBeDefined();
    await flushTasks();
    expect(menus.prefs.map(({ name }) => name)).toEqual(names);
  }
});

test('if the session expires, the checks of domains continue after the automatic sign-in, but not endlessly', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  await flushTasks();
  const domains = ['a.cn', 'b.cn', 'c.cn'];
  for (const name of domains) sandbox.world.add({ name });
  const expired = { refuse: '请先登录', code: -100 };
  sandbox.injectFaults('user_ym/xufei_yz', {}, expired);
  const { checks } = openPage(RenewCheckLogic, { isOut: false, nian: 1, domains }).logic;
  await expect.poll(() => checks.list.rows.map(({ result }) => result?.code)).toEqual([1, 1, 1]);

  sandbox.injectFaults('user_ym/xufei_yz', ...Array<Fault>(99).fill(expired));
  openPage(RenewCheckLogic, { isOut: false, nian: 1, domains });
  await expect.poll(() => sent('user_ym/xufei_yz')).toBe(6);
  await flushTasks();
  expect(sent('user_ym/xufei_yz')).toBe(6);
  // If the account loads after the last refusal, the app doesn't sign in again.
  expect([3, 4]).toContain(sent('user_zh/p_login'));
});

test("if data can't load because the session has expired, it loads again after the automatic sign-in, but not endlessly", async () => {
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
  await expect.poll(() => [sent('user_main/u_info'), profile.failed]).toEqual([6, 'all']);
  await flushTasks();
  expect([sent('user_main/u_info'), profile.failed]).toEqual([6, 'all']);
  // Depending on which reply comes first, the app has signed in once or twice since the server began to refuse.
  expect([4, 5]).toContain(sent('user_zh/p_login'));
  leave();
});

test('if the server refuses the automatic sign-in, the next start tries again, but after three refusals the app stops', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  sandbox.world.trader.password = sandbox.world.digest('changed');
  sandbox.endSessions();
  await user.refreshOverview();
  await expect.poll(() => sent('user_zh/p_login')).toBe(2);
  vi.spyOn(socketClient, 'initialize').mockReturnValue();
  for (const [checks, attempts] of [
    [2, 3],
    [3, 4],
    [4, 4],
    [5, 4],
  ]) {
    await flushTasks();
    stack.close(() => true);
    silentSignIn.reset(); // a real restart clears the memory of the app
    await start();
    startAfterConsent({ isFirstLaunch: false });
    await expect.poll(() => [sent('user_zh/islogin'), sent('user_zh/p_login')]).toEqual([checks, attempts]);
    await expect.poll(() => user.pendingSignIn).toBeUndefined();
  }
  await flushTasks();
  expect(sent('user_zh/p_login')).toBe(4);
  await byPassword('trader', 'changed');
  expect(preferences.getBool('is_manual_logout')).toBe(false);
});

test('if the automatic sign-in failed because of a server error, the next start of the app tries again', async () => {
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

test('the message server sends only the messages of the account that is signed in', async () => {
  await start();
  await appState.setAppMode('normal');
  const [trader, shop] = [...sandbox.world.accounts.values()];
  const over = new AbortController();
  onTestFinished(() => over.abort());
  const shown: unknown[] = [];
  const showNotification = ({ data }: JsonObject) => void shown.push(data);
  socketClient.initialize({ ...socketUi, showNotification }, over.signal);
  /** Sends a message to each account. Returns which messages have arrived. */
  const receivers = async () => {
    shown.length = 0;
    sandbox.messages.push('send_one2', 'trader', trader!.uid);
    sandbox.messages.push('send_one2', 'shop', shop!.uid);
    await socketClient.send('ping');
    return [...shown];
  };
  await byPassword('trader');
  await expect.poll(receivers).toEqual(['trader']);
  await byPassword('trader_shop');
  await expect.poll(receivers).toEqual(['shop']);
  await signOut();
  await expect.poll(receivers).toEqual([]);
});

test('the automatic sign-in is retried after a connection error, without a message', async () => {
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

test('if the server demands a captcha for an automatic sign-in, the app shows the captcha', async () => {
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

test('only a request that needs a signed-in user shows the toast "请先登录" (please sign in)', async () => {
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

test("a purchase list of an older version is imported, even if the older accounts can't be read", async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  await runTransaction(
    sql`create table tb_buy_list_legacy (id integer primary key, domain_id integer, domain_name text, data text, create_time integer, update_time integer)`,
    sql`insert into tb_buy_list_legacy (domain_id, domain_name, data) values (1, 'a.cn', '{"id":1}')`,
  );
  vi.spyOn(socketClient, 'initialize').mockReturnValue();
  vi.spyOn(host, 'hasDatabase').mockRejectedValue(new Error('damaged'));
  startAfterConsent({ isFirstLaunch: false });
  await expect.poll(() => storedPurchaseList.getList(Listing)).toHaveLength(1);
});

test('after a sign-out, the next start of the app does not sign the user in, even if a biometric sign-in is set up; only the first page for it waits for a tap', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  await knownAccounts.saveCredentialId('100168', 'finger');
  await signOut({ isManual: true });
  // Opens the page for the biometric sign-in, as the sign-in page does. The user has just signed out, so this page must
  // not ask for a fingerprint by itself.
  const openFingerprintPage = async () => {
    mockDialogs(true);
    await openPage(SignInBiometryLogic, { userId: '100168' }).opened.catch(() => undefined);
    stack.close(() => true);
  };
  await openFingerprintPage();
  expect(sent('user_zh/swsb_challenge')).toBe(0);

  silentSignIn.reset(); // a real restart clears the memory of the app
  await start();
  vi.spyOn(socketClient, 'initialize').mockReturnValue();
  startAfterConsent({ isFirstLaunch: false });
  await expect.poll(() => sent('user_zh/islogin')).toBeGreaterThan(0);
  await flushTasks();
  expect([user.isSignedIn, sent('user_zh/p_login')]).toEqual([false, 1]);
  await openFingerprintPage();
  expect(sent('user_zh/swsb_challenge')).toBe(1);
});

test('a tap on the fingerprint while the accounts are loading waits for them, and does not show the notice', async () => {
  await start();
  await appState.setAppMode('normal');
  await byPassword('trader');
  await knownAccounts.saveCredentialId('100168', 'finger');
  const said = mockDialogs();
  const { logic, opened } = openPage(SignInBiometryLogic, { userId: '100168' });
  await Promise.allSettled([logic.submit(), opened]);
  expect(sent('user_zh/swsb_challenge')).toBe(1);
  expect(said.join()).not.toMatch(/未找到|快捷认证/);
});

test.each([
  ['refuses the privacy policy', false, 'visitor'],
  ['closes the privacy policy', undefined, 'visitor'],
  ['accepts the privacy policy', true, 'normal'],
] as const)(
  'a user who %s at the first start of the app is not asked about it again at the next start',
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

test("the app starts even if its preferences can't be read", async () => {
  vi.spyOn(preferences, 'open').mockRejectedValue(new Error('broken'));
  await start();
  void open(splash);
  await expect.poll(pages).toEqual(['tab']);
});

test('if a user has not accepted the privacy policy, the app asks for this consent instead of opening the sign-in page', async () => {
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
  ['if a visitor wants to sign in, the app first asks for the privacy consent', () => byPassword('trader')],
  [
    'if a visitor follows a sign-in link, the app first asks for the privacy consent',
    () => signInByLink([['dltoken', 'x']]),
  ],
  [
    'if a visitor wants to sign in with a fingerprint, the app first asks for the privacy consent',
    () => getChallenge('x'),
  ],
  [
    'if a visitor wants to sign up, the app first asks for the privacy consent',
    () => registerAccount({ re_yx: 'a@b.cn' }),
  ],
  [
    'if a visitor requests a code by SMS, the app first asks for the privacy consent',
    () => sendSmsCode('13800000168'),
  ],
  [
    'if a visitor requests a code by e-mail, the app first asks for the privacy consent',
    () => sendSignInEmailCode('a@b.cn'),
  ],
  [
    'if a visitor wants to reset a password, the app first asks for the privacy consent',
    () => resetPassword({ re_yx: 'a@b.cn', step: '1' }),
  ],
])('without the consent of the user, nothing is sent: %s', async (_, attempt) => {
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
  [
    "if the server can't be reached, the app starts without asking the user to accept a new user agreement",
    { loseRequest: true },
    0,
  ],
  [
    'if the server never replies, the app starts without asking the user to accept a new user agreement',
    { silent: true },
    0,
  ],
  [
    "if the server's user agreement is not newer than the app, the app does not ask the user to accept it",
    agreements({ version_android: '100' }),
    0,
  ],
  ['if the server has a newer user agreement, the app asks the user once to accept it', agreements({}), 1],
  [
    'if the server has a newer user agreement without a text, the app does not ask the user to accept it',
    agreements({ content: '' }),
    0,
  ],
])(
  'the app always starts, and asks the user at most once to accept a new user agreement: %s',
  async (_, fault, times) => {
    const askForUpdate = vi.fn(async () => true);
    await start({ askForUpdate });
    await preferences.setBool('app_granted', true);
    await preferences.setBool('is_page_update_read', true);
    sandbox.injectFaults('app/get_xieyi', fault, fault);
    expect(await decideAppMode()).toBe('normal');
    expect(askForUpdate).toHaveBeenCalledTimes(times);
    if (times) await decideAppMode();
    expect(askForUpdate).toHaveBeenCalledTimes(times);
  },
);
