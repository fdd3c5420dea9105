import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { hashPassword } from '#/base/crypto';
import { NoResponse } from '#/base/failure';
import { PageLogic, stack } from '#/navigation';
import { AlipaySignUpLogic } from '#/pages/account/alipay_sign_up_page';
import { CompleteProfileLogic } from '#/pages/account/complete_profile_page';
import { TesslyBindLogic } from '#/pages/account/tessly_bind_page';
import { UpgradeMembershipLogic } from '#/pages/account/upgrade_membership_page';
import { WechatBindLogic } from '#/pages/account/wechat_bind_page';
import { CertificationCenterLogic } from '#/pages/certification/certification_center_page';
import { AuthenticatorChangeLogic } from '#/pages/security/authenticator_change_logic';
import { LoginVerifyLogic } from '#/pages/security/login_verify_logic';
import { ProtectionEditLogic } from '#/pages/security/protection_edit_page';
import { ProtectionQuestionLogic } from '#/pages/security/protection_question_page';
import { ProtectionQuickRemoveLogic } from '#/pages/security/protection_quick_remove_logic';
import { ProtectionRemoveLogic } from '#/pages/security/protection_remove_logic';
import { ProtectionLogic } from '#/pages/security/protection_tab';
import { UpdatePasswordLogic } from '#/pages/security/update_password_page';
import { AccountManageLogic } from '#/pages/sign_in/account_manage_page';
import { requestUi } from '#/services/network_ui';
import { knownAccounts, rememberedCredential } from '#/storage';
import { factorsOf } from '../sandbox/endpoints/security/protection';
import type { Sandbox } from '../sandbox/sandbox';
import { openSignedInDevice } from './device';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { payForAll } from './pay_for_all';
import { rememberSignIn } from './remember_sign_in';
import { stubPages } from './stub_pages';

let sandbox: Sandbox;
afterEach(() => {
  stack.close(() => true);
  vi.restoreAllMocks();
  sandbox.stop();
});

async function signedIn(brand?: string, screen?: Parameters<typeof openSignedInDevice>[0]) {
  const device = await openSignedInDevice(screen, brand);
  ({ sandbox } = device);
  payForAll(sandbox.world);
  return { ...device, userId: await rememberSignIn(sandbox), trader: sandbox.world.trader };
}

test('a new protection method is added to the other methods, and does not replace them', async () => {
  const { trader } = await signedIn();
  trader.protection = 'off';
  const said = mockDialogs(true, true);
  const edit = openPage(ProtectionEditLogic, { fs: '1' });
  const { ways } = edit.logic;
  await ways.refresh();
  const [question, phone] = ways.rows;
  expect(ways.selection.selected).toEqual([phone]);

  const away = edit.logic.check(question!);
  const mibao = await waitForPage(ProtectionQuestionLogic);
  await mibao.questions.refresh();
  mibao.questions.select('qt');
  mibao.answer = ' Korvan ';
  await mibao.submit();
  expect(said.at(-1)).toBe('请输入自定义问题！');
  mibao.ownQuestion = '我的第一个域名？';
  mibao.answer = 'Kor\u200Bvan';
  await mibao.submit();
  expect(said.at(-1), 'the user could never type this answer').toBe('问题答案不能包含看不见的字符！');
  mibao.answer = ' Korvan ';
  await mibao.submit();
  await away;

  factorsOf(trader).hasMfa = true;
  await ways.refresh();
  await edit.logic.check(ways.rows[0]!);
  await edit.logic.check(ways.rows[2]!);
  await edit.logic.submit();
  expect(said).toContain('您确认要修改当前的认证方式为密保问题,手机验证码,MFA动态码吗？');
  expect(sandbox.formsOf('user_baohu/set_baohu')).toMatchObject([{ fs: '1', aqfs: 'mbwt,sjyzm,lbyzm' }]);
  expect([edit.logic.closeSignal.aborted, trader.protection]).toEqual([true, 'on']);

  const { logic, opened, left } = openPage(ProtectionRemoveLogic, undefined);
  await opened;
  expect(logic.form.value!.map(({ val }) => val)).toContain('我的第一个域名？');
  logic.type('mmbhda', 'Korvan ');
  logic.type('lb_yzm', '123456');
  await logic.submit();
  expect(said.at(-1)).toBe('请输入手机验证码');
  logic.type('yzm', '123456');
  await logic.submit();
  expect([await left, trader.protection]).toEqual([true, 'off']);
});

