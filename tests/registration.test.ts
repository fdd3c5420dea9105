import { beforeEach, expect, test, vi } from 'vitest';
import { deleteGroup } from '#/api/portfolio/groups';
import { Availability, FoundDomain, getRegistrationCoupons } from '#/api/registration';
import { batchEndedInBackground } from '#/base/topics';
import { stack } from '#/navigation';
import { RegistrantChangeResultLogic } from '#/pages/registrants/registrant_change_result_page';
import { BatchRegisterLogic } from '#/pages/registration/batch_register_logic';
import { holding } from '#/pages/registration/filter_suffix';
import { FindFreeNamesLogic } from '#/pages/registration/find_free_names_page';
import { FoundNames } from '#/pages/registration/found_names';
import { RegisterDomainsLogic } from '#/pages/registration/register_domains_page';
import { RegisterResultLogic } from '#/pages/registration/register_result_page';
import { registerCart } from '#/pages/registration/registration_cart';
import { HostError } from '#/platform/host';
import { itemsToRetry } from '#/ui';
import { signIn } from './device';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();
beforeEach(async () => {
  const { domains } = registerCart();
  await registerCart().registered(...domains.all.map(({ ym }) => ym));
});

async function find(words: string): Promise<FoundNames> {
  const { found } = openPage(FindFreeNamesLogic, words).logic;
  await found.refresh();
  await expect.poll(() => found.value!.isAsking).toBe(false);
  return found.value!;
}

/** Returns a registration form with these domains that can be submitted at once. */
async function formWith(domains: readonly string[]): Promise<BatchRegisterLogic> {
  const { logic } = openPage(BatchRegisterLogic, { domains, isCartEnter: true });
  await Promise.all([logic.prices.refresh(), logic.coupons.refresh()]);
  logic.consent.isGiven = true;
  return logic;
}

test('if the user registers 40 domains, each is paid only once, even after lost replies and an expired session', async () => {
  const { sandbox } = server;
  const { trader } = sandbox.world;
  const searches = Array.from({ length: 15 }, (_, i) => find(`morning${i}`));
  const found = await Promise.all([...searches, find('qing'), find('ming'), find('yun')]);
  const names = found.flatMap(({ all }) => all.rows.filter(({ result }) => result!.zt === 1));
  const premium = names.filter(({ result }) => result!.yijia === '1').slice(0, 3);
  const usual = names.filter(({ result }) => result!.yijia !== '1').slice(0, 37);
  const selected = [...usual, ...premium].map(({ item }) => item.ym);
  expect([found.flatMap(({ all }) => all.rows).length > 500, selected.length]).toEqual([true, 40]);
  mockDialogs(true);
  await registerCart().add(usual[0]!.result!);
  await registerCart().add(usual[4]!.result!);

  const form = await formWith(selected);
  const [balance, { count: coupons }] = [trader.balance, await getRegistrationCoupons()];
  const lost = { loseReply: true };
  sandbox.injectFaults('reg/p_reg', {}, {}, {}, {}, lost, {}, lost, lost);
  void form.submit();
  const { run } = await waitForPage(RegisterResultLogic);
  const ended = async () => {
    await expect.poll(() => run.isRunning).toBe(false);
    return [run.succeeded.length, run.unknown.length, run.unfinished.length];
  };
  expect(await ended(), 'only two lost replies in a row stop the batch').toEqual([5, 3, 32]);

  sandbox.injectFaults('reg/p_reg', {}, {});
  const last = sandbox.holdReply('reg/p_reg');
  const second = run.send(itemsToRetry(run));
  await last.done;
  sandbox.endSessions();
  last.release();
  await second;
  expect(await ended(), 'an expired session stops the batch').toEqual([8, 3, 29]);

  await signIn();
  sandbox.injectFaults('reg/p_reg', {}, lost);
  await run.send(itemsToRetry(run));
  expect(await ended()).toEqual([33, 4, 3]);
  expect(itemsToRetry(run), 'premium domains are retried only by their own buttons').toEqual([]);
  for (const name of run.unfinished) await run.retry(name);
  expect(await ended()).toEqual([36, 4, 0]);

  const paid = trader.movements.filter(({ kind, domain }) => kind === 2 && selected.includes(domain));
  const used = coupons - (await getRegistrationCoupons()).count;
  expect(new Set(paid.map(({ domain }) => domain)).size).toBe(paid.length);
  expect([paid.length + used, balance - trader.balance]).toEqual([
    40,
    paid.reduce((sum, { amount }) => sum - amount, 0),
  ]);
  expect(selected.every((name) => sandbox.world.ownDomain(trader, name))).toBe(true);

  const open = run.unknown.map(({ item }) => item);
  expect(form.names, 'domains with an unknown result stay in the form').toEqual(open);
  expect(registerCart().domains.all.map(({ ym }) => ym)).toEqual(open.slice(0, 1));
  const shown = found.flatMap((each) => each.all.rows.map((name) => [name.item.ym, each.statusOf(name)!.zt]));
  const taken = shown.filter(([name, zt]) => zt === 2 && selected.includes(String(name)));
  expect(taken).toHaveLength(36);
});

