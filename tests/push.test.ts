import { expect, test } from 'vitest';
import { stack } from '#/navigation';
import { DomainExchangeDetailLogic } from '#/pages/push/domain_exchange_detail_page';
import { DomainPushLogic } from '#/pages/push/domain_push_logic';
import { DomainPushReceivedLogic } from '#/pages/push/received_pushes';
import { DomainPushSentLogic } from '#/pages/push/sent_pushes';
import { paidPushes } from '#/storage';
import { recordsOf } from '../sandbox/endpoints/dns/records';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();
const [KORVAN, SHOP] = [100168, 100517];

async function received() {
  openPage(DomainPushSentLogic, undefined); // the page that is visible after the user has gone back
  const page = openPage(DomainPushReceivedLogic, undefined);
  const { pushes } = page.logic;
  await pushes.refresh();
  const pushOf = (name: string) => pushes.rows.find(({ ymlb }) => ymlb.includes(name))!;
  return { ...page, pushes, pushOf };
}
const ownerOf = (name: string) => server.sandbox.world.domains.get(name)?.owner;

test('two taps pay for a push only once, and only after the user has confirmed the price', async () => {
  const { sandbox, host } = server;
  const { logic, left, pushOf } = await received();
  const receipt = { alipay_trade_app_pay_response: { order: '' }, sign: 's', sign_type: 'RSA2' };
  host.plugin = async ({ args }) => {
    receipt.alipay_trade_app_pay_response = args as { order: string };
    return { resultStatus: '9000', result: JSON.stringify(receipt) };
  };
  const said = mockDialogs('不清空', true, true);
  const push = pushOf('alipay.net');
  await Promise.all([logic.accept(push), logic.accept(push)]);
  await left;
  expect(said[1]).toContain('500.00');
  expect(said.slice(2)).toEqual(['接收需要支付500元<br>alipay.net', '支付成功']);
  expect(sandbox.formsOf('user_ym/push_cz').map(({ fs, qkjx, ty }) => [fs, qkjx, ty])).toEqual([
    ['1', '2', undefined],
    ['1', '2', '1'],
  ]);
  expect(sandbox.formsOf('user_zfb/app_zhifutz')).toMatchObject([{ sign: 's', sign_type: 'RSA2' }]);
  expect(ownerOf('alipay.net')).toBe(KORVAN);
});

test.each([
  ['6001', '支付失败', 2],
  ['6004', '正在处理中', 1],
])(
  'if a payment ends with the status %s, the app shows "%s" and sends no receipt to the server',
  async (resultStatus, words, pages) => {
    server.host.plugin = async () => ({ resultStatus });
    const { logic, pushOf } = await received();
    const said = mockDialogs('清空(推荐)', true, true);
    await logic.accept(pushOf('alipay.net'));
    expect([said.at(-1), stack.entries.length]).toEqual([words, pages]);
    expect(server.sandbox.formsOf('user_zfb/app_zhifutz')).toEqual([]);
  },
);

test.each([
  ['9000', 'paid'],
  ['6004', 'still running'],
])(
  'after a payment with the status %s (%s), a push is not paid again without a confirmation',
  async (resultStatus) => {
    const { sandbox, host } = server;
    let visits = 0;
    host.plugin = async ({ args }) => {
      visits++;
      const receipt = { alipay_trade_app_pay_response: args, sign: 's', sign_type: 'RSA2' };
      return { resultStatus, result: resultStatus === '9000' ? JSON.stringify(receipt) : '' };
    };
    sandbox.injectFaults('user_zfb/app_zhifutz', { loseRequest: true });
    const first = await received();
    mockDialogs('清空(推荐)', true, true);
    await first.logic.accept(first.pushOf('alipay.net'));

    const { logic, opened, pushOf } = await received();
    await opened;
    if (resultStatus === '9000') {
      await expect.poll(() => paidPushes.all()).toEqual([]);
      expect([ownerOf('alipay.net'), visits]).toEqual([KORVAN, 1]);
      return;
    }
    const said = mockDialogs(false, true, '清空(推荐)', true, true);
    await expect(logic.accept(pushOf('alipay.net'))).rejects.toThrow();
    expect([said, visits]).toEqual([['该PUSH可能已经支付，正在等待处理。确定要重新支付吗？'], 1]);
    host.plugin = async () => {
      visits++;
      return { resultStatus: '6001' };
    };
    await logic.accept(pushOf('alipay.net'));
    expect(visits).toBe(2);
    const asked = mockDialogs(false);
    await expect(logic.accept(pushOf('alipay.net')), 'the first payment may still arrive').rejects.toThrow();
    expect([asked, visits]).toEqual([said.slice(0, 1), 2]);
  },
);

