import { expect, test } from 'vitest';
import { getMyDomains, type MyDomain } from '#/api/portfolio/domains';
import { ServerAnswer } from '#/api/replies';
import { myDomainsChanged, operationsDone, sessionExpired } from '#/base/topics';
import { BatchSetGroupLogic } from '#/pages/portfolio/batch_set_group_page';
import { BatchSetRemarkLogic } from '#/pages/portfolio/batch_set_remark_page';
import { OPERATIONS } from '#/pages/portfolio/my_domains_operations';
import { MyDomainsLogic } from '#/pages/portfolio/my_domains_page';
import { MyDomainsSearchLogic } from '#/pages/portfolio/my_domains_search_page';
import { OperateResultItem } from '#/pages/portfolio/operate_result_logic';
import { mockDialogs } from './mock_dialogs';
import { openPage, PAGE } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

const sent = (path: string) => server.sandbox.formsOf(path);

/** Returns 25 unpaid domains, `1.example` to `25.example`, then a paid one, and the first row a second time. */
async function unpaid(): Promise<readonly MyDomain[]> {
  const { world } = server.sandbox;
  world.domains.clear();
  for (let i = 1; i <= 25; i++) world.add({ name: `${i}.example`, state: 100, received: -i });
  world.add({ name: 'paid.example', received: -99 });
  const { rows } = await getMyDomains({ page: 1, limit: 50 }, { tab: {}, filter: {} });
  return [...rows, rows[0]!];
}

const ok = { delayMs: 1 };
const LOW = { refuse: '余额不足，请先充值', code: 2 };
const upTo = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => from + i);

test.each([
  [
    'if no payment fails, the app pays for all 25 domains and shows that the operation is complete',
    [],
    upTo(1, 25),
    '操作完成，请自行查看结果',
    1,
  ],
  [
    'if the server refuses a payment, the app skips the rest of this group of ten domains and pays for the next group',
    [ok, ok, { refuse: '请稍后' }, ok, ok, ok, ok, LOW],
    [...upTo(1, 3), ...upTo(11, 15), ...upTo(21, 25)],
    `${LOW.refuse},批量操作共25项，已完成11项。<br>2项操作失败。<br>12项未提交。<br>已完成：`,
    1,
  ],
  [
    'if a payment gets no reply, the app skips the rest of this group of ten domains and pays for the next group',
    [{ loseReply: true }],
    [1, ...upTo(11, 25)],
    '批量操作共25项，已完成15项。<br>9项未提交。<br>1项的结果未知，请先查看是否已成功<br>1.example<br>已完成：',
    1,
  ],
  [
    'if no payment succeeds, the lists of domains do not reload',
    [LOW, LOW, LOW],
    [1, 11, 21],
    `${LOW.refuse},批量操作共25项，已完成0项。<br>3项操作失败。<br>22项未提交。`,
    0,
  ],
])(
  'the app pays for 25 domains one by one, and a failure stops only the rest of its group of ten: %s',
  async (_, faults, paid, said, news) => {
    const rows = await unpaid();
    server.sandbox.injectFaults('user_ym/buqian', ...faults);
    const toasts = mockDialogs();
    let told = 0;
    myDomainsChanged.subscribe(() => told++);
    const done: string[] = [];
    operationsDone.subscribe(({ targets }) => done.push(...targets));
    await OPERATIONS.批量付款!(rows, PAGE);
    expect(sent('user_ym/buqian').map(({ ym }) => parseInt(ym!))).toEqual(paid);
    expect([toasts.join().replace(/(?<=已完成：).*/, ''), told]).toEqual([said, news]);
    expect(done, 'only paid domains are reported as done').toHaveLength(
      paid.length - faults.filter((each) => each !== ok).length,
    );
  },
);

test.each([
  [
    'if the first of three payments is refused, a message says that the others were not sent',
    3,
    { refuse: '余额不足' },
    ['批量操作共3项，已完成0项。<br>1项操作失败。<br>2项未提交。'],
  ],
  ['a single refused payment needs no further message', 1, { refuse: '余额不足' }, []],
  [
    'if the user closes the captcha of the first payment, there is no message',
    3,
    { refuse: '', code: -113 },
    [],
  ],
])('after a refused payment, the app says what was not sent: %s', async (_, count, fault, said) => {
  const rows = await unpaid();
  server.sandbox.injectFaults('user_ym/buqian', fault);
  const alerts = mockDialogs();
  await OPERATIONS.批量付款!(rows.slice(0, count), PAGE);
  expect([alerts, sent('user_ym/buqian').length]).toEqual([said, 1]);
});

