import { expect, test } from 'vitest';
import { AccountOverview } from '#/api/account/account';
import { offlineBidsEntry } from '#/api/home';
import { levelText } from '#/pages/account/mine_page';
import { FixedPriceMarkupOpenLogic, isExpireSoon } from '#/pages/agents/fixed_price_markup_open_page';
import { FixedPriceMarkupLogic } from '#/pages/agents/fixed_price_markup_page';
import { GiveCouponLogic } from '#/pages/agents/give_coupon_page';
import { GiveMembershipLogic } from '#/pages/agents/give_membership_page';
import { InvitationsLogic } from '#/pages/agents/invitations_page';
import { ReferredUserListLogic } from '#/pages/agents/referred_user_list_page';
import { UpgradeGoldAccountLogic } from '#/pages/agents/upgrade_gold_account_page';
import { AllMenusLogic } from '#/pages/home/all_menus_page';
import { user } from '#/services/user';
import { agencyOf } from '../sandbox/endpoints/agents/agents';
import { formatTime } from '../sandbox/world';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { rememberSignIn } from './remember_sign_in';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

test('a gift is sent only once, even after two taps or a lost reply', async () => {
  const said = mockDialogs(true, true);
  const friend = [...server.sandbox.world.accounts.keys()].find(
    (uid) => uid !== server.sandbox.world.trader.uid,
  )!;
  const { logic } = openPage(GiveCouponLogic, undefined);
  const fill = async () => {
    await logic.picture.renew();
    Object.assign(logic, { uid: ` ${friend} `, what: 'c20', code: server.sandbox.world.pictures.shown });
  };
  await logic.submit();
  expect(said.at(-1)).toBe('请输入赠送UID！');
  await fill();
  const before = server.sandbox.world.trader.balance;
  await Promise.all([logic.submit(), logic.submit()]);
  expect(before - server.sandbox.world.trader.balance).toBe(2000);
  expect([logic.uid, logic.what, logic.code]).toEqual(['', undefined, '']);

  const { logic: membership } = openPage(GiveMembershipLogic, undefined);
  await membership.picture.renew();
  Object.assign(membership, {
    uid: String(friend),
    what: '1',
    xffs: '11',
    code: server.sandbox.world.pictures.shown,
  });
  server.sandbox.injectFaults('user_agent/s_vip', { loseReply: true });
  await membership.submit().catch(() => undefined);
  expect(server.sandbox.formsOf('user_agent/s_vip')).toMatchObject([
    { uid: String(friend), sj: '1', xffs: '11' },
  ]);
  expect(membership.uid).toBe('');
});

test('a price markup can be changed and saved only after the current markup has loaded', async () => {
  const said = mockDialogs();
  const { logic } = openPage(FixedPriceMarkupLogic, undefined);
  server.sandbox.injectFaults('user_agent/huo_jiage', { refuse: '服务器忙', code: -500 }, {});
  await logic.markup.refresh();
  await logic.save();
  expect(server.sandbox.formsOf('user_agent/set_jiage')).toEqual([]);
  expect(logic.markup.current).toMatchObject({ type: '1', 1: '10', excluded: '100321\n110020' });

  logic.markup.change({ type: '2' });
  await logic.save();
  expect(said.at(-1)).toBe('请输入加价幅度');
  logic.markup.change({ 2: '5', excluded: '1\n\n 2 ' });
  await logic.save();
  expect(agencyOf(server.sandbox.world.trader).markup).toEqual({ fs: '2', qian: '5', excluded: '1,,2' });
  logic.markup.change({ type: '1' });
  expect(logic.markup.current).toMatchObject({ 1: '10', 2: '5' });
});

test('an upgrade is bought only once, even after two taps or a lost reply', async () => {
  mockDialogs(true, true);
  const service = openPage(FixedPriceMarkupOpenLogic, undefined).logic;
  await service.service.refresh();
  expect(service.package?.yearText).toBe('10年');
  await Promise.all([service.submitUpgrade(), service.submitUpgrade()]);
  expect(server.sandbox.formsOf('user_agent/jpagent_kai')).toMatchObject([{ lx: '0' }]);
  service.choose(service.service.value!.agent_info[0]!);
  server.sandbox.injectFaults('user_agent/jpagent_kai', { loseReply: true });
  await service.submitUpgrade().catch(() => undefined);
  expect(service.service.value!.agent_info).toContain(service.package);

  mockDialogs(true);
  const { logic } = openPage(UpgradeGoldAccountLogic, '');
  await logic.offer.refresh();
  expect(logic.fee).toBe(1888);
  logic.consent.isGiven = true;
  expect((await user.getOverview()).isdl).toBe(0);
  server.sandbox.injectFaults('user_agent/kai', { loseReply: true });
  await expect(logic.buy()).rejects.toThrow();
  await logic.buy();
  expect(server.sandbox.formsOf('user_agent/kai')).toMatchObject([{ qian1: '1888', ktdl: '', lx: '' }]);
  await expect.poll(() => user.isAgent).toBe(true);
});

test('the list of invitation codes loads only its first page', async () => {
  const { invitations } = agencyOf(server.sandbox.world.trader);
  const [first] = invitations;
  invitations.push(...Array.from({ length: 30 }, (_, i) => ({ ...first!, id: 100 + i, code: `gold${i}` })));
  const { codes } = openPage(InvitationsLogic, undefined).logic.tabs.logic;
  await codes.refresh();
  await codes.loadMore();
  expect([codes.rows.length, server.sandbox.formsOf('user_agent/yqm_list')]).toEqual([
    20,
    [expect.objectContaining({ page: '1', limit: '20', zt: '0' })],
  ]);
});

test('levelText() shows the level and the end date of a membership', async () => {
  const next = formatTime(Date.now() + 86_400_000);
  expect(
    [
      {},
      { ishy: 1 },
      { ishy: 1, hydqsj: '2099-12-31 23:59:59' },
      { ishy: 1, hydqsj: next },
      { isdl: 1, ishy: 1 },
    ].map((account) => levelText(AccountOverview.parse(account))),
  ).toEqual([
    '普通会员 · 当前',
    '高级会员 · 已过期',
    '高级会员 · 永久',
    `高级会员 · ${next}`,
    '金牌会员 · 永久',
  ]);
  expect([29.5, 30.5, -3].map((days) => isExpireSoon(formatTime(Date.now() + days * 86_400_000)))).toEqual([
    true,
    false,
    true,
  ]);
});

test('if the user edits the home menu while the account is loading, the entries for agents stay', async () => {
  const { sandbox } = server;
  sandbox.world.trader.isAgent = true;
  await rememberSignIn(sandbox);
  user.isSignedIn = true;
  user.overview = undefined;
  const { logic } = openPage(AllMenusLogic, undefined);
  await logic.edit();
  logic.menus.add(offlineBidsEntry);
  await logic.save();

  user.overview = undefined;
  const held = [1, 2].map(() => sandbox.holdReply('user_main/app_index'));
  const { logic: next } = openPage(AllMenusLogic, undefined);
  const edited = next.edit();
  await next.menus.server.refresh();
  for (const each of held) each.release();
  await edited;
  await next.save();
  expect(next.menus.prefs.map(({ name }) => name)).toContain(offlineBidsEntry.name);
});

test('the list of referred users loads the account, because it marks the own row of the user', async () => {
  user.overview = undefined;
  openPage(ReferredUserListLogic, undefined);
  await expect.poll(() => user.overview?.uid).toBe(server.sandbox.world.trader.uid);
});
