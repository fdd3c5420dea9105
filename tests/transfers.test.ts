import { expect, onTestFinished, test } from 'vitest';
import { cancelTransferOut } from '#/api/transfers/out';
import { loadLanguage } from '#/base/i18n';
import { batchEndedInBackground } from '#/base/topics';
import { stack } from '#/navigation';
import { OperateResultLogic } from '#/pages/portfolio/operate_result_logic';
import { DomainExchangeDetailLogic } from '#/pages/push/domain_exchange_detail_page';
import { DomainExchangeLogic } from '#/pages/push/domain_exchange_page';
import { DomainPushLogic } from '#/pages/push/domain_push_logic';
import { DomainEntryListLogic } from '#/pages/transfers/domain_entry_list_page';
import { DomainEntryLogic } from '#/pages/transfers/domain_entry_page';
import { DomainEntryVerifyLogic } from '#/pages/transfers/domain_entry_verify_page';
import { TransferInCheckLogic } from '#/pages/transfers/transfer_in_check_page';
import { TransferInListLogic } from '#/pages/transfers/transfer_in_list_page';
import { TransferInLogic } from '#/pages/transfers/transfer_in_page';
import { TransferInResultLogic } from '#/pages/transfers/transfer_in_result_page';
import { TransferOutCheckLogic } from '#/pages/transfers/transfer_out_check_page';
import { TransferOutListLogic } from '#/pages/transfers/transfer_out_list_page';
import { TransferOutLogic } from '#/pages/transfers/transfer_out_page';
import { reportProgress } from '#/ui';
import { DAY } from '../sandbox/world';
import { flushTasks } from './desk';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

/**
 * The forms that take a list of domains. Each entry opens the form and returns three functions:
 *
 * - `type` fills in the domains.
 * - `text` reads them.
 * - `sent` resolves with the domains that were submitted.
 */
const USES = {
  into: async () => {
    const { logic } = openPage(TransferInLogic, { domains: Array<string>(1200).fill('a.cn'), isBatch: true });
    const sent = async () => (await waitForPage(TransferInCheckLogic)).args.domains;
    return { type: (text: string) => (logic.lines = text), text: () => logic.lines, logic, sent };
  },
  out: async () => {
    const { logic } = openPage(TransferOutLogic, { index: 1, domains: [] });
    logic.toggleReason('其他');
    const sent = async () => (await waitForPage(TransferOutCheckLogic)).args.domains;
    return { ...boxOf(logic), sent };
  },
  push: async () => {
    const { logic } = openPage(DomainPushLogic, { ym: '', id: '' });
    Object.assign(logic, { receiver: '100517', way: '0' }).consent.isGiven = true;
    return { ...boxOf(logic), sent: fieldOf('user_ym/push') };
  },
  exchange: async () => {
    const { logic } = openPage(DomainExchangeLogic, []);
    Object.assign(logic, { receiver: '100517', email: 'a@b.cn' }).consent.isGiven = true;
    return { ...boxOf(logic), sent: fieldOf('user_ym/jiaohuan') };
  },
  answer: async () => {
    const { logic } = openPage(DomainExchangeDetailLogic, '9004');
    await logic.exchange.refresh();
    logic.consent.isGiven = true;
    return { ...boxOf(logic), sent: fieldOf('user_ym/jiaohuan_cz') };
  },
  entry: async () => {
    const { logic } = openPage(DomainEntryLogic, []);
    await logic.registrars.refresh();
    await logic.choose(logic.registrars.value![2]!.value);
    Object.assign(logic, { account: 'me' }).consent.isGiven = true;
    const sent = async () => (await waitForPage(DomainEntryVerifyLogic)).args.domains;
    return { ...boxOf(logic), type: (text: string) => logic.domains.setText(text, logic.most), sent };
  },
};

function boxOf<Logic extends { readonly domains: DomainPushLogic['domains'] }>(logic: Logic) {
  const { domains } = logic;
  return { type: (text: string) => domains.setText(text), text: () => domains.text, logic };
}
const fieldOf = (path: string) => async () => {
  await expect.poll(() => server.sandbox.formsOf(path)).toHaveLength(1);
  return server.sandbox.formsOf(path)[0]!.ymlb!.split('\n');
};

