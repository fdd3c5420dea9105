import { expect, test } from 'vitest';
import { mockDialogs } from '../../../tests/mock_dialogs';
import { PAGE } from '../../../tests/open_page';
import { setupSandbox } from '../../../tests/setup_sandbox';
import { AccountForm } from './registrar_account';

const server = setupSandbox();
const registrar = (zcs: string, xx: string) => ({ zcs, xx, mc: '云栖', gj: '中国', sm: '', wz: '' });

test('`AccountForm` saves the account for the selected registrar, even if another registrar has the same name', async () => {
  const choices = [registrar('a', '10086'), registrar('b', '')];
  const said = mockDialogs(choices[1]);
  const saved: unknown[] = [];
  const form = new AccountForm(PAGE, { choices, first: choices[0], onSaved: (own) => saved.push(own) });
  expect(form.account).toBe('10086');
  await form.choose();
  await form.submit();
  expect(said.at(-1)).toBe('账号信息不能为空！');
  form.account = ' 168 ';
  server.sandbox.injectFaults(
    'user_ym/set_zcszhxx',
    { refuse: '账号不存在' },
    { body: '{"code":1,"msg":"保存成功"}' },
  );
  await expect(form.submit()).rejects.toThrow('账号不存在');
  expect(saved).toEqual([]);
  await form.submit();
  expect(saved).toEqual([registrar('b', '168')]);
  expect(server.sandbox.formsOf('user_ym/set_zcszhxx')).toMatchObject([{}, { zcs: 'b', zhxx: '168' }]);
});
