import { beforeEach, expect, test } from 'vitest';
import { Cancelled } from '#/base/failure';
import type { MarketListParams } from '#/base/filter/filter_params';
import { backordersChanged } from '#/base/topics';
import { AllDropsLogic } from '#/pages/backorders/all_drops_page';
import { BackorderBudgetLogic } from '#/pages/backorders/backorder_budget_page';
import { BackorderDomainsLogic } from '#/pages/backorders/backorder_domains_logic';
import { BackorderLinesLogic } from '#/pages/backorders/backorder_lines_page';
import { BatchBackorderLogic } from '#/pages/backorders/batch_backorder_page';
import { CollectedDropsLogic } from '#/pages/backorders/collected_drops_page';
import { MyBackordersTabLogic } from '#/pages/backorders/my_backorders_tab';
import { OperateResultLogic } from '#/pages/portfolio/operate_result_logic';
import { user } from '#/services/user';
import { DAY } from '../sandbox/world';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

beforeEach(async () => {
  server.sandbox.world.trader.isAgent = true;
  await user.setSignedIn();
  user.overview = undefined;
  await user.getOverview();
});

/** Returns domains that will be deleted, have no backorder yet, and need a deposit. */
function toBeDeleted(count: number): readonly string[] {
  const { drops, backorders } = server.sandbox.world;
  const ordered = new Set([...backorders.values()].map(({ domain }) => domain));
  const found = [...drops.values()].filter(
    ({ id, domain, at }) => id % 6 > 0 && at > Date.now() + DAY && !ordered.has(domain),
  );
  return [...new Set(found.map(({ domain }) => domain))].slice(0, count);
}

const endsInSight = async () => {
  const { good, bad, unknown } = (await waitForPage(OperateResultLogic)).ended;
  return { bad, counts: [good.length, bad.length, unknown.length] };
};

test('before the backorder form checks a budget, the app loads whether the user is an agent, because only agents can set a budget', async () => {
  const { logic: form } = openPage(BackorderLinesLogic, undefined);
  user.overview = undefined;
  form.domains.setText('abc.example|1|||500');
  void form.submit();
  expect((await waitForPage(BatchBackorderLogic)).args.list).toMatchObject([{ budget: '500' }]);
});

test('200 domains are backordered through three channels (groups of registrars), and only the order that the balance does not cover fails', async () => {
  const { sandbox } = server;
  const { trader } = sandbox.world;
  const names = toBeDeleted(200);
  const { logic: form } = openPage(BackorderLinesLogic, undefined);
  form.domains.setText(
    names.map((name, i) => `${name}｜${(i % 3) + 1}|备注|精品双拼${i % 2 ? '|500' : ''}`).join('\n'),
  );
  void form.submit();
  const logic = await waitForPage(BatchBackorderLogic);
  const said = mockDialogs(true);
  await logic.submit();
  expect(said).toEqual(['请先阅读并同意《域名预订抢注服务协议》']);

  logic.consent.isGiven = true;
  const deposits = names.reduce((sum, _, i) => sum + [20, 30, 50][i % 3]!, 0);
  trader.balance = trader.frozen + deposits * 100 - 1;
  void logic.submit();
  const { bad, counts } = await endsInSight();
  expect(counts).toEqual([199, 1, 0]);
  expect(bad[0]!.answer).toMatchObject({ ym: names[199], cz: 'cz' });
  const sent = sandbox.formsOf('qiang/add');
  expect(sent.map(({ ymlb }) => ymlb)).toEqual(names);
  expect(sent.slice(0, 3).map(({ ydfs, ys, fenzu }) => [ydfs, ys, fenzu])).toEqual([
    ['11', undefined, '1'],
    ['12', '500', '1'],
    ['15', undefined, '1'],
  ]);
});

test('an import of collected domains replaces the typed domains, but not if nothing is collected', async () => {
  const [collected = '', typed = ''] = toBeDeleted(2);
  const { trader } = server.sandbox.world;
  const imported = [];
  for (const names of [[], [collected]]) {
    trader.collected.clear();
    for (const name of names) trader.collected.set(name, Date.now());
    const said = mockDialogs();
    const { logic } = openPage(BackorderDomainsLogic, [typed, 'b.com']);
    await logic.importCollected();
    imported.push([logic.domains.text, ...said]);
  }
  expect(imported).toEqual([
    [`${typed}\nb.com`, '已导入0个域名！'],
    [collected, '已导入1个域名！'],
  ]);
});

