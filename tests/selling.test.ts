import { expect, onTestFinished, test } from 'vitest';
import { ListingDraft, LONG_SELL } from '#/api/selling/publish';
import { stack } from '#/navigation';
import { retryPolicy } from '#/network/retry';
import { ReleaseDomainsLogic } from '#/pages/auction_releases/release_domains_page';
import { GroupManageLogic } from '#/pages/portfolio/group_manage_page';
import { ListingDraftsLogic } from '#/pages/selling/listing_drafts_logic';
import { ListingEditLogic } from '#/pages/selling/listing_edit_page';
import { ListingResultLogic } from '#/pages/selling/listing_result_page';
import { UpdatesResultLogic } from '#/pages/selling/listing_updates';
import { MyListingsLogic } from '#/pages/selling/my_listings_page';
import { MyListingsSearchLogic } from '#/pages/selling/my_listings_search_page';
import { RefreshDatesConfirmLogic } from '#/pages/selling/refresh_dates_confirm_page';
import { SellDomainsLogic } from '#/pages/selling/sell_domains_page';
import { outcomeText } from '#/ui';
import { termsOf } from '../sandbox/endpoints/selling/terms';
import { DAY } from '../sandbox/world';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

const listed = () => {
  const { listings, trader } = server.sandbox.world;
  return [...listings.values()].filter(({ seller, state }) => seller === trader.uid && state !== 'sold');
};

test('if the user switches from a sale to an auction and back, the typed domains stay in the form', async () => {
  const { logic } = openPage(SellDomainsLogic, { data: ['sell1.com', 'sell2.com'], saleType: '1' });
  logic.choose('publishReleaseAuction');
  const releases = await waitForPage(ReleaseDomainsLogic);
  releases.chooseSaleType('orient');
  const { domains, saleType } = await waitForPage(SellDomainsLogic);
  expect([domains.all, saleType]).toEqual([['sell1.com', 'sell2.com'], 'orient']);
});

test.each([
  ...['1.2万', '1e5', '3万5', '9,99'].map((price) => [price, '请输入正确的数字', '请输入正确的数字']),
  ['12.800', '请输入整数', '最多输入两位小数'],
])(
  'a domain with the price "%s" can be put up neither for sale nor for auction',
  async (price, ...errors) => {
    const said = mockDialogs();
    const sell = openPage(SellDomainsLogic, { data: [], saleType: '1' }).logic;
    const release = openPage(ReleaseDomainsLogic, { domains: [] }).logic;
    for (const logic of [sell, release]) logic.domains.setText(`sell1.com|800\nsell2.com\t${price}`);
    await sell.submit();
    await release.next();
    expect(said).toEqual(errors.map((error) => `${error}：sell2.com|${price}`));
    expect([sell, release].map(({ rules }) => rules.error('domains'))).toEqual(said);
    expect(server.sandbox.log.filter(({ path }) => /_fabu_yz/.test(path))).toEqual([]);
  },
);

test('if the reply to the check of the domains is lost, the check is repeated without a message', async () => {
  retryPolicy.attempts = 2;
  onTestFinished(() => void (retryPolicy.attempts = 1));
  const { name } = server.sandbox.world.add({ name: 'sell.com' });
  server.sandbox.injectFaults('user_ym/ykj_fabu_yz', { loseReply: true });
  void openPage(SellDomainsLogic, { data: [name], saleType: '1' }).logic.submit();
  await waitForPage(ListingDraftsLogic);
  expect(server.toasts).toEqual([]);
});

