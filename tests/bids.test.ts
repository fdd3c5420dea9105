import { beforeEach, expect, test, vi } from 'vitest';
import { bid } from '#/api/auctions/auctions';
import { type MyAuction, setOfflineBid } from '#/api/bids/bids';
import { Cancelled } from '#/base/failure';
import { ownBidChanged } from '#/base/topics';
import { stack } from '#/navigation';
import { BatchBidLogic } from '#/pages/bids/batch_bid_page';
import { BatchBidResultLogic } from '#/pages/bids/batch_bid_result_page';
import { BatchLateBidLogic } from '#/pages/bids/batch_late_bid_page';
import { BatchLateBidResultLogic } from '#/pages/bids/batch_late_bid_result_page';
import { MyBidsLogic } from '#/pages/bids/my_bids_page';
import type { MyBidsTabLogic } from '#/pages/bids/my_bids_tab';
import { OfflineBidCheckLogic } from '#/pages/bids/offline_bid_check_page';
import { OfflineBidSetLogic } from '#/pages/bids/offline_bid_set_page';
import { OperateResultLogic } from '#/pages/portfolio/operate_result_logic';
import { user } from '#/services/user';
import { flushTasks } from './desk';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();
beforeEach(async () => {
  await user.setSignedIn();
});

const RIVAL = 118_761;

/** Replaces all auctions with one for each domain. The user has bid in each, and a rival leads with 1000. */
function auctions(...domains: readonly string[]): void {
  const { auctions: all, trader } = server.sandbox.world;
  all.clear();
  domains.forEach((domain, place) => {
    const id = 700_000 + place * 2;
    const bids = [trader.uid, RIVAL].map((uid, at) => ({ uid, price: 900 + at * 100, at: Date.now() }));
    all.set(id, { id, domain, start: 100, step: 100, ends: Date.now() + 3_600_000 + place, bids });
  });
}

async function myAuctions() {
  const { logic, left } = openPage(MyBidsLogic, 0);
  const tab = logic.tabs.logic;
  await tab.auctions.refresh();
  return { tab, left, named: (ym: string) => tab.auctions.all.find((row: MyAuction) => row.ym === ym)! };
}
const sent = (path: string, ...fields: readonly string[]) =>
  server.sandbox.formsOf(path).map((form) => fields.map((field) => form[field]).join(' '));

test('each bid of a batch is sent only once, even after two taps or a lost reply', async () => {
  const { sandbox } = server;
  auctions('a.com', 'b.com', 'c.com', 'd.com');
  const { tab, named } = await myAuctions();
  tab.auctions.selection.toggleAll();
  tab.type('1500', named('a.com'));
  tab.stepAmount(named('b.com'), true);
  void tab.bid();
  const page = await waitForPage(BatchBidLogic);
  mockDialogs(true);
  sandbox.injectFaults('p/chujia', { loseReply: true }, {});
  const third = sandbox.holdReply('p/chujia');
  const { selected } = page.bids.selection;
  await Promise.all([page.submit(selected), page.submit(selected)]);
  const { run } = await waitForPage(BatchBidResultLogic);
  await third.done;
  void run.send();
  stack.back();
  third.release();
  await expect.poll(() => run.isRunning).toBe(false);
  expect(sent('p/chujia', 'id', 'jg')).toEqual(['700000 1500', '700002 1200', '700004 1100']);
  expect(run.outcomes.map(({ state }) => state)).toEqual(['unknown', 'answered', 'answered', 'unsent']);
  expect(server.alerts).toEqual([]); // no alert appears, because the row shows the error
  await run.send();
  expect(sent('p/chujia', 'id')).toHaveLength(3);
});

/** Bids for the selected rows. Returns the questions whether to repeat a bid. The user answers them with "no". */
async function bidForSelected(tab: MyBidsTabLogic): Promise<readonly string[]> {
  const questions = vi.spyOn(server.screen, 'showConfirm').mockClear().mockResolvedValue(false);
  void tab.bid();
  const page = await waitForPage(BatchBidLogic);
  mockDialogs(true);
  await page.submit(page.bids.selection.selected);
  const { run } = await waitForPage(BatchBidResultLogic);
  await expect.poll(() => run.isRunning).toBe(false);
  stack.back();
  return questions.mock.calls.map(([text]) => text);
}

test('if a bid of a batch gets no reply, the next batch needs no confirmation, because the reloaded list shows the result', async () => {
  auctions('a.com', 'b.com', 'c.com');
  const { tab } = await myAuctions();
  for (const fault of [{ loseReply: true }, {}]) {
    tab.auctions.selection.add(tab.auctions.rows);
    server.sandbox.injectFaults('p/chujia', {}, fault);
    expect(await bidForSelected(tab)).toEqual([]);
    await tab.auctions.refresh();
    await flushTasks();
  }
  expect(sent('p/chujia', 'id')).toHaveLength(6);
});

