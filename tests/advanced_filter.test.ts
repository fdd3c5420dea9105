import { afterEach, beforeEach, expect, test } from 'vitest';
import {
  getAuctions as auctions,
  getSavedAuctionSearches as savedForAuctions,
} from '#/api/auctions/auctions';
import { getDrops as drops, getSavedDropSearches as savedForDrops } from '#/api/backorders/domains';
import { getMyAuctions } from '#/api/bids/bids';
import { getListings, getSavedListingSearches as savedForListings } from '#/api/market/listings';
import { getMyDomains } from '#/api/portfolio/domains';
import { getMyListings } from '#/api/selling/sales';
import { NODE_TYPE, withDescendants } from '#/base/filter/advanced_filter';
import type { ChosenFilter } from '#/base/filter/filter_params';
import type { FilterType } from '#/base/filter/filter_type';
import { parseConditionMap } from '#/base/filter/saved_conditions';
import type { JsonObject } from '#/base/record';
import { AdvancedFilterLogic } from '#/pages/search/advanced_filter_logic';
import type { PageOf } from '#/state';
import { DomainListFilter } from '#/views/domain_list_filter';
import type { Sandbox } from '../sandbox/sandbox';
import type { Listing } from '../sandbox/world';
import { SeededRandom } from '../sandbox/world/random';
import { openSandboxDevice, signIn } from './device';
import { mockDialogs } from './mock_dialogs';
import { openPage, PAGE } from './open_page';

let sandbox: Sandbox;
beforeEach(async () => {
  ({ sandbox } = await openSandboxDevice());
  await signIn();
});
afterEach(() => sandbox.stop());

const paging = { page: 1, limit: 20 };

/**
 * For each list: the request with its filter, and the request for its saved searches if it has any. The sandbox refuses
 * unknown conditions.
 */
const LISTS: Readonly<
  Record<FilterType, [find: (filter: JsonObject) => Promise<PageOf<unknown>>, saved?: typeof savedForDrops]>
> = {
  rush: [(filter) => drops(paging, filter), savedForDrops],
  bid: [(filter) => auctions(paging, filter), savedForAuctions],
  onePrice: [(filter) => getListings(paging, filter), savedForListings],
  myDomain: [(filter) => getMyDomains(paging, { tab: {}, filter })],
  myBid: [(extra) => getMyAuctions(paging, { extra }), savedForAuctions],
  bidEnd: [(extra) => getMyAuctions(paging, { extra: { zt: '1', ...extra } })],
  onePriceShop: [(filter) => getListings(paging, filter), savedForListings],
  onePriceSuccessRecord: [(filter) => getListings(paging, { zt: '1', ...filter }), savedForListings],
  csz: [(filter) => getMyListings(paging, { status: 'ON_SELLING', filter })],
  yxj: [(filter) => getMyListings(paging, { status: 'ON_SOLD_OUT', filter })],
  ycs: [(filter) => getMyListings(paging, { status: 'ON_SOLDED', filter })],
};

/** Opens the filter page with these conditions. `apply` submits the page, and returns its result. */
async function openFilter(type: FilterType, filterParams: JsonObject) {
  const { logic, left: found } = openPage(AdvancedFilterLogic, { type, filterParams });
  await logic.form.refresh();
  const apply = () => {
    void logic.apply();
    return found;
  };
  return { logic, apply };
}

/**
 * Compares only the keys and values of the conditions, not their texts. The text of a typed value changes if the value
 * equals an option.
 */
const searchOf = (found?: ChosenFilter) => [found?.map, found?.list.map(({ key }) => key)];

/** Sets about a quarter of the conditions. */
function fillIn(logic: AdvancedFilterLogic, random: SeededRandom): void {
  for (const part of logic.form.value!.menu.flatMap(withDescendants)) {
    if (random.next() > 0.25) continue;
    if (part.type === NODE_TYPE.option) logic.tap(part);
    if (part.type === NODE_TYPE.text) logic.enter(part, random.pick(['an_b', 'com\ncn', 'x，y']));
    if (part.type !== NODE_TYPE.range && part.type !== NODE_TYPE.wheels) continue;
    const side = random.pick(['down', 'up'] as const);
    logic.enterSide(part, side, logic.isDays(part) ? '2026-03-05' : String(random.whole(1, 9)));
  }
}