test.each([
  [
    'a domain with an unknown price is not registered, but a domain with the price 0 is registered',
    'a.com odd.xyz free.top',
    ['a.com', 'free.top'],
  ],
  [
    'if all domains in a registration form have the price 0, the user can submit the form',
    'free.top',
    ['free.top'],
  ],
])('an unknown price does not count as 0: %s', async (_, names, sent) => {
  const { sandbox } = server;
  const ymjg = [{ hz: 'com', zcjg: 33 }, { hz: 'top', zcjg: 0 }, { hz: 'xyz' }];
  sandbox.injectFaults('reg/app', { body: JSON.stringify({ code: 1, data: { ymjg } }) });
  mockDialogs(true);
  const form = await formWith(names.split(' '));
  void form.submit();
  const { run } = await waitForPage(RegisterResultLogic);
  await expect.poll(() => run.isRunning).toBe(false);
  expect(sandbox.formsOf('reg/p_reg').map(({ ym }) => ym)).toEqual(sent);
});

test('registered domains are removed from the form and the cart, even if the result page is closed at once', async () => {
  const { sandbox } = server;
  mockDialogs(true);
  await registerCart().add(Availability.parse({ ym: 'morning0.cn', zt: 1 }));
  const form = await formWith(['Morning0.CN', 'morning1.cn', 'xn--fiq228c.cn', '中文.cn']);
  expect(form.names).toHaveLength(3);
  form.couponKind = 1;
  form.coupons.patch({ count: 0, count2: 0 });
  expect(form.couponKinds).toHaveLength(1);
  const first = sandbox.holdReply('reg/p_reg');
  void form.submit();
  await waitForPage(RegisterResultLogic);
  await first.done;
  stack.back();
  form.domains.setText(`${form.domains.text}\nthree.cn`);
  first.release();
  await expect.poll(() => form.names).toEqual(['morning1.cn', '中文.cn', 'three.cn']);
  expect([registerCart().has('morning0.cn'), form.consent.isGiven]).toEqual([false, false]);
  expect(sandbox.formsOf('reg/p_reg').map(({ syyhq }) => syyhq)).toEqual(['1']);
});

test('a registration that a closed page has started is not repeated by a new page without a question', async () => {
  const { sandbox, screen } = server;
  const ask = vi.spyOn(screen, 'showConfirm').mockResolvedValueOnce(false);
  const job = { domains: ['twice.net'], couponKind: 0, fzid: '' };
  const first = sandbox.holdReply('reg/p_reg');
  const left = openPage(RegisterResultLogic, job);
  await first.done;
  stack.back();
  const { logic, opened } = openPage(RegisterResultLogic, {
    ...job,
    domains: ['Twice.NET', 'next.net'],
  });
  first.release();
  await Promise.all([left.opened, opened]);
  expect([left.logic.run.succeeded.length, logic.run.succeeded.length, ask.mock.calls.length]).toEqual([
    1, 1, 1,
  ]);
  expect(sandbox.formsOf('reg/p_reg').map(({ ym }) => ym)).toEqual(['twice.net', 'next.net']);
});

test('if the user closes a domain search early, no message reports its progress, because a search changes nothing', async () => {
  const told: unknown[] = [];
  const [page, test] = [new AbortController(), new AbortController()];
  batchEndedInBackground.subscribe((progress) => told.push(progress), test.signal);
  const items = ['a.cn', 'b.cn'].map((ym) => FoundDomain.parse({ ym }));
  const found = new FoundNames(items, page.signal);
  server.sandbox.injectFaults('reg/cha', {}, { silent: true });
  const asked = found.ask();
  await expect.poll(() => found.kinds).toHaveLength(1);
  page.abort();
  await asked;
  test.abort();
  expect(told).toEqual([]);
});

test('an incomplete registration form is not submitted, and shows one message at a time', async () => {
  const { sandbox } = server;
  const said = mockDialogs(false);
  await registerCart().add(Availability.parse({ ym: 'b.cn', zt: 1 }));
  said.length = 0;
  const { logic: form, opened } = openPage(BatchRegisterLogic, undefined);
  await opened;
  sandbox.injectFaults('reg/app', { refuse: '系统繁忙' });
  await form.prices.refresh();
  const tap = async (text: string) => {
    form.domains.setText(text);
    await form.submit();
  };
  await tap(' \n');
  await tap('a.cn\nb');
  await tap('a.cn');
  form.consent.isGiven = true;
  await tap('a.cn');
  await form.prices.refreshIfIdle();
  await tap('a.zz');
  expect(said).toEqual([
    '发现您的注册清单中存在1个域名，是否加入到本次注册队列中？',
    '域名不能为空！',
    '域名输入格式不正确,请删除多余换行！',
    '请先阅读并同意《域名注册服务条款》！',
    '请等待费用计算完成，再提交注册！',
    '请输入正确格式的域名',
  ]);
  expect(sandbox.formsOf('reg/p_reg')).toEqual([]);
});

