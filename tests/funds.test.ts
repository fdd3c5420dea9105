import { afterEach, expect, test } from 'vitest';
import { UnprovenRecharge } from '#/api/funds/history';
import { getPointsMovements } from '#/api/funds/points';
import { stack } from '#/navigation';
import { FundsHistoryLogic } from '#/pages/funds/funds_history_page';
import { RechargeVerifyLogic } from '#/pages/funds/recharge_verify_page';
import { rechargesOf } from '../sandbox/endpoints/funds/recharge_returns';
import type { Sandbox } from '../sandbox/sandbox';
import { openSignedInDevice } from './device';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';

let sandbox: Sandbox;
afterEach(() => {
  stack.close(() => true);
  sandbox.stop();
});

async function history(brand: string, index = 0) {
  const { alerts, ...device } = await openSignedInDevice(undefined, brand);
  ({ sandbox } = device);
  return { ...openPage(FundsHistoryLogic, { index }), told: alerts };
}

test.each([
  ['korvan', 3, 'verify'],
  ['korvan', 7, 'detail'],
  ['korvan', -1, 'detail'],
  ['sorvi', 3, 'verify'],
  ['sorvi', 2, 'verify'],
])(
  'in the brand %s, opening the funds history with the index %i shows the tab "%s"',
  async (brand, index, list) => {
    const { logic } = await history(brand, index);
    expect(logic.tabs.logic.args).toBe(list);
  },
);

test('the list shows both a payment and its refund, although they have the same id', async () => {
  const { logic } = await history('korvan');
  const { movements } = sandbox.world.trader;
  movements[25] = { ...movements[25]!, id: movements[0]!.id };
  const { detail } = logic.lists;
  await detail.refresh();
  await detail.loadMore();
  expect(detail.rows).toHaveLength(40);
});

test('the list of points can be filtered by their kind', async () => {
  await history('korvan');
  const { rows } = await getPointsMovements({ page: 1, limit: 50 }, { fs: '每日签到' });
  expect([...new Set(rows.map(({ fs }) => fs))]).toEqual(['每日签到']);
});

test('a refund is requested only once, even after two taps or a lost reply', async () => {
  const { logic, told } = await history('korvan', 2);
  const { refund } = logic.lists;
  await refund.refresh();
  const asked = mockDialogs(true, true);
  const recharge = refund.rows[0]!;
  sandbox.injectFaults('user_main/cztui_sq', { loseReply: true });
  const taps = [logic.applyRefund(recharge), logic.applyRefund(recharge)];
  await Promise.allSettled(taps);
  expect(sandbox.formsOf('user_main/cztui_sq')).toMatchObject([{ id: recharge.id }]);
  expect([asked.length, told.length, refund.rows[0]!.tui_zt]).toEqual([1, 1, 3]);
  await logic.cancelRefund(refund.rows[0]!);
  expect(refund.rows[0]!.tui_zt).toBe(0);
});

test('if the QR code that verifies a recharge was reloaded, the app ignores a late reply about the old code', async () => {
  const { logic: list } = await history('korvan', 3);
  await list.lists.verify.refresh();
  const said = mockDialogs();
  const { logic, left } = openPage(RechargeVerifyLogic, list.lists.verify.rows[0]!);
  const [recharge] = rechargesOf(sandbox.world.trader);
  await logic.code.refresh();

  recharge!.asked = 2;
  const old = sandbox.holdReply('user_main/czyz_ewm_sao');
  const first = logic.check();
  await old.done;
  await logic.code.refresh();
  old.release();
  await first;
  expect(logic.step).toBe('');

  recharge!.asked = 2;
  await logic.check();
  expect(logic.step).toBe('您已扫描二维码，请按提示输入并回复');
  recharge!.proof = 2;
  await logic.check();
  await left;
  expect(said).toEqual(['已否认本人充值，充值款项将原路退回']);
});

test('the page that verifies a recharge sends no request if there is no recharge', async () => {
  ({ sandbox } = await openSignedInDevice());
  const { logic } = openPage(RechargeVerifyLogic, UnprovenRecharge.parse({}));
  await logic.check();
  expect(sandbox.log).toEqual([]);
});
