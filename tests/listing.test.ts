import { beforeEach, expect, test, vi } from 'vitest';
import { stack } from '#/navigation';
import { ListingDetailLogic } from '#/pages/market/listing_detail_logic';
import { Poster } from '#/pages/market/poster';
import { offerForListing } from '#/pages/offers/routes';
import { host } from '#/platform/host';
import { purchaseList } from '#/services/purchase_list';
import { user } from '#/services/user';
import { appState } from '#/storage';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { rememberSignIn } from './remember_sign_in';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();
beforeEach(async () => {
  user.isSignedIn = true;
  await rememberSignIn(server.sandbox);
});

function listing(price = 5000) {
  const { world } = server.sandbox;
  const own = [...world.listings.values()].find(({ state }) => state === 'on sale')!;
  return Object.assign(own, { price, domain: 'alpha.example' });
}
const detail = (args: { readonly data: string; readonly kanjia?: string }) =>
  openPage(ListingDetailLogic, args);

test('the page of a listing closes if the listing was deleted, but not after a network error', async () => {
  const said = mockDialogs();
  // The server usually says that the listing is gone. The second time, it refuses without a message.
  for (const fault of [{}, { refuse: '' }]) {
    server.sandbox.injectFaults('ykj/get_xq', fault);
    const gone = detail({ data: '1' });
    await gone.logic.listing.refresh();
    await gone.left;
  }
  expect(said).toEqual(['该域名不存在或已删除', '操作失败']);

  const { logic } = detail({ data: String(listing().id) });
  server.sandbox.injectFaults('ykj/get_xq', { loseReply: true }, { body: '{"code":1,"data":{"id":"1"}}' });
  for (const why of ['当前网络异常，请检查网络状态', '加载失败']) {
    await logic.listing.refresh();
    expect([logic.closeSignal.aborted, logic.isOnSale, logic.listing.failure?.message]).toEqual([
      false,
      false,
      why,
    ]);
  }
  await logic.listing.refresh();
  expect(logic.isOnSale).toBe(true);
  server.sandbox.injectFaults('ykj/get_xq', { refuse: '稍后再试' });
  await logic.listing.refresh();
  expect([logic.closeSignal.aborted, logic.isOnSale], 'the listing is still shown').toEqual([false, true]);
});

test('a link to a listing with the argument `kanjia` opens the offer page if the listing accepts offers', async () => {
  const opened = async (price: number) => {
    const { logic } = detail({ data: String(listing(price).id), kanjia: '1' });
    await logic.listing.refresh();
    const isOffering = stack.page!.path === offerForListing.path;
    if (isOffering) stack.page!.close();
    await logic.listing.refresh();
    return [isOffering, stack.page!.path === offerForListing.path];
  };
  expect(await opened(5000)).toEqual([true, false]);
  expect(await opened(20)).toEqual([false, false]);
});

test('if a listing is added to the purchase list or removed from it, a message says whether this has succeeded', async () => {
  const said = mockDialogs();
  const { logic } = detail({ data: String(listing().id) });
  await logic.listing.refresh();
  await logic.toggleAside();
  expect([logic.isAside, purchaseList.value?.[0]?.jg]).toEqual([true, '5000']);
  await logic.toggleAside();
  expect([logic.isAside, purchaseList.count]).toEqual([false, 0]);
  vi.spyOn(host, 'sql').mockRejectedValue(new Error('full'));
  await logic.toggleAside();
  expect(said).toEqual(['操作成功', '操作成功', '失败']);
});

test("if the check whether QQ blocks a domain fails, a second tap repeats the check, but a failed WeChat check can't be repeated", async () => {
  const { logic } = detail({ data: String(listing().id) });
  await logic.listing.refresh();
  const { sandbox } = server;
  sandbox.injectFaults('ykj/cha', { loseReply: true }, { loseReply: true });
  for (const which of ['qq', 'wx', 'qq', 'wx'] as const) await logic.check(which);
  expect(Object.values(logic.findings).map(({ text }) => text)).toEqual([
    '<font color="green">正常</font>',
    '未获取到检测信息',
  ]);
  expect(sandbox.formsOf('ykj/cha').map((form) => form.do)).toEqual(['qqjc', 'weixin', 'qqjc']);
});

test('a poster can be saved only after its web page has drawn it', async () => {
  const said = mockDialogs();
  const saved: string[] = [];
  const left = new AbortController();
  const poster = new Poster('https://m.korvan.example/poster/1.htm', left);
  await poster.web.setBounds({ left: 0, top: 0, width: 310, height: 600 });
  vi.spyOn(host, 'saveToGallery').mockImplementation(async ({ bytes }) => saved.push(String(bytes)) > 0);
  const draws = vi.spyOn(host, 'runInWeb').mockResolvedValue('');
  await poster.save();
  expect([said, left.signal.aborted]).toEqual([['数据加载中，请稍后再试'], false]);
  draws.mockResolvedValue('data:image/png;base64,iVBO');
  await poster.save();
  expect([said.at(-1), left.signal.aborted, saved]).toEqual(['图片保存成功！', true, ['137,80,78']]);
});

test('a visitor can neither save nor share a poster, and is told to take a screenshot', async () => {
  const said = mockDialogs();
  vi.spyOn(appState, 'appMode', 'get').mockReturnValue('visitor');
  const [runs, shares] = [vi.spyOn(host, 'runInWeb'), vi.spyOn(host, 'share')];
  const poster = new Poster('https://m.korvan.example/poster/1.htm', new AbortController());
  await poster.save();
  await poster.share();
  const advice = '当前是游客模式，建议自行使用系统截图保存图片';
  expect([said, runs.mock.calls, shares.mock.calls]).toEqual([[advice, advice], [], []]);
});