test.each<[string, (page: MyDomainsLogic) => void, number, string]>([
  [
    'if the page is closed during a payment for many domains, the payment continues',
    (page) => page.close(),
    25,
    '操作完成，请自行查看结果',
  ],
  [
    'if the session ends during a payment for many domains, the payment stops, and a message names the paid domains',
    () => sessionExpired.publish(),
    2,
    '批量操作共25项，已完成2项。<br>23项未提交。<br>已完成：<br>1.example<br>2.example',
  ],
])(
  'a payment for many domains continues after its page is closed, but stops if the session ends: %s',
  async (_, happens, paid, told) => {
    const rows = await unpaid();
    server.sandbox.injectFaults('user_ym/buqian', {});
    const second = server.sandbox.holdReply('user_ym/buqian');
    const said = mockDialogs('批量付款');
    const { logic } = openPage(MyDomainsLogic, 0);
    const paying = logic.tabs.logic.chooseOperation(rows);
    await second.done;
    happens(logic);
    second.release();
    await paying;
    expect([sent('user_ym/buqian').length, said.at(-1)]).toEqual([paid, told]);
  },
);

test('no payment is sent while the account protection is on', async () => {
  const rows = await unpaid();
  server.sandbox.demand('main/if_mmbh', -102);
  await expect(OPERATIONS.批量付款!(rows, PAGE)).rejects.toThrow();
  expect(sent('user_ym/buqian')).toEqual([]);
});

test('if the user accepts a changed price with two taps, the domain is bought only once', async () => {
  const { sandbox, alerts } = server;
  const asked = ServerAnswer.parse({ code: -1, msg: '价格已变', id: 7, ym: 'a.example', qian: 20, ty: 1 });
  const item = new OperateResultItem(PAGE, 0, asked, false);
  const other = new OperateResultItem(PAGE, 0, asked, false, 'interface');
  expect([item.asks, other.asks], 'only the answer to a purchase contains the id of a listing').toEqual([
    true,
    false,
  ]);
  sandbox.injectFaults('ykj/buy', { refuse: '价格又变了' }, { loseReply: true });
  await Promise.all([item.buy(), item.buy()]);
  expect(sent('ykj/buy').map(({ id, jg, tongyi }) => [id, jg, tongyi])).toEqual([['7', '20', '1']]);
  expect([item.answer.msg, item.answer.ym, item.end]).toEqual(['价格又变了', 'a.example', 'bad']);

  await expect(item.buy()).rejects.toThrow();
  expect(item.end).toBe('unknown');
  expect(alerts).toHaveLength(1);
});

test('a purchase with an unknown result stays unknown until a new attempt succeeds', async () => {
  const asked = ServerAnswer.parse({ code: -1, msg: '价格已变', id: 8, ym: 'b.example', qian: 20, ty: 1 });
  const item = new OperateResultItem(PAGE, 0, asked, true);
  expect([item.end, item.asks]).toEqual(['unknown', true]);
  server.sandbox.injectFaults('ykj/buy', { refuse: '余额不足' }, { body: '{"code":1,"msg":"购买成功"}' });
  await item.buy();
  expect([item.end, item.answer.msg]).toEqual(['unknown', '余额不足']);
  await item.buy();
  expect([item.end, item.answer.msg]).toEqual(['good', '购买成功']);
});

test('new remarks appear in the list of domains without a reload', async () => {
  const { world } = server.sandbox;
  for (const name of ['a.com', 'b.com', 'xn--fiq228c.com']) world.add({ name, group: 3, remark: 'old' });
  const returnParams = { map: { ymfz: '3' }, list: [] };
  const { logic } = openPage(MyDomainsSearchLogic, {
    type: 'myDomain',
    status: '0',
    params: { returnParams, isFilter: true },
  });
  const { domains } = logic.tab;
  await domains.refresh();
  domains.selection.toggleAll();
  const chosen = domains.selection.selected.length;
  const remarkOf = (name: string) => domains.rows.find(({ ym }) => ym === name)?.bz;
  mockDialogs(true, true);

  const { logic: remarks } = openPage(BatchSetRemarkLogic, ['a.com']);
  remarks.domains.setText('A.com\n中文.com|own\nforeign.com');
  remarks.remark = 'new';
  void remarks.submit(); // resolves when the user closes the result page
  await expect.poll(() => remarkOf('a.com')).toBe('new');
  expect([remarkOf('b.com'), remarkOf('xn--fiq228c.com')]).toEqual(['old', 'own']);
  expect([domains.selection.selected.length, domains.isStale]).toEqual([chosen, false]);

  const { logic: groups } = openPage(BatchSetGroupLogic, { data: ['a.com'] });
  await groups.groups.refresh();
  void groups.submit();
  await expect.poll(() => domains.isStale).toBe(true);
});
