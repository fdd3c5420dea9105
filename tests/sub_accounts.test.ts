import { beforeEach, expect, test } from 'vitest';
import { stack } from '#/navigation';
import {
  buildLookupResultItems,
  SubAccountDomainLookupLogic,
} from '#/pages/account/sub_account_domain_lookup_page';
import { SubAccountInviteLogic } from '#/pages/account/sub_account_invite_page';
import { SubAccountLogic } from '#/pages/account/sub_account_page';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';
import { stubPages } from './stub_pages';

const SHOP = '100517';

const server = setupSandbox();
beforeEach(() => stubPages());

async function group() {
  const { logic } = openPage(SubAccountLogic, undefined);
  await logic.refresh();
  const member = (uid = SHOP) => logic.members.rows.find((each) => each.uid === uid)!;
  return { logic, member };
}

test('two taps transfer money to a sub-account only once', async () => {
  const { logic, member } = await group();
  const { balance } = server.sandbox.world.trader;
  const said = mockDialogs('', '120');
  await Promise.all([logic.transfer(member(), '余额'), logic.transfer(member(), '余额')]);
  expect(server.sandbox.formsOf('user_zu/zhuanyi')).toMatchObject([{ uid: SHOP, qian: '120', lx: '余额' }]);
  expect(balance - server.sandbox.world.trader.balance).toBe(12_000);
  expect(said).toEqual([`向账户${SHOP}转移账户余额`, '请输入金额', `向账户${SHOP}转移账户余额`, '划转成功']);
});

test.each([
  ['余额', '/app/user/account/recharge_history'],
  ['积分', '/app/user/account/integral_detail'],
] as const)(
  'if the reply to a transfer of %s is lost, the page %s opens and shows the result',
  async (what, path) => {
    const { logic, member } = await group();
    mockDialogs('7');
    server.sandbox.injectFaults('user_zu/zhuanyi', { loseReply: true });
    const moving = logic.transfer(member(), what);
    await expect.poll(() => stack.page?.path).toBe(path);
    expect(server.alerts).toHaveLength(1);
    stack.back();
    await expect(moving).rejects.toThrow();
    expect(server.sandbox.formsOf('user_zu/zhuanyi')).toHaveLength(1);
  },
);

test('the user can lock a sub-account, unlock it and give it a remark', async () => {
  const { logic, member } = await group();
  mockDialogs(true, true, ' 小店 ');
  server.sandbox.injectFaults('user_zu/cl_fengjie', { loseReply: true });
  await expect(logic.updateLock(member(), true)).rejects.toThrow();
  expect(member().zt).toBe(99);
  await logic.updateLock(member(), false);
  expect(member().zt).toBe(1);
  await logic.updateRemark(member());
  expect(member().bz).toBe('小店');
});

test.each([{}, { loseReply: true }])(
  'an invited account appears in the list of sub-accounts, even if the reply is lost (fault: %o)',
  async (fault) => {
    const said = mockDialogs(true);
    const { logic, left } = openPage(SubAccountInviteLogic, { uid: '', bz: '' });
    await logic.submit();
    logic.uid = '106001';
    await logic.submit();
    expect(said).toEqual(['请输入邀请的账户ID', '请阅读并同意《子账户协议》']);
    logic.consent.isGiven = true;
    server.sandbox.injectFaults('user_zu/yaoqing', fault);
    await logic.submit().catch(() => undefined);
    expect(await left).toBe(true);
    expect((await group()).member('106001').zt).toBe(0);
  },
);

test('the user can look up which sub-account owns a domain, in Unicode or in Punycode', async () => {
  const said = mockDialogs();
  const { logic } = openPage(SubAccountDomainLookupLogic, undefined);
  logic.domains.setText('nobody.example');
  await logic.submit();
  expect(said).toEqual(['没有查询到域名']);
  const [{ name } = { name: '' }] = server.sandbox.world.domainsOf(server.sandbox.world.trader);
  logic.domains.setText(`${name}\n${name.toUpperCase()}`);
  void logic.submit();
  await expect.poll(() => stack.page?.path).toBe('/app/user/account/sub_account/domain_lookup_result');
  expect(Object.keys(server.sandbox.formsOf('user_zu/chakanym').at(-1)!)).not.toContain('ym[1]');

  const found = [{ ym: ' 中国.CN ', uid: '7' }];
  expect(buildLookupResultItems(['xn--fiqs8s.cn', 'b.cn'], found).map(({ uid }) => uid)).toEqual(['7', '--']);
});
