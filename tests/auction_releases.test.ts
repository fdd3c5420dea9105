import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { payFee, payFeeAndPublish } from '#/api/auction_releases/releases';
import { Cancelled, NoResponse } from '#/base/failure';
import { batchEndedInBackground, type BatchProgress } from '#/base/topics';
import { stack } from '#/navigation';
import { BigClientUpgradeLogic } from '#/pages/auction_releases/big_client_upgrade_page';
import { EndedReleasesLogic } from '#/pages/auction_releases/ended_releases_page';
import { LowerReservePriceLogic } from '#/pages/auction_releases/lower_reserve_price_page';
import { LowerReservePriceResultLogic } from '#/pages/auction_releases/lower_reserve_price_result_page';
import { PayReleaseFeesLogic } from '#/pages/auction_releases/pay_release_fees_page';
import { ReleaseCancelResultLogic } from '#/pages/auction_releases/release_cancel_result_page';
import { ReleaseDomainsLogic } from '#/pages/auction_releases/release_domains_page';
import { ReleaseDraftsLogic } from '#/pages/auction_releases/release_drafts_page';
import { ReleaseResultLogic } from '#/pages/auction_releases/release_result_page';
import { lowerReservePriceResult } from '#/pages/auction_releases/routes';
import { RunningReleasesLogic } from '#/pages/auction_releases/running_releases_page';
import { WaitingReleasesLogic } from '#/pages/auction_releases/waiting_releases_page';
import { isForeground } from '#/platform/device';
import { releasesOf } from '../sandbox/endpoints/auction_releases';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();
// Creates the sandbox's releases before a test adds domains, so that the new domains are not released yet.
beforeEach(() => void releasesOf(server.sandbox.world));

const countsOf = ({
  succeeded,
  unfinished,
  unknown,
}: Readonly<Record<'succeeded' | 'unfinished' | 'unknown', readonly unknown[]>>) =>
  [succeeded, unfinished, unknown].map(({ length }) => length);

/** Enters these lines into the form, and returns the page where the releases are edited before they are sent. */
async function setUp(lines: readonly string[]): Promise<ReleaseDraftsLogic> {
  const { logic } = openPage(ReleaseDomainsLogic, { domains: [] });
  logic.domains.setText(lines.join('\n'));
  void logic.next();
  return waitForPage(ReleaseDraftsLogic);
}

/** Submits the selected releases with two taps, and returns the result page once every release has an outcome. */
async function sendFrom(table: ReleaseDraftsLogic) {
  void Promise.all([1, 2].map(() => table.submit(table.table.list.selection.selected)));
  const logic = await waitForPage(ReleaseResultLogic);
  await expect.poll(() => logic.run.isRunning).toBe(false);
  return logic;
}

test('if the user types "b.com|1,200.5|2024-08-02", the app changes the amount to 1200.5 and keeps the date', async () => {
  const lines = [
    'a.com|１，200|2024－08－02|21：00-21：59|￥88',
    'b.com|1,200.5|2024-08-02|88元',
    'c.com||明天|21点-22点',
  ];
  const { logic } = openPage(ReleaseDomainsLogic, { domains: [] });
  logic.domains.setText(lines.join('\n'));
  expect(logic.rules.validate()).toBeUndefined();
  expect(logic.domains.all).toEqual([
    'a.com|1200|2024－08－02|21：00-21：59|88',
    'b.com|1200.5|2024-08-02|88',
    'c.com||明天|21点-22点',
  ]);
});

test.each(['GoDaddy.com', '面议。', '.', '2026.12.31', '3仟'])(
  'a line with "%s" in place of the reserve price is not released for auction',
  async (text) => {
    const { logic } = openPage(ReleaseDomainsLogic, { domains: [] });
    logic.domains.setText(`b.com\t888\na.com\t${text}`);
    const said = mockDialogs();
    await logic.next();
    expect(said).toEqual([`请输入正确的数字：a.com|${text}`]);
    expect(server.sandbox.formsOf('user_pm/pm_fabu_yz')).toEqual([]);
  },
);

