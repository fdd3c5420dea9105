import { beforeEach, expect, test, vi } from 'vitest';
import { buyListing } from '#/api/market/buying';
import { Listing as AppListing } from '#/api/market/listings';
import { Cancelled, Failure } from '#/base/failure';
import {
  accountChanged,
  batchEndedInBackground,
  type BatchProgress,
  listingsBought,
  myDomainsChanged,
} from '#/base/topics';
import { open, stack } from '#/navigation';
import { recharge } from '#/pages/funds/routes';
import { AllListingsLogic } from '#/pages/market/all_listings_page';
import { BuyConfirmLogic } from '#/pages/market/buy_confirm_logic';
import { BuyDomainsLogic } from '#/pages/market/buy_domains_page';
import { BuyResultLogic } from '#/pages/market/buy_result_page';
import { FixedPriceMarketLogic } from '#/pages/market/fixed_price_market_page';
import { PurchaseListManageLogic } from '#/pages/market/purchase_list_manage_page';
import { buyResult } from '#/pages/market/routes';
import { BatchOfferLogic } from '#/pages/offers/batch_offer_page';
import { BatchOfferResultLogic } from '#/pages/offers/batch_offer_result_page';
import { syncListings, toggleFollowed } from '#/services/listing_sync';
import { purchaseList } from '#/services/purchase_list';
import { user } from '#/services/user';
import { PagedList } from '#/state';
import { storedPurchaseList } from '#/storage';
import type { Listing } from '../sandbox/world';
import { mockDialogs } from './mock_dialogs';
import { openPage, PAGE, waitForPage } from './open_page';
import { rememberSignIn } from './remember_sign_in';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();
beforeEach(async () => {
  user.isSignedIn = true;
  await rememberSignIn(server.sandbox);
  server.sandbox.world.trader.balance = 1e10;
  await purchaseList.refresh();
  await purchaseList.remove(...(purchaseList.value ?? []).map(({ id }) => String(id)));
});

/** Returns listings of other sellers, renamed to `buy0.example`, `buy1.example` and so on. */
function listings(count: number): readonly Listing[] {
  const { world } = server.sandbox;
  const others = [...world.listings.values()].filter(
    ({ state, seller }) => state === 'on sale' && seller !== world.trader.uid,
  );
  return others.slice(0, count).map((listing, i) => {
    const name = `buy${i}.example`;
    world.add({ name, owner: listing.seller });
    return Object.assign(listing, { domain: name, hidden: false, price: 100 + i });
  });
}
const putAside = (all: readonly Listing[]) =>
  purchaseList.add(
    ...all.map(({ id, domain: ym, price }) => AppListing.parse({ id, ym, jg: String(price) })),
  );
const idsOf = (all: readonly Listing[]) => all.map(({ id }) => String(id));

/** Opens the confirmation for these listings, waits until it has loaded, and gives the consent. */
async function confirmation(list: readonly string[], names?: readonly string[]): Promise<BuyConfirmLogic> {
  const { logic } = openPage(BuyConfirmLogic, { list, key: 'id' as const, names });
  await logic.order.refresh();
  logic.consent.isGiven = true;
  return logic;
}

/** Returns the result page once `count` purchases have ended. */
async function resultOf(count: number): Promise<BuyResultLogic> {
  const logic = await waitForPage(BuyResultLogic);
  await expect.poll(() => logic.run.finished.length).toBe(count);
  return logic;
}

