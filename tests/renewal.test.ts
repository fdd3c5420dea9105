import { expect, test } from 'vitest';
import { getEntrustmentStates } from '#/api/broker';
import { getRenewalStates } from '#/api/renewal';
import { getTransferInStates } from '#/api/transfers/in';
import { batchEndedInBackground, type BatchProgress } from '#/base/topics';
import { stack } from '#/navigation';
import { RenewCheckLogic } from '#/pages/renewal/renew_check_page';
import { RenewDomainLogic } from '#/pages/renewal/renew_domain_page';
import { RenewListLogic } from '#/pages/renewal/renew_list_page';
import { RenewResultLogic } from '#/pages/renewal/renew_result_page';
import { DAY } from '../sandbox/world';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

test('renewals are sent in groups of ten, and a group whose reply was lost is not sent again', async () => {
  const { sandbox } = server;
  const { world } = sandbox;
  const names = ['a.com', ...Array.from({ length: 12 }, (_, i) => `renew${i}.com`)];
  for (const name of names) world.add({ name });
  world.add({ name: 'late.com', expires: Date.now() - 31 * DAY });
  const domains = [...names, 'late.com'];
  const { logic, opened } = openPage(RenewCheckLogic, { isOut: false, nian: 1, domains });
  await opened;
  const { checks } = logic;
  checks.list.selection.toggleAll();
  expect([checks.selected.length, checks.total]).toEqual([13, 79 * 12 + 790]);

  const said = mockDialogs(true);
  sandbox.injectFaults('user_ym/xufei_add', {}, { loseReply: true });
  await logic.submit(checks.selected);
  expect(said[0]).toContain('溢价域名');
  const { run } = await waitForPage(RenewResultLogic);
  await expect.poll(() => run.isRunning).toBe(false);
  expect([run.succeeded.length, run.unknown.length]).toEqual([10, 3]);
  await run.send();
  expect(sandbox.formsOf('user_ym/xufei_add').map((form) => [form['qr[0]'], form['ym[9]']])).toEqual([
    ['a.com|790', 'renew8.com'],
    [undefined, undefined],
  ]);

  const { renewals } = openPage(RenewListLogic, undefined).logic;
  await renewals.refine({ zt: '0', sou: 'a.com,renew' });
  expect(renewals.rows.map(({ ym }) => ym).sort()).toEqual([...names].sort());
});

test('a renewal check whose reply was lost can be repeated', async () => {
  const { sandbox } = server;
  for (const name of ['a.cn', 'b.cn', 'c.cn']) sandbox.world.add({ name });
  sandbox.injectFaults('user_ym/xufei_yz', { loseReply: true });
  const second = sandbox.holdReply('user_ym/xufei_yz');
  const { logic, opened } = openPage(RenewCheckLogic, {
    isOut: false,
    nian: 1,
    domains: ['a.cn', 'b.cn', 'c.cn'],
  });
  const { checks } = logic;
  await second.done;
  checks.remove(checks.list.rows[2]!);
  second.release();
  await opened;
  const shown = () => checks.list.rows.map(({ item, state, result }) => [item, state, result?.code]);
  expect(shown()).toEqual([
    ['a.cn', 'failed', undefined],
    ['b.cn', 'answered', 1],
  ]);
  expect(server.toasts).toEqual([]);
  await checks.start();
  expect(shown()[0]).toEqual(['a.cn', 'answered', 1]);
  expect(sandbox.formsOf('user_ym/xufei_yz').map(({ ym }) => ym)).toEqual(['a.cn', 'b.cn', 'a.cn']);
});

test('the server sends the states that the user can select in the filters for renewals, entrusted domains and incoming transfers', async () => {
  const all = await Promise.all(
    [getRenewalStates, getEntrustmentStates, getTransferInStates].map((states) => states()),
  );
  expect(all.map((states) => states.length > 2)).toEqual([true, true, true]);
});

test('if the user submits renewals before all checks are done, a question says how many domains are still being checked', async () => {
  const { sandbox } = server;
  const domains = ['a.cn', 'b.cn', 'c.cn'];
  for (const name of domains) sandbox.world.add({ name });
  sandbox.injectFaults('user_ym/xufei_yz', {});
  const second = sandbox.holdReply('user_ym/xufei_yz');
  const { logic, opened } = openPage(RenewCheckLogic, { isOut: false, nian: 1, domains });
  const { checks } = logic;
  await second.done;
  expect(checks.pendingCount).toBe(2);
  checks.list.selection.toggleAll();
  const said = mockDialogs(false, false);
  await logic.submit(checks.selected);
  second.release();
  await opened;
  await logic.submit(checks.selected);
  const plain = said.map((text) => text.replace(/<.*?>/g, ''));
  expect(plain[0]).toMatch(/当前提交1个域名.*还有2个域名正在验证/);
  expect(plain[1]).not.toContain('正在验证');
});

test("if the selected registry interface can't renew a domain, a button beside the domain renews it through another interface", async () => {
  const { sandbox } = server;
  const names = ['lottery.com', 'lottery.cn'];
  for (const name of names) sandbox.world.add({ name });
  const { logic, opened } = openPage(RenewCheckLogic, { isOut: false, nian: 1, domains: names });
  await opened;
  const rows = () => logic.checks.list.rows;
  logic.checks.list.selection.toggleAll();
  expect(logic.checks.selected).toEqual([]);

  const said = mockDialogs(true, true);
  sandbox.injectFaults('user_ym/xufei_add', {}, { loseReply: true });
  await Promise.all([logic.renewAtOnce(rows()[0]!), logic.renewAtOnce(rows()[0]!)]);
  await logic.renewAtOnce(rows()[1]!);
  expect(said).toHaveLength(2);
  expect(rows().map((check) => logic.renewed(check)?.state)).toEqual(['answered', 'unknown']);
  expect(sandbox.formsOf('user_ym/xufei_add').map((form) => [form['ym[0]'], form.jk, form.fzid])).toEqual([
    ['lottery.com', '1', '-1'],
    ['lottery.cn', '1', '-1'],
  ]);
});

test('if the page is closed while a single domain is renewed, the result is still shown', async () => {
  const { sandbox } = server;
  const { name } = sandbox.world.add({ name: 'lottery.com' });
  openPage(RenewDomainLogic, []);
  const { logic, opened } = openPage(RenewCheckLogic, { isOut: false, nian: 1, domains: [name] });
  await opened;
  const left: BatchProgress[] = [];
  const over = new AbortController();
  batchEndedInBackground.subscribe((progress) => void left.push(progress), over.signal);
  mockDialogs(true);
  const held = sandbox.holdReply('user_ym/xufei_add');
  const renewal = logic.renewAtOnce(logic.checks.list.rows[0]!);
  await held.done;
  stack.back();
  held.release();
  await renewal;
  over.abort();
  expect(left).toMatchObject([{ all: [name], done: [name] }]);
});

test('a domain that is typed in several spellings is renewed once', async () => {
  const { world } = server.sandbox;
  const { name } = world.add({ name: 'xn--fiq228c.cn' });
  const { logic } = openPage(RenewDomainLogic, []);
  logic.domains.setText(`中文.cn\n${name}\n${name.toUpperCase()}`);
  void logic.submit();
  const { checks } = await waitForPage(RenewCheckLogic);
  await expect.poll(() => checks.list.rows.map(({ result }) => result?.code)).toEqual([1]);
  checks.list.selection.toggleAll();
  expect(checks.total).toBe(35);
});