test.each(Object.keys(LISTS) as FilterType[])(
  'the filter of the list "%s" keeps its conditions when the user opens it again or saves the search',
  async (type) => {
    const [find, saved] = LISTS[type];
    const [{ seller }] = [...sandbox.world.listings.values()] as [Listing];
    const shop = type === 'onePriceShop' ? { tao: String(seller) } : {};
    const random = new SeededRandom(type.length);
    const { total: all } = await find(shop);
    expect(all).toBeGreaterThan(0);

    for (let time = 0; time < 12; time++) {
      const first = await openFilter(type, shop);
      fillIn(first.logic, random);
      const set = (await first.apply())!;
      expect((await find(set.map)).total).toBeLessThanOrEqual(all!);

      const again = await openFilter(type, JSON.parse(JSON.stringify(set.map)) as JsonObject);
      if (saved && set.list.length > 0) {
        const said = mockDialogs(`search ${time}`);
        await again.logic.save();
        expect(said.at(-1)).toBe('保存成功');
        const [search] = await saved();
        const map = parseConditionMap(search!.nr);
        expect(map.zt === '1').toBe(type === 'onePriceSuccessRecord');
        const kept = await openFilter(type, { ...shop, ...map });
        expect(searchOf(await kept.apply())).toEqual(searchOf(set));
      }
      expect(searchOf(await again.apply())).toEqual(searchOf(set));
    }
  },
);

test.each([
  ['the user can replace a saved search with a new search of the same name', [false], ['old'], '保存成功'],
  [
    'if a new search gets the name of a saved search, the user can keep both searches',
    [true],
    ['old', 'old'],
    '保存成功',
  ],
  [
    "if the user doesn't answer the question whether to overwrite a saved search, the new search is not saved",
    [undefined],
    ['old'],
    '“old”已存在，是否覆盖？',
  ],
])(
  'if the name for a new search is already used, the app asks the user whether to replace the old search: %s',
  async (_, answers, names, end) => {
    const { trader } = sandbox.world;
    trader.searches.length = 0;
    const said = mockDialogs('old', 'old', ...answers);
    const { logic } = await openFilter('rush', { ymcd_1: '4' });
    await logic.save();
    logic.enter(
      logic.form.value!.menu.flatMap(withDescendants).find(({ key }) => key === 'gjz_cha')!,
      'tea',
    );
    await logic.save();
    expect(said.at(-1)).toBe(end);
    expect((await savedForDrops()).map(({ mc }) => mc)).toEqual(names);
    expect(trader.searches[0]!.conditions.includes('gjz_cha=tea')).toBe(end === '保存成功');
  },
);

test('a search without conditions or without a name is not saved', async () => {
  const said = mockDialogs('', 'new', 'new');
  await (await openFilter('bid', {})).logic.save();
  const { logic } = await openFilter('bid', { ymcd_1: '4' });
  await logic.save();
  sandbox.injectFaults('p/diy_add', { loseReply: true }, { refuse: '最多保存20条' });
  await logic.save();
  await logic.save();
  expect(said.filter((text) => text !== '保存条件')).toEqual([
    '请先添加条件',
    '请先保存名称',
    '保存失败',
    '最多保存20条',
  ]);
});

test('a saved search shows one chip for each condition as soon as the filter form has loaded', async () => {
  const searched: JsonObject[] = [];
  const map = { ymcd_1: '4', jznl_1: '2', jzls: '1,2' };
  const filter = new DomainListFilter(PAGE, {
    type: 'onePrice',
    start: { returnParams: { map, list: [] }, isFilter: false },
    search: (search) => searched.push(search),
  });
  const shown = () => filter.conditions.map(({ text1 }) => text1);
  sandbox.injectFaults('app/get_appjson', { loseReply: true });
  await filter.form!.refresh();
  expect(shown()).toEqual(['筛选条件']);
  await filter.form!.refreshIfIdle();
  expect(shown()).toEqual(['域名长度', '建站历史']);
  filter.remove('jznl');
  await expect.poll(() => searched).toEqual([{ ymcd_1: '4' }]);
});

test('the first day of a date range cannot be after its last day', async () => {
  const said = mockDialogs(
    new Date(2026, 2, 5),
    new Date(2026, 2, 4),
    new Date(2026, 2, 5),
    new Date(2026, 2, 6),
  );
  const { logic, apply } = await openFilter('myDomain', {});
  const range = logic.form.value!.menu.flatMap(withDescendants).find(({ key }) => key === 'dqsj')!;
  await logic.pickDay(range, 'up');
  await logic.pickDay(range, 'down');
  await logic.pickDay(range, 'down');
  await logic.pickDay(range, 'down');
  expect(said.filter((text) => text !== '请选择日期')).toEqual(['开始时间不能超过结束时间']);
  expect((await apply())!.map).toEqual({ dqsj_1: '2026-03-05', dqsj_2: '2026-03-05' });
});