test('60 listings are each bought once, at the price that the user has confirmed', async () => {
  const { sandbox } = server;
  const all = listings(60);
  await putAside(all);
  const { listings: aside, offers } = openPage(PurchaseListManageLogic, undefined).logic;
  await offers.refresh();
  const confirm = await confirmation(aside.rows.map(({ id }) => id));
  expect(confirm.total).toBe(60 * 100 + (59 * 60) / 2);
  const [dearer, gone] = all as [Listing, Listing];
  dearer.price = 5000;
  gone.state = 'taken off';

  const unlocked = sandbox.holdReply('main/if_mmbh');
  const buying = [confirm.buy(), confirm.buy()];
  await unlocked.done;
  expect(sandbox.formsOf('ykj/buy')).toEqual([]);
  sandbox.injectFaults('ykj/buy', { loseReply: true });
  unlocked.release();
  await Promise.all(buying);
  const result = await resultOf(60);
  const { run } = result;
  expect([run.succeeded.length, run.unfinished.length, run.unknown.length]).toEqual([57, 2, 1]);
  const sent = sandbox.formsOf('ykj/buy');
  expect([sent.length, new Set(sent.map(({ id }) => id)).size]).toEqual([60, 60]);
  await expect.poll(() => storedPurchaseList.getList(AppListing)).toHaveLength(3);

  await run.send();
  expect(dearer.state, 'the user has not confirmed the new price').toBe('on sale');
  await run.retry(...result.asking);
  expect([dearer.state, sandbox.formsOf('ykj/buy').at(-1)]).toMatchObject([
    'sold',
    { id: String(dearer.id), jg: '5000', tongyi: '1' },
  ]);

  // The reload removes the listing whose purchase got no reply, and the listing that is no longer on sale.
  await openPage(PurchaseListManageLogic, undefined).logic.offers.refresh();
  expect(await storedPurchaseList.getList(AppListing)).toHaveLength(0);
  const names = ['buy0.example', 'b***.example', 'buy2.example'];
  expect((await confirmation(idsOf(all.slice(0, 3)), names)).order.value).toMatchObject({
    listings: [],
    leftOut: names,
  });
});

test.each([undefined, 0, '0.00', '--'])(
  'if the price of a listing has changed, the user must confirm the new price, even if the question of the server contains the price %j',
  async (qian) => {
    const { sandbox } = server;
    const [listing] = listings(1) as [Listing];
    const { rows: list } = (await confirmation(idsOf([listing]))).listings;
    listing.price = 5000;
    const asks = { body: JSON.stringify({ code: -1, msg: '价格已改变', id: listing.id, ty: '1', qian }) };
    sandbox.injectFaults('ykj/buy', asks, asks);
    sandbox.injectFaults('ykj/get_buyinfo', { refuse: '系统繁忙' });
    const { logic, opened } = openPage(BuyResultLogic, { list });
    await opened;
    expect(logic.asking, 'the current price is unknown').toEqual([]);
    await logic.run.retry(...logic.run.unfinished);
    expect(logic.asking.map(({ result }) => result!.qian)).toEqual(['5000']);
    await logic.run.retry(...logic.asking);
    expect(sandbox.formsOf('ykj/buy').map(({ jg, tongyi }) => [jg, tongyi])).toEqual([
      ['100', '0'],
      ['100', '0'],
      ['5000', '1'],
    ]);
    expect(listing.state).toBe('sold');
  },
);

test('a listing without a price is left out of a purchase', async () => {
  const { sandbox } = server;
  const [priced, unpriced] = listings(2) as [Listing, Listing];
  const data = [
    { id: priced.id, ym: priced.domain, qian: '100' },
    { id: unpriced.id, ym: unpriced.domain },
  ];
  sandbox.injectFaults('ykj/get_buyinfo', { body: JSON.stringify({ code: 1, data }) });
  const confirm = await confirmation(idsOf([priced, unpriced]));
  expect(confirm.total).toBe(100);
  await confirm.buy();
  await resultOf(1);
  expect([priced.state, unpriced.state]).toEqual(['sold', 'on sale']);
});

test('if the server returns no list for some listings, they are left out of a purchase, and the others can be bought', async () => {
  const all = listings(51);
  server.sandbox.injectFaults('ykj/get_buyinfo', { body: '{"code":1,"msg":""}' });
  const { order } = await confirmation(idsOf(all));
  expect(order.value).toMatchObject({
    listings: [{ id: String(all[50]!.id) }],
    leftOut: idsOf(all.slice(0, 50)),
  });
});

