import { expect, test } from 'vitest';
import { vi } from 'vitest';
import { batchEndedInBackground, type BatchProgress, offersChanged } from '#/base/topics';
import { stack } from '#/navigation';
import { recharge } from '#/pages/funds/routes';
import { AgreeToOffersLogic } from '#/pages/offers/agree_to_offers_page';
import { AnswerOffersResultLogic } from '#/pages/offers/answer_offers_result_page';
import * as refusal from '#/pages/offers/ask_refusal';
import { OfferForListingLogic } from '#/pages/offers/offer_for_listing_page';
import { OfferSettingsLogic } from '#/pages/offers/offer_settings_page';
import { OffersMadeLogic } from '#/pages/offers/offers_made_page';
import { OffersReceivedLogic } from '#/pages/offers/offers_received_page';
import { PayOffersConfirmLogic } from '#/pages/offers/pay_offers_confirm_page';
import { PayOffersResultLogic } from '#/pages/offers/pay_offers_result_page';
import { RefuseOffersLogic } from '#/pages/offers/refuse_offers_page';
import { itemsToRetry } from '#/ui';
import { settlementsOf } from '../sandbox/endpoints/settlement';
import type { Listing } from '../sandbox/world';
import { signIn } from './device';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();
const PHRASE = '我同意出售';
const SHOP = 100517;

/** Returns listings of the trader at 1,000 yuan each, and gives the shop enough money to buy them. */
function listings(count: number): readonly Listing[] {
  const { world } = server.sandbox;
  world.accounts.get(SHOP)!.balance = 1e7;
  const own = [...world.listings.values()].filter(
    ({ state, seller }) => state === 'on sale' && seller === world.trader.uid,
  );
  // Skips the first 50 listings, because the sandbox starts with offers for them.
  return own.slice(50, 50 + count).map((listing, i) => {
    world.add({ name: `deal${i}.example` });
    return Object.assign(listing, { domain: `deal${i}.example`, price: 1000 });
  });
}
const buyer = () => signIn('trader_shop');
const seller = () => signIn();
const sent = (path: string) => server.sandbox.formsOf(path);
const answers = () => sent('user_ym/kjzt').filter(({ id }) => id);
const plain = (said: readonly string[]) => said.map((text) => text.replaceAll(/<[^>]+>/g, ''));

const submission = ({ id, domain, price }: Listing, kjqian = '') =>
  openPage(OfferForListingLogic, {
    id: String(id),
    domain,
    price: String(price),
    kjbl: '70',
    kjdjbl: '0.1',
    kjqian,
  }).logic;

async function offer(listing: Listing, amount: string, ...more: readonly unknown[]) {
  const logic = submission(listing, amount);
  logic.consent.isGiven = true;
  const said = mockDialogs(true, ...more);
  await logic.submit();
  return { logic, said };
}
async function received() {
  const { logic } = openPage(OffersReceivedLogic, undefined);
  await logic.offers.refine({ sou: 'deal' });
  return logic;
}
async function made() {
  const { logic } = openPage(OffersMadeLogic, undefined);
  await logic.offers.refine({ sou: 'deal' });
  return logic;
}

test('an offer is refused, raised, accepted and paid, each with one request', async () => {
  const { sandbox } = server;
  const [listing] = listings(1) as [Listing];
  await buyer();
  await offer(listing, '800');

  await seller();
  const got = await received();
  const answer = vi.spyOn(refusal, 'askRefusal').mockResolvedValue('900');
  await got.refuse(got.offers.rows[0]!);
  answer.mockRestore();
  expect(answers()).toMatchObject([{ yxqian: '900' }]);
  expect(answers()[0]).not.toHaveProperty('tongyi');

  await buyer();
  const own = await made();
  mockDialogs(false);
  await own.showReason(own.offers.rows[0]!);
  const { said, logic } = await offer(listing, '900');
  expect([plain(said)[0], logic.closeSignal.aborted]).toEqual(['您的报价金额为:900元，是否确认操作？', true]);

  await seller();
  await got.offers.refresh();
  const [now] = got.offers.rows;
  const asked = mockDialogs('我同意', PHRASE);
  await got.agree(now!);
  expect(answers()).toHaveLength(1);
  await Promise.all([got.agree(now!), got.agree(now!)]);
  expect([asked.length, answers().length, answers()[1]]).toMatchObject([3, 2, { id: now!.id, tongyi: '1' }]);

  await buyer();
  await own.offers.refresh();
  sandbox.injectFaults('user_ym/pay', { refuse: '余额不足', code: -110 });
  const short = mockDialogs(true, true);
  await own.pay(own.offers.rows[0]!);
  expect([short[1], stack.page?.path]).toEqual(['余额不足', recharge.path]);
  stack.back();

  const paying = mockDialogs(true);
  await Promise.all([own.pay(own.offers.rows[0]!), own.pay(own.offers.rows[0]!)]);
  expect(plain(paying)).toEqual(['确定要支付吗？deal0.example，我的报价：¥900', '支付成功']);
  expect(sent('user_ym/pay')).toHaveLength(2);
  expect(sandbox.world.domains.get('deal0.example')!.owner).toBe(SHOP);
  const [sale] = settlementsOf(sandbox.world.trader).orders;
  expect(sale).toMatchObject({ domain: 'deal0.example', amount: 90_000, state: '待手动结算' });
});