test.each([
  ['korvan', '0', 'mb', 'account/prefect_info'],
  ['korvan', '1', 'mb', 'operate_protect/mibao'],
  ['korvan', '1', 'sj', 'setting/certification_phone'],
  ['korvan', '1', 'lb', 'setting/certification_phone'],
  ['korvan', '1', 'lb,sj', 'setting/verify_change'],
  ['sorvi', '1', 'lb', 'setting/verify_change'],
])(
  'in the brand %s (profile complete: %s, missing protection methods: %s), a tap on the first missing method opens %s',
  async (brand, wsxx, kinds, place) => {
    stubPages();
    await signedIn(brand);
    mockDialogs(true);
    const data = kinds.split(',').map((lx) => ({ lx, mc: lx, cs: lx, bdzt: '0', zt: '0' }));
    sandbox.injectFaults('user_baohu/mmbh', { body: JSON.stringify({ code: 2, msg: '', wsxx, data }) });
    const { logic } = openPage(ProtectionEditLogic, { fs: '2' });
    await logic.ways.refresh();
    void logic.check(logic.ways.rows[0]!);
    await expect.poll(() => stack.entries.at(-1)!.path).toBe(`/app/user/${place}`);
    expect(logic.ways.selection.selected).toEqual([]);
  },
);

test('the switch for the account protection shows the state that the server sends, and no state if the request fails', async () => {
  const { trader } = await signedIn();
  mockDialogs(true, true);
  const { logic } = openPage(ProtectionLogic, undefined);
  const { status } = logic;
  sandbox.injectFaults('user_baohu/mmbh', { loseReply: true });
  await status.refresh();
  expect(status.value).toBeUndefined();
  for (const [state, shown] of [
    ['unset', 'unSet'],
    ['on', 'lock'],
    ['off', 'unlock'],
  ] as const) {
    trader.protection = state;
    await status.refresh();
    expect(status.value).toBe(shown);
  }
  sandbox.injectFaults('user_baohu/open_baohu', { refuse: '暂不能开启' });
  await expect(logic.toggleStatus()).rejects.toThrow('暂不能开启');
  expect(status.value).toBe('unlock');
  // The server switches the protection on, but its reply is lost.
  sandbox.injectFaults('user_baohu/open_baohu', { loseReply: true });
  await expect(logic.toggleStatus()).rejects.toThrow();
  expect(status.value).toBe('lock');
});

test('if the user switches off the biometric sign-in, the switch shows it as off, even if the reply is lost', async () => {
  const { host, userId } = await signedIn();
  host.authenticate = async () => ({});
  mockDialogs(true);
  const { logic } = openPage(LoginVerifyLogic, undefined);
  await logic.checks.refresh();
  await logic.switchBiometry();
  expect(logic.checks.value!.isBiometryOn).toBe(true);
  expect((await knownAccounts.findAccount(userId))!.credential_id).not.toBe('');

  sandbox.injectFaults('user_zh/sf_jiebang', { loseReply: true });
  await expect(logic.switchBiometry()).rejects.toThrow();
  expect(logic.checks.value!.isBiometryOn).toBe(false);
});

test.each([
  ['codes by SMS', 'isSmsOn', 'switchSms', 'user_main/renzheng_sj_dl'],
  ['codes of the authenticator', 'isMfaOn', 'switchMfa', 'user_zh/jia_mfadlyz'],
  ['the verification of each sign-in', 'isVerifyOn', 'switchVerify', 'user_zh/jia_dlyz'],
] as const)(
  'the switch for %s shows the state of the server, even after a lost reply',
  async (_, is, turn, path) => {
    const { trader } = await signedIn();
    factorsOf(trader).hasMfa = true;
    mockDialogs();
    const { logic } = openPage(LoginVerifyLogic, undefined);
    await logic.checks.refresh();
    const before = logic.checks.value![is];
    await logic[turn]();
    expect(logic.checks.value![is]).toBe(!before);
    sandbox.injectFaults(path, { loseReply: true });
    await logic[turn]().catch(() => undefined);
    expect(logic.checks.value![is]).toBe(before);
  },
);

test("if the server verifies the user's national identity, but its reply is lost, the page reloads the account and shows the identity as verified", async () => {
  const { host } = await signedIn();
  host.plugin = async () => ({ resultCode: 'C0000000', idCardAuthData: 'card', certPwdData: 'certificate' });
  const { logic } = openPage(CertificationCenterLogic, undefined);
  await logic.account.refresh();
  expect(logic.account.value!.gjisrz).toBe(0);
  sandbox.injectFaults('user_main/tj_gjsfrz', { loseReply: true });
  await expect(logic.openNationalIdentity()).rejects.toThrow();
  expect(logic.account.value!.gjisrz).toBe(1);
});