test('purchases continue after their page is closed, but stop if the account changes', async () => {
  const { sandbox } = server;
  const told: BatchProgress[] = [];
  const end = new AbortController();
  batchEndedInBackground.subscribe((progress) => told.push(progress), end.signal);
  const buy = async (all: readonly Listing[]) => {
    const held = sandbox.holdReply('ykj/buy');
    const rows = (await confirmation(idsOf(all))).listings.rows;
    const { logic } = openPage(BuyResultLogic, { list: rows });
    await held.done;
    return { logic, held };
  };
  const [first, second] = [listings(30).slice(0, 12), listings(30).slice(12)];
  const left = await buy(first);
  stack.back();
  left.held.release();
  await expect.poll(() => told).toMatchObject([{ all: { length: 12 }, done: { length: 12 } }]);

  const other = await buy(second);
  accountChanged.publish();
  other.held.release();
  await expect.poll(() => other.logic.run.isRunning).toBe(false);
  const { succeeded, unfinished } = other.logic.run;
  expect(succeeded.length + unfinished.length).toBe(18);
  expect(unfinished.length).toBeGreaterThan(0);
  await other.logic.run.send();
  expect(second.filter(({ state }) => state === 'sold')).toHaveLength(succeeded.length);
  end.abort();
});

test('if the user goes back while the code of the page that buys listings is loading, nothing is bought, and the app says so', async () => {
  const told: BatchProgress[] = [];
  const end = new AbortController();
  batchEndedInBackground.subscribe((progress) => told.push(progress), end.signal);
  const { rows: list } = (await confirmation(idsOf(listings(2)))).listings;
  const code = await buyResult.load();
  let finish!: () => void;
  const loading = new Promise<typeof code>((done) => (finish = () => done(code)));
  vi.spyOn(buyResult, 'load').mockReturnValueOnce(loading);
  void open(buyResult, { list });
  stack.back();
  finish();
  await expect.poll(() => told).toMatchObject([{ all: { length: 2 }, unsent: { length: 2 } }]);
  expect(server.sandbox.formsOf('ykj/buy')).toEqual([]);
  end.abort();
});

test('if two listings have the same masked name, such as "a***.com", each keeps its own price, selection and follow mark', async () => {
  const { sandbox } = server;
  const [one, two] = listings(2) as [Listing, Listing];
  two.price = 900;
  const hidden = (listing: Listing) => ({ id: listing.id, ym: 'a***.com', jg: String(listing.price) });
  await purchaseList.add(AppListing.parse(hidden(one)), AppListing.parse(hidden(two)));
  const named = [one, two].map((listing) => ({ ...hidden(listing), qian: listing.price }));
  sandbox.injectFaults('ykj/get_buyinfo', { body: JSON.stringify({ code: 1, msg: '', data: named }) });
  const { logic } = openPage(PurchaseListManageLogic, undefined);
  await logic.offers.refresh();
  const { listings: aside } = logic;
  const prices = () => new Map(aside.rows.map(({ id, qian }) => [id, qian]));
  const both = new Map([one, two].map(({ id, price }) => [String(id), String(price)]));
  expect(prices()).toEqual(both);
  aside.selection.toggle(aside.rows.find(({ id }) => id === String(one.id))!);
  expect(logic.total).toBe(100);

  two.state = 'sold';
  await logic.offers.refresh();
  expect([...prices()]).toEqual([[String(one.id), '100']]);

  const rows = [one, two].map((listing) => AppListing.parse({ ...hidden(listing), gz: 0 }));
  const market = new PagedList<AppListing, undefined>({ rows, key: ({ id }) => String(id) });
  syncListings(market, logic.closeSignal);
  await toggleFollowed(PAGE, rows[1]!);
  expect(market.rows.map(({ gz }) => gz)).toEqual([0, 1]);
});

