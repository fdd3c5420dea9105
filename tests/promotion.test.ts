import { expect, test, vi } from 'vitest';
import { RecommendedPlacesLogic } from '#/pages/promotion/recommended_places_page';
import { SalePageEditLogic } from '#/pages/promotion/sale_page_edit_page';
import { SalePageSettingsLogic } from '#/pages/promotion/sale_page_settings_page';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

test('a sale page template can be saved only after it has loaded, and saving it keeps its HTML', async () => {
  const { sandbox } = server;
  const said = mockDialogs();
  const { logic } = openPage(SalePageEditLogic, { id: '1' });
  await logic.submit();
  await logic.template.refresh();
  logic.template.change({ sm: '新' });
  await logic.submit();
  expect(said).toEqual(['修改成功']);
  expect(sandbox.formsOf('user_ym/csy_mbset')).toMatchObject([
    { id: '1', nr: '<h1>{domain}</h1>\n<p>该域名正在出售 &amp; 可议价</p>\n<p>QQ：{qq}　电话：{tel}</p>' },
  ]);
});

test('saving the settings of the sale page for the first time activates the page', async () => {
  const { logic } = openPage(SalePageSettingsLogic, undefined);
  await logic.settings.refresh();
  logic.settings.change({ tel: '13800138000' });
  mockDialogs(true);
  await logic.submit();
  expect(logic.settings.value).toMatchObject({ zt: 1, tel: '13800138000', mbid: '1' });
});

test('if no template of the sale page is selected, the settings select the first template', async () => {
  const { logic } = openPage(SalePageSettingsLogic, undefined);
  const body = JSON.stringify({ code: 1, data: { zt: 1, tma: 1, csy: [{ id: '3', mc: '简洁' }] } });
  server.sandbox.injectFaults('user_ym/csy_info', { body });
  await logic.settings.refresh();
  expect(logic.settings.current).toMatchObject({ mbid: '3', tma: true });
});

test('if the user creates a template for sale pages while the settings of the sale page are open, these settings offer the new template', async () => {
  const { logic } = openPage(SalePageSettingsLogic, undefined);
  const leave = logic.settings.observe(() => !logic.hidden);
  await expect.poll(() => logic.settings.current?.csy).toBeDefined();
  logic.settings.change({ tel: '13800138000' });
  const editor = openPage(SalePageEditLogic, {}).logic;
  await editor.template.refresh();
  editor.template.change({ mc: '新模板', nr: '{domain}' });
  const said = mockDialogs(false);
  await editor.submit();
  await editor.submit();
  editor.close();
  await expect.poll(() => logic.settings.current?.csy.map(({ mc }) => mc)).toContain('新模板');
  expect(said.at(-1), 'a second tap asks before it adds another template').toContain('上次操作已经成功');
  expect(server.sandbox.formsOf('user_ym/csy_mbset')).toHaveLength(1);
  expect(logic.settings.current?.tel).toBe('13800138000');
  leave();
});

test('if adding a sale page template got no reply, the app asks only once whether to repeat it', async () => {
  const { logic } = openPage(SalePageEditLogic, {});
  await logic.template.refresh();
  logic.template.change({ mc: '新模板', nr: '{domain}' });
  const said = mockDialogs(true);
  await logic.submit();
  server.sandbox.injectFaults('user_ym/csy_mbset', { loseReply: true });
  await logic.submit().catch(() => undefined);
  said.length = 0;
  const asked = vi.spyOn(server.screen, 'showConfirm').mockResolvedValue(false);
  await logic.submit().catch(() => undefined);
  expect([said, asked.mock.calls.length]).toEqual([[], 1]);
});

test('if the payment for a place among the recommended domains gets no reply, the list reloads and shows whether the user has the place', async () => {
  const { sandbox } = server;
  const { listings, trader } = sandbox.world;
  const { domain } = [...listings.values()].findLast(({ state }) => state === 'on sale')!;
  const { points } = trader;
  const { logic } = openPage(RecommendedPlacesLogic, undefined);
  logic.domain = ` ${domain} `;
  mockDialogs(true);
  sandbox.injectFaults('user_ym/ztj_tj', { loseReply: true });
  await logic.submit().catch(() => undefined);
  expect(logic.places.value?.rows[0]).toMatchObject({ ym: domain, uid: '您自己' });
  expect([trader.points, sandbox.formsOf('user_ym/ztj_tj').length]).toEqual([points - 300, 1]);
});
