import { expect, test } from 'vitest';
import { getBalance } from '#/api/account/account';
import { RefundableRecharge } from '#/api/funds/history';
import { ReceivedPush } from '#/api/push/push';
import { AuctionDetailLogic } from '#/pages/auctions/auction_detail_logic';
import { BackorderDomainsLogic } from '#/pages/backorders/backorder_domains_logic';
import { BatchBackorderLogic } from '#/pages/backorders/batch_backorder_page';
import { BatchLateBidLogic } from '#/pages/bids/batch_late_bid_page';
import { BidSettingsLogic } from '#/pages/bids/bid_settings_page';
import { FundsHistoryLogic } from '#/pages/funds/funds_history_page';
import { DomainExchangeDetailLogic } from '#/pages/push/domain_exchange_detail_page';
import { DomainPushReceivedLogic } from '#/pages/push/received_pushes';
import { TransferInCheckLogic } from '#/pages/transfers/transfer_in_check_page';
import { user } from '#/services/user';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();
const answers = (path: string, ...replies: readonly object[]) =>
  server.sandbox.injectFaults(
    path,
    ...replies.map((reply) => ({ body: JSON.stringify({ code: 1, msg: '', ...reply }) })),
  );

interface Operation {
  /** The path of the request that the operation sends. */
  readonly path: string;
  /** The user's answers to the questions of the app. `asked` is a part of one of these questions. */
  readonly answers: readonly unknown[];
  readonly asked: string;
  /** Opens the page without any amount in its data, and submits the page. */
  readonly submit: () => Promise<unknown>;
}

const OPERATIONS: Readonly<Record<string, Operation>> = {
  'a proxy bid without a deposit': {
    path: 'p/chujia',
    answers: [true],
    asked: '<b>0</b></font>元？如出价后又被他人超价',
    submit: async () => {
      await user.setSignedIn();
      answers('p/get_xq', { data: { id: 7, ym: 'a.com', yd: 1, sysj: 900, zdqian: '1200' } });
      const { logic } = openPage(AuctionDetailLogic, '7');
      await logic.refresh('init');
      return logic.bid();
    },
  },
  'late bids without a fee': {
    path: 'p/chujia',
    answers: ['我确认闯入竞价'],
    asked: '闯入确认',
    submit: () => {
      const list = [{ id: '7', ym: 'a.com', cr_qian: '' }];
      return openPage(BatchLateBidLogic, { list, unuse_count: 0 }).logic.submit();
    },
  },
  'a backorder without a deposit': {
    path: 'qiang/add',
    answers: [true],
    asked: '￥--元',
    submit: async () => {
      await user.setSignedIn();
      answers('qiang/app_get_td', { yhtd: 11, ydtd: [{ id: 11, px: 1, qian: 55 }] });
      const { logic } = openPage(BackorderDomainsLogic, ['a.com']);
      logic.consent.isGiven = true;
      return logic.submit();
    },
  },
  'a free push': {
    path: 'user_ym/push_cz',
    answers: ['清空(推荐)', true],
    asked: '确定接收该PUSH，并且<b>【清空原解析】</b>吗？',
    submit: () => {
      answers('user_ym/push_xq', { data: { ymlb: ['a.com'] } });
      return openPage(DomainPushReceivedLogic, undefined).logic.accept(ReceivedPush.parse({ id: 7 }));
    },
  },
  'the completion of an exchange without a service fee': {
    path: 'user_ym/jiaohuan_cz',
    answers: [true],
    asked: '进行域名交换',
    submit: async () => {
      answers('user_ym/jh_xq', { data: { id: 7, fang: '发起方', zt: 1, qianfs: 1, puid: 9 } });
      const { logic } = openPage(DomainExchangeDetailLogic, '7');
      await logic.exchange.refresh();
      logic.consent.isGiven = true;
      return logic.submit();
    },
  },
  'a transfer in without a fee': {
    path: 'user_ym/zhuanru_add',
    answers: [true],
    asked: '是否确定转入？',
    submit: async () => {
      answers('user_ym/zhuanru_ymyz', {});
      const { logic, opened } = openPage(TransferInCheckLogic, { domains: ['a.com|code'], remark: '' });
      await opened;
      logic.checks.list.selection.toggleAll();
      return logic.submit(logic.checks.selected);
    },
  },
  'the refund of a recharge without an amount': {
    path: 'user_main/cztui_sq',
    answers: [true],
    asked: '充值金额【--元】',
    submit: () =>
      openPage(FundsHistoryLogic, { index: 2 }).logic.applyRefund(RefundableRecharge.parse({ id: 7 })),
  },
};

test.each(Object.entries(OPERATIONS))(
  '%s can be submitted, because a missing amount counts as 0',
  async (_, operation) => {
    const said = mockDialogs(...operation.answers);
    answers(operation.path, {});
    void operation.submit(); // some pages then wait until the user closes the result
    await expect.poll(() => server.sandbox.formsOf(operation.path)).toHaveLength(1);
    expect(said.slice(0, operation.answers.length).join('\n')).toContain(operation.asked);
  },
);

test.each([
  ['contain no price', undefined],
  ['contain the price 0', '0.00'],
])(
  'if the list shows a price for a push, but its details %s, the push can’t be accepted',
  async (_, qian) => {
    answers('user_ym/push_xq', { data: { ymlb: ['a.com'], qian } });
    const said = mockDialogs('清空(推荐)');
    const { logic } = openPage(DomainPushReceivedLogic, undefined);
    await expect(logic.accept(ReceivedPush.parse({ id: 7, qian: '5.00' }))).rejects.toThrow();
    expect(said.at(-1)).toBe('暂未获取到价格，请稍后再试！');
  },
);

test('getBalance() fails if the reply has no available balance', async () => {
  answers('user_zh/get_yue', { zqian: '12184' }, { kqian: '0' });
  await expect(getBalance()).rejects.toThrow();
  expect((await getBalance()).kqian).toBe('0');
});

test('each backorder in a list shows the price of its channel (the group of registrars that will order the domain)', async () => {
  const order = { channelId: '', channelName: '', remark: '', group: '', groupId: '', budget: '' };
  const list = ['1', '3', '9'].map((channel) => ({ ...order, domain: `${channel}.com`, channel }));
  const { logic } = openPage(BatchBackorderLogic, { list });
  await logic.channels.refresh();
  expect(logic.orders.rows.map(({ price }) => price)).toEqual(['55', '158', undefined]);
});

test('if the price limit has not loaded, saving the bid settings does not send a price limit', async () => {
  mockDialogs();
  const { logic } = openPage(BidSettingsLogic, undefined);
  answers('user_zh/chavbset', {});
  await Promise.all([logic.price.refresh(), logic.excluded.refresh()]);
  logic.excluded.change({ uids: '7' });
  await logic.save();
  const sent = ['user_main/set_cjqian', 'user_main/jj_okid'].map(
    (path) => server.sandbox.formsOf(path).length,
  );
  expect(sent).toEqual([0, 1]);
});