test.each([
  ['into', 100, 'Ab.cn | c。1\u200B \na.cn｜x\nA.cn\tx\na.cn|x\na.cn|X', 'Ab.cn|c。1, a.cn|x, a.cn|X'],
  ['out', 500, ' a.cn\n\nA.cn\na.cn', 'a.cn'],
  ['push', 500, ' a.cn\n\nA.cn\na.cn', 'a.cn, A.cn, a.cn'],
  ['exchange', 100, ' a.cn\n\nA.cn\na.cn', 'a.cn'],
  ['answer', 300, ' a.cn\n\nA.cn\na.cn', 'a.cn, A.cn, a.cn'],
  ['entry', 1000, ' A.cn\n\na.cn\nb.cn', 'A.cn, b.cn'],
] as const)(
  'the form `USES.%s` accepts at most %i lines, and sends the lines %j as "%s"',
  async (use, most, typed, wanted) => {
    const { type, text, logic, sent } = await USES[use]();
    if (use !== 'into') type('a.cn\n'.repeat(1200)); // the form "into" opens with 1200 lines
    expect(text().split('\n')).toHaveLength(most);
    type(typed);
    mockDialogs(true, true);
    logic.submit().catch(() => undefined); // ignores errors, because the server may refuse these domains
    expect((await sent()).join(', ')).toBe(wanted);
  },
);

test.each([
  ['a.cn|x\n\nb.cn|x', '域名输入格式不正确，必须包含“|”'],
  ['a.cn|x|y', '域名输入格式不正确，请正确填写！'],
  ['|x', '域名输入格式不正确，必须包含域名！'],
  ['a.cn|', '域名输入格式不正确，必须包含转移码！'],
  [' \n ', '请输入要转入的域名|转移密码'],
])('submitting %j as an incoming transfer shows "%s"', async (typed, wrong) => {
  const { logic } = openPage(TransferInLogic, { domains: [], isBatch: true });
  const said = mockDialogs();
  logic.lines = typed;
  await logic.submit();
  expect([said, stack.entries.length]).toEqual([[wrong], 1]);
});

test('if the page is closed during a batch of incoming transfers, no further domain is sent', async () => {
  const { sandbox } = server;
  const lines = Array.from({ length: 50 }, (_, i) => `in${i}.com|${i % 10 === 0 ? 'bad' : `secret${i}`}`);
  const { logic, opened } = openPage(TransferInCheckLogic, {
    domains: [...lines, 'in1.com|other1'],
    remark: 'r',
  });
  sandbox.injectFaults('user_ym/zhuanru_ymyz', {}, {}, { loseReply: true });
  await opened;
  const { checks } = logic;
  checks.list.selection.toggle(checks.list.rows[1]!);
  expect(checks.selected, 'the same domain with another code is a separate row').toHaveLength(1);
  checks.remove(checks.list.rows.at(-1)!);
  checks.list.selection.toggleAll();
  checks.remove(checks.selected[0]!);
  expect([checks.selected.length, checks.total]).toEqual([43, 43 * 79]);

  mockDialogs(true);
  sandbox.injectFaults('user_ym/zhuanru_add', {}, { refuse: '余额不足' }, { loseReply: true });
  const fifth = sandbox.holdReply('user_ym/zhuanru_add');
  await logic.submit(checks.selected);
  const { run } = await waitForPage(TransferInResultLogic);
  await fifth.done;
  stack.page!.close();
  fifth.release();
  await expect.poll(() => run.isRunning).toBe(false);
  await run.send();
  expect(run.outcomes.slice(0, 5).map(({ state }) => state)).toEqual([
    'answered',
    'answered',
    'unknown',
    'answered',
    'unsent',
  ]);
  expect(sandbox.formsOf('user_ym/zhuanru_add').map((form) => form['ym[0]'])).toEqual(
    ['3', '4', '5', '6'].map((i) => `in${i}.com|secret${i}`),
  );

  const { transfers } = openPage(TransferInListLogic, undefined).logic;
  await transfers.refine({ zt: '0', sou: 'in3,in4,in5,in6' });
  expect(transfers.rows.map(({ ym }) => ym)).toEqual(['in6.com', 'in5.com', 'in3.com']);
});

test('if the check of an incoming premium domain returns a price, the transfer is sent with this price', async () => {
  const { logic, opened } = openPage(TransferInCheckLogic, { domains: ['q.com|secret1'], remark: '' });
  await opened;
  mockDialogs(true);
  await logic.submit(logic.checks.list.rows);
  const { run } = await waitForPage(TransferInResultLogic);
  await expect.poll(() => run.succeeded.length).toBe(1);
  expect(server.sandbox.formsOf('user_ym/zhuanru_add')).toMatchObject([{ 'qr[0]': '790', bzsm: '' }]);
});