test('the switch for unlocking by fingerprint shows the state of the server, even after a lost reply', async () => {
  const { host, trader } = await signedIn();
  host.authenticate = async () => ({});
  const said = mockDialogs();
  const { logic } = openPage(ProtectionQuickRemoveLogic, undefined);
  sandbox.injectFaults('user_appyz/issz_appyz', { loseRequest: true });
  await logic.removal.refresh();
  await logic.toggle();
  expect(sandbox.formsOf('user_appyz/sz_apprz'), 'nothing is sent while the state is unknown').toEqual([]);
  said.length = 0;
  await logic.toggle();
  expect([logic.isOn, said]).toEqual([true, ['已开启']]);
  sandbox.injectFaults('user_appyz/sz_apprz', { loseReply: true });
  await expect(logic.toggle()).rejects.toThrow();
  expect([logic.isOn, trader.quickKey]).toEqual([false, '']);
});

test.each([
  [
    'the phone does not support fingerprints',
    { kinds: [], reason: 'notSupported' },
    ['当前设备暂不支持生物认证', '当前设备暂不支持生物认证'],
  ],
  [
    'the phone refuses them after too many wrong fingers',
    { kinds: ['fingerprint'], reason: 'lockedOut' },
    ['生物认证已被系统锁定，请先使用系统密码解锁', '尝试次数过多请稍后再试！'],
  ],
] as const)('the switches for fingerprints say why they can’t be turned on: %s', async (_, state, texts) => {
  const { host } = await signedIn();
  host.biometrics = async () => ({ screenLock: true, available: false, ...state });
  host.authenticate = async () => ({ fault: state.reason });
  const { logic: signIn } = openPage(LoginVerifyLogic, undefined);
  await signIn.checks.refresh();
  const { logic: removal } = openPage(ProtectionQuickRemoveLogic, undefined);
  await removal.removal.refresh();
  const said = mockDialogs(false);
  await signIn.switchBiometry();
  await removal.toggle();
  expect(said).toEqual(texts);
});

test('after unlocking the account protection, the user has to repeat the blocked payment', async () => {
  const { trader } = await signedIn(undefined, { unlock: (demand) => requestUi.unlock(demand) });
  sandbox.demand('user_main/czvip', -102);
  mockDialogs(true, true, true);
  const { logic, left } = openPage(UpgradeMembershipLogic, undefined);
  await logic.membership.refresh();
  logic.consent.isGiven = true;
  const { balance } = trader;
  const paying = logic.buy();
  await expect.poll(() => stack.entries.at(-1)!.path).toBe('/app/user/operate_protect/remove');
  const sheet = () => stack.entries.at(-1)!.view() as { props?: { logic: ProtectionRemoveLogic } } | null;
  await expect.poll(() => sheet()?.props?.logic.form.value).toBeDefined();
  const removal = sheet()!.props!.logic;
  removal.type('yzm', '123456');
  const said = mockDialogs(true);
  await removal.submit();
  await expect(paying).rejects.toThrow();
  expect(said.at(-1)).toBe('操作保护已解除，本次操作未提交，请重新操作！');
  mockDialogs(true, true);
  expect([logic.closeSignal.aborted, trader.balance]).toEqual([false, balance]);
  await logic.buy();
  await left;
  expect(trader.balance).toBeLessThan(balance);
});

test('if the user closes the unlock sheet before the server has replied, the page below shows the new state after the reply', async () => {
  const { trader } = await signedIn();
  trader.protection = 'on';
  mockDialogs(true);
  const below = openPage(ProtectionLogic, undefined);
  const { status } = below.logic;
  onTestFinished(status.observe(() => true));
  await expect.poll(() => status.value).toBe('lock');
  const { logic, opened } = openPage(ProtectionRemoveLogic, undefined);
  await opened;
  logic.type('yzm', '123456');
  const answer = sandbox.holdReply('user_baohu/close_baohu');
  const lifting = logic.submit();
  await answer.done;
  logic.close(false);
  answer.release();
  await lifting;
  expect([trader.protection, below.logic.closeSignal.aborted]).toEqual(['off', false]);
  await expect.poll(() => status.value).toBe('unlock');
});