test('a release with the reserve price "--" is not sent, and a fee of "--" is not paid', async () => {
  const { sandbox } = server;
  const { name } = sandbox.world.add({ name: 'unknown.com' });
  const check = await setUp([`${name}|900`]);
  const { list } = check.table;
  const said = mockDialogs(true);
  list.patch('0', { qian: '--' });
  await check.submit(list.selection.selected);
  expect(said).toEqual(['域名:unknown.com 请输入保留价']);

  list.patch('0', { qian: '900' });
  const err = [{ ym: name, code: -33, msg: '请先支付流拍费', lpf: '--' }];
  sandbox.injectFaults('user_pm/pm_add', { body: JSON.stringify({ code: 1, msg: '', err }) });
  const result = await sendFrom(check);
  await result.showAuctionFee(result.run.outcomes[0]!);
  const { logic: ended } = openPage(EndedReleasesLogic, {});
  await ended.releases.refresh();
  sandbox.injectFaults('user_pm/pm_lpf_yz', { body: '{"code":1,"data":{"qian":"--"}}' });
  await ended.payFee(ended.releases.rows[0]!);
  expect(said.slice(-2)).toEqual(['数据异常，请重试', '数据异常，请重试']);

  sandbox.injectFaults('user_pm/pm_lpf_yz', { body: '{"code":1,"data":{"qian":"--"}}' });
  const owing = releasesOf(sandbox.world).find(({ end, paidFee }) => end === 8 && !paidFee)!;
  const { logic: batch, opened } = openPage(PayReleaseFeesLogic, [owing.domain]);
  await opened;
  expect(batch.fees.selection.selected).toEqual([]);
  expect(sandbox.formsOf('user_pm/pm_zflpf')).toEqual([]);
  await batch.check();
  expect(batch.fees.selection.selected, 'the second check has found the fee').toHaveLength(1);
});

test('after 300 domains were released for auction in batches, only the refused domains stay selected', async () => {
  const { sandbox } = server;
  const names = Array.from({ length: 300 }, (_, i) => sandbox.world.add({ name: `up${i}.com` }).name);
  const check = await setUp(names.map((name, i) => `${name}｜${i % 2 ? `1,${100 + i}` : 500 + i}`));
  const { list } = check.table;
  expect(list.selection.selected).toHaveLength(300);
  list.patch(list.rows[45]!.place, { qian: '' });
  const said = mockDialogs(true, true);
  await check.submit(list.selection.selected);
  expect(said).toEqual(['域名:up45.com 请输入保留价']);
  list.patch(list.rows[45]!.place, { qian: '1145' });

  sandbox.injectFaults('user_pm/pm_add', {}, {}, { refuse: '系统繁忙' }, { loseReply: true });
  const { run } = await sendFrom(check);
  expect(countsOf(run)).toEqual([260, 20, 20]);
  expect(sandbox.formsOf('user_pm/pm_add')).toHaveLength(15);
  stack.back();
  await expect.poll(() => list.rows.map(({ ym }) => ym)).toEqual(names.slice(40, 80));
  expect(
    list.selection.selected.map(({ ym }) => ym),
    'rows with an unknown result are deselected',
  ).toEqual(names.slice(40, 60));

  check.applyBatchPriceChange('rateAdd', 10);
  const { run: second } = await sendFrom(check);
  expect(countsOf(second)).toEqual([20, 0, 0]);
  expect(sandbox.formsOf('user_pm/pm_add')).toHaveLength(16);
  const reserves = new Map(releasesOf(sandbox.world).map(({ domain, reserve }) => [domain, reserve]));
  const wanted = names.map((_, i) => (i % 2 ? 1100 : 500) + i);
  expect(names.map((name) => reserves.get(name))).toEqual(
    wanted.map((price, i) => (i >= 40 && i < 60 ? price + Math.ceil(price / 10) : price)),
  );
});