test('if the selected group was deleted, the domains are registered without a group', async () => {
  const { sandbox } = server;
  mockDialogs(true);
  const form = await formWith(['grouped.cn']);
  await form.groups.refresh();
  form.group = form.groups.value![0]!.value;
  expect(form.fzid).not.toBe('');
  await deleteGroup(form.group);
  await form.groups.refresh();
  void form.submit();
  await waitForPage(RegisterResultLogic);
  await expect.poll(() => sandbox.formsOf('reg/p_reg').map(({ fzid }) => fzid)).toEqual(['']);
});

test('a search for available domains lists each domain once, even if the reply repeats it', async () => {
  const { sandbox } = server;
  const item = (ym: string) => ({ ym, key: Buffer.from(ym).toString('base64url') });
  const data = { cx: [item('a1.cn'), item('a2.cn')], gxq: [item('A1.cn'), item('xn--fiq228c.com')], tj: [] };
  sandbox.injectFaults('reg/tj_list', { body: JSON.stringify({ code: 1, msg: '', data }) });
  const answer = (zt: number, jg: string) => ({ body: JSON.stringify({ code: 1, msg: '', zt, jg }) });
  const first = sandbox.holdReply('reg/cha', answer(1, '12.5'));
  sandbox.injectFaults('reg/cha', answer(2, ''), { loseReply: true });
  const { logic } = openPage(FindFreeNamesLogic, 'a');
  await logic.found.refresh();
  const found = logic.found.value!;
  await expect.poll(() => found.kinds).toEqual([2]);
  first.release();
  await expect.poll(() => found.isAsking).toBe(false);
  expect(found.kinds).toEqual([2, 1]);
  const names = () => found.all.rows.map((name) => [name.item.ym, found.statusOf(name)?.zt]);
  expect(names()).toEqual([
    ['a1.cn', 1],
    ['a2.cn', 2],
    ['xn--fiq228c.com', undefined],
  ]);

  sandbox.injectFaults('reg/cha', answer(1, '100'));
  await found.askAgain(found.all.rows[2]!);
  await expect.poll(() => found.isAsking).toBe(false);
  found.partOf(1).selection.toggleAll();
  expect([found.total, found.partOf(1).rows.length, found.all.selection.selected.length]).toEqual([
    112.5, 2, 2,
  ]);
  found.sort('priceDesc');
  expect(found.partOf(1).rows.map(({ item: { ym } }) => ym)).toEqual(['xn--fiq228c.com', 'a1.cn']);
  const held = (text: string) => holding(found.all.rows, text).length;
  expect([' ，,', 'A1，com', 'XN--fiq228c', '中文'].map(held)).toEqual([0, 2, 1, 1]);
});

test('if the request for the availability of a name fails, its row shows the reason', async () => {
  const { host, sandbox } = server;
  const data = { cx: [{ ym: 'a1.cn', key: 'a1' }], gxq: [], tj: [] };
  sandbox.injectFaults('reg/tj_list', { body: JSON.stringify({ code: 1, msg: '', data }) });
  sandbox.injectFaults('reg/cha', { loseReply: true }, { status: 500 });
  const found = await find('a');
  const reason = () => found.reasonOf(found.all.rows[0]!);
  const reasons = [reason()];
  const askAgain = async () => {
    await found.askAgain(found.all.rows[0]!);
    reasons.push(reason());
  };
  await askAgain();
  host.http = () => Promise.reject(new HostError('reply-timeout'));
  await askAgain();
  expect(reasons).toEqual(['网络连接失败', '网络异常', '请求超时']);
});

test('the price list is sorted by one column at a time; without a sorted column, it has the order that the server defines', async () => {
  const { logic } = openPage(RegisterDomainsLogic, undefined);
  await logic.prices.refresh();
  const first = () => logic.prices.rows[0]!.hz;
  logic.setSortType('priceDesc', 'zrjg');
  expect([first(), logic.sortTypeOf('zcjg'), logic.sortTypeOf('zrjg')]).toEqual([
    '中国',
    'defaultSort',
    'priceDesc',
  ]);
  logic.setSortType('defaultSort', 'xfjg');
  expect([first(), logic.sortTypeOf('zrjg')]).toEqual(['com', 'defaultSort']);
});

test('a change of registrant sends all domains in one request', async () => {
  const { sandbox } = server;
  sandbox.world.add({ name: 'a.cn' });
  sandbox.world.add({ name: 'b.cn', busy: 'renewal' });
  const change = async (mbid: string) => {
    const { logic, opened } = openPage(RegistrantChangeResultLogic, {
      domains: ['a.cn', 'b.cn'],
      mbid,
      fzid: '',
    });
    await opened;
    return logic.run.outcomes.map(({ result }) => result?.code);
  };
  expect([await change(''), await change('2')]).toEqual([[], [1, -1]]);
  expect(sandbox.formsOf('user_ym/mb_gh')).toHaveLength(1);
});
