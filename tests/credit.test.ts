import { beforeEach, expect, test } from 'vitest';
import { stack } from '#/navigation';
import { BorrowCreditLogic } from '#/pages/funds/borrow_credit_page';
import { LoanListLogic } from '#/pages/funds/loan_list_page';
import { emptyPages } from './empty_pages';
import { openPage } from './open_page';
import { sandboxForEach } from './sandbox_for_each';
import { screenWith } from './screen';

const server = sandboxForEach();
beforeEach(() => emptyPages());

test('money is lent once, also when the answer gets lost: then the list of loans tells', async () => {
  const { logic } = openPage(BorrowCreditLogic, undefined);
  await logic.info.refresh();
  expect(logic.limit).toBe(3700);
  const said = screenWith(true);
  [logic.amount, logic.reason] = ['3701', '竞价'];
  logic.consent.given = true;
  await logic.submit();
  expect(said.splice(0)).toEqual(['申请授信金额不能大于您的信用额度：3700.00元']);

  logic.amount = '3700';
  server.sandbox.next('user_main/p_xinyong', { loseReply: true });
  const asking = [logic.submit(), logic.submit()];
  await expect.poll(() => stack.page?.path).toBe('/app/user/account/credit_limit_request_list');
  stack.back();
  await Promise.allSettled(asking);
  expect(server.sandbox.formsOf('user_main/p_xinyong')).toMatchObject([
    { qian: '3700', sm: '竞价', ok: '1' },
  ]);
  expect([said.length, logic.limit]).toEqual([1, 0]);
});

test('whoever has left the page hears that the money was lent, and stays where they are', async () => {
  const { logic } = openPage(BorrowCreditLogic, undefined);
  await logic.info.refresh();
  const said = screenWith(true);
  [logic.amount, logic.reason] = ['100', '竞价'];
  logic.consent.given = true;
  const held = server.sandbox.hold('user_main/p_xinyong');
  const asking = logic.submit();
  await held.done;
  logic.close();
  held.answer();
  await asking;
  expect([said.slice(1), stack.entries.length]).toEqual([['申请成功，请在24小时内归还'], 0]);
});

async function loans() {
  const { logic } = openPage(LoanListLogic, undefined);
  await logic.loans.refresh();
  return logic;
}

test('a loan is given back once', async () => {
  const logic = await loans();
  const { balance } = server.sandbox.world.trader;
  screenWith(true);
  const [loan] = logic.loans.rows;
  await Promise.all([logic.giveBack(loan!), logic.giveBack(loan!)]);
  expect(logic.loans.rows[0]!.zt).toBe(1);
  expect(balance - server.sandbox.world.trader.balance).toBe(80_000);
});

test('after a lost answer nobody turns over what is not known', async () => {
  const logic = await loans();
  const first = () => logic.loans.rows[0];
  screenWith();
  await logic.turnAuto(first()!);
  expect(first()!.zd).toBe('1');

  server.sandbox.next('user_main/p_zdhk', { loseReply: true });
  await expect(logic.turnAuto(first()!)).rejects.toThrow();
  expect(first()!.zd).toBe('0');

  server.sandbox.next('user_main/p_zdhk', { loseReply: true });
  server.sandbox.next('user_main/xy_list', { loseRequest: true }, { loseRequest: true });
  await expect(logic.turnAuto(first()!)).rejects.toThrow();
  expect(first()).toBeUndefined();
});
