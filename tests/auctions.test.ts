import { beforeEach, expect, test, vi } from 'vitest';
import { bid } from '#/api/auctions/auctions';
import { Cancelled } from '#/base/failure';
import { ownBidChanged } from '#/base/topics';
import { stack } from '#/navigation';
import { WechatBindLogic } from '#/pages/account/wechat_bind_page';
import { AllAuctionsLogic } from '#/pages/auctions/all_auctions_page';
import { AuctionDetailLogic } from '#/pages/auctions/auction_detail_logic';
import { WechatReminderForm } from '#/pages/auctions/wechat_reminders';
import { isForeground } from '#/platform/device';
import { user } from '#/services/user';
import type { Auction } from '../sandbox/world';
import { flushTasks } from './desk';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();
beforeEach(async () => {
  await user.setSignedIn();
});

const RIVAL = 118_761;

/** Adds an auction that a rival leads with 1000. If its id is even, agents can also bid with a budget. */
function auction(ms = 3_600_000, id = 700_000): Auction {
  const bids = [{ uid: RIVAL, price: 1000, at: Date.now() }];
  const own = { id, domain: 'wanted.example', start: 100, step: 100, ends: Date.now() + ms, bids };
  server.sandbox.world.auctions.set(id, own);
  return own;
}

async function detail(of: Pick<Auction, 'id'>) {
  const { logic } = openPage(AuctionDetailLogic, String(of.id));
  await logic.refresh('init');
  return logic;
}
const bidsSent = () => server.sandbox.formsOf('p/chujia').map(({ jg }) => jg);

test('if the user closes the page of an auction while the app signs in, the bid is cancelled', async () => {
  const logic = await detail(auction(2500));
  const said = mockDialogs(true, true);
  user.isSignedIn = false;
  user.pendingSignIn = flushTasks().then(() => (user.isSignedIn = true));
  const bidding = logic.bid();
  stack.page!.close();
  await expect(bidding).rejects.toThrow(Cancelled);
  user.pendingSignIn = undefined;
  expect([said, bidsSent()]).toEqual([[], []]);
});

test('a user can win in the last seconds of an auction, even if a reply is lost', async () => {
  const { sandbox } = server;
  const wanted = auction(6000);
  const logic = await detail(wanted);
  mockDialogs(true, true);
  await logic.bid();
  expect([logic.auction.value!.iflx, logic.ownBid.amount]).toEqual([1, '1200']);

  wanted.bids.push({ uid: RIVAL, price: 1200, at: Date.now() });
  sandbox.injectFaults('p/get_xq', { loseReply: true });
  await logic.refresh('periodRefresh');
  expect(logic.auction.value!.iflx).toBe(1); // the reply was lost, so the page keeps the old data of the auction
  sandbox.messages.closeAll();
  await logic.refresh('periodRefresh');
  expect([logic.auction.value!.iflx, logic.ownBid.amount]).toEqual([0, '1300']);
  await logic.bid();
  expect(bidsSent()).toEqual(['1100', '1300']);
  await expect.poll(() => logic.isWon).toBe(true);
  const reasons = () => sandbox.formsOf('p/get_xq').map(({ reqWay }) => reqWay);
  await expect.poll(reasons).toContain('stopRefresh');
  await logic.refresh('pullRefresh');
  expect(reasons().join(' '), 'the closed auction reloads only once').toMatch(
    /chujia periodRefresh( waitEndRefresh)+ stopRefresh pullRefresh$/,
  );
  await expect.poll(() => sandbox.world.domains.get(wanted.domain)?.owner).toBe(sandbox.world.trader.uid);
  expect(sandbox.world.trader.movements[0]).toMatchObject({ domain: wanted.domain, amount: -130_000 });
});

