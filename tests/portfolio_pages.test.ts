import { expect, test } from 'vitest';
import { NoResponse } from '#/base/failure';
import { dropsCollected, groupsChanged, myDomainsChanged } from '#/base/topics';
import { stack } from '#/navigation';
import { BatchSetGroupLogic } from '#/pages/portfolio/batch_set_group_page';
import { CollectedDomainsLogic } from '#/pages/portfolio/collected_domains_page';
import { GroupManageLogic } from '#/pages/portfolio/group_manage_page';
import { NewDomainDeleteLogic } from '#/pages/portfolio/new_domain_delete_page';
import { NewDomainDeleteResultLogic } from '#/pages/portfolio/new_domain_delete_result_page';
import '#/services/start';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

test('if the server refuses to delete one group, the other selected groups are still deleted', async () => {
  const { sandbox } = server;
  const { logic } = openPage(GroupManageLogic, undefined);
  const { groups } = logic;
  const news: number[] = [];
  groupsChanged.subscribe(() => news.push(groups.total), new AbortController().signal);
  const said = mockDialogs(true, true, true);
  await groups.refresh();
  const refusal = { refuse: '该分组正在使用' };

  sandbox.injectFaults('user_ym/fenzu_del', refusal);
  await logic.remove(groups.rows[0]!);
  expect([groups.total, news, said.at(-1)]).toEqual([6, [], refusal.refuse]);

  const [gone] = groups.rows;
  sandbox.injectFaults('user_ym/fenzu_del', { loseReply: true });
  await expect(logic.remove(gone!)).rejects.toThrow(NoResponse);
  expect(groups.rows).not.toContainEqual(gone);

  groups.selection.toggleAll();
  sandbox.injectFaults('user_ym/fenzu_del', { delayMs: 1 }, refusal);
  await logic.removeSelected(groups.selection.selected);
  expect([groups.rows.map(({ mc }) => mc), news, said.at(-1)]).toEqual([['出售中'], [5], refusal.refuse]);
});

test('domains can be moved to a group only after the groups have loaded', async () => {
  const { sandbox } = server;
  sandbox.world.add({ name: 'a.com' });
  const { logic } = openPage(BatchSetGroupLogic, { data: ['a.com'] });
  const said = mockDialogs(true);
  await logic.submit();
  expect([said, sandbox.formsOf('user_ym/fenzu_set')]).toEqual([['请选择分组'], []]);

  await logic.groups.refresh();
  const chosen = logic.groups.value!.findLast(({ value }) => value !== '0')!;
  expect(chosen).not.toBe(logic.groups.selected);
  logic.groups.select(chosen.value);
  logic.groups.observe(() => true);
  const sent = logic.submit(); // resolves when the user closes the result page
  await expect.poll(() => sandbox.formsOf('user_ym/fenzu_set')).toHaveLength(1);
  expect(sandbox.formsOf('user_ym/fenzu_set')[0]!.fzid22).toBe(chosen.value);
  await expect.poll(() => stack.entries.length).toBe(2);
  stack.back();
  await sent;
  await logic.groups.refresh();
  expect(logic.groups.selected, 'the group stays selected for the next domains').toEqual(chosen);
});

test('a request to remove favourites always names the domains, because without names it would remove all', async () => {
  const { world } = server.sandbox;
  const { collected } = world.trader;
  const { logic } = openPage(CollectedDomainsLogic, undefined);
  const { domains } = logic;
  const removed: number[] = [];
  dropsCollected.subscribe((news) => removed.push(news.domains.length), new AbortController().signal);
  mockDialogs(true, '批量删除', true, true);
  await domains.refresh();
  const before = collected.size;

  await logic.remove({ ym: ' ', scsj: '', sj: '' });
  await Promise.all([logic.remove(domains.rows[0]!), logic.remove(domains.rows[0]!)]);
  expect([collected.size, domains.rows.length]).toEqual([before - 1, 19]);

  domains.selection.toggleAll();
  await logic.chooseOperation(domains.selection.selected);
  expect(collected.size).toBe(before - 20);
  expect(server.sandbox.formsOf('user_main/mysc_qing').map((form) => 'ym[0]' in form)).toEqual([true, true]);

  await logic.clear();
  expect([collected.size, domains.total, removed]).toEqual([0, 0, [1, 19, 20]]);
});