test('if a list contains the same domain twice and one row is released for auction, the app deselects both rows', async () => {
  const { sandbox } = server;
  const { name } = sandbox.world.add({ name: 'twice.com' });
  const check = await setUp([`${name}|100`, `${name}|200`]);
  const { list } = check.table;
  const said = mockDialogs(true, true);
  sandbox.injectFaults('user_pm/pm_add', { refuse: '请先签约' });
  await check.submit(list.selection.selected);
  expect(said.at(-1)).toBe('请先签约');
  expect(list.selection.selected.map(({ qian }) => qian)).toEqual(['100', '200']);

  await sendFrom(check);
  stack.back();
  await expect.poll(() => list.selection.selected).toEqual([]);
  expect(
    list.rows.map(({ qian }) => qian),
    'one row was released, but the reply does not say which one',
  ).toEqual(['100', '200']);
});

test('if a change of all reserve prices makes one of them 0, its field is cleared', async () => {
  const { sandbox } = server;
  const names = ['priced.com', 'unpriced.com'].map((name) => sandbox.world.add({ name }).name);
  const check = await setUp([`${names[0]}|888`, names[1]!]);
  const prices = () => check.table.list.rows.map(({ qian }) => qian);
  for (const type of ['rateAdd', 'rateDown', 'sameRate', 'priceDown'] as const)
    check.applyBatchPriceChange(type, 10);
  expect(prices()).toEqual(['78', '']);
  check.applyBatchPriceChange('priceDown', 100);
  expect(prices(), 'the user has to enter a price').toEqual(['', '']);
  check.applyBatchPriceChange('samePrice', 0.5);
  expect(prices()).toEqual(['', '']);
  const said = mockDialogs();
  await check.submit(check.table.list.selection.selected);
  expect(said).toEqual(['域名:priced.com 请输入保留价']);
  check.applyBatchPriceChange('samePrice', 0);
  expect(prices()).toEqual(['0', '0']);
  check.applyBatchPriceChange('rateAdd', 10);
  expect(prices(), 'prices that the user has set to 0 stay').toEqual(['0', '0']);
});

test('importPrices() uses the former price of a domain, not the digits in its remark', async () => {
  const { sandbox } = server;
  const { name } = sandbox.world.add({ name: 'remarked.com' });
  const check = await setUp([name]);
  const { list } = check.table;
  list.patch(list.rows[0]!.place, { qian: '' });
  const found = { ym: name.toUpperCase(), cb: '1,288', bz: '2024' };
  sandbox.injectFaults('user_ym/cha_ykjcb', { body: JSON.stringify({ code: 1, msg: '', data: [found] }) });
  await check.importPrices('qian');
  expect(list.rows[0]!.qian).toBe('1288');
});

test('if the user closes the result page, the batch stops after the running request, and the unsent rows stay selected', async () => {
  const { sandbox } = server;
  const names = Array.from({ length: 50 }, (_, i) => sandbox.world.add({ name: `left${i}.com` }).name);
  const check = await setUp(names.map((name) => `${name}|100`));
  const { list } = check.table;
  mockDialogs(true, true);
  const left: BatchProgress[] = [];
  batchEndedInBackground.subscribe((progress) => void left.push(progress), check.closeSignal);
  const held = sandbox.holdReply('user_pm/pm_add');
  void check.submit(list.selection.selected);
  await waitForPage(ReleaseResultLogic);
  await held.done;
  stack.back();
  await expect.poll(() => check.hidden).toBe(false);
  expect([list.selection.selected.length, list.rows.length]).toEqual([0, 50]);
  held.release();
  await expect.poll(() => list.selection.selected.map(({ ym }) => ym)).toEqual(names.slice(20));
  expect(list.rows).toHaveLength(30);
  expect(left).toMatchObject([{ all: { length: 50 }, done: { length: 20 } }]);
  expect(sandbox.formsOf('user_pm/pm_add')).toHaveLength(1);

  sandbox.injectFaults('user_pm/pm_add', { loseReply: true });
  const { run } = await sendFrom(check);
  expect(countsOf(run)).toEqual([0, 10, 20]);
  expect(list.selection.selected.map(({ ym }) => ym)).toEqual(names.slice(40));
  expect(sandbox.formsOf('user_pm/pm_add')).toHaveLength(2);
});