test('if a request for the auction gets no reply, the auction still reloads at the end of its countdown', async () => {
  const { sandbox } = server;
  const wanted = auction();
  const logic = await detail(wanted);
  sandbox.injectFaults('p/get_xq', { silent: true });
  void logic.refresh('periodRefresh');
  await expect.poll(() => sandbox.formsOf('p/get_xq')).toHaveLength(2);
  wanted.bids.push({ uid: RIVAL, price: 1200, at: Date.now() });
  // Moves the clock to the end of the countdown, which starts the next load.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 3_600_000);
  await expect.poll(() => logic.auction.value!.qian).toBe('1200');
  clock.mockRestore();
});

test('if an auction ends while the app is in the background, the auction reloads only when the app returns', async () => {
  const { sandbox } = server;
  const logic = await detail(auction());
  const loads = () => sandbox.formsOf('p/get_xq').length;
  const before = loads();
  isForeground.value = false;
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 3_600_000);
  await expect.poll(() => logic.countdown.secondsLeft).toBe(0);
  clock.mockRestore();
  await flushTasks();
  expect([logic.auction.loading, loads()]).toEqual([undefined, before]);
  isForeground.value = true;
  await expect.poll(loads).toBe(before + 1);
});

test('an auction reloads when the app returns to the foreground, even if an older request is still running', async () => {
  const { sandbox } = server;
  const wanted = auction();
  const logic = await detail(wanted);
  sandbox.injectFaults('p/get_xq', { silent: true });
  for (const isSeen of [false, true]) isForeground.value = isSeen;
  await expect.poll(() => sandbox.formsOf('p/get_xq')).toHaveLength(2);
  wanted.bids.push({ uid: RIVAL, price: 1200, at: Date.now() });
  for (const isSeen of [false, true]) isForeground.value = isSeen;
  await expect.poll(() => logic.auction.value!.qian).toBe('1200');
});

test('if the price rises while the user confirms a bid, the bid is sent with the confirmed amount', async () => {
  const wanted = auction();
  const logic = await detail(wanted);
  let agree!: (yes: boolean) => void;
  const said = mockDialogs(new Promise<boolean>((answer) => (agree = answer)));
  const bidding = logic.bid();
  await expect.poll(() => said.length).toBe(1);
  wanted.bids.push({ uid: RIVAL, price: 1300, at: Date.now() });
  await logic.refresh('periodRefresh');
  expect(logic.ownBid.amount).toBe('1400');
  agree(true);
  await bidding;
  expect(said).toEqual([expect.stringContaining('1,100'), '出价不能低于当前最低出价1400元']);
  expect(bidsSent()).toEqual(['1100']);
});

test('if a bid gets no reply, the user can bid again only after the auction has reloaded', async () => {
  const { sandbox } = server;
  const wanted = auction();
  const logic = await detail(wanted);
  mockDialogs(true);
  let told = 0;
  ownBidChanged.subscribe(() => told++, logic.closeSignal);
  sandbox.injectFaults('p/chujia', { loseReply: true });
  const truth = sandbox.holdReply('p/get_xq');
  const bidding = logic.bid();
  bidding.catch(() => undefined);
  await truth.done;
  expect(logic.unsure).toBe('1100');
  const again = logic.bid();
  again.catch(() => undefined);
  truth.release();
  await expect(bidding).rejects.toThrow('操作结果未知');
  await expect(again).rejects.toThrow('操作结果未知');
  expect([bidsSent(), logic.unsure, logic.auction.value!.iflx, told]).toEqual([['1100'], undefined, 1, 1]);
  expect(server.alerts).toHaveLength(1);

  wanted.bids.push({ uid: RIVAL, price: 1200, at: Date.now() });
  await logic.refresh('periodRefresh');
  const question = vi.spyOn(server.screen, 'showConfirm');
  mockDialogs(true);
  await logic.bid();
  expect([bidsSent(), question.mock.calls], 'the result is known by now').toEqual([['1100', '1300'], []]);
});

