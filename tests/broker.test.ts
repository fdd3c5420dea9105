import { expect, test } from 'vitest';
import { stack } from '#/navigation';
import { BidSettingsLogic } from '#/pages/bids/bid_settings_page';
import { EntrustForm } from '#/pages/broker/entrust_form';
import { Entrustments } from '#/pages/broker/entrustments';
import { bidSettingsOf } from '../sandbox/endpoints/bids';
import { mockDialogs } from './mock_dialogs';
import { openPage, PAGE } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

test('a buyer can hire a broker for a domain, change the offered price and pay; the owner of a domain can refuse to sell', async () => {
  const said = mockDialogs(true, undefined);
  let left = false;
  const form = new EntrustForm(PAGE, ' xn--fiq228c.example ', () => (left = true));
  expect(form.ym).toBe('中文.example');
  Object.assign(form, { bjqian: '900', xm: '王', sj: '13800000168' });
  await form.submit();
  expect([said.at(-1), form.rules.error('qq')]).toEqual(['请输入您的QQ号码', '请输入您的QQ号码']);
  form.qq = '10001';
  await form.submit();
  expect(said.at(-1)).toMatch(/^请先阅读并同意/);
  form.consent.isGiven = true;
  await form.submit();
  expect(left).toBe(true);
  expect(server.sandbox.formsOf('user_ym/zj_add')).toMatchObject([
    { ym: '中文.example', bjqian: '900', sfyy: '0', xb: '1', chkagreement: '1' },
  ]);

  const own = new Entrustments(PAGE, false);
  await own.deals.refresh();
  const asking = mockDialogs('1000', true, undefined);
  await own.changeAmount(own.deals.rows[0]!);
  expect(own.deals.rows[0]).toMatchObject({ bjqian: '1000', zt: 0 });

  const asked = own.deals.rows.find(({ zt }) => zt === 3)!;
  const before = server.sandbox.world.trader.balance;
  await Promise.all([own.pay(asked), own.pay(asked)]);
  expect(asking, 'the question names no amount').toContain('确认付款吗？');
  expect(before - server.sandbox.world.trader.balance).toBe(Number(asked.mjqian) * 100);
  expect(own.deals.rows.find(({ id }) => id === asked.id)).toMatchObject({ zt: 4 });

  const received = new Entrustments(PAGE, true);
  await received.deals.refresh();
  mockDialogs(true);
  const wanted = received.deals.rows.find(({ mjzt }) => mjzt === '9')!;
  await received.refuse(wanted);
  expect(received.deals.rows.find(({ id }) => id === wanted.id)).toMatchObject({
    zt: 5,
    msg: '卖家拒绝出售',
  });
});

test("cancelling or accepting a broker's deal sends a single request, and only after a confirmation", async () => {
  const [own, received] = [new Entrustments(PAGE, false), new Entrustments(PAGE, true)];
  await Promise.all([own.deals.refresh(), received.deals.refresh()]);

  const asked = own.deals.rows.find(({ maizt }) => maizt === '9')!;
  mockDialogs(undefined, '资金不足');
  await own.break(asked);
  expect(server.sandbox.formsOf('user_ym/wt_buyer_no')).toEqual([]);
  await Promise.all([own.break(asked), own.break(asked)]);
  expect(server.sandbox.formsOf('user_ym/wt_buyer_no')).toMatchObject([
    { id: String(asked.id), sm: '资金不足' },
  ]);
  expect(own.deals.rows.find(({ id }) => id === asked.id)).toMatchObject({
    zt: 5,
    msg: '买家违约：资金不足',
  });

  const wanted = received.deals.rows.find(({ mjzt }) => mjzt === '9')!;
  mockDialogs(false, true);
  await received.sell(wanted);
  expect(server.sandbox.formsOf('user_ym/wt_seller_ok')).toEqual([]);
  await Promise.all([received.sell(wanted), received.sell(wanted)]);
  expect(server.sandbox.formsOf('user_ym/wt_seller_ok')).toMatchObject([{ id: String(wanted.id) }]);
  expect(received.deals.rows.find(({ id }) => id === wanted.id)).toMatchObject({ zt: 3, mjzt: '1' });
});

test("if the list of accounts that may see the user's id can't load, saving the price limit does not clear this list", async () => {
  mockDialogs();
  const { logic, left } = openPage(BidSettingsLogic, undefined);
  server.sandbox.injectFaults('user_main/v_jj_okuid', { refuse: '服务器忙' });
  await Promise.all([logic.price.refresh(), logic.excluded.refresh()]);
  logic.price.change({ most: '' });
  await logic.save();
  await left;
  expect(bidSettingsOf(server.sandbox.world.trader)).toMatchObject({ most: '', excluded: '100020,100321' });
});

test('one tap saves all bid settings, even if the user closes the page before the last request', async () => {
  const said = mockDialogs();
  const { logic } = openPage(BidSettingsLogic, undefined);
  await Promise.all([logic.price.refresh(), logic.excluded.refresh()]);
  logic.price.change({ most: '900' });
  logic.excluded.change({ uids: '7' });
  const first = server.sandbox.holdReply('user_main/set_cjqian');
  const saving = logic.save();
  await first.done;
  stack.page!.close();
  first.release();
  await saving;
  expect(bidSettingsOf(server.sandbox.world.trader)).toMatchObject({ most: '900', excluded: '7' });
  expect(said).toHaveLength(1);
});

test('on the page with the bid settings, the price limit "1,500.00" is saved as 1500, not as 150000', async () => {
  bidSettingsOf(server.sandbox.world.trader).most = '1,500.00';
  const { price } = openPage(BidSettingsLogic, undefined).logic;
  await price.refresh();
  expect(price.current).toEqual({ most: '1500' });
});

test("the bid settings save the accounts that may see the user's id without blanks and blank lines", async () => {
  mockDialogs();
  const { logic, left } = openPage(BidSettingsLogic, undefined);
  await logic.excluded.refresh();
  logic.excluded.change({ uids: ' 1 \n\n 2' });
  await logic.save();
  await left;
  expect(bidSettingsOf(server.sandbox.world.trader).excluded).toBe('1,2');
});