test('for zh-HK, the way and the reasons of a transfer out are sent in traditional characters, but a typed reason as it is', async () => {
  await loadLanguage('zh-HK');
  onTestFinished(() => loadLanguage('zh-CN'));
  const { sandbox } = server;
  sandbox.world.add({ name: 'away1.com', registered: Date.now() - 99 * DAY });
  const { logic } = openPage(TransferOutLogic, { index: 1, domains: ['away1.com'] });
  await logic.registrars.refresh();
  logic.toggleReason('其他');
  logic.otherReason = ' 换注册商 ';
  logic.toggleReason('其他'); // hides the field, but the typed reason still counts
  logic.toggleReason('续费价格太高');
  void logic.submit();
  const check = await waitForPage(TransferOutCheckLogic);
  const { checks } = check;
  await expect.poll(() => checks.pendingCount).toBe(0);
  checks.list.selection.toggleAll();
  mockDialogs(true);
  await check.submit(checks.selected);
  expect(sandbox.formsOf('user_ym/zhuanchu_add')).toMatchObject([
    { fs: '轉出', 'sm[0]': '續費價格太高', 'sm[1]': '换注册商' },
  ]);
  expect(sandbox.formsOf('user_ym/zhuanchu_okzcs')).toMatchObject([{ fs: '快速转出' }]);

  const { requests } = openPage(TransferOutListLogic, undefined).logic;
  await requests.refine({ fs: '快速转出' });
  expect(sandbox.formsOf('user_ym/zhuanchu_list').at(-1)).toMatchObject({ fs: '快速轉出' });
  expect(requests.rows.map(({ fs }) => fs)).toEqual(['快速转出', '快速转出']);
});

test("if one of several outgoing transfers can't be cancelled, a message shows the reason", async () => {
  const { sandbox } = server;
  const registered = Date.now() - 99 * DAY;
  for (const name of ['away1.com', 'away2.com']) sandbox.world.add({ name, registered });
  const { logic, opened } = openPage(TransferOutCheckLogic, {
    isOut: true,
    fs: '转出',
    reasons: ['其他'],
    domains: ['away1.com', 'away2.com', 'nobody.com'],
  });
  await opened;
  logic.checks.list.selection.toggleAll();
  mockDialogs(true);
  await logic.submit(logic.checks.selected);
  const result = await waitForPage(OperateResultLogic);
  expect([result.args.type, result.ended.good.length]).toEqual(['rollout', 2]);
  expect(sandbox.formsOf('user_ym/zhuanchu_add')).toMatchObject([{ fs: '转出', 'sm[0]': '其他' }]);

  const list = openPage(TransferOutListLogic, undefined).logic;
  await list.requests.refine({ sou: 'away' });
  const said = mockDialogs('批量取消请求');
  sandbox.injectFaults('user_ym/zhuanchu_cz', { refuse: '稍后再试' });
  await list.changeSelected(list.requests.rows);
  expect(said.at(-1)).toBe('稍后再试');
  expect(list.requests.rows.map(({ zt }) => zt)).toEqual([1, 5]);
});

test.each([
  ['转出', 'if the check of a normal transfer returns no fee, the transfer costs 0 yuan', [0]],
  ['快速转出', "if the check of a quick transfer returns no fee, the user can't select the domain", []],
])('an outgoing transfer of the type "%s": %s', async (fs, _, fees) => {
  server.sandbox.injectFaults('user_ym/zhuanchu_yz', { body: '{"code":1,"msg":"可以转出"}' });
  const { logic, opened } = openPage(TransferOutCheckLogic, { isOut: true, fs, domains: ['away1.com'] });
  await opened;
  logic.checks.list.selection.toggleAll();
  expect(logic.checks.selected.map((check) => logic.checks.feeOf(check))).toEqual(fees);
});

async function checked(...names: readonly string[]) {
  const registered = Date.now() - 99 * DAY;
  for (const name of names) server.sandbox.world.add({ name, registered });
  openPage(TransferOutLogic, { index: 0, domains: [] }); // the page that is visible after the user has gone back
  const { logic, opened } = openPage(TransferOutCheckLogic, {
    isOut: true,
    fs: '转出',
    reasons: ['其他'],
    domains: names,
  });
  await opened;
  logic.checks.list.selection.toggleAll();
  mockDialogs(true);
  return logic;
}

test('if the user goes back before an outgoing transfer is sent, the transfer is cancelled', async () => {
  const { sandbox } = server;
  const logic = await checked('away1.com');
  const protection = sandbox.holdReply('main/if_mmbh');
  const submitting = logic.submit(logic.checks.selected);
  await protection.done;
  stack.back();
  protection.release();
  await expect(submitting).rejects.toThrow();
  expect(sandbox.formsOf('user_ym/zhuanchu_add')).toEqual([]);
});

