import { expect, test } from 'vitest';
import { HanloAccountBindLogic } from '#/pages/settlement/hanlo_account_bind_page';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const BIND = 'user_main/bd_hlptzh';

const server = setupSandbox();

test('a Hanlo account is bound only after the user has entered its key and given the consent', async () => {
  const { logic, left } = openPage(HanloAccountBindLogic, undefined);
  const said = mockDialogs();
  logic.key = '  ';
  await logic.submit();
  logic.key = ' KEY168 ';
  await logic.submit();
  expect(said).toEqual(['请输入[汉罗]账号KEY', '请阅读并同意《签约店铺服务协议》']);
  expect(server.sandbox.log).toEqual([]);

  logic.consent.isGiven = true;
  server.sandbox.injectFaults(BIND, { body: '{"code":1}' });
  await Promise.all([logic.submit(), logic.submit()]);
  expect(server.sandbox.formsOf(BIND)).toMatchObject([{ key: 'KEY168', chkagreement: '1' }]);
  expect(await left).toBe(true);
});

test('if the reply to binding a Hanlo account is lost, the page closes, and the previous page reloads', async () => {
  const { logic, left } = openPage(HanloAccountBindLogic, undefined);
  [logic.key, logic.consent.isGiven] = ['KEY168', true];
  server.sandbox.injectFaults(BIND, { loseRequest: true });
  await expect(logic.submit()).rejects.toThrow();
  expect(await left).toBe(true);
});