test('200 domains can be put on sale with imported costs and one fee for all, even if a reply is lost', async () => {
  const { sandbox } = server;
  const { world } = sandbox;
  world.listings.clear();
  const domains = Array.from({ length: 200 }, (_, i) => world.add({ name: `sell${i}.com` }));
  const known = new Set(domains.filter(({ id }) => id % 5 !== 0).slice(0, 5)); // the cost of all other domains is unknown
  const priceOf = new Map(domains.map((each, i) => [each.name, known.has(each) ? 20 : 1000 + i]));
  const { logic } = openPage(SellDomainsLogic, { data: [], saleType: '1' });
  logic.domains.setText([...priceOf].map(([name, price]) => `${name}｜${price}`).join('\n'));
  void logic.submit();

  const table = await waitForPage(ListingDraftsLogic);
  await table.importPrices('zu');
  await table.submit();
  expect(server.toasts).toEqual([]);
  const said = mockDialogs('批量修改全部内容', true, true);
  void table.changeMany();
  const edit = await waitForPage(ListingEditLogic);
  edit.set({ feeCode: '0' });
  await edit.save();
  await waitForPage(ListingDraftsLogic);
  await expect.poll(() => table.rows.rows[0]!.sxf_cd).toBe('0');
  sandbox.injectFaults('user_ym/ykj_add', {}, {}, { loseReply: true });
  await table.submit();
  expect(table.rows.rows.filter((row) => table.isWarned(row)).map(({ qian }) => qian)).toEqual(
    Array(5).fill('20'),
  );
  expect(said).toHaveLength(3);

  const { run } = await waitForPage(ListingResultLogic);
  await expect.poll(() => run.isRunning).toBe(false);
  expect([run.succeeded.length, run.unknown.length, run.unfinished.length]).toEqual([195, 5, 0]);
  expect(sandbox.formsOf('user_ym/ykj_add')).toHaveLength(40);
  expect(new Map(listed().map(({ domain, price }) => [domain, price]))).toEqual(priceOf);
});

test('the user can take 20 listings off sale at once, and then raise the prices of all 20', async () => {
  const { listings } = server.sandbox.world;
  for (const listing of listed())
    // A listing with a guaranteed price can't be taken off sale.
    if (listing.state === 'on sale') termsOf(listing).guarantee = '0';
    else listings.delete(listing.id);
  const { logic: sales } = openPage(MyListingsLogic, { data: 0 });
  const tab = sales.tabs.logic;
  await tab.sales.refresh();
  expect(tab.sales.total).toBe(listed().length);
  tab.sales.selection.toggleAll();
  const { selected } = tab.sales.selection;
  mockDialogs('批量下架', true);
  void tab.chooseOperation(selected);
  const { run: off } = await waitForPage(ListingResultLogic);
  await expect.poll(() => off.succeeded.length).toBe(20);
  const isOff = listed().filter(({ state }) => state === 'taken off');
  const oldPrices = new Map(isOff.map(({ id, price }) => [String(id), price]));
  expect([...oldPrices.keys()].sort()).toEqual(selected.map(({ id }) => id).sort());

  stack.close((_, place) => place > 0);
  sales.tabs.choose(1);
  const taken = sales.tabs.logic;
  await taken.sales.refresh();
  taken.sales.selection.toggleAll();
  mockDialogs('批量修改', true, true, true);
  void taken.chooseOperation(taken.sales.selection.selected);
  const changes = await waitForPage(ListingDraftsLogic);
  changes.applyBatchPriceChange('rateAdd', 10);
  const wanted = new Map(changes.rows.rows.map(({ id, qian }) => [id, Number(qian)]));
  await changes.submit();
  const { run: up } = await waitForPage(ListingResultLogic);
  await expect.poll(() => up.succeeded.length).toBe(20);
  expect(Object.fromEntries(isOff.map(({ id, price }) => [id, price]))).toEqual(Object.fromEntries(wanted));
  expect([...wanted].every(([id, price]) => price > oldPrices.get(id)!)).toBe(true);
});

test('if the user types a domain with two prices, it is put on sale once, at the first price', async () => {
  const { name } = server.sandbox.world.add({ name: 'twice.example' });
  const { logic } = openPage(SellDomainsLogic, { data: [], saleType: '1' });
  logic.domains.setText(`${name}|100\n${name.toUpperCase()}|200\nof-others.example|300`);
  void logic.submit();
  const { rows, args } = await waitForPage(ListingDraftsLogic);
  expect(rows.rows.map(({ ym, qian }) => [ym, qian])).toEqual([[name, '100']]);
  expect(args.leftOut, 'the domains that the server does not accept').toEqual(['of-others.example']);
});