test('an offer below the minimum is not sent, and an offer above the listed price buys the domain', async () => {
  const [listing] = listings(1) as [Listing];
  await buyer();
  const logic = submission(listing, '699.99');
  expect([logic.amount, logic.deposit, submission(listing, '123456789').amount]).toEqual(['699', 69, '']);
  const said = mockDialogs();
  await logic.submit();
  logic.consent.isGiven = true;
  await logic.submit();
  expect(said.slice(1)).toEqual(['请输入不低于700元的报价价格']);
  expect(sent('ykj/addkj')).toEqual([]);

  await offer(listing, '800');
  const left = await offer(listing, '850', false).catch((error: unknown) => error);
  expect(left).toBeInstanceOf(Error);
  await offer(listing, '850', true);
  expect(sent('ykj/addkj').map(({ jg, ty }) => [jg, ty])).toEqual([
    ['800', undefined],
    ['850', undefined],
    ['850', undefined],
    ['850', '2'],
  ]);

  const above = await offer(listing, '1200', true, true);
  expect(plain(above.said)[1]).toBe('您的报价高于售价，可直接购买原售价：¥1,000');
  expect(sent('ykj/buy').map(({ jg }) => jg)).toEqual(['1000']);
  expect(server.sandbox.world.domains.get('deal0.example')!.owner).toBe(SHOP);
});

test('if the reply to an offer is lost, one alert appears, the page closes, and the lists of offers reload', async () => {
  const [listing] = listings(1) as [Listing];
  await buyer();
  let heard = 0;
  offersChanged.subscribe(() => heard++);
  server.sandbox.injectFaults('ykj/addkj', { loseReply: true });
  const logic = submission(listing, '800');
  logic.consent.isGiven = true;
  mockDialogs(true);
  await expect(logic.submit()).rejects.toThrow();
  expect([logic.closeSignal.aborted, heard, server.alerts.length, sent('ykj/addkj').length]).toEqual([
    true,
    1,
    1,
    1,
  ]);
});

test('if the seller accepts several offers together, the server refuses cancelled offers, and accepts only one offer per domain', async () => {
  const { sandbox } = server;
  const all = listings(3) as [Listing, Listing, Listing];
  await buyer();
  for (const listing of all) await offer(listing, '800');
  await signIn('trader_old');
  sandbox.world.accounts.get(103942)!.balance = 1e7;
  await offer(all[0], '700');

  await seller();
  const got = await received();
  expect(got.offers.rows.map(({ ym, wtqian }) => [ym, wtqian])).toEqual([
    ['deal0.example', '700'],
    ['deal2.example', '800'],
    ['deal1.example', '800'],
    ['deal0.example', '800'],
  ]);
  const { logic } = openPage(AgreeToOffersLogic, { list: got.offers.rows });
  expect(logic.offers.selection.selected).toEqual([]);
  logic.offers.selection.toggleAll();

  await buyer();
  const own = await made();
  mockDialogs(true);
  await own.cancel(own.offers.rows.find(({ ym }) => ym === 'deal1.example')!);

  await seller();
  mockDialogs(PHRASE);
  await Promise.all([logic.submit(), logic.submit()]);
  const { run } = await waitForPage(AnswerOffersResultLogic);
  await expect.poll(() => run.isRunning).toBe(false);
  expect(run.outcomes.map(({ item, result }) => [item.ym, item.wtqian, result?.msg])).toEqual([
    ['deal0.example', '700', '已同意，等待买家付款'],
    ['deal2.example', '800', '已同意，等待买家付款'],
    ['deal1.example', '800', '该砍价已取消，无法操作'],
    ['deal0.example', '800', '该砍价卖家已拒绝，无法操作'],
  ]);
  expect(answers().map(({ tongyi }) => tongyi)).toEqual(['1', '1', '1', '1']);
});