test('if a push may already be paid, the app shows a warning before the user refuses it', async () => {
  const { host, sandbox } = server;
  host.plugin = async () => ({ resultStatus: '6004' });
  const first = await received();
  mockDialogs('清空(推荐)', true, true);
  await first.logic.accept(first.pushOf('alipay.net'));
  const { logic, pushOf } = await received();
  const said = mockDialogs(false, false);
  await Promise.allSettled([logic.refuse(pushOf('alipay.net')), logic.refuse(pushOf('priced.com'))]);
  expect(said.sort()).toEqual(['确定拒绝该PUSH吗？', '该PUSH可能已经支付，正在等待处理。确定拒绝该PUSH吗？']);
  expect(sandbox.formsOf('user_ym/push_cz').filter(({ fs }) => fs === '3')).toEqual([]);
});

test('a user who accepts a push can choose to delete the old DNS records of the received domains', async () => {
  const { logic, pushOf } = await received();
  mockDialogs('清空(推荐)', true);
  await logic.accept(pushOf('gift4.com'));
  expect(recordsOf(server.sandbox.world.domains.get('gift4.com')!)).toEqual([]);
});

test('before a push is accepted, the user confirms its current price, not the price in the list', async () => {
  const { logic, pushOf } = await received();
  const push = pushOf('alipay.net');
  const said = mockDialogs('清空(推荐)', false);
  await expect(logic.accept({ ...push, qian: '5.00' })).rejects.toThrow();
  expect(said.at(-1)).toContain('500.00');
});

test('if the page is closed before the server has replied, no payment for the push starts', async () => {
  const { sandbox, host } = server;
  let visits = 0;
  host.plugin = async () => visits++;
  const { logic, pushOf } = await received();
  const said = mockDialogs('清空(推荐)', true, true);
  sandbox.injectFaults('user_ym/push_cz', {});
  const second = sandbox.holdReply('user_ym/push_cz');
  const accepting = logic.accept(pushOf('alipay.net'));
  await second.done;
  stack.back();
  second.release();
  await accepting;
  expect([said.at(-1), visits]).toEqual(['请先支付', 0]);
});

test('if the user refuses a push and the server replies with a question, the app does not send the refusal again', async () => {
  const { sandbox, toasts } = server;
  const { logic, pushOf } = await received();
  mockDialogs(true);
  sandbox.injectFaults('user_ym/push_cz', { refuse: '请再次确认', code: -9 });
  await expect(logic.refuse(pushOf('priced.com'))).rejects.toThrow('请再次确认');
  expect([toasts, sandbox.formsOf('user_ym/push_cz').length]).toEqual([['请再次确认'], 1]);
});

test('after several pushes were accepted together, a message counts the successes, failures and unknown results', async () => {
  const { sandbox } = server;
  const { logic, pushes } = await received();
  pushes.selection.toggleAll();
  expect(pushes.selection.selected.map(({ ymsl }) => ymsl)).toEqual([3, 1]);
  sandbox.injectFaults('user_ym/push_cz', { loseReply: true }, { refuse: '请添加模板', code: -11 });
  const said = mockDialogs('批量接受', true, false);
  await logic.answerSelected(pushes.selection.selected);
  expect(said.at(-1)!.replaceAll(/<font[^>]*>|<\/font>/g, '')).toBe(
    '处理完毕，处理成功0条，失败1条。<br>1条的结果未知，请先查看是否已成功<br>PUSH操作失败，请先添加一个域名模板！',
  );
  expect([ownerOf('gift1.com'), ownerOf('gift4.com')]).toEqual([KORVAN, SHOP]);
});

test('if the session expires just before several pushes are refused, a message says that nothing was sent', async () => {
  const { sandbox, toasts } = server;
  const { logic, pushes } = await received();
  mockDialogs('批量拒绝', true);
  sandbox.injectFaults('user_ym/push_cz', { refuse: '请先登录', code: -100 });
  await logic.answerSelected(pushes.rows);
  await expect.poll(() => toasts).toEqual(['登录已过期，本次操作未提交，请重新操作！']);
});