test('the purchase list still finds a listing that has a new id', async () => {
  const { sandbox } = server;
  const all = listings(55);
  await putAside(all);
  const { logic } = openPage(PurchaseListManageLogic, undefined);
  sandbox.injectFaults('ykj/get_buyinfo', {}, { body: '{"code":1,"msg":""}' });
  await logic.offers.refresh();
  expect([logic.offers.failed, logic.listings.rows.length]).toEqual(['all', 55]);

  const [moved, sold] = all as [Listing, Listing];
  const { listings: known } = sandbox.world;
  known.delete(moved.id);
  known.set(999_999, { ...moved, id: 999_999, price: 7 });
  sold.state = 'sold';
  await logic.offers.refresh();
  const rows = logic.listings.rows.filter(({ ym }) => [moved.domain, sold.domain].includes(ym));
  expect(rows).toMatchObject([{ id: '999999', qian: '7' }]);
  expect([purchaseList.has(999_999), purchaseList.has(moved.id), purchaseList.count]).toEqual([
    true,
    false,
    54,
  ]);
  expect(sandbox.formsOf('ykj/get_buyinfo').map((form) => 'ym[49]' in form)).toEqual([
    true,
    false,
    true,
    false,
  ]);
});

test('if the user has to recharge before a purchase, nothing is bought until the next tap', async () => {
  const { sandbox } = server;
  const { trader } = sandbox.world;
  Object.assign(trader, { frozen: 0, balance: 9950 });
  const all = listings(1);
  const confirm = await confirmation(idsOf(all));
  expect(confirm.missing).toBe(0.5);

  const said = mockDialogs(true, true, true);
  const comeBackWith = async (balance: number) => {
    await expect.poll(() => stack.page!.path).toBe(recharge.path);
    trader.balance = balance;
    stack.back();
  };
  const buying = confirm.buy();
  await comeBackWith(9950);
  await expect.poll(() => said).toHaveLength(2);
  await comeBackWith(20_000);
  await buying;
  const question = '您是否已完成充值？';
  expect(said).toEqual([question, '您的余额不足，请充值再继续操作，是否充值？', question]);
  expect([confirm.missing, sandbox.formsOf('ykj/buy')]).toEqual([0, []]);

  const body = { code: 1, data: [{ id: all[0]!.id, ym: 'a.example', qian: '面议' }] };
  sandbox.injectFaults('ykj/get_buyinfo', { body: JSON.stringify(body) });
  await confirm.order.refresh();
  await confirm.buy();
  expect([said.at(-1), stack.page!.path]).toEqual(['暂未获取到价格，请稍后再试！', '']);
});

test('after a recharge, the app loads the new balance before it decides whether the user must recharge again', async () => {
  const { sandbox } = server;
  const { trader } = sandbox.world;
  Object.assign(trader, { frozen: 0, balance: 0 });
  const confirm = await confirmation(idsOf(listings(1)));
  mockDialogs(true);
  const buying = confirm.buy();
  await expect.poll(() => stack.page!.path).toBe(recharge.path);
  trader.balance = 20_000;
  sandbox.injectFaults('user_zh/get_yue', { loseReply: true });
  stack.back();
  await expect(buying).rejects.toThrow(Failure);

  await confirm.buy();
  expect([confirm.missing, stack.page!.path]).toEqual([0, buyResult.path]);
});

test('if the user closes the confirmation page early, the purchase is cancelled, and no further question appears', async () => {
  const { sandbox } = server;
  const ids = idsOf(listings(1));
  const asked = sandbox.holdReply('main/if_mmbh');
  const buying = (await confirmation(ids)).buy();
  await asked.done;
  stack.close(() => true);
  asked.release();
  await expect(buying).rejects.toThrow(Cancelled);

  sandbox.world.trader.balance = 0;
  const said = mockDialogs();
  const confirm = await confirmation(ids);
  const recharging = confirm.buy();
  await expect.poll(() => stack.page!.path).toBe(recharge.path);
  stack.close(() => true);
  await expect(recharging).rejects.toThrow(Cancelled);
  expect([said, sandbox.formsOf('ykj/buy')]).toEqual([[], []]);
});

test('after a purchase, the form no longer contains the domain, even if the server writes it in Punycode', async () => {
  const [listing] = listings(1) as [Listing];
  const name = 'xn--fiq228c.example';
  server.sandbox.world.add({ name, owner: listing.seller });
  Object.assign(listing, { domain: name });
  const { logic: form } = openPage(BuyDomainsLogic, { list: ['中文.example', 'other.example'], key: 'ym' });
  await buyListing(String(listing.id), String(listing.price));
  expect(form.domains.all).toEqual(['other.example']);
});

