import { expect, test } from 'vitest';
import { savedSearchesChanged } from '#/base/topics';
import { conditionsOf, SavedSearchManageLogic } from '#/pages/search/saved_search_manage_page';
import { openPage } from './open_page';
import { sandboxForEach } from './sandbox_for_each';
import { screenWith } from './screen';

const server = sandboxForEach();

test('of a batch of searches the one that fails stays, ticked, and the markets hear of the others', async () => {
  const { logic } = openPage(SavedSearchManageLogic, undefined);
  const { searches } = logic;
  await searches.refine({ lx: '2' });
  const [first, second, third] = searches.rows;
  logic.manage();
  for (const search of [first!, second!, third!]) searches.ticks.toggle(search);
  const said = screenWith(true);
  const told: unknown[] = [];
  savedSearchesChanged.follow((news) => told.push(news), logic.closed);
  server.sandbox.next('user_main/mysz_del', {}, { refuse: '请稍后重试' });
  await logic.removeChosen(searches.ticks.chosen);
  expect(said.at(-1)).toBe('删除成功2个，失败1个');
  expect(searches.ticks.chosen).toEqual([second]);
  expect(told).toEqual([{ removed: [first!.id, third!.id] }]);
  logic.manage();
  expect(searches.ticks.chosen).toEqual([]);
});

test.each([
  ['a=1&b=%20&time=9&c=50%', '', { a: '1', c: '50%' }],
  ['zt=1', '已售', { zt: '1' }],
  ['1000', 'jg_2', { jg_2: '1000' }],
  ['1000', '', {}],
  ['', 'jg_2', {}],
])('"%s", saved as "%s", is a search of its own', (nr, mc, conditions) => {
  expect(conditionsOf({ nr, mc })).toEqual(conditions);
});