test.each<[string, (tab: MyBidsTabLogic, loseBid: () => Promise<void>) => Promise<void>]>([
  [
    'was requested before the bid',
    async ({ auctions: list }, loseBid) => {
      const old = server.sandbox.holdReply('user_main/jj_list');
      const loading = list.refresh();
      await old.done;
      await loseBid();
      old.release();
      await loading;
    },
  ],
  [
    'is covered by another page',
    async ({ auctions: list }, loseBid) => {
      void stack.show('page', () => undefined);
      await loseBid();
      await list.refresh();
    },
  ],
  [
    "doesn't contain the auction",
    async ({ auctions: list }, loseBid) => {
      await loseBid();
      await list.refine({ filter: { gjz_cha: 'b.com' } });
    },
  ],
])(
  'if a bid gets no reply, and the list of auctions %s, the next bid needs a confirmation',
  async (_, act) => {
    auctions('a.com', 'b.com');
    const { tab } = await myAuctions();
    server.sandbox.injectFaults('p/chujia', { loseReply: true });
    await act(tab, () => expect(bid('700000', '1')).rejects.toThrow('操作结果未知'));
    await flushTasks();
    vi.spyOn(server.screen, 'showConfirm').mockResolvedValue(false);
    await expect(bid('700000', '1')).rejects.toThrow(Cancelled);
  },
);

test('a refused bid can be sent again with another amount', async () => {
  const { sandbox } = server;
  auctions('a.com');
  const bid = { ym: 'a.com', price: '1', bid_step: 100, bid_min_price: 1100, support_actual_paid: 1 };
  const list = [
    { ...bid, id: '700000', actual_paid_price: '500' },
    { ...bid, id: '7', ym: 'b.com', actual_paid_price: '', support_actual_paid: 0 },
  ];
  const page = openPage(BatchBidLogic, { mode: 'actual_paid', list }).logic;
  page.step(list[0]!, true);
  mockDialogs(true);
  await page.submit(page.bids.selection.selected);
  const result = await waitForPage(BatchBidResultLogic);
  await expect.poll(() => result.run.isRunning).toBe(false);
  result.type(result.run.outcomes[0]!, '2000');
  await result.run.send();
  expect(sent('p/chujia', 'id', 'jg', 'ifsjchu')).toEqual(['700000 600 1', '700000 2000 1']);
  expect(result.run.succeeded).toHaveLength(1);
  expect(sandbox.world.trader.freezes[0]!.amount).toBe(22_300);
});

test('if the field for the amount is empty, no bid is sent, and the user sees an error', async () => {
  auctions('a.com');
  const { tab, named } = await myAuctions();
  tab.auctions.selection.toggleAll();
  tab.type('', named('a.com'));
  void tab.bid();
  const page = await waitForPage(BatchBidLogic);
  const said = mockDialogs(true);
  expect(page.amountOf(page.bids.rows[0]!)).toBe('0');
  await page.submit(page.bids.selection.selected);
  expect(said).toEqual(['出价不能低于最低出价价格']);

  const bid = { id: '700000', ym: 'a.com', actual_paid_price: '', support_actual_paid: 1 };
  const list = [{ ...bid, price: '1', bid_step: 100, bid_min_price: 1100 }];
  const { logic } = openPage(BatchBidResultLogic, { mode: 'proxy', list });
  const { run } = logic;
  await expect.poll(() => run.outcomes[0]!.state).toBe('answered');
  logic.type(run.outcomes[0]!, '');
  await run.send();
  expect(run.outcomes[0]!.result?.msg).toBe('请输入金额');
  expect(sent('p/chujia', 'jg')).toEqual(['1']);
});

test('the user buys the right to bid only once, and only after typing the exact phrase "我确认闯入竞价"', async () => {
  const { sandbox } = server;
  auctions('a.com', 'b.com');
  const ids = ['700002', '700008'];
  const page = openPage(BatchLateBidLogic, {
    list: ids.map((id) => ({ id, ym: `${id}.com`, cr_qian: '30' })),
    unuse_count: 1,
  }).logic;
  mockDialogs('确认', '我确认闯入竞价');
  await page.submit();
  expect(stack.entries).toHaveLength(1);
  // The `code` of this reply means a failure, but its `ifcr` says that the user has got the right to bid.
  sandbox.injectFaults('p/chujia', { body: JSON.stringify({ code: 0, msg: '', ifcr: '1' }) });
  await page.submit();
  const { run } = await waitForPage(BatchLateBidResultLogic);
  await expect.poll(() => run.isRunning).toBe(false);
  expect(run.outcomes.map(({ result }) => result?.msg)).toEqual(['闯入成功', '竞价已结束']);
  await run.send();
  expect(sent('p/chujia', 'id', 'jg', 'fs')).toEqual(['700002 1 2', '700008 1 2', '700008 1 2']);
});