test('if releasing a domain for auction got no reply, the user can leave it out and release the other domains', async () => {
  const { sandbox, screen } = server;
  const names = ['lost.com', 'b.com', 'c.com'].map((name) => sandbox.world.add({ name }).name);
  sandbox.injectFaults('user_pm/pm_add', { refuse: '', loseReply: true });
  mockDialogs(true, true, true, true);
  await sendFrom(await setUp([`${names[0]}|100`]));
  const ask = vi.spyOn(screen, 'showConfirm').mockResolvedValue(false);
  const { run } = await sendFrom(await setUp(names.map((name) => `${name}|100`)));
  expect([ask.mock.calls.length, countsOf(run)]).toEqual([1, [2, 0, 1]]);
  expect(sandbox.formsOf('user_pm/pm_add').map(({ ymlb }) => ymlb)).toEqual(['lost.com', 'b.com,c.com']);
});

test('a domain that owes a fee is released for auction as soon as the user has paid this fee', async () => {
  const { sandbox } = server;
  const { world } = sandbox;
  const owing = releasesOf(world).find(({ end, paidFee }) => end === 8 && !paidFee)!;
  const check = await setUp([`${owing.domain}|900`]);
  const { domains } = openPage(ReleaseDomainsLogic, { domains: [owing.domain, 'next.com'] }).logic;
  mockDialogs(true, true, true, true);
  const result = await sendFrom(check);
  const { run } = result;
  expect(run.outcomes[0]!.result).toMatchObject({ code: -33, lpf: '10' });
  const before = world.trader.balance;
  sandbox.injectFaults('user_pm/pm_zflpf', { refuse: '支付繁忙' });
  await result.showAuctionFee(run.outcomes[0]!);
  expect(run.outcomes[0]!.result).toMatchObject({ code: -33, lpf: '10', msg: '支付繁忙' });
  await Promise.all([1, 2].map(() => result.showAuctionFee(run.outcomes[0]!)));
  expect(countsOf(run)).toEqual([1, 0, 0]);
  expect(before - world.trader.balance).toBe(1000);
  expect(sandbox.formsOf('user_pm/pm_zflpf')).toHaveLength(2);
  expect(sandbox.formsOf('user_pm/pm_add')).toHaveLength(1);
  expect(releasesOf(world)[0]).toMatchObject({ domain: owing.domain, reserve: 900 });
  expect(domains.text, 'the released domain is removed from the form').toBe('next.com');
  stack.back();
  await expect.poll(() => check.closeSignal.aborted).toBe(true);
});

test('if a reply names a domain both as released for auction and as owing a fee, the result is unknown', async () => {
  const { sandbox } = server;
  const { name: ym } = sandbox.world.add({ name: 'both.com' });
  const check = await setUp([`${ym}|900`]);
  const ok = [{ ym, code: 1, msg: '发布成功' }];
  const err = [{ ym, code: -33, msg: '请先支付流拍费', lpf: '10' }];
  sandbox.injectFaults('user_pm/pm_add', { body: JSON.stringify({ code: 1, msg: '', ok, err }) });
  mockDialogs(true);
  const result = await sendFrom(check);
  expect(countsOf(result.run)).toEqual([0, 0, 1]);
  const asked = vi.spyOn(server.screen, 'showConfirm').mockResolvedValue(false);
  mockDialogs(true);
  await result.showAuctionFee(result.run.outcomes[0]!);
  expect(asked.mock.calls[0]![0], 'paying the fee could publish the release again').toContain('both.com');
  expect(sandbox.formsOf('user_pm/pm_zflpf')).toEqual([]);
  asked.mockClear();
  stack.back();
  const { list } = check.table;
  await expect.poll(() => [list.rows.length, list.selection.selected.length]).toEqual([1, 0]);

  mockDialogs(true);
  await check.submit(list.rows).catch(() => undefined);
  expect(asked.mock.calls[0]![0]).toContain('both.com');
  expect(sandbox.formsOf('user_pm/pm_add')).toHaveLength(1);
});

