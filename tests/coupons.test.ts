import { expect, onTestFinished, test, vi } from 'vitest';
import { CouponListLogic } from '#/pages/funds/coupon_list_page';
import * as dialog from '#/ui/dialog/dialog';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

async function couponPage() {
  const { logic } = openPage(CouponListLogic, undefined);
  await logic.tabs.logic.coupons.refresh();
  return logic;
}

interface Dialog {
  readonly props: { readonly of: { uid: string; email: string } };
}

/**
 * Enters the next receiver into each dialog and confirms it. Cancels the dialog when no receiver is left. Returns the
 * titles of the dialogs.
 */
function receivers(...typed: readonly (readonly [uid: string, email: string])[]): string[] {
  const titles: string[] = [];
  const waiting = [...typed];
  const ask = async (
    { props: { of: to } }: Dialog,
    { title, onOk }: { title: string; onOk: () => boolean },
  ) => {
    titles.push(title);
    const next = waiting.shift();
    if (next) [to.uid, to.email] = next;
    return !!next && onOk();
  };
  vi.spyOn(dialog as Record<string, unknown>, 'showConfirm', 'get').mockReturnValue(ask);
  return titles;
}

test('if the server refuses the receiver of coupons, the user can enter another receiver', async () => {
  const logic = await couponPage();
  const { coupons } = logic.tabs.logic;
  const said = mockDialogs();
  const right = [' 100517 ', 'trader_shop@sandbox.example'] as const;
  const titles = receivers(['100517', 'wrong@sandbox.example'], right, right);
  coupons.selection.toggleAll();
  const { selected } = coupons.selection;
  expect(selected.every(({ push }) => push === 1)).toBe(true);
  server.sandbox.injectFaults('user_main/p_yhq_push', {}, { refuse: '', code: 2 });
  await Promise.all([logic.transfer(selected), logic.transfer(selected)]);
  expect(titles).toEqual(Array(3).fill(`将${selected.length}张优惠券转给他人`));
  expect(server.sandbox.formsOf('user_main/p_yhq_push').at(-1)).toMatchObject({
    uid: '100517',
    'id[0]': selected[0]!.yhq,
    [`id[${selected.length - 1}]`]: selected.at(-1)!.yhq,
  });
  expect(said).toEqual(['操作失败', `成功转赠${selected.length}张优惠券`]);
  expect([coupons.rows.length, coupons.selection.selected.length]).toEqual([1, 0]);
});

test('if the reply to a transfer of coupons is lost, the list reloads, and the transfer is not repeated', async () => {
  const logic = await couponPage();
  const { coupons } = logic.tabs.logic;
  const [first] = coupons.rows;
  const titles = receivers(['100517', 'trader_shop@sandbox.example']);
  server.sandbox.injectFaults('user_main/p_yhq_push', { loseReply: true });
  await expect(logic.transfer([first!])).rejects.toThrow();
  expect(titles).toHaveLength(1);
  expect(coupons.rows).not.toContainEqual(first);
});

test('after a transfer, the transferred coupons are no longer selected, even if the list fails to reload', async () => {
  const logic = await couponPage();
  const { coupons } = logic.tabs.logic;
  onTestFinished(coupons.observe(() => true));
  mockDialogs();
  receivers(['100517', 'trader_shop@sandbox.example']);
  coupons.selection.toggleAll();
  server.sandbox.injectFaults('user_main/yhq_list', { loseRequest: true }, { loseRequest: true });
  await logic.transfer(coupons.selection.selected);
  expect([coupons.failed, coupons.selection.selected]).toEqual(['all', []]);
});

test('a new filter deselects the coupons that do not match it', async () => {
  const logic = await couponPage();
  const { coupons } = logic.tabs.logic;
  coupons.selection.toggleAll();
  await coupons.refine({ lx: '生日礼券' });
  expect(coupons.selection.selected).toEqual([]);
  await coupons.refine({ sou: 'sb', lx: '' });
  coupons.selection.toggleAll();

  logic.tabs.choose(1);
  const { coupons: invalid } = logic.tabs.logic;
  expect(invalid.query.sou).toBe('sb');
  await invalid.refresh();
  invalid.selection.toggleAll();
  expect([invalid.rows.length, invalid.selection.selected.length]).toEqual([1, 0]);
  logic.tabs.choose(0);
  expect(coupons.selection.selected).toEqual([]);
});
