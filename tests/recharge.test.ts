import { afterEach, expect, test } from 'vitest';
import { stack } from '#/navigation';
import { RechargeLogic } from '#/pages/funds/recharge_logic';
import { WebviewLogic } from '#/pages/web/webview_page';
import { isForeground } from '#/platform/device';
import { HostError } from '#/platform/host';
import { ordersOf, payOrder } from '../sandbox/endpoints/funds/recharge';
import type { Sandbox } from '../sandbox/sandbox';
import { yuan } from '../sandbox/world';
import { openSignedInDevice } from './device';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';

let sandbox: Sandbox;
afterEach(() => {
  stack.close(() => true);
  sandbox.stop();
});

async function rechargePage(brand: string, type: string) {
  const { host, ...device } = await openSignedInDevice(undefined, brand);
  ({ sandbox } = device);
  const said = mockDialogs();
  const { logic, left } = openPage(RechargeLogic, { type, payAmount: '500.00' });
  await logic.offer.refresh();
  await logic.submit();
  expect(said).toEqual(['请阅读并同意《在线充值服务协议》']);
  logic.consent.isGiven = true;
  return { host, logic, left, said };
}

test('a payment by QR code is detected even if the first request for its status fails', async () => {
  const { logic, left, said } = await rechargePage('sorvi', 'wechat');
  sandbox.injectFaults('pay/wechatzt', { loseReply: true });
  const second = sandbox.holdReply('pay/wechatzt');
  const paying = logic.submit();
  await second.done;
  expect(stack.entries.at(-1)!.kind).toBe('dialog');
  for (const id of ordersOf(sandbox.world).keys()) payOrder(sandbox.world, id);
  second.release();
  await Promise.all([paying, left]);
  expect(said.slice(1)).toEqual(['充值成功！']);
  expect(sandbox.formsOf('pay')[0]).toMatchObject({ qian: '500', td: 'wechat', uid: '100168' });
  expect(stack.entries).toHaveLength(0);
});

test('another payment method selects its first channel, but a tap on the same method keeps the selected channel', async () => {
  const { logic } = await rechargePage('sorvi', 'aliPay');
  const [first, second] = logic.channels;
  logic.chooseChannel(second!.payChannelId);
  logic.chooseWay('aliPay');
  expect(logic.channel).toBe(second);
  logic.chooseWay('wechat');
  logic.chooseWay('aliPay');
  expect(logic.channel).toBe(first);
});

test('if the user closes the QR code of a payment, the payment ends without a message', async () => {
  const { logic, said } = await rechargePage('sorvi', 'wechat');
  const first = sandbox.holdReply('pay/wechatzt');
  const paying = logic.submit();
  await first.done;
  stack.back();
  first.release();
  await paying;
  expect([said.slice(1), stack.entries.length]).toEqual([[], 1]);
});

test('after a payment in another app, the balance reloads when the user comes back', async () => {
  const { host, logic } = await rechargePage('sorvi', 'aliPay');
  host.openUrl = async () => {
    isForeground.value = false;
    return true;
  };
  await logic.submit();
  const before = Number(logic.balance.value?.kqian);
  for (const id of ordersOf(sandbox.world).keys()) payOrder(sandbox.world, id);
  isForeground.value = true;
  await expect.poll(() => Number(logic.balance.value?.kqian)).toBe(before + 500);
});

test('if the result of a payment is unknown, the payment is not shown as failed', async () => {
  const { host, logic, left, said } = await rechargePage('korvan', 'huabei');
  host.plugin = async () => Promise.reject(new HostError('refused'));
  await logic.submit();
  expect(said.splice(1)).toEqual(['充值失败']);
  host.plugin = async () => ({ resultStatus: '6004' });
  sandbox.injectFaults('user_zh/get_yue', { loseReply: true });
  await logic.submit();
  await left;
  expect(said.slice(1)).toEqual(['正在处理中...']);
  expect(sandbox.formsOf('pay_app/alipay')[0]).toMatchObject({ money: '500', huabei: '1' });
});

test('after a PayPal payment in the browser, the balance reloads when the user comes back', async () => {
  const { logic } = await rechargePage('sorvi', 'paypal');
  const { trader } = sandbox.world;
  await logic.submit();
  const shown = () => logic.balance.value?.kqian;
  await expect.poll(shown).toBe(yuan(trader.balance - trader.frozen));
  isForeground.value = false;
  for (const id of ordersOf(sandbox.world).keys()) payOrder(sandbox.world, id);
  isForeground.value = true;
  await expect.poll(shown).toBe(yuan(trader.balance - trader.frozen));
});

test.each(['korvan', 'sorvi'])(
  'in the brand %s, a WeChat payment opens a web page, and a message appears if WeChat is not installed',
  async (brand) => {
    const { logic, said } = await rechargePage(brand, 'wx');
    const paying = logic.submit();
    const page = await waitForPage(WebviewLogic);
    const [id] = ordersOf(sandbox.world).keys();
    expect(page.args.url).toMatch(new RegExp(`^http.*id=${id}$`));
    page.close(true);
    await paying;
    expect(said.splice(1)).toEqual(['您还没有安装微信！']);

    const again = logic.submit();
    (await waitForPage(WebviewLogic)).close();
    await again;
    expect(said.slice(1), 'no message: the balance shows whether the payment has arrived').toEqual([]);
    const before = Number(logic.balance.value?.kqian);
    isForeground.value = false;
    for (const order of ordersOf(sandbox.world).keys()) payOrder(sandbox.world, order);
    isForeground.value = true;
    await expect.poll(() => Number(logic.balance.value?.kqian)).toBe(before + 1000);
  },
);
