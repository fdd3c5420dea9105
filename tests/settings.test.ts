import { expect, test, vi } from 'vitest';
import { getMenus } from '#/api/home';
import { stack } from '#/navigation';
import { socketClient } from '#/network/socket';
import { NicknameSignatureUpdateLogic } from '#/pages/account/nickname_signature_update_page';
import { UpgradeMembershipLogic } from '#/pages/account/upgrade_membership_page';
import { AboutUsLogic } from '#/pages/settings/about_us_page';
import { NetworkDiagnosticsLogic } from '#/pages/settings/network_diagnostics_logic';
import { HostError } from '#/platform/host';
import { requestPhotosPermission } from '#/services/permissions';
import { appState } from '#/storage';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

test('if the connection fails during a network diagnosis, the report still contains every step', async () => {
  const { host } = server;
  mockDialogs();
  const { logic } = openPage(NetworkDiagnosticsLogic, undefined);
  host.lookUp = async () => ['10.0.0.1', '10.0.0.2', '10.0.0.3', '10.0.0.4', '10.0.0.5'];
  host.certificate = async () => {
    host.lookUp = () => Promise.reject(new HostError('unreachable', 'no route'));
    return { subject: 'CN=a', issuer: 'CN=b', from: 0, until: 0, sha1: new Uint8Array([1, 171]) };
  };
  await Promise.all([logic.startCheck(), logic.startCheck()]);
  expect(logic.items.map(({ status }) => status)).toEqual([
    ...Array<string>(6).fill('success'),
    ...Array<string>(5).fill('failed'),
  ]);
  expect(logic.items[5]!.message).toContain(
    '解析IP数：5，IP：10.0.0.1,10.0.0.2,10.0.0.3,10.0.0.4，仅展示前 4 个，TLS：成功',
  );
  expect(logic.items[6]!.message).toContain('DNS：未完成，错误：Socket 异常：no route');
  expect(
    logic.reportText
      .split('\n')
      .slice(-11)
      .map((line) => line.slice(0, 2)),
  ).toEqual(Array<string>(11).fill('- '));

  host.connections = async () => ['none'];
  await logic.startCheck();
  expect(logic.items.map(({ status }) => status).join()).toBe(
    `success,success,failed,skipped,success,${Array<string>(6).fill('skipped').join()}`,
  );
});

test('the app does not read the Android id of a visitor for permissions or a network diagnosis', async () => {
  mockDialogs();
  await appState.setAppMode('visitor');
  const androidId = vi.spyOn(server.host, 'androidId');
  await requestPhotosPermission();
  await openPage(NetworkDiagnosticsLogic, undefined).logic.startCheck();
  expect(androidId).not.toHaveBeenCalled();
  await appState.setAppMode('normal');
  await getMenus();
  expect(androidId).toHaveBeenCalled();
});

test('the network diagnosis shows "-" for a reply without a code', async () => {
  mockDialogs();
  const { logic } = openPage(NetworkDiagnosticsLogic, undefined);
  server.sandbox.injectFaults('app/get_appjson', { body: '{"msg":"维护中"}' });
  await logic.startCheck();
  expect(logic.items[6]).toMatchObject({
    status: 'failed',
    message: expect.stringContaining('，业务码：-，维护中'),
  });
});

test("two taps buy a membership only once, for the selected term, and only with the user's consent", async () => {
  const said = mockDialogs(true);
  const { logic, left } = openPage(UpgradeMembershipLogic, undefined);
  await logic.membership.refresh();
  await logic.buy();
  expect(said.at(-1)).toMatch(/《高级会员服务协议》$/);
  logic.consent.isGiven = true;
  logic.choose(logic.membership.value!.vip_info[1]!);
  await Promise.all([logic.buy(), logic.buy()]);
  await left;
  expect(server.sandbox.formsOf('user_main/czvip')).toMatchObject([{ sj: '3' }]);
});

test('the page for a new nickname stays open until the server has accepted the name', async () => {
  const said = mockDialogs();
  const { logic } = openPage(NicknameSignatureUpdateLogic, { content: '签名', uid: '1', isNickname: false });
  await logic.save();
  expect(said).toEqual(['暂不支持修改个性签名']);

  vi.spyOn(socketClient, 'send').mockResolvedValueOnce({});
  const name = openPage(NicknameSignatureUpdateLogic, { content: '名', uid: '1', isNickname: true }).logic;
  await name.save();
  expect([said.at(-1), name.closeSignal.aborted]).toEqual(['操作失败', false]);
});

test('five quick taps on the title open the network diagnosis, and slower taps do not', async () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  const { logic } = openPage(AboutUsLogic, undefined);
  const tapAfter = (ms: number) => {
    vi.advanceTimersByTime(ms);
    logic.countTap();
  };
  for (const ms of [0, 1000, 3000, 10, 3001, 10, 10, 10]) tapAfter(ms);
  expect(stack.entries).toHaveLength(1);
  tapAfter(3000);
  vi.useRealTimers();
  await expect.poll(() => stack.entries.at(-1)!.path).toBe('/app/setting/network_diagnostics');
});