test('if the reply to the payment of a fee was lost, the fee of another domain can still be paid', async () => {
  const { sandbox } = server;
  const owing = releasesOf(sandbox.world).filter(({ end, paidFee }) => end === 8 && !paidFee);
  const [one, two] = owing.map(({ domain }) => domain);
  const check = await setUp([`${one}|900`, `${two}|900`]);
  mockDialogs(true, true, true);
  const result = await sendFrom(check);
  const { run } = result;
  const pay = (place: number) => result.showAuctionFee(run.outcomes[place]!);
  sandbox.injectFaults('user_pm/pm_zflpf', { loseReply: true });
  await pay(0);
  expect(run.outcomes[0]!.state).toBe('unknown');
  await pay(1);
  expect(countsOf(run)).toEqual([1, 0, 1]);
});

test('cancelling or changing several auction releases shows a result for each of them', async () => {
  const { sandbox } = server;
  const { logic } = openPage(WaitingReleasesLogic, undefined);
  await logic.releases.refine({ sfzt: '2' });
  const booked = logic.releases.rows[0]!;
  await logic.releases.refine({ sfzt: '0' });
  expect(sandbox.formsOf('user_pm/pm_sfz').map(({ sfzt }) => sfzt)).toEqual(['2', '0']);
  const [open, other] = logic.releases.rows;
  mockDialogs(true);
  void logic.cancel([booked, open!]);
  const { run } = await waitForPage(ReleaseCancelResultLogic);
  await expect.poll(() => countsOf(run)).toEqual([1, 1, 0]);
  expect(run.succeeded[0]!.item.ym).toBe(open!.ym);
  stack.back();

  void logic.change([other!]);
  const check = await waitForPage(ReleaseDraftsLogic);
  check.applyBatchPriceChange('samePrice', 77);
  mockDialogs(true);
  await sendFrom(check);
  expect(sandbox.formsOf('user_pm/pm_edit')).toMatchObject([{ id: other!.id, qianlb: '77' }]);

  const { logic: auctions } = openPage(RunningReleasesLogic, undefined);
  await auctions.releases.refresh();
  const low = auctions.releases.rows.filter(({ blj, qian }) => Number(blj) > Number(qian) + 10).slice(0, 3);
  const { logic: lower } = openPage(LowerReservePriceLogic, low);
  const { list } = lower.table;
  const wanted = low.map(({ blj }, i) => String(Number(blj) + (i === 1 ? 1 : -1)));
  list.rows.forEach(({ place }, i) => list.patch(place, { blj: wanted[i] }));
  void lower.submit(list.selection.selected);
  const { run: lowered } = await waitForPage(LowerReservePriceResultLogic);
  await expect.poll(() => countsOf(lowered)).toEqual([2, 1, 0]);
  stack.back();
  await expect.poll(() => list.rows.map(({ ym }) => ym)).toEqual([low[1]!.ym]);
  const reserveOf = ({ id }: { readonly id: string }) =>
    releasesOf(sandbox.world).find((release) => String(release.id) === id)!.reserve;
  expect(low.map(reserveOf)).toEqual([Number(wanted[0]), Number(low[1]!.blj), Number(wanted[2])]);
});

