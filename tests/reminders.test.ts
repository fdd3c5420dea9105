import { expect, test } from 'vitest';
import { stack } from '#/navigation';
import { ReminderAddLogic } from '#/pages/backorders/reminder_add_page';
import { ReminderDeleteLogic } from '#/pages/backorders/reminder_delete_page';
import { ReminderListLogic } from '#/pages/backorders/reminder_list_page';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

test('the form for new reminders keeps the typed domains and the remark until the server has accepted the reminders', async () => {
  const { sandbox } = server;
  const { logic } = openPage(ReminderAddLogic, []);
  const said = mockDialogs();
  await logic.submit();
  expect(said).toEqual(['请输入您要添加提醒的域名列表！']);
  logic.domains.setText('a.example\nA.Example\n\n b.example \nwrong');
  logic.remark = ' 客户在等 ';
  sandbox.injectFaults('user_main/ydtx_add', { refuse: '请稍后重试' });
  await logic.submit();
  expect([server.toasts, stack.entries.length]).toEqual([['请稍后重试'], 1]);

  const sent = logic.submit();
  await expect.poll(() => stack.entries.length).toBe(2);
  expect(sandbox.formsOf('user_main/ydtx_add').at(-1)).toMatchObject({
    bz: '客户在等',
    'ym[0]': 'a.example',
    'ym[1]': 'b.example',
    'ym[2]': 'wrong',
  });
  stack.back();
  await sent;
  expect([logic.domains.text, logic.remark]).toEqual(['', '']);
});

test('if the user switches off one kind of reminders, the kinds that are already off stay off', async () => {
  const { sandbox } = server;
  const { logic } = openPage(ReminderListLogic, undefined);
  const { reminders } = logic;
  await reminders.refresh();
  const [first, second, third] = reminders.extra!.ydtxpc_lx;
  const said = mockDialogs();
  await Promise.all([logic.ignore(first!), logic.ignore(third!)]);
  await logic.ignore(second!);
  expect(sandbox.formsOf('user_main/set_ydtxpc').map(({ pclx }) => pclx)).toEqual(['1,2', '1']);
  expect(said).toEqual(['设置成功', '设置成功']);

  await reminders.refine({ zt: '1' });
  expect(reminders.rows.every(({ zt }) => zt === '1')).toBe(true);
  await reminders.refine({ zt: '' });
  expect(sandbox.formsOf('user_main/ydtx_list').at(-1)!.zt).toBe('0');
});

test('the selected reminders can be exported', async () => {
  const { logic } = openPage(ReminderListLogic, undefined);
  await logic.reminders.refresh();
  const selected = logic.reminders.rows.slice(0, 2);
  mockDialogs('批量导出');
  void logic.chooseOperation(selected);
  const names = selected.map(({ ym }) => ym).join('\n');
  const address = `/app/user/domain/batch_export?data=${encodeURIComponent(names)}`;
  await expect.poll(() => stack.page?.address).toBe(address);
});

test('if the server refuses to delete reminders, their domains stay in the form, and the user can try again', async () => {
  const { sandbox } = server;
  const { reminders } = openPage(ReminderListLogic, undefined).logic;
  await reminders.refresh();
  const names = reminders.rows.slice(0, 3).map(({ ym }) => ym);
  const { logic } = openPage(ReminderDeleteLogic, names);
  mockDialogs(false, true, true);
  await logic.submit();
  sandbox.injectFaults('user_main/ydtx_del', { refuse: '请稍后重试' });
  await expect(logic.submit()).rejects.toThrow('请稍后重试');
  expect(logic.domains.all).toHaveLength(3);
  await logic.submit();
  expect(logic.domains.all).toEqual([]);
  const { total } = reminders;
  await reminders.refresh();
  expect(reminders.total).toBe(total - 3);
});
