import { beforeEach, expect, test } from 'vitest';
import { Cancelled } from '#/base/failure';
import { stack } from '#/navigation';
import { BorrowCreditLogic } from '#/pages/funds/borrow_credit_page';
import { LoanListLogic } from '#/pages/funds/loan_list_page';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';
import { stubPages } from './stub_pages';

const server = setupSandbox();
beforeEach(() => stubPages());

test('two taps request a loan only once, even if the reply is lost', async () => {
  const { logic } = openPage(BorrowCreditLogic, undefined);
  await logic.info.refresh();
  expect(logic.limit).toBe(3700);
  const said = mockDialogs(true);
  [logic.amount, logic.reason] = ['3701', '竞价'];
  logic.consent.isGiven = true;
  await logic.submit();
  expect(said.splice(0)).toEqual(['申请授信金额不能大于您的信用额度：3,700.00元']);

  logic.amount = '3700';
  server.sandbox.injectFaults('user_main/p_xinyong', { loseReply: true });
  const asking = [logic.submit(), logic.submit()];
  await expect.poll(() => stack.page?.path).toBe('/app/user/account/credit_limit_request_list');
  stack.back();
  await Promise.allSettled(asking);
  expect(server.sandbox.formsOf('user_main/p_xinyong')).toMatchObject([
    { qian: '3700', sm: '竞价', ok: '1' },
  ]);
  expect([said.length, logic.limit]).toEqual([1, 0]);
});

test('if the user leaves the page while a loan is requested, a message shows the result, and no page opens', async () => {
  const { logic } = openPage(BorrowCreditLogic, undefined);
  await logic.info.refresh();
  const said = mockDialogs(true);
  [logic.amount, logic.reason] = ['100', '竞价'];
  logic.consent.isGiven = true;
  const held = server.sandbox.holdReply('user_main/p_xinyong');
  const asking = logic.submit();
  await held.done;
  logic.close();
  held.release();
  await expect(asking).rejects.toThrow(Cancelled);
  expect([said.slice(1), stack.entries.length]).toEqual([['申请成功，请在24小时内归还'], 0]);
});

async function loans() {
  const { logic } = openPage(LoanListLogic, undefined);
  await logic.loans.refresh();
  return logic;
}

test('two taps repay a loan only once', async () => {
  const logic = await loans();
  const { balance } = server.sandbox.world.trader;
  mockDialogs(true);
  const [loan] = logic.loans.rows;
  await Promise.all([logic.giveBack(loan!), logic.giveBack(loan!)]);
  expect(logic.loans.rows[0]!.zt).toBe(1);
  expect(balance - server.sandbox.world.trader.balance).toBe(80_000);
});

test('if the reply to switching the automatic repayment is lost, the list of loans reloads', async () => {
  const logic = await loans();
  const first = () => logic.loans.rows[0];
  mockDialogs();
  await logic.turnAuto(first()!);
  expect(first()!.zd).toBe('1');

  server.sandbox.injectFaults('user_main/p_zdhk', { loseReply: true });
  await expect(logic.turnAuto(first()!)).rejects.toThrow();
  expect(first()!.zd).toBe('0');

  server.sandbox.injectFaults('user_main/p_zdhk', { loseReply: true });
  server.sandbox.injectFaults('user_main/xy_list', { loseRequest: true }, { loseRequest: true });
  await expect(logic.turnAuto(first()!)).rejects.toThrow();
  expect(first()).toBeUndefined();
});
