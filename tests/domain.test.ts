import { expect, test } from 'vitest';
import { ServerAnswer } from '#/api/replies';
import { myDomainsChanged } from '#/base/topics';
import { stack } from '#/navigation';
import { DomainDetailLogic } from '#/pages/domain/domain_detail_logic';
import { DomainProtectLogic } from '#/pages/domain/domain_protect_page';
import { UpdateDomainPasswordLogic } from '#/pages/domain/update_domain_password_page';
import { TicketAddLogic } from '#/pages/help/ticket_add_logic';
import { OperateResultLogic } from '#/pages/portfolio/operate_result_logic';
import { AbandonRenewLogic } from '#/pages/renewal/abandon_renew_page';
import { panelOf } from '../sandbox/endpoints/portfolio/domains';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

test('an unpaid registration is paid at the price that the server sends, not at the price in the link', async () => {
  const { sandbox } = server;
  const { trader } = sandbox.world;
  const own = sandbox.world.add({ name: 'unpaid.com', state: 100 });
  let news = 0;
  myDomainsChanged.subscribe(() => news++, new AbortController().signal);
  // The page can be opened by a link, which may contain any price.
  const data = { ym: 'unpaid.com', qian: '1', sqian: '0' };
  const { logic } = openPage(DomainDetailLogic, { ym: 'unpaid.com', data: data as never });
  await logic.detail.refresh();

  const { balance } = trader;
  trader.balance = 0;
  const said = mockDialogs(true, false, true);
  await logic.act('pay');
  expect(said[0]).toContain('79元');
  expect([said[1], own.state, news]).toEqual(['您的余额不足，请充值再继续操作，是否充值？', 100, 0]);

  trader.balance = balance;
  sandbox.injectFaults('user_ym/buqian', { loseReply: true });
  await expect(logic.act('pay')).rejects.toThrow();
  expect([own.state, logic.detail.value?.zt, news]).toEqual([0, 0, 1]);
  await logic.act('pay');
  expect([said.at(-1), sandbox.formsOf('user_ym/buqian').length]).toEqual(['未找到可付款的项', 2]);
});

test('an unpaid registration can be paid even if the server sends only the remaining amount', async () => {
  const { sandbox } = server;
  const own = sandbox.world.add({ name: 'unpaid.com', state: 100 });
  const { logic } = openPage(DomainDetailLogic, { ym: 'unpaid.com' });
  await logic.detail.refresh();
  const body = { code: 1, count: 1, data: [{ id: '1', ym: 'unpaid.com', sqian: '79' }] };
  sandbox.injectFaults('user_ym/ym_list', { body: JSON.stringify(body) });
  const said = mockDialogs(true);
  await logic.act('pay');
  expect([own.state, said[0]]).toEqual([0, expect.stringMatching(/--元.*79元/)]);
});

test('if the user leaves the page during the payment of a registration, a message still reports the result', async () => {
  const { sandbox } = server;
  sandbox.world.add({ name: 'unpaid.com', state: 100 });
  const { logic } = openPage(DomainDetailLogic, { ym: 'unpaid.com' });
  await logic.detail.refresh();
  const said = mockDialogs(true);
  const paid = sandbox.holdReply('user_ym/buqian');
  const paying = logic.act('pay');
  await paid.done;
  stack.page!.close();
  paid.release();
  await paying;
  expect(said).toEqual([expect.stringContaining('79元'), expect.stringContaining('成功')]);
});

test('the page of a domain shows a change without a reload, but only after the server has accepted the change', async () => {
  const { sandbox } = server;
  sandbox.world.domains.get('alpha.example')!.abandoned = true;
  const { logic } = openPage(DomainDetailLogic, { ym: 'alpha.example' });
  await logic.detail.refresh();
  await logic.act('resume');
  expect(logic.detail.value?.zdxf).toBe(0);

  mockDialogs(true, true, '0', '三月到期');
  sandbox.injectFaults('user_ym/ymbaohu', { refuse: '域名正在交易' });
  await expect(logic.toggleProtection()).rejects.toThrow('域名正在交易');
  expect(logic.detail.value?.ifbh).toBe(0);
  await logic.toggleProtection();
  expect(logic.detail.value?.ifbh).toBe(1);
  await logic.changeGroup();
  expect(logic.detail.value?.ymfztxt).toBe('三月到期');
});