test('if the user goes back while domains are transferred out, a message shows the result, and no page opens', async () => {
  const logic = await checked('away1.com', 'away2.com');
  batchEndedInBackground.subscribe(reportProgress, AbortSignal.timeout(60_000));
  const said = mockDialogs(true);
  const request = server.sandbox.holdReply('user_ym/zhuanchu_add');
  const sending = logic.submit(logic.checks.selected);
  await request.done;
  stack.back();
  const { page } = stack;
  request.release();
  await sending;
  expect([said.at(-1), stack.page]).toEqual(['批量操作共2项，已完成2项。', page]);
});

test('if the user goes back during a batch, one message at its end names the domains with an unknown result', async () => {
  const { sandbox } = server;
  const end = new AbortController();
  batchEndedInBackground.subscribe(reportProgress, end.signal);
  onTestFinished(() => end.abort());
  openPage(TransferOutLogic, { index: 0, domains: [] }); // the page that is visible after the user has gone back
  const { logic } = openPage(TransferOutListLogic, undefined);
  await logic.requests.refresh();
  const selected = logic.requests.rows.slice(0, 2);
  const said = mockDialogs('批量取消请求');
  const first = sandbox.holdReply('user_ym/zhuanchu_cz', { loseReply: true });
  const operating = logic.changeSelected(selected);
  await first.done;
  stack.back();
  first.release();
  await operating;
  expect(said.slice(1)).toEqual([
    '批量操作共2项，已完成0项。<br>1项未提交。<br>1项的结果未知，请先查看是否已成功<br>harborlight.com',
  ]);
});

test('if the user goes back before a batch has sent anything, a message says so', async () => {
  const { sandbox } = server;
  const end = new AbortController();
  batchEndedInBackground.subscribe(reportProgress, end.signal);
  onTestFinished(() => end.abort());
  openPage(TransferOutLogic, { index: 0, domains: [] });
  const { logic } = openPage(TransferOutListLogic, undefined);
  await logic.requests.refresh();
  const [request] = logic.requests.rows;
  const said = mockDialogs('批量取消请求');
  // The batch waits for the reply to an earlier order for the same item.
  const held = sandbox.holdReply('user_ym/zhuanchu_cz', { refuse: '操作太频繁' });
  const earlier = cancelTransferOut(request!.id);
  await held.done;
  const operating = logic.changeSelected([request!]);
  await flushTasks();
  stack.back();
  held.release();
  await Promise.all([earlier, operating]);
  expect(said.at(-1)).toBe('harborlight.com：未提交');
});

test('if the user selects another registrar, a late reply about the first registrar does not change the account field', async () => {
  const { sandbox } = server;
  const { logic } = openPage(DomainEntryLogic, ['entry.com']);
  await logic.registrars.refresh();
  const [first, second] = logic.registrars.value!.map(({ value }) => value);
  const late = sandbox.holdReply('user_rk/get_zid');
  const choosing = logic.choose(first!);
  await late.done;
  await logic.choose(second!);
  const again = logic.choose(first!);
  expect(logic.registrar).toBe(first);
  await logic.choose(second!);
  late.release();
  await Promise.all([choosing, again]);
  expect([logic.registrar?.zcs, logic.account]).toEqual(['beichen', '88001']);

  logic.consent.isGiven = true;
  void logic.submit();
  const verify = await waitForPage(DomainEntryVerifyLogic);
  await expect.poll(() => verify.checks.list.rows[0]?.state).toBe('answered');
  verify.checks.list.selection.toggleAll();
  mockDialogs(true, false);
  await verify.submit(verify.checks.selected);
  expect(verify.checks.list.rows).toEqual([]);
  const { requests } = openPage(DomainEntryListLogic, undefined).logic;
  await requests.refresh();
  expect(requests.rows[0]).toMatchObject({ ymlb: ['entry.com'], zcs: 'beichen', zid: '88001' });
});

test('a domain of another registrar can be sold here only if the fee for its entry is known', async () => {
  const fees = ['10', '0', 'x', undefined];
  const replies = fees.map((danjia) => ({ body: JSON.stringify({ code: 1, msg: '可以入库', danjia }) }));
  server.sandbox.injectFaults('user_rk/ymyz', ...replies);
  const domains = ['a.com', 'b.com', 'c.com', 'd.com'];
  const { logic, opened } = openPage(DomainEntryVerifyLogic, { domains, zcs: '1', zid: '' });
  await opened;
  logic.checks.list.selection.toggleAll();
  expect([logic.checks.selected.map(({ item }) => item), logic.checks.total]).toEqual([
    ['a.com', 'b.com'],
    10,
  ]);
});