const orderOf = (domain: string, channel: string) => ({
  domain,
  channel,
  channelId: '',
  channelName: '',
  remark: '',
  group: '',
  groupId: '',
  budget: '',
});

test('if the user submits new backorders, but leaves the page before the first one is sent, no backorder is sent', async () => {
  const { sandbox } = server;
  const [ym = ''] = toBeDeleted(1);
  const batch = openPage(BatchBackorderLogic, { list: [orderOf(ym, '1')] }).logic;
  const one = openPage(BackorderDomainsLogic, [ym]).logic;
  one.budget = '500';
  for (const logic of [one, batch]) {
    logic.consent.isGiven = true;
    mockDialogs(true);
    const check = sandbox.holdReply('main/if_mmbh');
    const ordering = logic.submit();
    await check.done;
    logic.close();
    check.release();
    await expect(ordering).rejects.toThrow(Cancelled);
  }
  expect(sandbox.formsOf('qiang/add')).toEqual([]);
});

test('if the channel (the group of registrars) for a backorder does not exist, the user is asked to select a channel', async () => {
  const [ym = ''] = toBeDeleted(1);
  const { logic } = openPage(BatchBackorderLogic, { list: [orderOf(ym, '9')] });
  logic.consent.isGiven = true;
  const said = mockDialogs();
  await logic.submit();
  expect(said).toEqual([`请选择[${ym}]的预订通道`]);
});

test('if a domain is in the list with two channels (groups of registrars), it is ordered through both', async () => {
  const { sandbox } = server;
  const [ym = '', other = ''] = toBeDeleted(2);
  const list = [orderOf(ym, '1'), orderOf(ym, '2'), orderOf(other, '1')];
  const { logic } = openPage(BatchBackorderLogic, { list });
  logic.consent.isGiven = true;
  mockDialogs(true);
  void logic.submit();
  const { good, booked } = (await waitForPage(OperateResultLogic)).ended;
  expect(sandbox.formsOf('qiang/add').map(({ ymlb, ydfs }) => [ymlb, ydfs])).toEqual([
    [ym, '11'],
    [ym, '12'],
    [other, '11'],
  ]);
  expect([good, booked].map((ended) => ended.map(({ domain }) => domain))).toEqual([[ym, other], [ym]]);
});

test('backorders are sent in batches of 20, and a lost reply stops the remaining batches', async () => {
  const { sandbox } = server;
  const names = toBeDeleted(45);
  const { logic } = openPage(BackorderDomainsLogic, names);
  await logic.channels.refresh();
  logic.consent.isGiven = true;
  logic.budget = '500';
  let news = 0;
  backordersChanged.subscribe(() => news++, logic.closeSignal);
  let agree!: (yes: boolean) => void;
  const said = mockDialogs(new Promise<boolean>((resolve) => (agree = resolve)));
  sandbox.injectFaults('qiang/add', {}, { loseReply: true });
  void Promise.all([logic.submit(), logic.submit()]);
  await expect.poll(() => said.length).toBe(1);
  // Before the user answers the question, the server may suggest another channel. The order must keep the channel that
  // the question names.
  logic.channels.want('15');
  agree(true);
  expect((await endsInSight()).counts).toEqual([20, 5, 20]);
  expect([news, said.length]).toEqual([1, 2]);
  expect(said[0]).toMatch(/1号通道.*￥55元.*￥20元/);
  expect(said[1]).toMatch(/^操作结果未知/);
  const paths = sandbox.log.map(({ path }) => path).filter((path) => /if_mmbh|qiang\/add/.test(path));
  expect(paths).toEqual(['main/if_mmbh', 'qiang/add', 'qiang/add']);
  expect(sandbox.formsOf('qiang/add').map(({ ydfs, ys }) => [ydfs, ys])).toEqual([
    ['11', '500'],
    ['11', '500'],
  ]);
});

