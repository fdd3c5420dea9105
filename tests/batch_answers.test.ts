import { expect, test } from 'vitest';
import { makeOffers } from '#/api/offers';
import type { ServerAnswer } from '#/api/replies';
import { ListingDraft } from '#/api/selling/publish';
import { sendTransfersIn } from '#/api/transfers/in';
import { PageLogic, stack } from '#/navigation';
import { ReminderAddLogic } from '#/pages/backorders/reminder_add_page';
import { BatchBidResultLogic } from '#/pages/bids/batch_bid_result_page';
import { BatchDnsRecordsResultLogic } from '#/pages/dns/batch_dns_records_result_page';
import { BatchOfferResultLogic } from '#/pages/offers/batch_offer_result_page';
import { RenewResultLogic } from '#/pages/renewal/renew_result_page';
import { ListingResultLogic } from '#/pages/selling/listing_result_page';
import type { BatchRun } from '#/state';
import { outcomeText } from '#/ui';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

const answerWith = (path: string, ...replies: readonly object[]) =>
  server.sandbox.injectFaults(
    path,
    ...replies.map((reply) => ({ body: JSON.stringify({ msg: '', ...reply }) })),
  );

/**
 * Waits until the batch has ended. Returns the text of each item, and the numbers of succeeded, failed and unknown
 * items.
 */
async function shown<Item>(run: BatchRun<Item, ServerAnswer>) {
  await expect.poll(() => run.isRunning).toBe(false);
  const { good, bad, unknown } = run.counts;
  return [run.outcomes.map(outcomeText), [good, bad, unknown]];
}

test('if a reply has one answer for a domain, the answer applies to all DNS records of the domain', async () => {
  const ok = [{ ym: 'a.cn', code: 1, msg: '解析成功' }];
  const err = [
    { ym: 'b.cn', code: -1, msg: '系统繁忙' },
    { ym: 'c.cn', code: -1, msg: '已存在' },
  ];
  const more = [{ ym: 'c.cn', code: 1, msg: '解析成功' }];
  answerWith('user_ym/jiexi_pl', { code: 1, ok: [...ok, ...more], err });
  const submission = { fs: '1', groupID: '', isClear: false, operateType: '1', time: '1700000000' } as const;
  const domains = ['a', 'b', 'c'].flatMap((name) => [`${name}.cn|www|A|1.1.1.1`, `${name}.cn|@|A|1.1.1.1`]);
  const { run } = openPage(BatchDnsRecordsResultLogic, { ...submission, domains }).logic;
  const either = '解析成功(1)，已存在(1)';
  expect(await shown(run)).toEqual([
    ['解析成功', '解析成功', '系统繁忙', '系统繁忙', either, either],
    [3, 3, 0],
  ]);
  await run.send();
  const again = server.sandbox.formsOf('user_ym/jiexi_pl').slice(1);
  expect(again.map((form) => [form['ym[0]'], form['ym[1]']])).toEqual([
    [domains[2], undefined],
    [domains[3], undefined],
  ]);
});

test.each([
  ['0', { ip: '1.1.1.1', njlz: '' }, { ip: '1.1.1.1' }],
  ['3', { ip: '', njlz: '1.1.1.1\n2.2.2.2' }, { njlz: '2.2.2.2' }],
] as const)(
  'a request for a single DNS record contains only the host and value of this record (kind of form: %s)',
  async (fs, values, own) => {
    const answer = (code: number) => ({ ym: `b.cn|@|A|${fs === '0' ? '1.1.1.1' : '2.2.2.2'}|默认`, code });
    const terms = { groupID: '', isClear: true, operateType: '1', time: '1700000000' };
    const records = { zjt: 'www,@', jllx: 'A', xllx: '默认', ...values };
    answerWith(
      'user_ym/jiexi_pl',
      { code: 1, ok: [], err: [answer(-1)] },
      { code: 1, ok: [answer(1)], err: [] },
    );
    const args = { fs, domains: ['a.cn', 'b.cn'], ...terms, ...records };
    const { run } = openPage(BatchDnsRecordsResultLogic, args).logic;
    await expect.poll(() => run.isRunning).toBe(false);
    await run.send();
    expect(server.sandbox.formsOf('user_ym/jiexi_pl')[1]).toMatchObject({
      zjt: '@',
      lx: 'A',
      xl: '默认',
      qksj: terms.time,
      qt: '1',
      ...own,
    });
  },
);