test('if the user goes back while the code of the result page is loading, no reserve price is lowered, and the app says so', async () => {
  const { logic: auctions } = openPage(RunningReleasesLogic, undefined);
  await auctions.releases.refresh();
  const { logic } = openPage(LowerReservePriceLogic, auctions.releases.rows.slice(0, 2));
  const told: BatchProgress[] = [];
  batchEndedInBackground.subscribe((progress) => void told.push(progress), logic.closeSignal);
  const code = await lowerReservePriceResult.load();
  let finish!: () => void;
  const loading = new Promise<typeof code>((done) => (finish = () => done(code)));
  vi.spyOn(lowerReservePriceResult, 'load').mockReturnValueOnce(loading);
  void logic.submit(logic.table.list.rows);
  await expect.poll(() => stack.page!.path).toBe(lowerReservePriceResult.path);
  stack.back();
  finish();
  await expect.poll(() => told).toMatchObject([{ all: { length: 2 }, unsent: { length: 2 } }]);
  expect(server.sandbox.formsOf('user_pm/pm_jblj')).toEqual([]);
});

test('the fee of an unsold domain is paid only once, even after two taps or a lost reply', async () => {
  const { sandbox } = server;
  const { trader } = sandbox.world;
  const { logic } = openPage(EndedReleasesLogic, {});
  await logic.releases.refresh();
  const owing = logic.releases.rows.filter(({ sfzt, zt }) => sfzt === 8 && zt === 0);
  const [first, ...more] = owing;
  const before = trader.balance;
  const said = mockDialogs(true);
  await Promise.all([1, 2].map(() => logic.payFee(first!)));
  expect([before - trader.balance, said.length]).toEqual([1000, 2]);

  const names = [first!, ...more].map(({ ym }) => ym);
  const { logic: fees, opened } = openPage(PayReleaseFeesLogic, names);
  await opened;
  const { selected } = fees.fees.selection;
  expect(selected.map(({ item }) => item)).toEqual(names.slice(1));
  mockDialogs(true, true);
  sandbox.injectFaults('user_pm/pm_zflpf', { loseReply: true });
  await Promise.all([1, 2].map(() => fees.submit(selected)));
  expect(fees.paymentOf(selected[0]!).state).toBe('unknown');
  expect(fees.fees.selection.selected).toEqual([]);
  await fees.submit(selected);
  expect(sandbox.formsOf('user_pm/pm_zflpf').map(({ ym }) => ym)).toEqual(names);
  expect(before - trader.balance).toBe(names.length * 1000);
});

test('if the session has expired, a message says that the fees of unsold domains were not paid', async () => {
  const { sandbox, toasts } = server;
  const unsold = releasesOf(sandbox.world).find(({ end, paidFee }) => end === 8 && !paidFee)!;
  const { logic, opened } = openPage(PayReleaseFeesLogic, [unsold.domain]);
  await opened;
  mockDialogs(true);
  sandbox.endSessions();
  await logic.submit(logic.fees.selection.selected);
  await expect.poll(() => toasts).toEqual(['登录已过期，本次操作未提交，请重新操作！']);
  await expect(payFeeAndPublish(unsold.domain, { withCoupon: false })).rejects.toThrow(Cancelled);
  await expect.poll(() => toasts).toHaveLength(2);
});

test('if a domain was unsold twice, selecting both rows pays its fee once, and the second fee can be paid later', async () => {
  const { sandbox } = server;
  const releases = releasesOf(sandbox.world);
  const unsold = releases.find(({ end, paidFee }) => end === 8 && !paidFee)!;
  releases.push({ ...unsold, id: sandbox.world.newId() });
  const { logic } = openPage(EndedReleasesLogic, {});
  const payments = () => sandbox.formsOf('user_pm/pm_zflpf').length;
  for (const count of [1, 2]) {
    await logic.releases.refresh();
    const rows = logic.releases.rows.filter(({ ym }) => ym === unsold.domain);
    expect(rows).toHaveLength(2);
    void logic.payFees(rows);
    const batch = await waitForPage(PayReleaseFeesLogic);
    await expect.poll(() => batch.isChecking).toBe(false);
    mockDialogs(true);
    await batch.submit(batch.fees.selection.selected);
    expect(payments()).toBe(count);
    batch.close();
  }
});

