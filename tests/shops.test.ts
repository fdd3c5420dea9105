import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { collectShop } from '#/api/shops/shops';
import { stack } from '#/navigation';
import { AllListingsLogic } from '#/pages/market/all_listings_page';
import { CollectedShopListLogic } from '#/pages/shops/collected_shop_list_page';
import { ORDERS, ShopHomeLogic } from '#/pages/shops/shop_home_logic';
import { ShopSearchLogic } from '#/pages/shops/shop_search_page';
import { ShopSettingLogic } from '#/pages/shops/shop_setting_logic';
import { ShopSignLogic } from '#/pages/shops/shop_sign_page';
import { user } from '#/services/user';
import * as screen from '#/ui/basic/screen';
import type { Sandbox } from '../sandbox/sandbox';
import type { Listing } from '../sandbox/world';
import { openSandboxDevice, signIn } from './device';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';

let sandbox: Sandbox;
let toasts: readonly string[];
beforeEach(async () => {
  ({ sandbox, toasts } = await openSandboxDevice());
  await signIn();
  user.isSignedIn = true;
});
afterEach(() => {
  stack.close(() => true);
  sandbox.stop();
});

test('if two shops are open, each keeps its own domains, sort order and favourite mark', async () => {
  const [one, other] = [...new Set([...sandbox.world.listings.values()].map(({ seller }) => seller))];
  const below = openPage(ShopHomeLogic, { dpid: String(one) }).logic;
  await below.listings.refresh();
  const above = openPage(ShopHomeLogic, { dpid: String(other) }).logic;
  await above.listings.refresh();
  await above.sort({ code: '3', label: '域名价格', title: '域名价格' });
  const sellers = (logic: ShopHomeLogic) => [...new Set(logic.listings.rows.map(({ mjid }) => mjid))];
  expect([sellers(below), sellers(above)]).toEqual([[String(one)], [String(other)]]);
  const prices = above.listings.rows.map(({ jg }) => Number(jg));
  expect(prices).toEqual(prices.toSorted((a, b) => a - b));
  await above.toggleCollect();
  expect([above.shop.value!.data!.sc, below.shop.value!.data!.sc]).toEqual([1, 0]);
});

test('a shop loads its domains in each of its sort orders', async () => {
  const [{ seller }] = [...sandbox.world.listings.values()] as [Listing];
  const { logic } = openPage(ShopHomeLogic, { dpid: String(seller) });
  for (const order of ORDERS) {
    await logic.sort(order);
    expect([order.label, logic.listings.failed]).toEqual([order.label, undefined]);
  }
  expect(logic.listings.rows.length).toBeGreaterThan(0);
});

test('when a shop loads after a lost connection, its domains load, too', async () => {
  const { seller } = sandbox.world.listings.values().next().value!;
  const { logic } = openPage(ShopHomeLogic, { dpid: String(seller) });
  sandbox.injectFaults('ykj/get_dpinfo', { loseRequest: true });
  await logic.listings.refresh();
  expect(logic.listings.failed).toBe('all');
  await logic.shop.refresh();
  await expect.poll(() => logic.listings.rows.length).toBeGreaterThan(0);
});

test("if the seller's id is hidden, the app uses the web address of the shop to load its domains", async () => {
  const { seller } = sandbox.world.listings.values().next().value!;
  const { logic } = openPage(ShopHomeLogic, { dpid: '***', dpurl: `https://sandbox.example/shop/${seller}` });
  await logic.listings.refresh();
  expect(new Set(logic.listings.rows.map(({ mjid }) => mjid))).toEqual(new Set([String(seller)]));
  expect([logic.shop.value!.data, sandbox.formsOf('ykj/get_dpinfo')]).toEqual([null, []]);
});

test('a search in a shop stays in this shop, even after its filter is reset', async () => {
  const { seller } = sandbox.world.listings.values().next().value!;
  const { logic } = openPage(ShopSearchLogic, { tao: String(seller), jgpx: '0' });
  void logic.doSearch('a');
  const found = await waitForPage(AllListingsLogic);
  await found.listings.refresh();
  expect(found.filter.map).toEqual({ gjz_cha: 'a', tao: String(seller) });
  mockDialogs(true);
  await found.filter.reset();
  expect(found.filter.map).toEqual({ tao: String(seller) });
});

test('if the user closes the page before the reply to a new shop contract, no other page opens', async () => {
  const { logic, left } = openPage(ShopSignLogic, undefined);
  await logic.contract.refresh();
  logic.yqm = '2139';
  logic.consent.isGiven = true;
  mockDialogs(true);
  const late = sandbox.holdReply('user_main/sq_ktdp');
  const signing = logic.submit();
  await late.done;
  logic.close();
  await left;
  openPage(ShopSearchLogic, { tao: '1' }, '/app/shop/search');
  late.release();
  await signing;
  expect(stack.entries.map(({ path }) => path)).toEqual(['/app/shop/search']);
});

test('if a shop does not exist, its page shows a message and closes', async () => {
  const said = mockDialogs();
  const { logic, left } = openPage(ShopHomeLogic, { dpid: '1' });
  await logic.shop.refresh();
  await left;
  expect(said).toEqual(['该店铺不存在或已关闭']);
});