test('a renewal that a reply lists both as done and as failed has an unknown result', async () => {
  const one = { ym: 'a.cn', code: 1, msg: '续费成功' };
  answerWith('user_ym/xufei_add', { code: 1, ok: [one], err: [{ ...one, code: -1, msg: '余额不足' }] });
  const terms = { fzid: '', nian: '1', jk: '' };
  const { run } = openPage(RenewResultLogic, { list: [{ ym: 'a.cn', yijia: '', qr: '' }], terms }).logic;
  expect(await shown(run)).toEqual([['结果未知：余额不足'], [0, 0, 1]]);
  await run.send();
  expect(server.sandbox.formsOf('user_ym/xufei_add')).toHaveLength(1);
});

test.each<[string, object, readonly string[], readonly number[]]>([
  [
    'if the answers contain no domain names, they are assigned to the listings by their order',
    { code: 1, err: Array.from('ABC', (msg) => ({ code: -1, msg })) },
    ['A', 'B', 'C'],
    [0, 3, 0],
  ],
  [
    'if both `ok` and `err` contain answers without domain names, each listing shows all answers',
    { code: 1, ok: [{ code: 1, msg: 'A' }], err: [{ code: -1, msg: 'B' }, { code: -1 }] },
    Array(3).fill('A(1)，B(1)，操作失败(1)'),
    [1, 2, 0],
  ],
  [
    'if the server refuses all listings without giving a reason, each listing shows a default text',
    { code: -1 },
    Array(3).fill('未知异常,请退出重试'),
    [0, 3, 0],
  ],
  [
    'if the reply contains only a general text, the results of all listings are unknown',
    { code: 1, msg: '已提交' },
    Array(3).fill('结果未知'),
    [0, 0, 3],
  ],
])('the answers in a reply are assigned to the new listings: %s', async (_, reply, texts, counts) => {
  answerWith('user_ym/ykj_add', reply);
  const list = ['a.cn', 'a.cn', 'b.cn'].map((ym, i) => ListingDraft.parse({ ym, qian: String(i) }));
  const { run } = openPage(ListingResultLogic, { operation: 'publish', list }).logic;
  expect(await shown(run)).toEqual([texts, counts]);
  expect(run.sharedMessages).toEqual('msg' in reply ? [reply.msg] : []);
});

test("if the server's reply does not say whether a domain's reminder was added, the result is unknown, and the user can try again", async () => {
  const unclear = { code: 1, msg: '已提交' };
  answerWith('user_main/ydtx_add', unclear, unclear, {
    code: 1,
    ok: [{ ym: 'a.cn', code: 1, msg: '添加成功' }],
  });
  const { logic } = openPage(ReminderAddLogic, ['a.cn']);
  void logic.submit();
  await expect.poll(() => stack.entries.length).toBe(2);
  const { args: run } = await waitForPage(PageLogic<BatchRun<string, ServerAnswer>>);
  expect(await shown(run)).toEqual([['结果未知'], [0, 0, 1]]);
  await run.retry(...run.unknown);
  expect(await shown(run)).toEqual([['结果未知'], [0, 0, 1]]);
  await run.retry(...run.unknown);
  expect(await shown(run)).toEqual([['添加成功'], [1, 0, 0]]);
});

test('if the server refuses several offers and names only their domains, the user can repeat the offers without a confirmation', async () => {
  const err = ['a.cn', 'b.cn'].map((ym) => ({ ym, code: -101, msg: '余额不足' }));
  answerWith('ykj/pl_addkj', { code: 1, err });
  const list = err.map(({ ym }, i) => ({ id: String(i), domain: ym, price: '100', remark: '' }));
  const { run } = openPage(BatchOfferResultLogic, { list }).logic;
  expect(await shown(run)).toEqual([
    ['余额不足', '余额不足'],
    [0, 2, 0],
  ]);
  expect(await makeOffers.findUnconfirmed(['0', '1'])).toEqual(new Map());
});

test('if the server accepts a bid with a code above 1, the bid in the batch counts as successful', async () => {
  answerWith('p/chujia', { code: 2, msg: '出价成功' });
  const bid = { id: '7', ym: 'a.cn', price: '100', actual_paid_price: '' };
  const { run } = openPage(BatchBidResultLogic, {
    mode: 'proxy',
    list: [{ ...bid, support_actual_paid: 0, bid_step: 1, bid_min_price: 1 }],
  }).logic;
  expect(await shown(run)).toEqual([['出价成功'], [1, 0, 0]]);
});

test('a comma in a transfer code does not split the line', async () => {
  answerWith('user_ym/zhuanru_add', { code: 1, err: [{ ym: 'a.cn', code: -1, msg: '余额不足' }] });
  await sendTransfersIn(['a.cn|x,y'], '', ['']);
  expect(await sendTransfersIn.findUnconfirmed(['a.cn', 'y'])).toEqual(new Map());
});