test.each([
  ['korvan', '请填写手机验证码！', '123456'],
  ['sorvi', undefined, ''],
])(
  'in the brand %s, an authenticator is bound only after its key has loaded',
  async (brand, missing, sjyzm) => {
    const { trader } = await signedIn(brand);
    const said = mockDialogs();
    const { logic, left } = openPage(AuthenticatorChangeLogic, undefined);
    logic.code = '123456';
    await logic.submit();
    expect(sandbox.formsOf('user_main/bd_mfa'), 'nothing is sent before the key has loaded').toEqual([]);
    if (missing) {
      await logic.submit();
      expect(said.at(-1)).toBe(missing);
      expect(await logic.sendCode()).toBe(true);
      logic.sentCode = sjyzm;
    }
    await logic.submit();
    await left;
    expect(factorsOf(trader).hasMfa).toBe(true);
    expect(sandbox.formsOf('user_main/bd_mfa')).toMatchObject([{ fs: '0', sjyzm, yzm: '123456' }]);
  },
);

test('after a change of the password, the device deletes the old password, even if the reply is lost', async () => {
  stubPages();
  const { userId, trader } = await signedIn();
  const typed = { account: 'trader', passwordHash: hashPassword('sandbox'), remember: true };
  const remember = () =>
    knownAccounts.add({ userId, email: '', appMsgToken: '', suid: '', kfappid: '', typed });
  await remember();
  const said = mockDialogs();
  const { logic } = openPage(UpdatePasswordLogic, undefined);
  Object.assign(logic, { old: 'wrong', password: '!!!!!!!', repeated: '!!!!!!!' });
  await logic.submit();
  expect(said.at(-1)).toBe('密码格式为8-32位字母数字组合！');
  Object.assign(logic, { password: '!!!!!!!!', repeated: '!!!!!!!!' });
  await expect(logic.submit()).rejects.toThrow('原密码错误');
  expect(await rememberedCredential(userId)).toBe(typed.passwordHash);

  logic.old = 'sandbox';
  sandbox.injectFaults('user_main/gaipass', { loseReply: true });
  await expect(logic.submit()).rejects.toThrow();
  expect(await rememberedCredential(userId)).toBe('');

  await remember();
  logic.old = '!!!!!!!!';
  await logic.submit();
  expect(trader.password).toBe(sandbox.world.digest('!!!!!!!!'));
  expect([said.at(-1), await rememberedCredential(userId)]).toEqual(['密码修改成功，请重新登录！', '']);
  expect((await knownAccounts.findAccount(userId))?.account).toBe('trader');
  expect(stack.entries.map(({ path }) => path)).toEqual(['/app/sign_in']);
});

test('after each attempt to complete the profile, the page loads a new captcha picture', async () => {
  const { trader } = await signedIn();
  const said = mockDialogs();
  const { logic } = openPage(CompleteProfileLogic, undefined);
  const copyPicture = async (old = '') => {
    await expect.poll(() => logic.picture.picture).not.toBe(old);
    logic.captcha = sandbox.world.pictures.shown;
  };
  expect(await logic.sendEmailCode()).toBe(false);
  void logic.picture.renew();
  await copyPicture();
  const first = logic.picture.picture;
  Object.assign(logic, { email: ' new@sandbox.example ', code: '1', password: 'abcd1234 ' });
  logic.repeated = 'abcd1234 ';
  await logic.submit();
  expect(said, 'a space after the new password is refused').toEqual([
    '请输入您的邮箱',
    '密码格式为8-32位字母数字组合！',
  ]);
  Object.assign(logic, { password: 'abcd1234', repeated: 'abcd1234' });
  await expect(logic.submit()).rejects.toThrow('邮箱验证码错误');
  expect([logic.captcha, logic.password]).toEqual(['', 'abcd1234']);
  await copyPicture(first);
  const second = logic.picture.picture;
  logic.code = '123456';
  await logic.submit();
  expect([said.at(-1), trader.email]).toEqual(['完善信息成功', 'new@sandbox.example']);
  expect(logic.closeSignal.aborted).toBe(false);
  await copyPicture(second);
});