test('if the user declines to repeat the payment of a fee, the fee can still be paid later', async () => {
  const { sandbox, screen } = server;
  const { domain } = releasesOf(sandbox.world).find(({ end, paidFee }) => end === 8 && !paidFee)!;
  sandbox.injectFaults('user_pm/pm_zflpf', { loseRequest: true });
  await expect(payFee(domain)).rejects.toThrow(NoResponse);
  const { logic, opened } = openPage(PayReleaseFeesLogic, [domain]);
  await opened;
  const { selection } = logic.fees;
  mockDialogs(true, true);
  const ask = vi.spyOn(screen, 'showConfirm').mockResolvedValueOnce(false);
  await logic.submit(selection.selected);
  expect(selection.selected).toHaveLength(1);
  await logic.submit(selection.selected);
  expect([ask.mock.calls.length, logic.paymentOf(logic.fees.rows[0]!).result?.code]).toEqual([2, 1]);
  expect(selection.selected).toEqual([]);
});

test('a fee that was already paid on another page is not paid again', async () => {
  const { sandbox } = server;
  const owing = releasesOf(sandbox.world).filter(({ end, paidFee }) => end === 8 && !paidFee);
  const [first, other] = owing.map(({ domain }) => domain);
  const { name: free } = sandbox.world.add({ name: 'free.com' });
  const below = openPage(PayReleaseFeesLogic, [first!, other!]);
  const { logic, opened } = openPage(PayReleaseFeesLogic, [first!, other!, free]);
  await Promise.all([below.opened, opened]);
  mockDialogs(true);
  const held = sandbox.holdReply('user_pm/pm_zflpf');
  const paid = logic.submit(logic.fees.selection.selected);
  await held.done;
  await payFee(other!);
  held.release();
  await paid;
  const [, late] = logic.fees.rows;
  expect(logic.paymentOf(late!).failure?.message).toBe('上次操作已经成功');
  expect(below.logic.fees.selection.selected).toEqual([]);
  expect(sandbox.formsOf('user_pm/pm_zflpf')).toHaveLength(2);
});

test('the upgrade to the account type "big client" is bought only after its price was shown', async () => {
  const { sandbox } = server;
  const { logic } = openPage(BigClientUpgradeLogic, undefined);
  logic.consent.isGiven = true;
  logic.yqm = ' kv100 ';
  logic.pass = 'hidden';
  mockDialogs(true);
  await logic.submit();
  expect([logic.offer.value?.data, sandbox.formsOf('user_agent/tsagent_kai')]).toEqual(['500', []]);
  await Promise.all([logic.submit(), logic.submit()]);
  const [sent, ...again] = sandbox.formsOf('user_agent/tsagent_kai');
  expect(sent).toMatchObject({ qian1: '500', yqm: 'kv100' });
  expect([sent!.pass, again, logic.closeSignal.aborted]).toEqual([undefined, [], true]);
});

test.each<[string, () => void, readonly string[]]>([
  ['sees how its page closes', () => undefined, []],
  ['has opened another page', () => void stack.show('page', () => undefined), ['开通成功']],
  ['has switched to another app', () => void (isForeground.value = false), ['开通成功']],
])(
  'after an upgrade is paid, a toast appears only if the user misses it: the user %s',
  async (_, act, toasts) => {
    onTestFinished(() => void (isForeground.value = true));
    const { logic } = openPage(BigClientUpgradeLogic, undefined);
    await logic.offer.refresh();
    logic.consent.isGiven = true;
    logic.yqm = 'kv100';
    const said = mockDialogs(true);
    const held = server.sandbox.holdReply('user_agent/tsagent_kai');
    const paying = logic.submit();
    await held.done;
    const before = said.length;
    act();
    held.release();
    await paying;
    expect(said.slice(before)).toEqual(toasts);
  },
);