test.each([
  ['without a message, a refused domain shows the message of the whole reply', 'err', '分组已满', '分组已满'],
  ['a refused domain never shows the success of the whole reply', 'err', '操作成功', '操作失败'],
  ['without a message, a moved domain shows "操作成功"', 'ok', '分组已满', '操作成功'],
])('after moving a domain to a group: %s', async (_, list, msg, text) => {
  const { sandbox } = server;
  const { logic } = openPage(DomainDetailLogic, { ym: 'alpha.example' });
  const said = mockDialogs('0', '三月到期');
  const body = JSON.stringify({ code: 1, msg, [list]: [{ ym: 'alpha.example', msg: '' }] });
  sandbox.injectFaults('user_ym/fenzu_set', { body });
  await logic.changeGroup();
  expect(said.at(-1)).toBe(text);
});

test('if the server sends no price for the redemption of a domain, no question appears and no order is sent', async () => {
  const { sandbox } = server;
  const { logic } = openPage(DomainDetailLogic, { ym: 'alpha.example' });
  const said = mockDialogs();
  sandbox.injectFaults('user_ym/cha_shxfjg', { body: '{"code":1,"msg":"","data":{"shjg":"980"}}' });
  await logic.act('redeem');
  expect(said).toEqual(['暂无赎回价格，请稍后再试！']);
});

test('a domain can be redeemed even if the redemption is free and only the renewal costs money', async () => {
  const { sandbox } = server;
  const { logic } = openPage(DomainDetailLogic, { ym: 'alpha.example' });
  sandbox.injectFaults('user_ym/cha_shxfjg', { body: '{"code":1,"msg":"","data":{"shjg":0,"xfjg":"88"}}' });
  void logic.act('redeem');
  expect((await waitForPage(TicketAddLogic)).args?.content).toContain('0元+88元续费1年价格＝共88元');
});

test('each domain gets its own management password or, without one, the common password', async () => {
  const { sandbox } = server;
  const { logic } = openPage(UpdateDomainPasswordLogic, []);
  const said = mockDialogs(true);
  logic.domains.setText('alpha.example | own-secret');
  await logic.submit();
  expect(said.splice(0), 'a space before the new password in a line is refused').toEqual(['密码格式不正确']);
  logic.domains.setText('alpha.example｜own-secret\nbeta.example\nforeign.com|own-secret');
  logic.password = 'for-all-secret ';
  await logic.submit();
  expect(said, 'a space after the new password is refused').toEqual(['密码格式不正确']);
  logic.password = 'for-all-secret';
  void logic.submit();
  const result = await waitForPage(OperateResultLogic);
  expect(JSON.stringify(result.args)).not.toContain('secret');
  const password = (name: string) => panelOf(sandbox.world.domains.get(name)!).password;
  expect([password('alpha.example'), password('beta.example')]).toEqual(['own-secret', 'for-all-secret']);
});

test('if the reply to a change of several domains is lost, the list of domains still reloads', async () => {
  const { sandbox } = server;
  const names = ['alpha.example', 'beta.example'];
  let news = 0;
  myDomainsChanged.subscribe(() => news++, new AbortController().signal);
  sandbox.injectFaults('user_ym/ymbaohu', { loseReply: true });
  const protect = openPage(DomainProtectLogic, names).logic.submit();
  await waitForPage(OperateResultLogic);
  expect(news).toBe(1);
  stack.close(() => true);
  await protect;
  sandbox.injectFaults('user_ym/gaizdxf', { loseReply: true });
  await expect(openPage(AbandonRenewLogic, names).logic.submit()).rejects.toThrow();
  expect(news).toBe(2);
});

test('the result of a batch shows every domain, whatever `code` the reply contains for it', () => {
  const list = [1, 3, 0, -1, -9, -92].map((code) => ServerAnswer.parse({ code }));
  const endsOf = (type: 'clear' | 'advance', args: object) => {
    const { good, bad, booked, unknown } = openPage(OperateResultLogic, { type, list: [], ...args }).logic
      .ended;
    return [good.length, bad.length, booked.length, unknown.length];
  };
  expect(endsOf('clear', { list })).toEqual([2, 4, 0, 0]);
  expect(endsOf('advance', { list })).toEqual([2, 2, 2, 0]);
  expect(endsOf('advance', { unknown: list }), 'a booked domain needs no check by the user').toEqual([
    0, 0, 2, 4,
  ]);
});