test.each<[string, (logic: AuctionDetailLogic, loseBid: () => Promise<void>) => Promise<void>]>([
  [
    'is covered by another page',
    async (logic, loseBid) => {
      void stack.show('page', () => undefined);
      await loseBid();
      await logic.refresh('periodRefresh');
    },
  ],
  [
    'has loaded the auction before the bid',
    async (logic, loseBid) => {
      const old = server.sandbox.holdReply('p/get_xq');
      const loading = logic.refresh('periodRefresh');
      await old.done;
      await loseBid();
      old.release();
      await loading;
    },
  ],
])(
  'if a bid gets no reply, and the page of the auction %s, the next bid needs a confirmation',
  async (_, act) => {
    const { sandbox, screen } = server;
    sandbox.injectFaults('p/chujia', { loseReply: true });
    const { id } = auction();
    await act(await detail({ id }), () => expect(bid(String(id), '1300')).rejects.toThrow('操作结果未知'));
    await flushTasks();
    vi.spyOn(screen, 'showConfirm').mockResolvedValue(false);
    await expect(bid(String(id), '1300')).rejects.toThrow(Cancelled);
    expect(bidsSent()).toHaveLength(1);
  },
);

test('if a bid gets no reply while another page covers the auction, the user can bid again as soon as they come back', async () => {
  const { sandbox, screen } = server;
  const logic = await detail(auction());
  sandbox.injectFaults('p/chujia', { loseReply: true });
  mockDialogs(true, true);
  const bidding = logic.bid();
  void stack.show('page', () => undefined);
  await expect(bidding).rejects.toThrow('操作结果未知');
  // The covered page has already loaded the result. It loads again when it becomes visible, but this takes long.
  sandbox.injectFaults('p/get_xq', { silent: true });
  stack.page!.close();
  await flushTasks();
  const question = vi.spyOn(screen, 'showConfirm');
  await logic.bid();
  expect([bidsSent(), question.mock.calls]).toEqual([['1100', '1200'], []]);
});

test('a typed bid that has become too low is raised only after the user has stopped typing', async () => {
  const wanted = auction();
  const logic = await detail(wanted);
  logic.ownBid.type('1500');
  expect(logic.ownBid.frozen).toBe(150);
  wanted.bids.push({ uid: RIVAL, price: 1400, at: Date.now() });
  await logic.refresh('periodRefresh');
  expect(logic.ownBid.amount).toBe('1500');
  wanted.bids.push({ uid: RIVAL, price: 1800, at: Date.now() });
  await logic.refresh('periodRefresh');
  expect(logic.ownBid.amount).toBe('1500'); // not raised yet, because the user may still be typing
  const later = performance.now() + 60_000;
  vi.spyOn(performance, 'now').mockReturnValue(later);
  await logic.refresh('periodRefresh');
  expect(logic.ownBid.amount).toBe('1900');
  const said = mockDialogs();
  logic.ownBid.step(false);
  expect([logic.ownBid.amount, said]).toEqual(['1900', ['出价不能低于最低出价价格']]);
  logic.ownBid.type('1800');
  await logic.bid();
  expect(bidsSent()).toEqual([]);
});

test('agents can bid with a budget instead of a fixed amount', async () => {
  const { sandbox } = server;
  sandbox.world.trader.isAgent = true;
  await user.refreshOverview({ login: true });
  const logic = await detail(auction());
  logic.ownBid.turnTo('actual_paid');
  expect(logic.ownBid.amount).toBe('990');
  const said = mockDialogs(true, true);
  await logic.bid();
  expect(logic.auction.value!.iflx, 'the proposed budget is enough to lead').toBe(1);
  said.length = 0;
  logic.ownBid.type('1300');
  await logic.bid();
  expect(sandbox.formsOf('p/chujia')[1]).toMatchObject({ jg: '1300', ifsjchu: '1' });
  expect(said[0]).toContain('最高预算<font color="var(--error)"><b>1,300</b></font>元');
  logic.ownBid.turnTo('proxy');
  logic.ownBid.turnTo('actual_paid');
  expect(logic.ownBid.amount).not.toBe('1300');

  const closed = await detail(auction(3_600_000, 700_002));
  expect([closed.auction.value!.yd, closed.ownBid.canSwitch]).toEqual([0, false]);
  const asked = mockDialogs(true, false);
  await closed.bid();
  expect([asked[0]!.includes('直接扣除'), asked[1]!.includes('冻结'), bidsSent().length]).toEqual([
    true,
    true,
    2,
  ]);
});

