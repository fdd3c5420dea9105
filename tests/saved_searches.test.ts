import { expect, test } from 'vitest';
import { savedSearchesChanged } from '#/base/topics';
import { conditionsOf, SavedSearchManageLogic } from '#/pages/search/saved_search_manage_page';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

test('if the server deletes only some of the selected searches, the others stay selected', async () => {
  const { logic } = openPage(SavedSearchManageLogic, undefined);
  const { searches } = logic;
  await searches.refine({ lx: '2' });
  const [first, second, third] = searches.rows;
  logic.manage();
  for (const search of [first!, second!, third!]) searches.selection.toggle(search);
  const said = mockDialogs(true);
  const told: unknown[] = [];
  savedSearchesChanged.subscribe((news) => told.push(news), logic.closeSignal);
  server.sandbox.injectFaults('user_main/mysz_del', {}, { refuse: '请稍后重试' });
  await logic.removeSelected(searches.selection.selected);
  expect(said.at(-1)).toBe('删除成功2个，失败1个');
  expect(searches.selection.selected).toEqual([second]);
  expect(told).toEqual([{ removed: [first!.id, third!.id] }]);
  logic.manage();
  expect(searches.selection.selected).toEqual([]);
});

test.each([
  ['a=1&b=%20&time=9&c=50%', '', { a: '1', c: '50%' }],
  ['zt=1', '已售', { zt: '1' }],
  ['1000', 'jg_2', { jg_2: '1000' }],
  ['1000', '', {}],
  ['', 'jg_2', {}],
])('conditionsOf() reads the saved search "%s" with the name "%s" as %j', (nr, mc, conditions) => {
  expect(conditionsOf({ nr, mc })).toEqual(conditions);
});