test('the page for binding WeChat replaces an expired QR code', async () => {
  const { trader } = await signedIn();
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  openPage(PageLogic, undefined);
  const { logic, left } = openPage(WechatBindLogic, { type: '1' as const });
  await logic.qrCode.refresh();
  const over = logic.qrCode.value!.token;
  factorsOf(trader).wechatCode.at = 0;
  vi.advanceTimersByTime(3000);
  await expect.poll(() => logic.qrCode.value!.token).not.toBe(over);
  expect(logic.step).toBe('scan');

  factorsOf(trader).wechatCode.at -= 20_000;
  const late = sandbox.holdReply('user_wxrz/wxrz_issm');
  vi.advanceTimersByTime(3000);
  await late.done;
  logic.code = '123456';
  await logic.submit();
  late.release();
  await expect.poll(() => sandbox.formsOf('user_wxrz/wxrz_issm').length).toBe(2);
  vi.useRealTimers();
  expect(logic.step).toBe('bound');
  expect(sandbox.formsOf('user_wxrz/renzhengqt_ok')).toMatchObject([{ fs: '1', lx: 'weixin' }]);
  stack.back();
  expect(await left).toBe(true);
});

test('if the reply to binding WeChat is lost, the page closes as after a success', async () => {
  await signedIn();
  openPage(PageLogic, undefined);
  const { logic, left } = openPage(WechatBindLogic, { type: '0' as const });
  logic.code = '123456';
  sandbox.injectFaults('user_wxrz/renzhengqt_ok', { loseReply: true });
  await expect(logic.submit()).rejects.toBeInstanceOf(NoResponse);
  expect(await left).toBe(true);
});

test('a new Alipay account can be bound only after the state of the current account has loaded', async () => {
  const { trader } = await signedIn();
  mockDialogs();
  const { logic } = openPage(AlipaySignUpLogic, undefined);
  sandbox.injectFaults('user_main/get_zhsyz', { loseReply: true });
  await logic.owner.refresh();
  expect(logic.owner.value, 'a network error does not count as a missing certification').toBeUndefined();
  logic.account = ' a@sandbox.example ';
  sandbox.injectFaults('user_zfb/is_bdzfb', { loseReply: true });
  await expect(logic.submit()).rejects.toThrow(NoResponse);
  expect(sandbox.formsOf('user_zfb/bdzfb')).toEqual([]);
  await logic.submit();
  await logic.submit();
  expect(sandbox.formsOf('user_zfb/bdzfb')).toMatchObject([
    { zfbzh: 'a@sandbox.example', editzfb: '1' },
    { zfbzh: 'a@sandbox.example', editzfb: '' },
  ]);
  Object.assign(trader, { holder: '' });
  await logic.owner.refresh();
  expect(logic.owner.value).toBeNull();
});

test('the user can link their account to one at Tessly (the auction company) only after typing the name of the Tessly account', async () => {
  await signedIn();
  const said = mockDialogs('  ', ' trader1 ');
  const { logic } = openPage(TesslyBindLogic, undefined);
  await logic.bind();
  expect(said).toContain('请输入要绑定的Tessly账户！');
  expect(logic.bound.value).toMatchObject({ data: true, tsuid: 'trader1' });
});

test('if the user switches to another account, the sign-in page for this account opens', async () => {
  stubPages();
  const { userId } = await signedIn();
  const { accounts } = sandbox.world;
  const [shop, old] = [...accounts.values()].slice(1);
  for (const account of [shop!, old!]) await rememberSignIn(sandbox, account);
  await rememberSignIn(sandbox);
  for (const id of [userId, String(shop!.uid)]) await knownAccounts.saveCredentialId(id, `key-${id}`);

  const said = mockDialogs(true, true, true);
  openPage(PageLogic, undefined);
  const { logic, opened } = openPage(AccountManageLogic, undefined);
  await opened;
  const [own, byFinger, byName] = logic.users;
  await logic.signIn(own!);
  expect(said).toEqual(['当前账号已登录']);
  await logic.signIn(byName!);
  await logic.signIn({ ...byName!, account: '' }); // earlier versions of the app have stored some accounts without a name
  await logic.signIn(byFinger!);
  expect(stack.entries.slice(2).map(({ address }) => decodeURIComponent(address))).toEqual([
    `/app/sign_in?data={"account":"${old!.uid}","isRemember":"0"}`,
    `/app/sign_in?data={"account":"${old!.uid}","isRemember":"0"}`,
    `/app/sign_in_biometry?userId=${shop!.uid}`,
  ]);
  stack.close((_, place) => place > 1);

  logic.isEditing = true;
  stack.back();
  expect([logic.isEditing, logic.closeSignal.aborted]).toEqual([false, false]);
  await logic.removeUser(byFinger!);
  await logic.removeUser(own!);
  expect(logic.users).toEqual([byName]);
  expect((await knownAccounts.getAllAccounts()).map(({ id }) => id)).toEqual([byName!.id]);
});