test('if the reply to clear() is lost, the list of favourites reloads', async () => {
  const { logic } = openPage(CollectedDomainsLogic, undefined);
  await logic.domains.refresh();
  mockDialogs(true);
  server.sandbox.injectFaults('user_main/mysc_qing', { loseReply: true });
  await expect(logic.clear()).rejects.toThrow(NoResponse);
  expect(logic.domains.rows).toEqual([]);
});

test("if the server has not confirmed that a domain can be deleted, the user can't select it for deletion", async () => {
  const { sandbox } = server;
  const { world } = sandbox;
  const now = Date.now();
  for (const name of ['a.com', 'b.com', 'c.cn', 'd.com']) world.add({ name });
  world.add({ name: 'old.com', registered: now - 1e10 });
  sandbox.injectFaults('user_ym/ymreg_sc', { delayMs: 1 }, { loseReply: true });
  const { logic, opened } = openPage(NewDomainDeleteLogic, ['a.com', 'b.com', 'old.com', 'c.cn', 'd.com']);
  await opened;
  logic.checks.list.selection.toggleAll();
  expect(logic.checks.selected.map(({ item }) => item)).toEqual(['a.com', 'c.cn', 'd.com']);

  let news = 0;
  myDomainsChanged.subscribe(() => news++, new AbortController().signal);
  const said = mockDialogs(true);
  sandbox.injectFaults('user_ym/ymreg_sc', { refuse: '已超过注册局限额' });
  await logic.submit(logic.checks.selected);
  await expect.poll(() => news).toBe(1);
  expect(said[0]).toContain('68.50元');
  expect(['a.com', 'b.com', 'c.cn', 'd.com'].filter((name) => world.domains.get(name)!.gone)).toEqual([
    'c.cn',
    'd.com',
  ]);
});

test('if the page is closed while the app checks the account protection, no domain is deleted', async () => {
  const { sandbox } = server;
  sandbox.world.add({ name: 'a.com' });
  const { logic, opened } = openPage(NewDomainDeleteLogic, ['a.com']);
  await opened;
  mockDialogs(true);
  const check = sandbox.holdReply('main/if_mmbh');
  const submitting = logic.submit(logic.checks.list.rows);
  await check.done;
  logic.close();
  check.release();
  await expect(submitting).rejects.toThrow();
  expect(stack.entries).toEqual([]);
});

test.each([
  [['a.com'], {}, 'a.com：操作成功'],
  [['a.com', 'b.com', 'c.com'], {}, '批量操作共3项，已完成1项。<br>2项未提交。<br>已完成：<br>a.com'],
  [
    ['a.com', 'b.com', 'c.com'],
    { loseReply: true },
    '批量操作共3项，已完成0项。<br>2项未提交。<br>1项的结果未知，请先查看是否已成功<br>a.com',
  ],
])(
  'if the page is closed while the first domain of %j is deleted (fault: %j), the app shows "%s"',
  async (domains, fault, told) => {
    const { sandbox } = server;
    for (const name of domains) sandbox.world.add({ name });
    const said = mockDialogs();
    const first = sandbox.holdReply('user_ym/ymreg_sc', fault);
    const { logic, opened } = openPage(NewDomainDeleteResultLogic, domains);
    await first.done;
    logic.close();
    first.release();
    await opened;
    await expect.poll(() => said).toEqual([told]);
    expect(domains.filter((name) => sandbox.world.domains.get(name)!.gone)).toEqual(['a.com']);
  },
);

test('if the balance is too low for the fee to delete a newly registered domain, the app does not report the domain as deleted', async () => {
  const { sandbox } = server;
  sandbox.world.add({ name: 'a.com' });
  sandbox.injectFaults('user_ym/ymreg_sc', { refuse: '余额不足，请先充值', code: 2 });
  const { logic, opened } = openPage(NewDomainDeleteResultLogic, ['a.com']);
  await opened;
  expect(logic.run.succeeded).toEqual([]);
});