test('a row that reloads after a bid stays selected and keeps the typed amount', async () => {
  auctions('a.com', 'b.com');
  const { auctions: all, trader } = server.sandbox.world;
  all.get(700_002)!.bids.push({ uid: trader.uid, price: 1100, at: 0 });
  const { tab, named } = await myAuctions();
  await tab.auctions.refine({ status: '1' });
  expect(tab.auctions.all.map(({ ym }) => ym)).toEqual(['b.com']);
  tab.auctions.selection.toggle(named('b.com'));
  tab.type('3000', named('b.com'));
  all.get(700_002)!.bids.push({ uid: RIVAL, price: 2000, at: 0 });
  ownBidChanged.publish('700002');
  ownBidChanged.publish('9');
  await expect.poll(() => named('b.com')).toMatchObject({ qian: '2000', iflx: 0 });
  expect([tab.auctions.selection.selected.length, tab.amountOf(named('b.com'))]).toEqual([1, '3000']);
  expect(sent('user_main/jj_list', 'gjz_cha')).toEqual(['', '', 'b.com']);
  await tab.auctions.refine({ status: '' });
  expect(tab.amountOf(named('b.com'))).toBe('2100');
});

test('if the server should bid while the user is offline, the app sends the budget shown for each auction', async () => {
  const { sandbox } = server;
  auctions('a.com', 'b.com', 'c.com');
  const wanted = { 'a.com': '500', 'b.com': '-1', 'c.com': '', 'gone.com': '' };
  const lxjjys = Object.entries(wanted).map(([ym, ys]) => ({ ym, ys }));
  const { logic } = openPage(OfflineBidCheckLogic, { lxjjys, isOpen: true });
  const said = mockDialogs(true);
  await logic.auctions.refresh();
  expect(said[0]).toMatch(/不能开启离线竞价<br>gone.com$/);
  const [a, b, c] = logic.auctions.all;
  expect([a, b, c].map((row) => logic.budgetOf(row!))).toEqual(['500', '900', '900']);
  logic.type('', b!);
  await logic.submit(true);
  expect(said.at(-1)).toBe('请输入预算金额');
  logic.type('800', b!);
  sandbox.injectFaults('user_main/set_jj_chujia', {}, { loseReply: true });
  await logic.submit(true);
  expect(sent('user_main/set_jj_chujia', 'id_ym', 'qian')).toEqual([
    '700000 500',
    '700002 800',
    '700004 900',
  ]);
  const { args } = await waitForPage(OperateResultLogic);
  expect([args.list.map(({ ym }) => ym), args.unknown?.map(({ ym }) => ym)]).toEqual([
    ['a.com', 'c.com'],
    ['b.com'],
  ]);
});

test('if the session has expired, a message says that the budgets of several auctions were not sent', async () => {
  auctions('a.com', 'b.com');
  const { logic } = openPage(OfflineBidCheckLogic, { lxjjys: [{ ym: 'a.com', ys: '500' }], isOpen: true });
  await logic.auctions.refresh();
  mockDialogs(true);
  server.sandbox.endSessions();
  await logic.submit(true);
  await expect.poll(() => server.toasts).toEqual(['登录已过期，本次操作未提交，请重新操作！']);
});

test('a typed budget of 0 is not replaced by the highest bid, and can not be sent', async () => {
  auctions('a.com', 'b.com');
  const { logic: form } = openPage(OfflineBidSetLogic, undefined);
  form.domains.setText('a.com|0\nb.com');
  void form.submit();
  const logic = await waitForPage(OfflineBidCheckLogic);
  await logic.auctions.refresh();
  const [a, b] = logic.auctions.all;
  expect([logic.budgetOf(a!), logic.budgetOf(b!)]).toEqual(['0', '900']);
  const said = mockDialogs(true);
  await logic.submit(true);
  expect([said, sent('user_main/set_jj_chujia', 'id_ym')]).toEqual([['请输入预算金额'], []]);
});

test('if the user sets a new budget on the page of an auction, the list shows this budget, even if the domain has two auctions', async () => {
  auctions('a.com', 'a.com');
  const { logic } = openPage(OfflineBidCheckLogic, { lxjjys: [{ ym: 'a.com', ys: '500' }], isOpen: true });
  await logic.auctions.refresh();
  const [budget, price] = [() => logic.budgetOf(logic.auctions.all[1]!), () => logic.auctions.all[1]!.qian];
  const { auctions: all } = server.sandbox.world;
  all.get(700_002)!.bids.push({ uid: RIVAL, price: 2000, at: 0 });
  ownBidChanged.publish('700002');
  await expect.poll(price).toBe('2000');
  expect(budget()).toBe('500');
  await setOfflineBid('700002', '3000');
  ownBidChanged.publish('700002');
  await expect.poll(budget).toBe('3000');
  expect(logic.auctions.all.map(({ id }) => id)).toEqual(['700000', '700002']);
});