test("if the server's reply about a previously typed domain comes late, it does not change the selected channel (group of registrars)", async () => {
  const { sandbox } = server;
  const [chinese = '', other = ''] = ['.cn', '.com'].map((end) =>
    toBeDeleted(800).find((ym) => ym.endsWith(end)),
  );
  const late = sandbox.holdReply('qiang/cha_ydzt');
  const { logic } = openPage(BackorderDomainsLogic, [chinese]);
  await logic.channels.refresh();
  expect(logic.channels.chosen?.px).toBe('1');
  logic.typeOne(other);
  late.release();
  await expect.poll(() => logic.status?.zt).toBe(5);
  expect(logic.channels.chosen?.px, 'the late status of another domain does not select a channel').toBe('1');
  logic.typeOne(chinese);
  expect(logic.status).toBeUndefined();
  await expect.poll(() => logic.channels.chosen?.px).toBe('2');
});

test("if some domains can't be added to the favourites, the other selected domains are still added", async () => {
  const { sandbox } = server;
  const start: MarketListParams = {
    returnParams: { map: { scsj: 'wei', ymhz: 'com' }, list: [] },
    isFilter: true,
  };
  const { logic } = openPage(AllDropsLogic, start);
  const { logic: put } = openPage(CollectedDropsLogic, undefined);
  await Promise.all([logic.drops.refresh(), logic.collected.refresh(), put.domains.refresh()]);
  expect(logic.drops.rows.every(({ ym, zt }) => ym.endsWith('.com') && zt === 1)).toBe(true);
  const before = logic.collected.value!;
  const stars = () => logic.drops.rows.filter(({ fav }) => fav === 1).length;
  const starsBefore = stars();
  const chosen = logic.drops.rows.filter(({ fav }) => fav === 0).slice(0, 30);

  const said = mockDialogs('批量收藏', true);
  sandbox.injectFaults('newcha/add_sc', { refuse: '收藏已满' }, { loseReply: true });
  await logic.chooseOperation(chosen);
  expect([said.at(-1), stars() - starsBefore, logic.collected.value! - before]).toEqual(['失败2条', 28, 28]);

  await put.domains.refresh();
  // 28 new favourites, and one more for which the server's reply was lost.
  expect(put.domains.rows).toHaveLength(before + 29);
  put.domains.selection.toggleAll();
  await put.removeSelected();
  expect([said.at(-1), put.domains.rows.length, stars()]).toEqual(['取消收藏成功', 0, 0]);
});

test('if a backorder has no budget yet, the field for its budget shows 0', () => {
  const order = { id: '1', ym: 'a.com', ys: '' };
  const { logic } = openPage(BackorderBudgetLogic, { mode: 'set', list: [order] });
  expect(logic.budgetOf(order)).toBe('0');
});

test('if the reply to a new budget is lost, the result is unknown, not failed', async () => {
  const { sandbox } = server;
  const { logic: tab } = openPage(MyBackordersTabLogic, { status: '0', title: '', hasBudgets: () => true });
  await tab.orders.refine({ budgetStatus: '1' });
  const list = tab.orders.rows.slice(0, 3);
  expect(list.map(({ ys }) => ys)).toEqual(['300.00', '300.00', '300.00']);

  const { logic } = openPage(BackorderBudgetLogic, { mode: 'set', list });
  const { orders } = logic;
  expect(orders.selection.isAllSelected).toBe(true);
  const [first, second] = list;
  logic.step(first!, true);
  logic.type('0', second!);
  const said = mockDialogs(true);
  await logic.submit(orders.selection.selected);
  expect(said).toEqual(['请输入正整数']);
  orders.selection.toggle(second!);
  sandbox.injectFaults('user_yd/yd_set', { loseReply: true });
  const sending = logic.submit(orders.selection.selected);
  logic.type('9', first!);
  await sending;
  expect(sandbox.formsOf('user_yd/yd_set').map(({ ys }) => ys)).toEqual(['301', '300']);
  expect([logic.run!.unknown.length, logic.run!.succeeded.length]).toEqual([1, 1]);
});

test('if the session expires just before the new budgets are sent, a message says that they were not sent', async () => {
  const { sandbox, toasts } = server;
  const order = { id: '1', ym: 'a.com', ys: '300' };
  const { logic } = openPage(BackorderBudgetLogic, { mode: 'set', list: [order] });
  mockDialogs(true);
  sandbox.injectFaults('user_yd/yd_set', { refuse: '请先登录', code: -100 });
  await logic.submit([order]);
  await expect.poll(() => toasts).toEqual(['登录已过期，本次操作未提交，请重新操作！']);
});