test('two taps pay for a shop contract only once', async () => {
  const { trader, listings } = sandbox.world;
  const { logic: sign } = openPage(ShopSignLogic, undefined);
  await sign.contract.refresh();
  sign.yqm = '2139';
  sign.consent.isGiven = true;
  mockDialogs(true);
  const before = trader.balance;
  await Promise.all([sign.submit(), sign.submit()]);
  expect(before - trader.balance).toBe(30_000);

  const { logic } = openPage(ShopSettingLogic, undefined);
  await logic.shop.refresh();
  logic.shop.change({ dpmc: '沙盒精品', dplogo: 'https://sandbox.example/1.png', kjbl: '' });
  mockDialogs(true);
  await logic.save();
  await logic.shop.refresh();
  logic.shop.reset();
  expect([logic.shop.current!.dpmc, logic.shop.current!.kjbl]).toEqual(['沙盒精品', '']);

  const onSale = () =>
    [...listings.values()].filter(({ seller, state }) => seller === trader.uid && state === 'on sale');
  const guaranteed = onSale().filter(({ id }) => id % 10 === 0);
  sandbox.injectFaults('user_ym/ykj_xia', { refuse: '网络繁忙' });
  mockDialogs('不再出售', true, false);
  const covers: (() => string)[] = [];
  const covered: typeof screen.withLoading = (text, job) => {
    if (typeof text === 'function') covers.push(text);
    return job;
  };
  vi.spyOn(screen as Record<string, unknown>, 'withLoading', 'get').mockReturnValue(covered);
  const second = sandbox.holdReply('user_ym/ykj_xia');
  const closing = logic.closeShop();
  await second.done;
  const percent = Math.ceil(100 / onSale().length);
  expect(covers.map((text) => text())).toEqual([`继续处理中 当前进度 ${percent}%，\n成功0个，失败1个`]);
  second.release();
  await closing;
  expect(onSale()).toHaveLength(guaranteed.length + 1);
  for (const { id } of guaranteed) listings.delete(id);
  mockDialogs('不再出售', true, true);
  await logic.closeShop();
  expect([onSale(), logic.shop.value!.zt]).toEqual([[], 1]);
});

test('if the price of a shop contract is unknown, the contract can still be signed', async () => {
  const data = { qylx: { 1: '个人签约' }, smxx: { hm: '王' }, skzhxx: { kfyqm: '2139' } };
  sandbox.injectFaults('user_main/v_qydp', { body: JSON.stringify({ code: 1, data }) });
  const { logic } = openPage(ShopSignLogic, undefined);
  await logic.contract.refresh();
  logic.consent.isGiven = true;
  const sent = sandbox.formsOf('user_main/sq_ktdp').length;
  mockDialogs(true);
  await logic.submit();
  expect(sandbox.formsOf('user_main/sq_ktdp')).toHaveLength(sent + 1);
});

test("if the server doesn't say what a shop hides, saving its settings warns that all facts become public", async () => {
  const { logic } = openPage(ShopSettingLogic, undefined);
  const load = (settings: object) => {
    const data = { kai: 1, zt: 0, dpmc: '店', dplogo: 'https://sandbox.example/1.png', ...settings };
    sandbox.injectFaults('user_ym/dianpu_info', { body: JSON.stringify({ code: 1, data }) });
    return logic.shop.refresh();
  };
  await load({});
  const said = mockDialogs(false);
  await logic.save();
  expect(said).toEqual([expect.stringContaining('都将公开')]);
  expect(sandbox.formsOf('user_ym/dianpu_edit')).toEqual([]);

  await load({ sfkf: 1, dpycsz: { mjid: '1' } });
  await load({ sfkf: 1 }); // the last known facts stay hidden
  logic.shop.change({ dpmc: '新店' });
  mockDialogs(true);
  await logic.save();
  expect(sandbox.formsOf('user_ym/dianpu_edit')).toMatchObject([
    { dpmc: '新店', sfkf: '1', dxtx: '', px: '0', 'szyc[5]': '6' },
  ]);
});

test("if some of the selected favourite shops can't be removed, a message appears, and these shops stay in the list", async () => {
  const sellers = [...new Set([...sandbox.world.listings.values()].map(({ seller }) => seller))].slice(0, 4);
  for (const seller of sellers) await collectShop(String(seller));
  const { logic } = openPage(CollectedShopListLogic, undefined);
  await logic.shops.refresh();
  const all = logic.shops.rows;
  sandbox.injectFaults('ykj/dianpu_qxsc', { refuse: '请稍后' }, {}, { refuse: '系统繁忙' });
  const said = mockDialogs('批量取消');
  await logic.chooseOperation(all);
  expect([said.slice(1), toasts]).toEqual([['清空失败，请重试'], []]);
  expect(logic.shops.rows).toHaveLength(2);

  sandbox.injectFaults('ykj/dianpu_qxsc', { refuse: '请稍后' }, { refuse: '系统繁忙' });
  const saidOfAll = mockDialogs('批量取消');
  await logic.chooseOperation(logic.shops.rows);
  expect([saidOfAll.slice(1), toasts]).toEqual([['清空失败，请重试'], []]);
});