test('the fee of a push with a price is a whole number of yuan', async () => {
  const { sandbox } = server;
  sandbox.world.add({ name: 'xn--fiq228c.net' });
  sandbox.world.add({ name: 'busy.com', state: 88 });
  const { logic } = openPage(DomainPushLogic, { ym: 'xn--fiq228c.net,busy.com', id: '' });
  Object.assign(logic, { receiver: String(SHOP), way: '1', amount: '4' }).consent.isGiven = true;
  const said = mockDialogs(true, true, true, false);
  await logic.submit();
  expect(said.pop()).toBe('对不起，索要金额最低为5元!');
  const sums = ['5', '7', '8', '100'].map((amount) => {
    logic.amount = amount;
    return [logic.fee, logic.income];
  });
  expect(sums).toEqual([
    [1, 4],
    [1, 6],
    [2, 6],
    [13, 87],
  ]);
  await logic.submit();
  expect([said.at(-1), logic.domains.text]).toEqual(['已成功移除无法PUSH的域名，请继续操作', '中文.net']);
  await logic.submit();
  expect(said.at(-1)).toBe('PUSH成功');
  expect(sandbox.formsOf('user_ym/push').at(-1)).toMatchObject({ qian: '100', pushfs: '1', zffs: '0' });

  const sent = openPage(DomainPushSentLogic, undefined).logic;
  await sent.pushes.refresh();
  const [push] = sent.pushes.rows;
  mockDialogs('60');
  await sent.changeAmount(push!);
  const id = String(push!.id);
  const again = openPage(DomainPushLogic, { ym: '', id }, `/app/form?data={"ym":"","id":"${id}"}`);
  await again.opened;
  const { domains, receiver, amount, way } = again.logic;
  expect([domains.text, receiver, amount, way]).toEqual(['中文.net', String(SHOP), '60', undefined]);

  sandbox.world.domains.get('xn--fiq228c.net')!.state = 0;
  again.logic.way = '0';
  again.logic.consent.isGiven = true;
  mockDialogs(true, false);
  await again.logic.submit();
  expect(stack.page?.address, 'a reload opens an empty form').toBe('/app/form');
});

test('if the page is closed while a push is sent, a message shows the result, and no further question appears', async () => {
  const { logic } = openPage(DomainPushLogic, { ym: 'xn--fiq228c.net', id: '' });
  Object.assign(logic, { receiver: String(SHOP), way: '0' }).consent.isGiven = true;
  const said = mockDialogs(true);
  const held = server.sandbox.holdReply('user_ym/push', { body: '{"code":1}' });
  const pushing = logic.submit();
  await held.done;
  logic.close();
  held.release();
  await pushing;
  expect(said.slice(1)).toEqual(['PUSH成功']);
});

test('if the user switches between the payment methods, the last choice stays selected, even if an earlier reply arrives late', async () => {
  const { logic } = openPage(DomainPushLogic, { ym: '', id: '' });
  const late = server.sandbox.holdReply('user_zfb/is_bdzfb');
  const said = mockDialogs(true);
  const choosing = logic.chooseTakeWay('1');
  await late.done;
  await logic.chooseTakeWay('0');
  const again = logic.chooseTakeWay('1');
  expect(logic.takeWay).toBe('1');
  await logic.chooseTakeWay('0');
  late.release();
  await Promise.all([choosing, again]);
  expect([logic.takeWay, said]).toEqual(['0', []]);
});

test("a domain exchange needs the user's consent, and swaps the domains of the two accounts", async () => {
  const { sandbox } = server;
  const { logic } = openPage(DomainExchangeDetailLogic, '9000');
  await logic.exchange.refresh();
  const said = mockDialogs(true);
  await logic.submit();
  expect(said.pop()).toBe('请先阅读并同意《域名交换规则》！');
  logic.consent.isGiven = true;
  await logic.submit();
  expect([said.at(-1), logic.exchange.value?.zt]).toEqual(['交换成功', 2]);
  expect(sandbox.formsOf('user_ym/jiaohuan_cz')).toMatchObject([{ fs: '1', id: String(SHOP) }]);
  expect([ownerOf('swap0.com'), ownerOf('gain0.cn')]).toEqual([SHOP, KORVAN]);
});