test('if several offers are refused together, an expected price is sent only for the offers that allow an expected price', async () => {
  const all = listings(3) as [Listing, Listing, Listing];
  await buyer();
  for (const [i, listing] of all.entries()) await offer(listing, ['800', '999', '700'][i]!);
  await seller();
  const got = await received();
  const { logic } = openPage(RefuseOffersLogic, { list: got.offers.rows });
  const { offers } = logic;
  const prices = () => offers.rows.map(({ expectedPrice = '' }) => expectedPrice);
  expect(offers.selection.selected).toHaveLength(3);
  logic.applyBatchSetting({ isRatio: true, value: '75' });
  expect(prices()).toEqual(['750', '', '750']);
  const said = mockDialogs(true);
  await logic.submit();
  expect([said, sent('user_ym/kjzt')]).toEqual([['预期价格请填写在 801-999 之间的金额!'], []]);

  logic.updateExpectedPrice(offers.rows[2]!, '1');
  logic.step(offers.rows[2]!, false);
  await logic.submit();
  const { run } = await waitForPage(AnswerOffersResultLogic);
  await expect.poll(() => run.succeeded.length).toBe(3);
  expect(answers().map(({ tongyi, yxqian }) => [tongyi, yxqian])).toEqual([
    [undefined, '750'],
    [undefined, undefined],
    [undefined, undefined],
  ]);
});

test('several offers are paid one after another, each only once, even after the page is closed', async () => {
  const { sandbox } = server;
  const all = listings(4);
  await buyer();
  all[2]!.price = 20_000;
  for (const listing of all) await offer(listing, String(listing.price * 0.8));
  await seller();
  const got = await received();
  for (const each of got.offers.rows) {
    mockDialogs(PHRASE);
    await got.agree(each);
  }
  await buyer();
  const own = await made();
  const { logic } = openPage(PayOffersConfirmLogic, { list: own.offers.rows });
  logic.offers.selection.toggleAll();
  expect(logic.total).toBe(3 * 800 + 16_000);

  const unlocked = sandbox.holdReply('main/if_mmbh');
  const submitting = [logic.submit()];
  await unlocked.done;
  logic.offers.selection.toggle(logic.offers.rows[3]!);
  submitting.push(logic.submit());
  sandbox.injectFaults('user_ym/pay', { loseReply: true }, {});
  unlocked.release();
  await Promise.all(submitting);
  const { run } = await waitForPage(PayOffersResultLogic);
  const left: BatchProgress[] = [];
  batchEndedInBackground.subscribe((progress) => left.push(progress));
  await expect.poll(() => run.isRunning).toBe(false);
  expect(run.outcomes.map(({ state, result }) => [state, result?.code])).toEqual([
    ['unknown', undefined],
    ['answered', -11],
    ['answered', 1],
  ]);
  expect(itemsToRetry(run), 'only its own button confirms a large payment').toEqual([]);
  const agreed = sandbox.holdReply('user_ym/pay');
  const sending = run.retry(run.outcomes[1]!);
  await agreed.done;
  stack.back();
  agreed.release();
  await sending;
  await run.send();
  expect(left).toHaveLength(1);
  expect(sent('user_ym/pay').map(({ ty }) => ty)).toEqual([undefined, undefined, undefined, '1']);
});

test('if the user pays an offer on another page, a running batch of payments skips this offer', async () => {
  const { sandbox } = server;
  await buyer();
  for (const listing of listings(3)) await offer(listing, String(listing.price * 0.8));
  await seller();
  const got = await received();
  for (const each of got.offers.rows) {
    mockDialogs(PHRASE);
    await got.agree(each);
  }
  await buyer();
  const own = await made();
  const first = sandbox.holdReply('user_ym/pay');
  const { opened } = openPage(PayOffersResultLogic, { list: own.offers.rows });
  await first.done;
  stack.back();
  mockDialogs(true);
  await own.pay(own.offers.rows[1]!);
  first.release();
  await opened;
  const ids = own.offers.all.map(({ id }) => id);
  expect(sent('user_ym/pay').map(({ id }) => id)).toEqual([ids[0], ids[1], ids[2]]);
});

test('if the user saves the offer settings, only the changed fields are sent, and an empty threshold is refused', async () => {
  const { logic } = openPage(OfferSettingsLogic, undefined);
  await logic.settings.refresh();
  const said = mockDialogs();
  await logic.submit();
  for (const kjbl of ['60', '']) {
    logic.settings.change({ kjbl });
    await logic.submit();
  }
  await logic.submit();
  logic.settings.change({ kjzdty: '' }); // the server reads an empty value as 0, and would accept every offer
  await logic.submit();
  expect(said).toEqual([
    '您还没有修改数据',
    '设置成功',
    '设置成功',
    '您还没有修改数据',
    '请输入自动同意砍价阈值',
  ]);
  expect(sent('user_ym/dianpu_xgset').map(({ kjbl, kjzdty }) => [kjbl, kjzdty])).toEqual([
    ['60', undefined],
    ['', undefined],
  ]);
});