test('if the user wants the server to bid while they are away, they must enter a budget above 0', async () => {
  const logic = await detail(auction());
  const said = mockDialogs('', '0', '800');
  await logic.changeBudget();
  expect(said.filter((text) => text === '请输入最高预算')).toHaveLength(2);
  expect(server.sandbox.formsOf('user_main/set_jj_chujia').map(({ qian }) => qian)).toEqual(['800']);
});

test('the right to bid that a user buys on the page of an auction also appears in the list', async () => {
  const wanted = auction(3_600_000, 700_002);
  const { logic } = openPage(AllAuctionsLogic, undefined);
  await logic.auctions.search({ gjz_cha: wanted.domain });
  const right = () => logic.auctions.all.map(({ yd }) => yd);
  expect(right()).toEqual([0]);
  mockDialogs(true, true);
  await (await detail(wanted)).bid();
  await expect.poll(right).toEqual([1]);
});

test('if an auction no longer exists, its page is replaced by the list of auctions', async () => {
  const { sandbox } = server;
  const wanted = auction();
  const logic = await detail(wanted);
  const { left } = openPage(AllAuctionsLogic, undefined);
  const said = mockDialogs(true);
  sandbox.injectFaults('p/chujia', { loseReply: true });
  sandbox.injectFaults('p/get_xq', { refuse: '竞价信息不存在' });
  await expect(logic.bid(), 'the auction is gone: result unknown').rejects.toThrow('操作结果未知');
  sandbox.world.auctions.clear();
  await logic.refresh('periodRefresh');
  expect(said.slice(1)).toEqual(['竞价信息不存在']);
  expect(stack.entries).toHaveLength(2);
  stack.back();
  await left;
  await waitForPage(AllAuctionsLogic);
  expect(stack.entries).toHaveLength(1);
});

test("the user can't save WeChat reminders while the possible reminders are unknown", async () => {
  const wanted = auction();
  const about = { id: String(wanted.id), ym: wanted.domain, jssj: '' };
  const form = new WechatReminderForm(await detail(wanted), { auction: about, onSaved: () => undefined });
  server.sandbox.injectFaults('user_main/get_jjtx', { body: '{"code":1,"data":[]}' });
  await form.options.refresh();
  await form.submit();
  expect([form.options.failure, server.sandbox.formsOf('user_main/add_jjtx_pl')]).toEqual([undefined, []]);
});

test('if the user binds WeChat while setting a reminder, the sheet says so at once, and the selected times stay selected', async () => {
  const wanted = auction();
  const about = { id: String(wanted.id), ym: wanted.domain, jssj: '' };
  const form = new WechatReminderForm(await detail(wanted), { auction: about, onSaved: () => undefined });
  await Promise.all([form.options.refresh(), form.account.refresh()]);
  form.toggle(form.options.current!.wx_10!);
  expect(form.account.value?.wxrz).toBe(0);
  const binding = form.bind();
  const page = await waitForPage(WechatBindLogic);
  page.code = '123456';
  await page.submit();
  const reloaded = server.sandbox.holdReply('user_main/get_jjtx');
  const account = server.sandbox.holdReply('user_main/u_info');
  stack.back();
  await account.done;
  expect(form.account.value?.wxrz).toBe(1);
  account.release();
  await binding;
  await reloaded.done;
  reloaded.release();
  await expect.poll(() => form.options.isRefreshing).toBe(false);
  server.sandbox.injectFaults('user_main/add_jjtx_pl', { refuse: '请稍后再试' });
  await form.submit();
  await form.submit();
  const chosen = { 'lx[0]': 'wx_10' };
  expect(server.sandbox.formsOf('user_main/add_jjtx_pl')).toMatchObject([chosen, chosen]);
});