test.each([
  ['1,200', '1200'],
  ['¥300元', '300'],
  ['138 0000 0168', '88'],
  ['9,99', '88'],
  ['0', '88'],
])('if a former price has the remark "%s", the price %s is imported', async (bz, price) => {
  const drafts = [ListingDraft.parse({ id: '1', ym: 'a.com' })];
  const { logic } = openPage(ListingDraftsLogic, { czfs: '1', data: drafts, leftOut: [] });
  const data = [{ ym: 'a.com', bz, cb: '88.00' }];
  server.sandbox.injectFaults('user_ym/cha_pmcb', { body: JSON.stringify({ code: 1, msg: '', data }) });
  await logic.importPrices('qian');
  expect(logic.rows.rows[0]!.qian).toBe(price);
});

test('if new prices depend on the cost, domains with an unknown cost are skipped, and a message says how many', () => {
  const known = ListingDraft.parse({ id: '1', ym: 'known.com', qian: '9000', zu: '100' });
  const list = [known, { ...known, id: '2', ym: 'unknown.com', zu: '0' }];
  for (const [type, price] of [
    ['costPriceAdd', '150'],
    ['costRateAdd', '150'],
  ] as const) {
    const { logic } = openPage(ListingDraftsLogic, { czfs: '2', data: list, leftOut: [] });
    logic.rows.selection.add(logic.rows.rows);
    const said = mockDialogs();
    logic.applyBatchPriceChange(type, 50);
    expect(logic.rows.rows.map(({ qian }) => qian)).toEqual([price, '9000']);
    expect(said).toEqual(['已跳过1个没有成本价格的域名']);
  }
});

test('if the groups of a listing could not be loaded, a tap opens "分组管理", and they load again when it closes', async () => {
  server.sandbox.injectFaults('user_ym/v_data', { refuse: '系统繁忙' }, { refuse: '系统繁忙' });
  const { logic } = openPage(ListingEditLogic, undefined);
  await logic.groups.refresh();
  const choosing = logic.chooseGroups();
  await waitForPage(GroupManageLogic);
  stack.page!.close();
  await choosing;
  expect(logic.groups.value?.size).toBeGreaterThan(0);
});

test('in the editor of a listing, a change of the seller’s price updates the buyer’s price, and vice versa', async () => {
  const { sandbox } = server;
  const listing = listed().find(({ id, state }) => state === 'on sale' && id % 10 !== 0)!;
  const domain = sandbox.world.add({ name: listing.domain });
  const { logic } = openPage(MyListingsLogic, { data: 0 });
  const tab = logic.tabs.logic;
  await tab.sales.refine({ filter: { gjz_cha: listing.domain } });
  void tab.edit(tab.sales.rows[0]!);
  const edit = await waitForPage(ListingEditLogic);
  await edit.fee.refresh();
  edit.set({ feeCode: '0' });
  edit.salePrice = '100';
  expect(edit.buyPrice).toBe('115');
  edit.buyPrice = '122';
  expect(edit.salePrice).toBe('106');
  edit.settleBuyPrice();
  expect(edit.buyPrice).toBe('121');
  edit.remark = '短,好记';
  const said = mockDialogs();
  await edit.save();
  expect(said).toEqual(['请选择出售周期']);
  edit.set({ period: { id: '30', text: '1个月' } });
  await edit.save();

  const { run } = await waitForPage(ListingResultLogic);
  await expect.poll(() => run.succeeded.length).toBe(1);
  expect(listing).toMatchObject({ price: 106, about: '短，好记' });
  expect(domain.remark).toBe('短，好记');
  expect(sandbox.formsOf('user_ym/ykj_edit')).toMatchObject([{ id: String(listing.id), qian: '106' }]);
});

test("a listing's description becomes the domain's remark only after the server has accepted the listing", async () => {
  const { sandbox } = server;
  const domain = sandbox.world.add({ name: 'fresh.com' });
  const draft = { ...ListingDraft.parse({ ym: domain.name, qian: '100', jssj: '30' }), jj: '好记' };
  sandbox.injectFaults(
    'user_ym/ykj_add',
    { refuse: '请稍后' },
    { loseReply: true },
    { refuse: '域名已在出售中' },
  );
  const { logic, opened } = openPage(ListingResultLogic, { operation: 'publish', list: [draft] });
  await opened;
  const { run } = logic;
  await run.retry(...run.outcomes);
  await run.retry(...run.outcomes);
  expect([run.counts, outcomeText(run.outcomes[0]!)]).toEqual([
    { good: 0, bad: 0, unknown: 1 },
    '结果未知：域名已在出售中',
  ]);
  expect(sandbox.formsOf('user_main/ymbz_edit')).toEqual([]);
});

