import { afterEach, beforeEach, expect, test } from 'vitest';
import { stack } from '#/navigation';
import { HanloAccountBindLogic } from '#/pages/settlement/hanlo_account_bind_page';
import type { Sandbox } from '../sandbox/sandbox';
import { openPage } from './open_page';
import { roadToSandbox } from './road';
import { screenWith } from './screen';

const BIND = 'user_main/bd_hlptzh';

let sandbox: Sandbox;
beforeEach(async () => {
  ({ sandbox } = await roadToSandbox());
});
afterEach(() => {
  stack.close(() => true);
  sandbox.stop();
});

test('an account is bound once, with a key and the consent', async () => {
  const { logic, left } = openPage(HanloAccountBindLogic, undefined);
  const said = screenWith();
  logic.key = '  ';
  await logic.submit();
  logic.key = ' KEY168 ';
  await logic.submit();
  expect(said).toEqual(['请输入[汉罗]账号KEY', '请阅读并同意《签约店铺服务协议》']);
  expect(sandbox.log).toEqual([]);

  logic.consent.given = true;
  sandbox.next(BIND, { body: '{"code":1}' });
  await Promise.all([logic.submit(), logic.submit()]);
  expect(sandbox.formsOf(BIND)).toMatchObject([{ key: 'KEY168', chkagreement: '1' }]);
  expect(await left).toBe(true);
});

test('after a lost answer the opener looks whether an account is bound', async () => {
  const { logic, left } = openPage(HanloAccountBindLogic, undefined);
  [logic.key, logic.consent.given] = ['KEY168', true];
  sandbox.next(BIND, { loseRequest: true });
  await expect(logic.submit()).rejects.toThrow();
  expect(await left).toBe(true);
});