test("if a purchase gets no reply, the list of the user's domains reloads", async () => {
  const { sandbox } = server;
  const end = new AbortController();
  const news: unknown[] = [];
  myDomainsChanged.subscribe(() => news.push(1), end.signal);
  const { rows } = (await confirmation(idsOf(listings(1)))).listings;
  sandbox.injectFaults('ykj/buy', { loseReply: true });
  await openPage(BuyResultLogic, { list: rows }).opened;
  end.abort();
  expect(news).toHaveLength(1);
});

test('typed offers are checked, and sent to the sellers in batches of five, each with its remark', async () => {
  const { sandbox } = server;
  const all = listings(12).map((listing) => Object.assign(listing, { price: 1000 }));
  const lines = all.map(({ domain }, i) => `${domain}｜${i === 0 ? 2000 : 800}|诚意,速回`);
  const form = openPage(BuyDomainsLogic, {
    list: [...lines, `${all[0]!.domain}|900`],
    key: 'ym' as const,
  }).logic;
  const said = mockDialogs(true);
  await form.submit();
  form.bargains = true;
  void form.submit();
  expect(said.at(-1)).toContain('域名格式不正确');

  const logic = await waitForPage(BatchOfferLogic);
  await logic.listings.refresh();
  const { selection } = logic.listings;
  expect(selection.selected.map(({ qianlb }) => qianlb)).toEqual(['2000', ...Array<string>(11).fill('800')]);
  sandbox.injectFaults('ykj/pl_addkj', {}, { loseReply: true });
  void logic.submit(selection.selected);
  const result = await waitForPage(BatchOfferResultLogic);
  const { run } = result;
  await expect.poll(() => run.finished.length).toBe(12);
  const { direct } = result;
  expect([run.succeeded.length, direct.length, run.unknown.length]).toEqual([6, 1, 5]);
  const sent = sandbox.formsOf('ykj/pl_addkj');
  expect(sent.map(({ ymlb, ty }) => [ymlb!.split(',').length, ty])).toEqual([
    [5, '1'],
    [5, '1'],
    [2, '1'],
  ]);
  expect(sent[2]!.smlb).toBe('诚意，速回,诚意，速回');

  // An earlier offer is replaced only after the user has agreed.
  const [lost] = run.unknown;
  await run.retry(lost!);
  const asks = () => run.outcomes.find(({ id }) => id === lost!.id)!;
  expect(asks().result?.ty).toBe('2');
  await run.retry(asks());
  expect([asks().result?.code, sandbox.formsOf('ykj/pl_addkj').at(-1)]).toMatchObject([
    1,
    { ty: '2', smlb: '诚意，速回' },
  ]);

  listingsBought.publish([direct[0]!.item.id]);
  expect(run.outcomes).toHaveLength(11);
});

test('if the user follows many listings at once, a message names the listings that failed', async () => {
  const { sandbox } = server;
  const known = listings(25);
  const { listings: all } = sandbox.world;
  for (const id of all.keys()) if (!known.some((listing) => listing.id === id)) all.delete(id);
  const { logic } = openPage(AllListingsLogic, {});
  const { listings: begun } = openPage(FixedPriceMarketLogic, undefined).logic;
  await Promise.all([logic.listings.refresh(), begun.refresh()]);

  sandbox.injectFaults('ykj/add_gz', { loseRequest: true }, { refuse: '已达上限' });
  const said = mockDialogs('批量关注', true);
  await logic.chooseOperation(logic.listings.rows);
  const rows = logic.listings.rows.filter(({ gz }) => gz === 0);
  const names = rows.map(({ ym }) => ym).join('、');
  expect([rows.length, said.at(-1)]).toEqual([2, `以下域名：${names}关注失败，请稍后重试！`]);
  expect(begun.rows.map(({ gz }) => gz)).toEqual(logic.listings.rows.slice(0, 15).map(({ gz }) => gz));
});
