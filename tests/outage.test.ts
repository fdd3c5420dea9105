import { expect, test, vi } from 'vitest';
import { stack } from '#/navigation';
import { RenewCheckLogic } from '#/pages/renewal/renew_check_page';
import { RenewDomainLogic } from '#/pages/renewal/renew_domain_page';
import { RenewResultLogic } from '#/pages/renewal/renew_result_page';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

test('after an outage, the user can select all renewals again and confirm them with a single answer', async () => {
  const { sandbox, screen, alerts } = server;
  const names = Array.from({ length: 40 }, (_, i) => `renew${i}.com`);
  for (const name of names) sandbox.world.add({ name });
  const form = openPage(RenewDomainLogic, names).logic;
  const renewAll = async () => {
    const submitted = form.submit();
    const check = await waitForPage(RenewCheckLogic);
    const { checks } = check;
    await expect.poll(() => checks.pendingCount).toBe(0);
    checks.list.selection.toggleAll();
    expect(checks.selected).toHaveLength(40);
    mockDialogs(true);
    await check.submit(checks.selected);
    const { run } = await waitForPage(RenewResultLogic);
    await expect.poll(() => run.isRunning).toBe(false);
    stack.back();
    await submitted;
    return run;
  };
  const ask = vi.spyOn(screen, 'showConfirm');
  sandbox.injectFaults('user_ym/xufei_add', ...Array(4).fill({ refuse: '', status: 503 }));
  expect((await renewAll()).unknown).toHaveLength(40);
  expect([ask.mock.calls, alerts], 'the result page shows the unknown renewals').toEqual([[], []]);

  expect((await renewAll()).succeeded).toHaveLength(40);
  expect(ask.mock.calls.map(([text]) => text)).toEqual([
    '上次操作的结果未知，可能已经成功。确定要重新提交吗？<br>renew0.com、renew1.com、renew2.com、renew3.com、renew4.com等40个域名',
  ]);
});
