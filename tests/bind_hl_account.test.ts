import { afterEach, beforeEach, expect, test } from 'vitest';
import { stack } from '#/navigation';
import { BindHLAccountLogic } from '#/pages/settlement/bind_hl_account_page';
import type { Sandbox } from '../sandbox/sandbox';
import { openPage } from './open_page';
import { roadToSandbox } from './road';
import { screenWith } from './screen';

const HOLDER = 'user_main/get_zhsyz';
const BIND = 'user_main/bd_hlptzh';
/** Whatever the sandbox would say. */
const answer = (data: object = {}) => ({ body: JSON.stringify({ code: 1, msg: '', data }) });

let sandbox: Sandbox;
beforeEach(async () => {
  ({ sandbox } = await roadToSandbox());
});
afterEach(() => {
  stack.close(() => true);
  sandbox.stop();
});

test('nothing is sent without a key and the consent', async () => {
  const { logic } = openPage(BindHLAccountLogic, undefined);
  const said = screenWith();
  logic.key = '  ';
  await logic.submit();
  logic.key = 'KEY168';
  await logic.submit();
  expect(said).toEqual(['请输入[汉罗]账号KEY', '请阅读并同意《签约店铺服务协议》']);
  expect(sandbox.log).toEqual([]);
});

test('after a lost answer the page first sees whether the account is bound', async () => {
  const { logic, left } = openPage(BindHLAccountLogic, undefined);
  [logic.key, logic.consent.given] = [' KEY168 ', true];
  sandbox.next(BIND, { loseRequest: true }, { loseRequest: true });
  sandbox.next(
    HOLDER,
    answer({ xm: '沙小盒', isbdhl: '0', bindhl: '0' }),
    answer({ isbdhl: '0', bindhl: '7' }),
  );
  await expect(logic.submit()).rejects.toThrow();
  expect(logic.closed.aborted).toBe(false);
  await expect(logic.submit()).rejects.toThrow();
  expect(await left).toBe(true);
});

test('a binding that is done hands back true', async () => {
  const { logic, left } = openPage(BindHLAccountLogic, undefined);
  screenWith();
  [logic.key, logic.consent.given] = [' KEY168 ', true];
  sandbox.next(BIND, answer());
  await Promise.all([logic.submit(), logic.submit()]);
  expect(sandbox.formsOf(BIND)).toMatchObject([{ key: 'KEY168', chkagreement: '1' }]);
  expect(await left).toBe(true);
});