test('if the user taps a day from years ago in the sales statistics, the date filter of the sold domains offers this day too', () => {
  const { tab } = openPage(MyListingsSearchLogic, { data: 2, date: '2020-02-29' }).logic;
  expect(tab.days.map(({ value }) => value)).toContain(tab.sales.query.date);
});

test('the date of each listing is refreshed only once, even after two taps', async () => {
  const { sandbox } = server;
  const young = listed()
    .filter(({ state }) => state === 'on sale')
    .slice(0, 6);
  for (const listing of young) Object.assign(listing, { since: Date.now() - DAY });
  const domains = young.map(({ domain }) => domain);
  const before = sandbox.world.trader.points;
  const { logic } = openPage(RefreshDatesConfirmLogic, {
    domains: [...domains, 'foreign.example'],
    usesPoints: true,
  });
  mockDialogs(true);
  sandbox.injectFaults('user_ym/ykj_hjfgxsj', { loseReply: true });
  await Promise.all([logic.submit(), logic.submit()]);
  const result = await waitForPage(UpdatesResultLogic);
  expect([result.good, result.bad, result.unknown]).toEqual([5, 1, 1]);
  expect(before - sandbox.world.trader.points).toBe(3); // the first three updates are free
  expect(sandbox.formsOf('user_ym/ykj_hjfgxsj')).toHaveLength(7);
  expect(result.args.map(({ item }) => item)).toEqual([...domains, 'foreign.example']);
});

test.each<[string, string, UpdatesResultLogic['end'], number]>([
  ['one reply is', 'a success', 'good', 1],
  ['both replies are', 'an unknown result', 'unknown', 2],
])(
  'if %s lost while the dates of two listings are refreshed, the result page shows %s',
  async (_, __, end, lost) => {
    const domains = listed().map(({ domain }) => domain);
    const { logic } = openPage(RefreshDatesConfirmLogic, { domains: domains.slice(0, 2), usesPoints: false });
    mockDialogs(true);
    server.sandbox.injectFaults('user_ym/ykj_hjfgxsj', ...Array(lost).fill({ loseReply: true }));
    await logic.submit();
    expect((await waitForPage(UpdatesResultLogic)).end).toBe(end);
  },
);

test('if a page is closed while it waits for a reply, it sends no further request', async () => {
  const { sandbox } = server;
  const said = mockDialogs(true, true);
  const leave = async (path: string, begin: () => Promise<void>) => {
    const late = sandbox.holdReply(path);
    const ends = begin().catch(() => undefined);
    await late.done;
    stack.close((_, place) => place > 0);
    late.release();
    await ends;
  };
  openPage(MyListingsLogic, { data: 0 });
  const { logic: sales } = openPage(MyListingsLogic, { data: 0 });
  const { sales: list } = sales.tabs.logic;
  await list.refresh();
  const [sale] = list.rows as [(typeof list.rows)[number]];
  await leave('main/if_mmbh', () => sales.tabs.logic.move(sale, 'soldOut'));

  const dates = openPage(RefreshDatesConfirmLogic, { domains: [sale.ym], usesPoints: true });
  await leave('main/if_mmbh', () => dates.logic.submit());

  const row = { ...ListingDraft.parse({ ym: sale.ym, qian: '100', sxf_cd: '1' }), period: LONG_SELL };
  await leave('user_ym/dianpu_info', () =>
    openPage(ListingDraftsLogic, { czfs: '1', data: [row], leftOut: [] }).logic.submit(),
  );
  const left = '您已离开页面，本次操作未提交，请重新操作！';
  expect(said).toEqual([expect.any(String), left, expect.any(String), left]);
  expect(sandbox.formsOf('user_ym/ykj_xia')).toEqual([]);
  expect(sandbox.formsOf('user_ym/ykj_hjfgxsj')).toEqual([]);
});
